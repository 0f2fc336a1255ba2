#pragma once

#include "data/base/fwdrows.h"
#include "data/base/record.h"
#include "data/base/row.h"
#include "data/fights/property.h"

/// One battle mode of the challenge hall.
struct Base_exercise {
    int32_t id = 0;
    std::string name;
    int32_t sort = 0;
    std::string week, starttime, endtime, info, info2;
    int32_t show = 0;
    std::string url, jump;
    int32_t sign_red = 0;

    /// Returns all modes in the order in which the hall shows them.
    static const std::vector<Ptr<Base_exercise>>& baseList();
    /// Returns whether the player can enter the mode now. If not, `isTip` shows the reason.
    bool isOpen(bool isTip) const;
    /// Compare with the time and the weekday of the server's clock. Only the client does that: the server answers at any time.
    bool isOpenTime() const;
    bool isOpenWeek() const;
    /// Converts a weekday: Sunday is 7 instead of 0.
    static int32_t weekDay(int32_t day) { return day == 0 ? 7 : day; }
};

/// One map of the gem-digging mini-game.
struct Base_experience_dig {
    int32_t id = 0;
    std::string name, need;
    int32_t open_lv = 0;
    std::string gem_num, monster_num, boss_num, gem_award, monster_award, boss_award;
    int32_t shovel = 0, dig_cost = 0, monster_cost = 0, boss_cost = 0;
    std::string info, outAward;
};

/// One chest of the chest hunt. It gives `saward`, and with guards `monsterAward`, too. Nothing reads `small`, `middle`, `monster` and
/// `maward`.
struct Base_chest {
    int32_t id = 0;
    std::string name;
    int32_t appear = 0, small = 0, middle = 0, monster = 0, integral = 0;
    std::string saward, maward, monsterAward, fight;
};

/// Part of the settings for the chest hunt. The game doesn't use this table: the times stand in features/activities/server/chests.cpp.
struct Base_chest_per {
    int32_t id = 0;
    float time = 0;
};

/// One stage of the mask challenge.
struct Base_flourish {
    int32_t id = 0;
    std::string name, conditionInfo, battleData, enemyData;
    int32_t passTime = 0, needAction = 0;
    std::string awards, settlement, eid;

    /// The stage's enemy, or null.
    const Ptr<Base_enemy>& enemy() const;
    static Ptr<Base_enemy> getEnemyBuyID(int32_t id);

private:
    Kept<Ptr<Base_enemy>> enemy_;
};

/// The battle level settings of the mode for one player level.
struct Base_flourish_fight {
    int32_t id = 0, lv = 0, fight = 0, battleLv = 0;
    std::string battleDataSetting;
    int32_t up = 0;
};

/// One mask that the player can buy on the challenge map.
struct Base_flourish_mask {
    int32_t id = 0;
    std::string name;
    int32_t type = 0, weight = 0;
    std::string property, cost;

    const Property& GetProp() const;
    /// Returns the amount from `cost`.
    int32_t money() const;

private:
    Kept<Property> property_;
};

/// A named setting of the bounty orders, such as "FreeTimes", the number of free changes a day.
struct Base_rewardorder {
    std::string type, val, info;
};

/// One target that a bounty order can show. Nothing reads `awardRange`.
struct Base_rewardorder_enemy {
    int32_t id = 0, type = 0;
    std::string eid;
    int32_t quality = 0, num = 0;
    std::string award, awardRange;
    int32_t rate = 0;
    std::string enemyData;

    /// Returns a list with the enemy as its only entry, which is the form that battles need. The list is empty if there is no data.
    json::array enemyDataJson() const;
    std::string enemyDataJsonStr() const;
};

/// The battle of a bounty order for one player level and quality. The game doesn't read `fightFloat`.
struct Base_rewardorder_fight {
    int32_t id = 0, lv = 0, quality = 0, fight = 0;
    std::string name, conditionInfo;
    int32_t fightFloat = 0, battleLv = 0;
    std::string battleDataSetting, battleData;
    int32_t passTime = 0;

    /// Returns one of the battles at random, or an empty text if there is none.
    std::string RandomBattleData() const;
};

/// The price of one tower service. Nothing reads `pro`.
struct Base_tower {
    int32_t id = 0, name = 0, price = 0, pro = 0;

    /// Ids of rows: refilling a hero's life, reviving a hero, and riding again.
    static constexpr int32_t ID_SPAR = 1, ID_REVIVE = 2, ID_RIDE = 3;
};

/// The award for a range of places in the ranking of the tower.
struct Base_towerRanking {
    int32_t id = 0, minRank = 0, maxRank = 0, box = 0;
    std::string award, show, boxPic;
};

/// One difficulty of one team boss.
struct Base_teamboss {
    int32_t id = 0, bossid = 0, type = 0;
    std::string name;
    int32_t openlv = 0, fightAdvice = 0;
    std::string awardShow, award1, award2, award3, award4, extra_award2, extra_award3, extra_award4, mvp_award, info;
    std::string urlPic, scene, buffs;
    int32_t passTime = 0, dropMode = 0;
    std::string holdDown;
    int32_t num = 0;
    std::string battleData;
    int32_t battleLv = 0;
    std::string enemyData, battleDataSetting, killTip;
    int32_t rankType = 0;
    std::string rankTip;
};

/// One team-boss mode played with robot teammates.
struct Base_teamboss_robot {
    int32_t id = 0;
    std::string name;
    int32_t openlv = 0;
    std::string award;
    int32_t num = 0;
    std::string info, scene, urlindex;
};

/// One world boss.
struct Base_worldboss : Record<Base_worldboss> {
    int32_t id = 0, type = 0;
    std::string name, conditionInfo, award, award2, awardShow;
    int32_t passTime = 0, times = 0, invite = 0;
    std::string battleData, buffs, info, pet;
};

/// The award for the places from `start` to `end` in the ranking of a world boss.
struct Base_worldboss_award : Record<Base_worldboss_award> {
    int32_t id = 0, start = 0, end = 0;
    std::string award;
    int32_t type = 0;
};
