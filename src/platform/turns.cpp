#include "platform/turns.h"

#include <boost/asio.hpp>

#include <cmath>
#include <ctime>
#include <limits>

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
    const double now = Clock::Now();
    const bool isForQuiet = isLimited_ && group.isForQuiet; // in tests, the order mustn't depend on the machine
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
    if (chosen->second.empty())
        group.waiting.erase(chosen);
    if (!IsEmpty())
        Await();
    const double before = Clock::Worked();
    work();
    const double end = Clock::Now();
    budget.Charge(who, Budget::Work, now, end - now);
    Note(who, end, Clock::Worked() - before);
    return true;
}

double Turns::Lately(const std::string& who, double now) const
{
    constexpr double memory = 10; // seconds
    const auto caused = caused_.find(who);
    return caused == caused_.end() ? 0 : caused->second.seconds * std::exp((caused->second.at - now) / memory);
}

void Turns::Note(const std::string& who, double now, double seconds)
{
    constexpr size_t most = 1000;
    caused_[who] = { Lately(who, now) + seconds, now };
    if (caused_.size() > most)
        std::erase_if(caused_, [&](const auto& each) { return Lately(each.first, now) < 0.001; });
}
