#include "platform/turns.h"

#include "platform/machinetime.h"

#include <boost/asio.hpp>

#include <cmath>
#include <limits>
#include <utility>
#include <vector>

namespace {

constexpr double quick = 0.001; // seconds that most requests take at most
constexpr double little = 0.0025; // seconds that the first requests of a login take
constexpr double slowDisk = 0.1; // seconds that a request may wait for it
constexpr std::pair behindAll(std::numeric_limits<double>::infinity(), uint64_t());

}

struct Turns::Clock {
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
    const std::string name = isAccount ? groupOf(who) : std::string(who);
    Group& group = sides_[isNewcomer(who) ? 1 : 0].groups[name];
    group.name = name;
    const auto [queue, isNew] = group.queues.try_emplace(std::string(who));
    if (isNew) {
        ++waiting_;
        queue->second.since = ++turn_;
        if (const auto caused = caused_.find(who); caused != caused_.end())
            queue->second.caused = caused->second;
    }
    std::deque<Waiting>& waiting = queue->second.waiting;
    if (waiting.size() > 2 * Budget::MostConnections(who))
        std::erase_if(waiting, [](const Waiting& each) { return each.isGone(); });
    waiting.push_back({ std::move(work), std::move(isGone), Usual(kind), kind == loading });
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
    // In tests, the order mustn't depend on the machine.
    const Way way = isLimited_ ? Way(std::ranges::min_element(spent_) - spent_.begin()) : InTurn;
    if ((way == InTurn ? ServeInTurn(pause) : ServeFirst(way, pause)) || IsEmpty())
        return;
    AwaitAfter(pause);
}

void Turns::AwaitAfter(double pause)
{
    clock_->pause.expires_after(std::chrono::microseconds(int64_t(pause * 1e6) + 1));
    clock_->pause.async_wait([this, lives = std::weak_ptr(lives_)](const boost::system::error_code& error) {
        if (!error && !lives.expired())
            Await();
    });
}

bool Turns::ServeInTurn(double& pause)
{
    for (size_t i = 0; i < sides_.size(); ++i) {
        Side& side = sides_[side_];
        side_ = (side_ + 1) % sides_.size();
        if (Serve(side, pause))
            return true;
    }
    return false;
}

/// The groups have their turns one after the other. Between two of these, it is the turn of the group that has caused the least: beside 150
/// busy accounts, somebody in a small group is then answered in a tenth of the time.
bool Turns::Serve(Side& side, double& pause)
{
    std::vector<Group*> groups;
    const auto next = side.groups.upper_bound(side.last);
    for (auto& [name, group] : std::ranges::subrange(next, side.groups.end()))
        groups.push_back(&group);
    for (auto& [name, group] : std::ranges::subrange(side.groups.begin(), next))
        groups.push_back(&group);
    const bool isForQuiet = isLimited_ && side.isForQuiet;
    if (isForQuiet)
        std::ranges::stable_sort(groups, {}, [now = MachineTime()](const Group* group) { return group->caused.At(now); });
    for (Group* group : groups) {
        std::pair least = behindAll;
        const auto first = First(*group, InTurn, least, pause);
        if (first == group->queues.end())
            continue;
        if (!isForQuiet)
            side.last = group->name;
        side.isForQuiet = !side.isForQuiet;
        Do(*group, first, InTurn);
        return true;
    }
    return false;
}

bool Turns::ServeFirst(Way way, double& pause)
{
    Group* chosen = nullptr;
    Queues::iterator next;
    std::pair least = behindAll;
    for (Side& side : sides_)
        for (auto& [name, group] : side.groups)
            if (const auto first = First(group, way, least, pause); first != group.queues.end()) {
                chosen = &group;
                next = first;
            }
    if (chosen)
        Do(*chosen, next, way);
    return chosen;
}

