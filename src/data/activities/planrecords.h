#pragma once

#include "data/base/record.h"

struct Base_planShop;
struct Base_plan_egg_item;

// Plans are activities that the server switches on for some time. `pid` is the id of the plan.

/// The player's progress in a plan, and the rewards for it.
struct User_plan : Record<User_plan> {
    int32_t id = 0, uid = 0, pid = 0;
    std::vector<std::string> gets; // one entry for each level of the reward
    int32_t sum = 0, ET = 0;
    std::string typeName, sumNote, property, info;
};

/// The player's rounds at the betting wheel.
struct User_planBetting : Record<User_planBetting> {
    /// Returns how many cells the player has bet on in this round.
    int32_t areaOld() const { return static_cast<int32_t>(area.size()); }

    int32_t id = 0, uid = 0, pid = 0;
    std::vector<std::string> award; // one entry for each cell, such as "award|...|quality"
    std::vector<std::string> area; // cells that the player has bet on in this round
    int32_t rounds = 0, free = 0, num = 0;
};

struct User_planShop : Record<User_planShop> {
    /// Finds the table row for `aid`. Must be called again after `aid` has changed.
    void SetBaseData();

    int32_t pid = 0, id = 0, uid = 0, aid = 0, cur = 0; // `cur` counts how often the player has bought it
    Ptr<Base_planShop> baseData;
};

/// A prize of which players buy shares. One of them then wins it.
struct User_Plan_Snatch : Record<User_Plan_Snatch> {
    int32_t zoneid = 0, pid = 0, snid = 0, period = 0, num = 0;
    std::string buyUids;
};

/// The winner of such a prize.
struct User_planSnatchLog : Record<User_planSnatchLog> {
    int32_t zoneid = 0, id = 0, pid = 0, uid = 0;
    std::string name;
    int32_t period = 0, snid = 0, num = 0;
    std::string content;
    bool isOpen = false, isGet = false;
};

struct User_snatch : Record<User_snatch> {
    int32_t zoneid = 0, id = 0, uid = 0, today_times = 0, total_times = 0, datetime = 0;
};

struct User_planTreasure : Record<User_planTreasure> {
    int32_t id = 0, uid = 0, num = 0, ET = 0, pid = 0;
    int32_t ETNow = 0; // seconds left; the port updates them every second
};

struct User_planTreasureLog : Record<User_planTreasureLog> {
    int32_t id = 0, pid = 0, uid = 0;
    std::string name;
    int32_t time = 0;
    std::string content;
};

/// How often the player has used one offer of an exchange, and whether the offer has a red dot.
struct User_plan_ExchangeData {
    int32_t pid = 0, uid = 0, id = 0, num = 0, status = 0; // `id` is the index of the offer
};

struct User_plan_Exchange : Record<User_plan_Exchange> {
    void Update(const json::object& row);
    Ptr<User_plan_ExchangeData> GetUserPlanExchangeData(int32_t index) const;

    int32_t pid = 0, uid = 0;
    std::string getnum, status; // one entry for each offer
    std::vector<Ptr<User_plan_ExchangeData>> listUsers;
};

struct User_plan_egg : Record<User_plan_egg> {
    int32_t id = 0, zoneid = 0, pid = 0, days = 0, uid = 0, ET = 0, num = 0;
};

struct User_plan_egg_item : Record<User_plan_egg_item> {
    Ptr<Base_plan_egg_item> BaseData() const;

    int32_t id = 0, zoneid = 0, pid = 0, uid = 0, eid = 0, num = 0;
};

struct User_wheel_log : Record<User_wheel_log> {
    int32_t id = 0, pid = 0, uid = 0;
    std::string name;
    int32_t type = 0, time = 0;
    std::string content;
};
