#pragma once

#include "platform/budget.h"

#include <array>
#include <deque>
#include <functional>
#include <memory>

namespace boost::asio {
class io_context;
}

/// Work that waits for the thread of a context, whichever door it came through. Everybody has one thing done in turn, and all strangers
/// together count as one. So nobody waits for all that another one sends. Somebody may have made many accounts: so newcomers have every
/// other turn, however many they are, and every other one goes to whoever has caused the least work lately.
class Turns {
public:
    explicit Turns(boost::asio::io_context& context);
    ~Turns();

    /// `work` is done when it is the turn of `who`, unless `isGone` says by then that nobody waits for it.
    void Add(std::string_view who, std::function<void()> work, std::function<bool()> isGone);
    /// Until this is called, as in tests, nobody has to wait because of their budget.
    void Limit() { isLimited_ = true; }
    std::function<bool(std::string_view who)> isNewcomer = [](std::string_view) { return false; };

    Budget budget;

private:
    struct Clock;
    struct Waiting {
        std::function<void()> work;
        std::function<bool()> isGone;
    };

    struct Group {
        std::map<std::string, std::deque<Waiting>, std::less<>> waiting;
        std::string last; // who had a turn
        bool isForQuiet = false; // the next one is for whoever has caused the least
    };
    struct Caused {
        double seconds = 0, at = 0;
    };

    void Await();
    void Pass();
    /// Does the next thing that somebody of this group may have done. Otherwise `pause` is at most as long as that lasts.
    bool Serve(Group& group, double& pause);
    /// Returns for how many seconds somebody has kept the thread lately.
    double Lately(const std::string& who, double now) const;
    void Note(const std::string& who, double now, double seconds);
    bool IsEmpty() const { return groups_[0].waiting.empty() && groups_[1].waiting.empty(); }

    std::unique_ptr<Clock> clock_;
    std::array<Group, 2> groups_; // the newcomers are the second
    size_t turn_ = 0; // which group is next
    std::map<std::string, Caused, std::less<>> caused_;
    bool isLimited_ = false, isAwaited_ = false;
    std::shared_ptr<bool> lives_ = std::make_shared<bool>(true);
};
