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
    std::deque<Waiting>& own = waiting_[std::string(who)];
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

/// Goes on behind whoever was last. Others whose budget is used up are passed over.
void Turns::Pass()
{
    isAwaited_ = false;
    double pause = std::numeric_limits<double>::infinity();
    auto next = waiting_.upper_bound(last_);
    for (size_t i = 0; i < waiting_.size(); ++i, ++next) {
        if (next == waiting_.end())
            next = waiting_.begin();
        const double now = Clock::Now();
        const double wait
            = isLimited_ ? std::max(budget.Wait(next->first, Budget::Requests, now), budget.Wait(next->first, Budget::Work, now, 0)) : 0;
        if (wait > 0) {
            pause = std::min(pause, wait);
            continue;
        }
        budget.Pay(next->first, Budget::Requests, now);
        last_ = next->first;
        const auto work = std::move(next->second.front().work);
        next->second.pop_front();
        if (next->second.empty())
            waiting_.erase(next);
        if (!waiting_.empty())
            Await();
        work();
        return budget.Charge(std::string(last_), Budget::Work, now, Clock::Now() - now);
    }
    if (waiting_.empty())
        return;
    clock_->pause.expires_after(std::chrono::microseconds(int64_t(pause * 1e6) + 1));
    clock_->pause.async_wait([this, lives = std::weak_ptr(lives_)](const boost::system::error_code& error) {
        if (!error && !lives.expired())
            Await();
    });
}
