#pragma once

#include "platform/data.h"

#include <optional>
#include <string>

struct Base_plan;

/// One throw of pearls into the basin, which gives more back.
struct TreasureThrow {
    int32_t num = 0, cost = 0, obtain = 0;
};

/// The pearl basin, in the activity hall or in a plan. Both have the same rules, but their own requests, tables and records.
class Treasure {
public:
    /// The number under which the server knows the basin of the hall.
    static constexpr int32_t HallPlan = 74;

    /// Without a plan it is that of the hall.
    explicit Treasure(Ptr<Base_plan> plan = {});

    bool IsPlan() const { return bool(plan_); }
    int32_t Pid() const;
    /// Returns how often the player has thrown, or nothing if the player has no record.
    std::optional<int32_t> Thrown() const;
    /// Returns how many throws there are.
    int32_t Most() const;
    std::optional<TreasureThrow> Next() const;
    /// Seconds until it ends; below 0 it is over.
    int32_t TimeLeft() const;
    /// Returns who threw last and got what, or an empty text.
    std::string LatestText() const;

    const char* ThrowRequest() const { return plan_ ? "Plan.Add" : "Activity_treasure.Add"; }
    json::object ThrowParameters() const;

private:
    template <class Use> void ForEachThrow(Use use) const;

    Ptr<Base_plan> plan_;
};
