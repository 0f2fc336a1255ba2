#include "platform/budget.h"

#include <algorithm>
#include <cmath>

namespace {

struct Allowance {
    double most, aSecond; // what can be used at once, and how much of it is restored each second
};
constexpr double minute = 60, day = 86'400;

struct Row {
    Allowance login, strangers;
};
/// One row for each Cost: the allowance of each login, and the shared one of all users without a login. The latter is empty where only
/// logged-in users can cause the cost.
constexpr std::array<Row, Budget::Costs> allowances { {
    { { 1000, 200 }, { 1000, 200 } }, // Cost::Messages
    { { 128 << 10, 16 << 10 }, { 4 << 20, 1 << 20 } }, // Cost::Bytes; each byte is forwarded to all others in the room
    { { 10, 2 }, {} }, // Cost::Joins
    { { 20, 1 }, {} }, // Cost::Lines
    { { 1, 0.1 }, {} }, // Cost::Questions
    { { 3, 1 / minute }, { 10, 5 / minute } }, // Cost::Codes
    { { 20, 20 / day }, {} }, // Cost::Guesses
} };

Allowance Of(std::string_view who, Budget::Cost cost)
{
    return who == Budget::strangers ? allowances[cost].strangers : allowances[cost].login;
}

}

/// Returns how much of the allowance is left at the time `now`. `now` may lie before the last payment, because a machine's clock can be put
/// back.
double Budget::Left(std::string_view who, Cost cost, const Purse& purse, double now)
{
    const Allowance allowance = Of(who, cost);
    return std::min(allowance.most, purse.left + std::abs(now - purse.since) * allowance.aSecond);
}

/// Returns the purse for this cost, with the allowance that was restored since the last payment.
Budget::Purse& Budget::Open(std::string_view who, Cost cost, double now)
{
    Forget(now);
    auto found = purses_.find(who);
    if (found == purses_.end())
        found = purses_.try_emplace(std::string(who)).first;
    Purse& purse = found->second[cost];
    return purse = { Left(who, cost, purse, now), now };
}

bool Budget::Pay(std::string_view who, Cost cost, double now, double amount)
{
    if (who == host) // battle servers have no limits
        return true;
    Purse& purse = Open(who, cost, now);
    if (purse.left < amount)
        return false;
    purse.left -= amount;
    return true;
}

void Budget::Charge(std::string_view who, Cost cost, double now, double amount) { Open(who, cost, now).left -= amount; }

double Budget::Wait(std::string_view who, Cost cost, double now, double amount) const
{
    if (who == host) // battle servers have no limits
        return 0;
    const auto found = purses_.find(who);
    const double left = Left(who, cost, found == purses_.end() ? Purse() : found->second[cost], now);
    return std::max(0., (amount - left) / Of(who, cost).aSecond);
}

/// Removes the purses of those whose allowances are all full again, because a missing purse counts as full.
void Budget::Forget(double now)
{
    if (std::abs(now - forgotten_) < minute)
        return;
    forgotten_ = now;
    std::erase_if(purses_, [&](const auto& entry) {
        const auto& [who, purses] = entry;
        for (size_t cost = 0; cost < Costs; ++cost) {
            if (Left(who, Cost(cost), purses[cost], now) < Of(who, Cost(cost)).most)
                return false;
        }
        return true;
    });
}
