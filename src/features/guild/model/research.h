#pragma once

#include "data/tables/guild.h"

/// What players learn in their guild for themselves. All researches share one table of levels. Two screens raise them, with rules that
/// stand here.
namespace Research {

/// The row of a level, or null.
Ptr<Base_science_person_lv> LevelRow(int32_t lv);
/// The highest level there is.
int32_t TopLevel();

/// What keeps a research from its next level.
struct Obstacles {
    bool isTop = false; // there is no next level
    int32_t guildLv = 0; // the level that the guild has yet to reach, or 0
    bool lacksStrength = false;
    std::string lackedMoney; // "gold" or "consCoin", or empty
};
Obstacles ObstaclesAt(int32_t lv);

/// Returns the text of an effect: `info` with the amounts for "#pa#" and the shares for "#pm#".
std::string Effect(std::string info, const std::string& amounts, const std::string& shares);
/// Returns "+12 " for each amount of a level, and "+0.4%" for each share.
std::string Gains(const Base_science_person_lv& level, int32_t sort, bool isShare);

}
