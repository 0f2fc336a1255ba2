#include "platform/commons.h"

#include <cmath>
#include <ctime>
#include <vector>

namespace {

/// Returns the limit for each amount with which all of them together are as large as `all`. Small ones leave more to the others.
double EqualPart(std::vector<double> amounts, double all)
{
    std::ranges::sort(amounts);
    for (size_t i = 0; i < amounts.size(); ++i) {
        const double part = all / double(amounts.size() - i);
        if (amounts[i] > part)
            return part;
        all -= amounts[i];
    }
    return std::numeric_limits<double>::infinity();
}

}

double ThreadTime()
{
    timespec worked {};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &worked);
    return double(worked.tv_sec) + double(worked.tv_nsec) / 1e9;
}

double Recent::At(double now) const
{
    constexpr double memory = 60; // seconds; hundreds who ask without end have a turn each in that time
    return amount_ * std::exp(-std::abs(now - at_) / memory);
}

void Recent::Add(double now, double more)
{
    amount_ = At(now) + more;
    at_ = now;
}

bool Commons::IsModest(std::string_view who, std::string_view group, double now, double amount)
{
    constexpr double little = 0.02; // what most answers of the game take
    return amount <= little && !TakesMuch(who, group, now);
}

/// The modest have their own share only when that for all is used up.
void Commons::Take(std::string_view who, std::string_view group, double now, double amount)
{
    Share& share = all_.Behind(now) > ahead_ && IsModest(who, group, now, amount) ? modest_ : all_;
    share.due = now + share.Behind(now) + amount / share.part;
    auto of = groups_.find(group);
    if (of == groups_.end())
        of = groups_.try_emplace(std::string(group)).first;
    auto taken = of->second.accounts.find(who);
    if (taken == of->second.accounts.end())
        taken = of->second.accounts.try_emplace(std::string(who)).first;
    taken->second.Add(now, amount);
    of->second.last = now;
    undivided_ += amount;
}

double Commons::Wait(std::string_view who, std::string_view group, double now, double amount)
{
    const double wait = all_.Behind(now) - ahead_;
    if (wait <= 0)
        return 0;
    return IsModest(who, group, now, amount) ? std::clamp(modest_.Behind(now) - ahead_, 0., wait) : wait;
}

bool Commons::TakesMuch(std::string_view who, std::string_view group, double now)
{
    Divide(now);
    const auto of = groups_.find(group);
    if (of == groups_.end())
        return false;
    const auto taken = of->second.accounts.find(who);
    return taken != of->second.accounts.end() && taken->second.At(now) > std::max(of->second.part, ordinary_);
}

std::pair<double, double> Commons::Last(std::string_view who, std::string_view group) const
{
    constexpr double never = -std::numeric_limits<double>::infinity();
    const auto of = groups_.find(group);
    if (of == groups_.end())
        return { never, never };
    const auto taken = of->second.accounts.find(who);
    return { of->second.last, taken == of->second.accounts.end() ? never : taken->second.Last() };
}

/// Finds the part of each account, and forgets those who have taken next to nothing.
void Commons::Divide(double now)
{
    constexpr double change = 0.2, smallest = 1e-5; // of time, and of what was taken
    if (std::abs(now - divided_) < change && undivided_ < change)
        return;
    divided_ = now;
    undivided_ = 0;
    std::vector<double> sums;
    double all = 0;
    for (auto& [name, group] : groups_) {
        std::erase_if(group.accounts, [&](const auto& account) { return account.second.At(now) < smallest; });
        double sum = 0;
        for (const auto& [who, taken] : group.accounts)
            sum += taken.At(now);
        sums.push_back(sum);
        all += sum;
    }
    const double part = EqualPart(sums, all / 2);
    for (auto sum = sums.begin(); auto& [name, group] : groups_) {
        std::vector<double> amounts;
        for (const auto& [who, taken] : group.accounts)
            amounts.push_back(taken.At(now));
        group.part = *sum++ > part ? EqualPart(std::move(amounts), part) : std::numeric_limits<double>::infinity();
    }
    std::erase_if(groups_, [](const auto& group) { return group.second.accounts.empty(); });
}
