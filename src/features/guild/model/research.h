#pragma once

#include "data/guild/rows.h"

/// The personal researches: bonuses that a player learns in the guild. All of them share one table of levels. Two screens use these rules.
namespace Research {

/// Returns the row of a level, or null.
Ptr<Base_science_person_lv> LevelRow(int32_t lv);
/// Returns the highest level.
int32_t TopLevel();

/// The reasons why a research can't be raised to its next level.
struct Obstacles {
    bool isTop = false; // the research has the highest level
    int32_t guildLv = 0; // the level that the guild needs first, or 0 if it is high enough
    bool lacksStrength = false;
    std::string lackedMoney; // "gold" or "consCoin", or empty
};
/// Returns what keeps the player from learning the level after `lv`: the guild's level, strength or money.
Obstacles ObstaclesAt(int32_t lv);

/// Returns the description of an effect: in `info`, "#pa#" is replaced by the amounts and "#pm#" by the percentages.
std::string Effect(std::string info, const std::string& amounts, const std::string& shares);
/// Returns what a research gives at a level, as text: "+12 " for each amount, or "+0.4%" for each percentage if `isShare`. `sort` is the
/// number of the research (Base_science_person::sort).
std::string Gains(const Base_science_person_lv& level, int32_t sort, bool isShare);

}
