#pragma once

#include "core/datetime.h"

#include <cstdint>

namespace server {

class Player;

/// Returns the date on the server's wall.
DateTime Date(const Player& player);
/// The same as a number, such as 20261226. Sign-ins are dated so.
int32_t DateNumber(const Player& player);

/// Activities for newcomers run for a season, which begins with the account and then again and again, so that none is missed.
constexpr int32_t seasonDays = 28;
/// Returns the number of the player's day: 1 when the account was made.
int32_t DayOf(Player& player);
/// Returns the last day of the season.
int32_t LastDayOf(Player& player);
/// Returns when the season ends, in seconds of the server's clock.
int64_t SeasonEnd(Player& player);
/// Returns true once in each season.
bool HasSeasonBegun(Player& player, const char* feature);

}