/// Hundreds may wait who have caused nothing yet, each for something that takes long: so that counts, too. Among equals, whoever has waited
/// the longest is first, but of those who have caused little it is the latest: the others can't all come as the latest for long. Those
/// whose budget is used up are passed over.
Turns::Queues::iterator Turns::First(Group& group, Way way, std::pair<double, uint64_t>& least, double& pause)
{
    const double now = MachineTime();
    auto first = group.queues.end();
    for (auto each = group.queues.begin(); each != group.queues.end(); ++each) {
        const auto& [who, queue] = *each;
        const double wanted = way == InTurn ? 0 : std::max(quick, *queue.waiting.front().usual);
        const std::pair rank
            = way == Quiet ? std::pair(std::max(little, queue.caused.At(now)) + wanted, ~queue.since) : std::pair(wanted, queue.since);
        if (rank >= least)
            continue;
        if (const double wait = isLimited_ ? Wait(group, *each, now) : 0; wait > 0) {
            pause = std::min(pause, wait);
            continue;
        }
        least = rank;
        first = each;
    }
    return first;
}

double Turns::Wait(const Group& group, const Queues::value_type& next, double now)
{
    const auto& [who, queue] = next;
    if (who == Budget::host)
        return 0;
    const Waiting& first = queue.waiting.front();
    // Others may make sure that a request of this name takes long for them.
    const auto longest = longest_.find(who);
    const double wanted = longest == longest_.end() ? *first.usual : std::min(*first.usual, longest->second);
    const double forLine = first.isLoading ? loading_.Wait(who, group.name, now) : line_.Wait(who, group.name, now, wanted);
    return std::max({ budget.Wait(who, Budget::Requests, now), budget.Wait(who, Budget::Work, now, 0), forLine });
}

void Turns::Do(Group& group, Queues::iterator next, Way way)
{
    const std::string who = next->first;
    budget.Pay(who, Budget::Requests, MachineTime());
    const Waiting first = std::move(next->second.waiting.front());
    next->second.waiting.pop_front();
    next->second.since = ++turn_;
    if (next->second.waiting.empty()) {
        group.queues.erase(next);
        --waiting_;
    }
    if (!IsEmpty())
        Await();
    if (first.isGone())
        return;
    const double begun = MachineTime(), before = ThreadTime();
    sends_ = loads_ = 0; // what was sent between two turns is nobody's
    first.work();
    const double end = MachineTime(), sends = std::exchange(sends_, 0), worked = ThreadTime() - before + sends;
    if (sends > 0)
        line_.Take(who, group.name, end, sends);
    if (loads_ > 0) {
        watch.Sent(loads_);
        loading_.Take(who, group.name, end, loads_ / watch.Rate(end));
    }
    // The machine may have stood still meanwhile, which is nobody's fault.
    budget.Charge(who, Budget::Work, begun, std::min(end - begun + sends, worked + slowDisk));
    spent_[way] += way == InTurn ? worked / 2 : worked;
    *first.usual += (worked - *first.usual) / 5;
    if (IsEmpty())
        return; // nobody had to wait for it
    group.caused.Add(end, worked);
    Note(who, end, worked);
    if (const auto queue = group.queues.find(who); queue != group.queues.end())
        queue->second.caused = caused_[who];
}

void Turns::Sends(size_t bytes)
{
    constexpr double aSecond = 2 << 20;
    sends_ += double(bytes) / aSecond;
}

/// Whoever plays would wait for a long part.
size_t Turns::MostLoaded() const
{
    constexpr double most = 64 << 10, least = 8 << 10, time = 0.016; // seconds
    return size_t(std::clamp(watch.Rate(MachineTime()) * time, least, most));
}

/// Somebody may make up names without end.
std::shared_ptr<double> Turns::Usual(std::string_view kind)
{
    constexpr size_t most = 2000;
    const auto known = kinds_.find(kind);
    if (known != kinds_.end())
        return known->second;
    if (kinds_.size() >= most) {
        std::erase_if(kinds_, [](const auto& each) { return *each.second <= quick; });
        if (kinds_.size() >= most / 2)
            kinds_.clear(); // or each further name would take another look at all
    }
    return kinds_[std::string(kind)] = std::make_shared<double>(quick);
}

void Turns::Note(const std::string& who, double now, double seconds)
{
    constexpr size_t most = 1000;
    constexpr double fades = 0.8; // with each request
    caused_[who].Add(now, seconds);
    double& longest = longest_[who];
    longest = std::max(seconds, longest * fades);
    if (caused_.size() > most)
        std::erase_if(caused_, [&](const auto& each) { return each.second.At(now) < 0.001 && longest_.erase(each.first) > 0; });
}
