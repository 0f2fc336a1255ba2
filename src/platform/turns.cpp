#include "platform/turns.h"

#include <boost/asio.hpp>

#include <bit>
#include <cmath>
#include <ctime>
#include <limits>
#include <vector>

namespace {

constexpr double quick = 0.001; // seconds that most requests take at most

}

struct Turns::Clock {
    static double Now() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }
    /// Returns the seconds that this thread has worked. What others do on the machine meanwhile is nobody's fault.
    static double Worked()
    {
        timespec worked {};
        clock_gettime(CLOCK_THREAD_CPUTIME_ID, &worked);
        return double(worked.tv_sec) + double(worked.tv_nsec) / 1e9;
    }

    boost::asio::io_context& context;
    boost::asio::steady_timer pause { context };
};

Turns::Turns(boost::asio::io_context& context)
    : clock_(new Clock { context })
{
}

Turns::~Turns() = default;

/// Each connection waits for one thing at a time. Whoever has many more waiting has left them behind.
void Turns::Add(std::string_view who, std::function<void()> work, std::function<bool()> isGone, std::string_view kind)
{
    const bool isAccount = !Budget::AreStrangers(who) && who != Budget::host;
    const std::string group = isAccount ? std::to_string(std::bit_width(numberOf(who))) : std::string(who);
    const auto [queue, isNew] = sides_[isNewcomer(who) ? 1 : 0].groups[group].queues.try_emplace(std::string(who));
    if (isNew) {
        ++waiting_;
        queue->second.since = ++turn_;
    }
    std::deque<Waiting>& own = queue->second.waiting;
    if (own.size() > 2 * Budget::MostConnections(who))
        std::erase_if(own, [](const Waiting& each) { return each.isGone(); });
    own.push_back({ std::move(work), std::move(isGone), std::string(kind) });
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
    for (size_t i = 0; i < sides_.size(); ++i) {
        Side& side = sides_[side_];
        side_ = (side_ + 1) % sides_.size();
        if (Serve(side, pause))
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

bool Turns::Serve(Side& side, double& pause)
{
    std::vector<std::pair<const std::string, Group>*> inTurn;
    const auto next = side.groups.upper_bound(side.last);
    for (auto each = next; each != side.groups.end(); ++each)
        inTurn.push_back(&*each);
    for (auto each = side.groups.begin(); each != next; ++each)
        inTurn.push_back(&*each);
    const bool isForQuiet = isLimited_ && side.isForQuiet; // in tests, the order mustn't depend on the machine
    if (isForQuiet)
        std::ranges::stable_sort(inTurn, {}, [now = Clock::Now()](const auto* each) { return each->second.caused.Lately(now); });
    for (auto* each : inTurn) {
        if (each->second.queues.empty() || !Serve(each->second, pause))
            continue;
        if (!isForQuiet)
            side.last = each->first;
        side.isForQuiet = !side.isForQuiet;
        return true;
    }
    return false;
}

/// Hundreds may wait who have caused nothing yet, each with a long request. So what is waited for counts like what was caused. Those whose
/// budget is used up are passed over.
bool Turns::Serve(Group& group, double& pause)
{
    const double now = Clock::Now();
    const bool isForQuiet = isLimited_ && group.isForQuiet;
    auto chosen = group.queues.end();
    double least = std::numeric_limits<double>::infinity();
    for (auto each = group.queues.begin(); each != group.queues.end(); ++each) {
        const auto& [who, queue] = *each;
        const double expected = Expected(queue.waiting.front().kind);
        const double rank = isForQuiet ? Lately(who, now) + expected : -double(turn_ + 1 - queue.since) / expected;
        if (rank >= least)
            continue;
        const double wait = isLimited_ ? std::max(budget.Wait(who, Budget::Requests, now), budget.Wait(who, Budget::Work, now, 0)) : 0;
        if (wait > 0) {
            pause = std::min(pause, wait);
            continue;
        }
        least = rank;
        chosen = each;
    }
    if (chosen == group.queues.end())
        return false;
    const std::string who = chosen->first;
    group.isForQuiet = !group.isForQuiet;
    budget.Pay(who, Budget::Requests, now);
    const Waiting next = std::move(chosen->second.waiting.front());
    chosen->second.waiting.pop_front();
    chosen->second.since = ++turn_;
    if (chosen->second.waiting.empty()) {
        group.queues.erase(chosen);
        --waiting_;
    }
    if (!IsEmpty())
        Await();
    if (next.isGone())
        return true;
    const double before = Clock::Worked();
    next.work();
    const double end = Clock::Now();
    budget.Charge(who, Budget::Work, now, end - now);
    const double worked = Clock::Worked() - before;
    group.caused.Add(end, worked);
    Note(who, next.kind, end, worked);
    return true;
}

double Turns::Caused::Lately(double now) const
{
    constexpr double memory = 60; // seconds; hundreds who ask without end have a turn each in that time
    return seconds * std::exp((at - now) / memory);
}

double Turns::Lately(const std::string& who, double now) const
{
    const auto caused = caused_.find(who);
    return caused == caused_.end() ? 0 : caused->second.Lately(now);
}

double Turns::Expected(const std::string& kind) const
{
    const auto slow = slow_.find(kind);
    return isLimited_ && slow != slow_.end() ? slow->second : quick;
}

void Turns::Note(const std::string& who, const std::string& kind, double now, double seconds)
{
    constexpr size_t most = 1000;
    caused_[who].Add(now, seconds);
    if (caused_.size() > most)
        std::erase_if(caused_, [&](const auto& each) { return each.second.Lately(now) < 0.001; });

    const double before = Expected(kind), usual = before + (seconds - before) / 5;
    if (usual > quick)
        slow_[kind] = usual;
    else if (const auto slow = slow_.find(kind); slow != slow_.end())
        slow_.erase(slow);
    if (slow_.size() > most) // whose names somebody has made up
        slow_.clear();
}
