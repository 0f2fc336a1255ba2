#pragma once

#include <cstdint>

/// How often players can fight in a day, without the fights that they buy. The server refuses more, and sends the same numbers for the
/// screens.
namespace FightsOfADay {

inline constexpr int32_t WorldBoss = 3, FamousHero = 2, Arena = 5, HighLadder = 10, Ranked = 10;
inline constexpr int32_t TeamBoss = 3; // against each; also in the tables base_teamboss (num) and base_teamboss_robot (info)
inline constexpr int32_t Campaign = 5; // tickets, which stay until they are used

}
