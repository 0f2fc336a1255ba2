#pragma once

#include "data/base/record.h"
#include "data/base/row.h"

/// One plan, which is an activity that the server runs for some time.
struct Base_plan : Record<Base_plan> {
    int32_t id = 0;
    std::string name, property, prize;
    int32_t o = 0, type = 0;
    std::string time_s, time_e;
    int32_t notime = 0;
    std::string info;
    int32_t status = 0, pic = 0, btn = 0, red = 0;

    /// Returns whether the time is after the plan's start and before its end.
    bool IsOpen() const;
    int32_t GetPlanType() const { return type; }
};

/// An offer in the shop of a plan.
struct Base_planShop : Record<Base_planShop> {
    int32_t id = 0;
    std::string content;
    int32_t type = 0, step = 0, cur = 0, max = 0;
    std::string awards;
    int32_t originalPrice = 0, curPrice = 0, vip = 0;
};

/// A prize in a plan in which players buy shares of prizes.
struct Base_planSnatch {
    int32_t id = 0;
    std::string award;
    int32_t price = 0, max = 0, vip = 0;

    Base_planSnatch() = default;
    /// Reads a line such as "5#i_100:2#300#10#0": id, award, price, greatest number of shares, and the lowest VIP level.
    explicit Base_planSnatch(std::string_view line);
};

/// The price of a bet at the betting wheel; `num` is the number of the bet.
struct Base_plan_betting : Record<Base_plan_betting> {
    int32_t num = 0, cost = 0;
};

/// One egg of the egg game.
struct Base_plan_egg : Record<Base_plan_egg> {
    int32_t id = 0, days = 0, quality = 0, type = 0;
    std::string award1, award2, cost1, cost2;
    int32_t pid = 0;
};

/// One item of the egg game.
struct Base_plan_egg_item {
    int32_t id = 0;
    std::string name;
    int32_t type = 0, quality = 0;
    std::string info, price, source, urlPic;
};

/// What the throw with the number `num` costs and gives in a treasure plan, in pearls.
struct Base_plan_treasure {
    int32_t num = 0, cost = 0, obtain = 0;
};

/// The points that the snatch event gives when a count reaches a threshold.
struct Base_point_exchange {
    int32_t id = 0, type = 0, num = 0, exchange = 0;
};
