#pragma once

#include "platform/data.h"

#include <optional>
#include <string>

struct Base_plan;

/// One throw of pearls into the basin, which gives more back.
struct TreasureThrow {
    // num: the number of the throw, counted from 1; cost, obtain: the pearls that it takes and gives back
    int32_t num = 0, cost = 0, obtain = 0;
};

/// The pearl basin, into which players throw pearls to get more back. It belongs to the activity hall or to a plan; the rules are the same,
/// but requests, tables and records differ.
class Treasure {
public:
    /// The plan id that requests use for the basin of the activity hall.
    static constexpr int32_t HallPlan = 74;

    /// Without a plan, this is the basin of the activity hall.
    explicit Treasure(Ptr<Base_plan> plan = {});

    bool IsPlan() const { return bool(plan_); }
    int32_t Pid() const;
    /// Returns how often the player has thrown, or nothing if the player has no record.
    std::optional<int32_t> Thrown() const;
    /// Returns how many throws each player has.
    int32_t Most() const;
    /// Returns the player's next throw, or nothing if all have been used.
    std::optional<TreasureThrow> Next() const;
    /// Returns the seconds until the basin closes. It is closed if the result is below 0.
    int32_t TimeLeft() const;
    /// Returns a sentence about the latest throw of any player, or an empty text.
    std::string LatestText() const;

    const char* ThrowRequest() const { return plan_ ? "Plan.Add" : "Activity_treasure.Add"; }
    json::object ThrowParameters() const;

private:
    template <class Use> void ForEachThrow(Use use) const;

    Ptr<Base_plan> plan_;
};
