#pragma once

#include "core/datetime.h"

#include <cstdint>

namespace server {

class Player;

/// Returns the date and time of the server.
DateTime Date(const Player& player);
/// Returns the date as a number, such as 20261226. The records of sign-ins contain dates in this form.
int32_t DateNumber(const Player& player);

/// Activities for new players run for a season of 28 days. The first one begins when the account is made, and each is followed by another,
/// so that nobody misses an activity.
constexpr int32_t seasonDays = 28;
/// Returns how many days the player's account exists; 1 on the first day.
int32_t DayOf(Player& player);
/// Returns the number, as from DayOf, of the last day of the current season.
int32_t LastDayOf(Player& player);
/// Returns the server time, in seconds, at which the season ends.
int64_t SeasonEnd(Player& player);
/// Returns true at the first call in each season for this feature.
bool HasSeasonBegun(Player& player, const char* feature);

}
