#include "platform/turns.h"

#include <boost/asio.hpp>

#include <bit>
#include <cmath>
#include <ctime>
#include <limits>
#include <vector>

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
void Turns::Add(std::string_view who, std::function<void()> work, std::function<bool()> isGone)
{
    const bool isAccount = !Budget::AreStrangers(who) && who != Budget::host;
    const std::string group = isAccount ? std::to_string(std::bit_width(numberOf(who))) : std::string(who);
    std::deque<Waiting>& own = sides_[isNewcomer(who) ? 1 : 0].groups[group].waiting[std::string(who)];
    waiting_ += own.empty();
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
    for (size_t i = 0; i < sides_.size(); ++i) {
        Side& side = sides_[turn_];
        turn_ = (turn_ + 1) % sides_.size();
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
        if (each->second.waiting.empty() || !Serve(each->second, pause))
            continue;
        if (!isForQuiet)
            side.last = each->first;
        side.isForQuiet = !side.isForQuiet;
        return true;
    }
    return false;
}

/// Goes on behind whoever was last. Others whose budget is used up are passed over.
bool Turns::Serve(Group& group, double& pause)
{
    const double now = Clock::Now();
    const bool isForQuiet = isLimited_ && group.isForQuiet;
    auto next = group.waiting.upper_bound(group.last), chosen = group.waiting.end();
    double least = std::numeric_limits<double>::infinity();
    for (size_t i = 0; i < group.waiting.size() && (isForQuiet || chosen == group.waiting.end()); ++i, ++next) {
        if (next == group.waiting.end())
            next = group.waiting.begin();
        const double caused = isForQuiet ? Lately(next->first, now) : 0;
        if (caused >= least)
            continue;
        const double wait
            = isLimited_ ? std::max(budget.Wait(next->first, Budget::Requests, now), budget.Wait(next->first, Budget::Work, now, 0)) : 0;
        if (wait > 0) {
            pause = std::min(pause, wait);
            continue;
        }
        least = caused;
        chosen = next;
    }
    if (chosen == group.waiting.end())
        return false;
    const std::string who = chosen->first;
    if (!isForQuiet)
        group.last = who;
    group.isForQuiet = !group.isForQuiet;
    budget.Pay(who, Budget::Requests, now);
    const auto work = std::move(chosen->second.front().work);
    chosen->second.pop_front();
    if (chosen->second.empty()) {
        group.waiting.erase(chosen);
        --waiting_;
    }
    if (!IsEmpty())
        Await();
    const double before = Clock::Worked();
    work();
    const double end = Clock::Now();
    budget.Charge(who, Budget::Work, now, end - now);
    const double worked = Clock::Worked() - before;
    group.caused.Add(end, worked);
    Note(who, end, worked);
    return true;
}

double Turns::Caused::Lately(double now) const
{
    constexpr double memory = 10; // seconds
    return seconds * std::exp((at - now) / memory);
}

double Turns::Lately(const std::string& who, double now) const
{
    const auto caused = caused_.find(who);
    return caused == caused_.end() ? 0 : caused->second.Lately(now);
}

void Turns::Note(const std::string& who, double now, double seconds)
{
    constexpr size_t most = 1000;
    caused_[who].Add(now, seconds);
    if (caused_.size() > most)
        std::erase_if(caused_, [&](const auto& each) { return each.second.Lately(now) < 0.001; });
}
