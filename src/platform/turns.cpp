#include "platform/turns.h"

#include "platform/budget.h"
#include "platform/machinetime.h"

#include <boost/asio.hpp>

#include <limits>
#include <utility>

struct Turns::Clock {
    boost::asio::io_context& context;
    boost::asio::steady_timer pause { context };
};

Turns::Turns(boost::asio::io_context& context, double line, double ahead)
    : clock_(new Clock { context })
    , bytesASecond_(line)
    , bandwidth_(ahead)
{
}

Turns::~Turns() = default;

void Turns::Add(std::string_view who, std::function<bool()> work)
{
    auto queue = queues_.find(who);
    if (queue == queues_.end())
        queue = queues_.try_emplace(std::string(who)).first;
    queue->second.push_back(std::move(work));
    Await();
}

/// Schedules the next call of Pass, unless that was done already.
void Turns::Await()
{
    if (!std::exchange(isAwaited_, true))
        boost::asio::post(clock_->context, [this, lives = std::weak_ptr(lives_)] {
            if (!lives.expired())
                Pass();
        });
}

/// Does the next piece of work. Users take turns in the order of their names, and those who have to wait are skipped. If all have to wait,
/// tries again when the first of them may continue.
void Turns::Pass()
{
    isAwaited_ = false;
    const double now = MachineTime();
    double pause = std::numeric_limits<double>::infinity();
    auto next = queues_.upper_bound(last_);
    for (size_t left = queues_.size(); left > 0; --left, ++next) {
        if (next == queues_.end())
            next = queues_.begin();
        const double wait = isLimited_ ? Wait(next->first, now) : 0;
        if (wait <= 0)
            return Do(next->first);
        pause = std::min(pause, wait);
    }
    if (queues_.empty())
        return;
    clock_->pause.expires_after(std::chrono::microseconds(int64_t(pause * 1e6) + 1));
    clock_->pause.async_wait([this, lives = std::weak_ptr(lives_)](const boost::system::error_code& error) {
        if (!error && !lives.expired())
            Await();
    });
}

/// Returns for how many seconds this user has to wait.
double Turns::Wait(std::string_view who, double now) const
{
    return who == Budget::host ? 0 : std::max(thread_.Wait(who, now), bandwidth_.Wait(who, now));
}

/// Runs the next work of this user, and charges the user for the time and the bytes that it took.
void Turns::Do(const std::string& who)
{
    // the share of the thread's time that is divided among the users; the rest stays free for those who have taken little
    constexpr double part = 0.75;
    last_ = who; // used below instead of `who`, which may be a key of `queues_` that is erased there
    Await(); // schedules the next turn first, because the work may throw
    sent_ = 0; // bytes that were sent between two turns aren't charged to anybody
    const double before = ThreadTime();
    for (auto queue = queues_.find(last_); queue != queues_.end(); queue = queues_.find(last_)) {
        const std::function<bool()> work = std::move(queue->second.front());
        queue->second.pop_front();
        if (queue->second.empty())
            queues_.erase(queue);
        if (work())
            break;
    }
    const double now = MachineTime();
    thread_.Take(last_, now, (ThreadTime() - before) / part);
    bandwidth_.Take(last_, now, sent_ / bytesASecond_);
}
