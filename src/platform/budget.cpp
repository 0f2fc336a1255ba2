#include "platform/budget.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {

struct Allowance {
    double most, aSecond; // at once, and how much comes back
};
constexpr double minute = 60, hour = 3600, day = 24 * hour;

struct Row {
    Allowance login, strangers;
};
/// In the order of the costs. Some are counted for each account, and none for strangers.
constexpr std::array<Row, 10> allowances { {
    { { 4, 0.5 }, { 4, 0.5 } }, // work
    { { 300, 60 }, { 2000, 2000 } }, // requests
    { { 1000, 200 }, { 1000, 200 } }, // messages
    { { 320 << 10, 64 << 10 }, { 4 << 20, 1 << 20 } }, // bytes
    { { 10, 2 }, {} }, // joins
    { { 20, 1 }, {} }, // lines
    { { 1, 0.1 }, {} }, // questions
    { { 3, 1 / minute }, { 10, 5 / minute } }, // codes
    { { 20, 20 / day }, {} }, // guesses
    { { 3, 3 / hour }, { 60, 60 / hour } }, // accounts
} };

Allowance Of(std::string_view who, Budget::Cost cost)
{
    return Budget::AreStrangers(who) ? allowances[cost].strangers : allowances[cost].login;
}

}

double Budget::Left(std::string_view who, Cost cost, double now) const
{
    const Allowance allowance = Of(who, cost);
    const auto purse = purses_.find(std::pair(std::string(who), cost));
    if (purse == purses_.end())
        return allowance.most;
    // Clocks of worlds can be put forward, and those of machines back.
    return std::min(allowance.most, purse->second.left + std::abs(now - purse->second.since) * allowance.aSecond);
}

bool Budget::Pay(std::string_view who, Cost cost, double now, double amount)
{
    if (who == host)
        return true;
    if (Left(who, cost, now) < amount)
        return false;
    Charge(who, cost, now, amount);
    return true;
}

void Budget::Charge(std::string_view who, Cost cost, double now, double amount)
{
    Forget(now);
    const double left = Left(who, cost, now) - amount;
    purses_[{ std::string(who), cost }] = { left, now };
}

double Budget::Wait(std::string_view who, Cost cost, double now, double amount) const
{
    return who == host ? 0 : std::max(0., (amount - Left(who, cost, now)) / Of(who, cost).aSecond);
}

/// Drops purses that are full again, as a missing one counts as full.
void Budget::Forget(double now)
{
    if (std::abs(now - forgotten_) < minute)
        return;
    forgotten_ = now;
    std::erase_if(purses_, [&](const auto& purse) {
        const auto& [who, cost] = purse.first;
        return Left(who, cost, now) >= Of(who, cost).most;
    });
}
