#include "platform/turns.h"

#include <boost/asio.hpp>

#include <limits>

struct Turns::Clock {
    static double Now() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

    boost::asio::io_context& context;
    boost::asio::steady_timer pause { context };
};

Turns::Turns(boost::asio::io_context& context)
    : clock_(new Clock { context })
{
}

Turns::~Turns() = default;

/// Each connection waits for one thing at a time. Whoever has many more waiting has left them behind.
void Turns::Add(std::string_view who, std::function<void()> work, std::function<bool()> isGone)
{
    std::deque<Waiting>& own = groups_[isNewcomer(who) ? 1 : 0].waiting[std::string(who)];
    if (own.size() > 2 * Budget::MostConnections(who))
        std::erase_if(own, [](const Waiting& each) { return each.isGone(); });
    own.push_back({ std::move(work), std::move(isGone) });
    Await();
}

void Turns::Await()
{
    if (!std::exchange(isAwaited_, true))
        boost::asio::post(clock_->context, [this, lives = std::weak_ptr(lives_)] {
            if (!lives.expired())
                Pass();
        });
}

void Turns::Pass()
{
    isAwaited_ = false;
    double pause = std::numeric_limits<double>::infinity();
    for (size_t i = 0; i < groups_.size(); ++i) {
        Group& group = groups_[turn_];
        turn_ = (turn_ + 1) % groups_.size();
        if (Serve(group, pause))
            return;
    }
    if (IsEmpty())
        return;
    clock_->pause.expires_after(std::chrono::microseconds(int64_t(pause * 1e6) + 1));
    clock_->pause.async_wait([this, lives = std::weak_ptr(lives_)](const boost::system::error_code& error) {
        if (!error && !lives.expired())
            Await();
    });
}

/// Goes on behind whoever was last. Others whose budget is used up are passed over.
bool Turns::Serve(Group& group, double& pause)
{
    auto next = group.waiting.upper_bound(group.last);
    for (size_t i = 0; i < group.waiting.size(); ++i, ++next) {
        if (next == group.waiting.end())
            next = group.waiting.begin();
        const double now = Clock::Now();
        const double wait
            = isLimited_ ? std::max(budget.Wait(next->first, Budget::Requests, now), budget.Wait(next->first, Budget::Work, now, 0)) : 0;
        if (wait > 0) {
            pause = std::min(pause, wait);
            continue;
        }
        const std::string who = group.last = next->first;
        budget.Pay(who, Budget::Requests, now);
        const auto work = std::move(next->second.front().work);
        next->second.pop_front();
        if (next->second.empty())
            group.waiting.erase(next);
        if (!IsEmpty())
            Await();
        work();
        budget.Charge(who, Budget::Work, now, Clock::Now() - now);
        return true;
    }
    return false;
}
