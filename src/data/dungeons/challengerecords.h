#pragma once

#include "data/base/record.h"

struct Base_copyActivity_dig;
struct Base_rewardorder_enemy;
struct Base_rewardorder_fight;

struct User_copyactivity_famous : Record<User_copyactivity_famous> {
    int32_t id = 0, uid = 0, cid = 0, num = 0;
    int32_t met = 0; // 1 after the player has fought this hero, whoever won
};

/// One day in the calendar of famous heroes, who can be challenged on certain days.
struct User_copyactivity_famous_show : Record<User_copyactivity_famous_show> {
    int32_t id = 0, zoneid = 0, days = 0, nowday = 0, cid = 0, st = 0, et = 0;
};

/// The bounty orders on offer. The texts have columns separated by "|", and orders separated by "," in each column.
struct User_rewardorder : Record<User_rewardorder> {
    int32_t id = 0, uid = 0;
    std::string formation;
    int32_t resetNum = 0;
    std::string fightData, comdatData, awardData, statusData;
};

/// The bounty orders that the player has selected for one fight.
struct User_copyactivity_reward : Record<User_copyactivity_reward> {
    /// Returns the table row of the first order, or null.
    Ptr<Base_rewardorder_fight> battlefight() const;
    /// Returns the settings of all fights, each with its number, such as "a|1,b|2".
    std::string battleDataSetting() const;
    std::string indexStr() const;
    /// Returns the enemies of all orders, such as {"1": [...], "2": [...]}. They are created at the first call.
    const json::object& enemyDataJson();
    std::string enemyDataJsonStr() { return json::serialize(enemyDataJson()); }

    int32_t id = 0, uid = 0, enemyFight = 0;
    std::vector<Ptr<Base_rewardorder_fight>> baseFightList;
    std::vector<int32_t> indexList;
    std::vector<Ptr<Base_rewardorder_enemy>> baseEnemyList;

private:
    std::optional<json::object> enemyDataJson_;
};

struct User_copyActivity_dig : Record<User_copyActivity_dig> {
    Ptr<Base_copyActivity_dig> baseData() const;

    int32_t uid = 0, copyID = 0;
    std::string type, status;
    int32_t num = 0;
    std::string award, fight;
    int32_t isBox = 0, isPass = 0, isDouble = 0, refresh = 0;
    int64_t datetime = 0;
};

struct User_relics : Record<User_relics> {
    int32_t id = 0, uid = 0;
    std::vector<std::string> relics;
    int32_t copy = 0;
};
