#pragma once

#include "platform/commons.h"

#include <deque>
#include <functional>
#include <memory>

namespace boost::asio {
class io_context;
}

/// Work that waits for the thread of a context, whichever door it came through. One thing is done for each account, then the next one's,
/// and all who haven't logged in are one. So nobody waits for all that another one sends. Whoever has kept the thread or the host's line
/// busy for long is passed over while others need them (see Commons).
class Turns {
public:
    /// The line carries so many bytes a second, and so many seconds of it can be taken ahead: usually as when several friends log in at
    /// once.
    explicit Turns(boost::asio::io_context& context, double line = 2 << 20, double ahead = 4);
    ~Turns();

    /// `work` is done when it is the turn of `who`. It returns false if nobody waits for it any more: then the next thing of the same one
    /// follows.
    void Add(std::string_view who, std::function<bool()> work);
    /// What is being done just now has so much sent.
    void Sends(size_t bytes) { sent_ += double(bytes); }
    /// Until this is called, as in tests, nobody is passed over: the order mustn't depend on the machine.
    void Limit() { isLimited_ = true; }

private:
    struct Clock;

    void Await();
    void Pass();
    void Do(const std::string& who);
    double Wait(std::string_view who, double now) const;

    std::unique_ptr<Clock> clock_;
    const double lineASecond_;
    std::map<std::string, std::deque<std::function<bool()>>, std::less<>> queues_; // of those who wait
    std::string last_; // who had a turn
    Commons thread_ { 1 };
    Commons line_;
    double sent_ = 0;
    bool isLimited_ = false, isAwaited_ = false;
    std::shared_ptr<bool> lives_ = std::make_shared<bool>(true);
};
