#pragma once

#include "platform/budget.h"

#include <deque>
#include <functional>
#include <memory>

namespace boost::asio {
class io_context;
}

/// Work that waits for the thread of a context, whichever door it came through. Everybody has one thing done in turn, and all strangers
/// together count as one. So nobody waits for all that another one sends.
class Turns {
public:
    explicit Turns(boost::asio::io_context& context);
    ~Turns();

    /// `work` is done when it is the turn of `who`, unless `isGone` says by then that nobody waits for it.
    void Add(std::string_view who, std::function<void()> work, std::function<bool()> isGone);
    /// Until this is called, as in tests, nobody has to wait because of their budget.
    void Limit() { isLimited_ = true; }

    Budget budget;

private:
    struct Clock;
    struct Waiting {
        std::function<void()> work;
        std::function<bool()> isGone;
    };

    void Await();
    void Pass();

    std::unique_ptr<Clock> clock_;
    std::map<std::string, std::deque<Waiting>, std::less<>> waiting_;
    std::string last_; // who had a turn
    bool isLimited_ = false, isAwaited_ = false;
    std::shared_ptr<bool> lives_ = std::make_shared<bool>(true);
};
