#include "platform/commons.h"

#include <algorithm>
#include <cmath>
#include <ctime>
#include <limits>

namespace {

constexpr double minute = 60;

}

double ThreadTime()
{
    timespec worked {};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &worked);
    return double(worked.tv_sec) + double(worked.tv_nsec) / 1e9;
}

double Commons::Taken::At(double now) const { return seconds * std::exp(-std::abs(now - last) / minute); }

void Commons::Take(std::string_view who, double now, double seconds)
{
    Forget(now);
    due_ = std::max(due_, now) + seconds;
    auto taken = taken_.find(who);
    if (taken == taken_.end())
        taken = taken_.try_emplace(std::string(who)).first;
    taken->second = { taken->second.At(now) + seconds, now };
}

double Commons::Wait(std::string_view who, double now) const
{
    constexpr double own = minute / 100; // what anybody may take without having to wait
    const auto taken = taken_.find(who);
    return taken == taken_.end() || taken->second.At(now) < own ? 0 : std::max(0., due_ - now - ahead_);
}

double Commons::Last(std::string_view who) const
{
    const auto taken = taken_.find(who);
    return taken == taken_.end() ? -std::numeric_limits<double>::infinity() : taken->second.last;
}

/// Removes, once a minute, the entries of users who have taken next to nothing lately.
void Commons::Forget(double now)
{
    constexpr double nothing = 1e-5;
    if (std::abs(now - forgotten_) < minute)
        return;
    forgotten_ = now;
    std::erase_if(taken_, [now](const auto& each) { return each.second.At(now) < nothing; });
}
