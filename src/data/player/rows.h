#pragma once

#include "data/base/row.h"

#include <map>

/// One level of the experience table. Nothing reads `maxAction`: the most stamina is `actionMax` in player/server/settings.cpp.
struct Base_exp {
    int32_t id = 0, lv = 0, exp = 0, exp2 = 0, pexp = 0, pexp2 = 0, addAction = 0, maxAction = 0, addExp = 0;
    std::string cost;

    /// Returns what a hero's next level costs, for each career; "0" means that it is free.
    const std::map<int32_t, std::string>& Cost() const;

private:
    Kept<std::map<int32_t, std::string>> cost_;
};

/// One VIP level and what it grants. base_vip_power tells players most of these rights. Nothing reads `addRingT`, `raidsMaxNum`, `headoff`,
/// `touch`, `buyHeadOff`, `pigClean`, `raidsMonster`, `thumbs` and `openlimit`. Players can buy skill points (`skillTimes`) only from VIP 2
/// on (TipBuySkillDialog), whatever the lower levels have here.
///
/// The table base_lv_limit has the same columns for the player's levels, but only its `buyPhyT` is read: whether a player without stamina
/// is led to the window that sells some.
struct Base_vip {
    int32_t id = 0, lv = 0, needspar = 0, goldenTotal = 0, buyPhyT = 0, addRingT = 0, resetEliteT = 0;
    int32_t generalstore_times = 0, shopTimes = 0, guildTimes = 0, raidsMaxNum = 0, friendLimit = 0, signNum = 0;
    int32_t flowerNum = 0, flowerNum9 = 0, skillTimes = 0, wh_restTimes = 0, tower_hpnum = 0, tower_revivalnum = 0;
    int32_t melting_num = 0, ladder_num = 0, team_num = 0, wanted_num = 0, compete_num = 0, headoff = 0, highLv = 0;
    int32_t conNum = 0, touch = 0, buyHeadOff = 0, pigClean = 0, chestTime = 0, skillMaxTime = 0, crapsNum = 0;
    int32_t manitoNum = 0;
    std::string raidsMonster;
    int32_t soulSP = 0, soulMax = 0, thumbs = 0, goldBoxOpen = 0, openlimit = 0, dramaMisNum = 0;
};

/// The gift and description of one VIP level.
struct Base_vip_power {
    int32_t id = 0, lv = 0;
    std::string info, award, award2, gift, origprice, price;
};

/// One step of the price ladder of a kind of repeatable purchase.
struct Base_cost_get {
    int32_t id = 0, type = 0, num = 0, cost = 0, get = 0, getpercent = 0;

    /// The values of `type`: what is bought. The prices of `Stamina` are also those of some missed awards (BuyBackPrice), and the prices of
    /// `DiscRefreshes` those for forgetting a hero's awakened skills. `Bounties` and `Masks` replace what is offered there.
    /// GameConfig::SKILL_BUY_COST repeats the prices of `SkillPoints` for the page of the main role's skills.
    static constexpr int32_t Stamina = 1, SkillPoints = 3, StageTries = 4, DiscRefreshes = 5, TeamBossFights = 6, Bounties = 13, Masks = 14,
                             ArenaFights = 15;

    /// Returns the step for the next purchase after `currResetNum` of them, or null.
    static Ptr<Base_cost_get> GetBase(int32_t type, int32_t currResetNum);
};

/// One story film.
struct Base_plot {
    int32_t id = 0;
    std::string name;
};

/// One named game constant. `info` also says which ones have no effect.
struct Base_game_data {
    int32_t id = 0;
    std::string name, keyValue, data, dataFormat, info;
};

/// The names of one attribute. The game doesn't use this table: the names stand in data/fights/propertytexts.cpp.
struct Base_property_info {
    int32_t id = 0;
    std::string key, shortName, longName;
    int32_t isPercent = 0;
};

/// The one-column result of a counting query.
struct Base_count {
    int32_t count = 0;
};

/// A prize with a ratio and a maximum. The game doesn't use this table.
struct base_corner {
    int32_t id = 0;
    std::string name, prizes, ratio;
    int32_t max = 0;
};

/// A part of the farm with the level at which it opens and its price. The game doesn't use this table.
struct Base_farm {
    int32_t id = 0, openLv = 0;
    std::string money;
};
