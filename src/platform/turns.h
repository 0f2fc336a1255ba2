#pragma once

#include "platform/commons.h"

#include <deque>
#include <functional>
#include <memory>

namespace boost::asio {
class io_context;
}

/// Queues work for the thread of a server, such as requests, and does one piece for each account in turn. All users without a login share
/// one queue. So nobody has to wait until all requests of another user are done. Users who have kept the thread or the host's connection
/// busy for long are skipped while others need them (see Commons).
class Turns {
public:
    /// `line` is the bandwidth of the host's connection in bytes a second. `ahead` is for how many seconds it may be fully used before
    /// anybody has to wait; the default suffices when several friends log in at once.
    explicit Turns(boost::asio::io_context& context, double line = 2 << 20, double ahead = 4);
    ~Turns();

    /// Queues a piece of work for the user `who`. If `work` returns false, there was nothing to do, because nobody waits for the result
    /// any more, and the user's next piece follows at once.
    void Add(std::string_view who, std::function<bool()> work);
    /// Charges bytes to the user whose work is running now.
    void Sends(size_t bytes) { sent_ += double(bytes); }
    /// Begins to skip users who have taken too much. Tests don't call this, because the order of their work must not depend on the
    /// machine's speed.
    void Limit() { isLimited_ = true; }

private:
    struct Clock;

    void Await();
    void Pass();
    void Do(const std::string& who);
    double Wait(std::string_view who, double now) const;

    std::unique_ptr<Clock> clock_;
    const double bytesASecond_;
    std::map<std::string, std::deque<std::function<bool()>>, std::less<>> queues_; // the work of each user who has any queued
    std::string last_; // the user whose work was done last
    Commons thread_ { 1 };
    Commons bandwidth_;
    double sent_ = 0;
    bool isLimited_ = false, isAwaited_ = false;
    std::shared_ptr<bool> lives_ = std::make_shared<bool>(true);
};
