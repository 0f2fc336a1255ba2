#pragma once

#include "servers/game.h"

namespace server {

/// Returns the players with these numbers, in the same order. Lists may also name somebody whose records were lost, such as with a file of
/// which a host could rescue only a part. Those are left out.
Players Present(Player& asking, const std::vector<int32_t>& uids);

/// Returns when the last day began on which the player came. While a player's new day begins, that is an earlier one.
int64_t LastVisit(const Player& player);

/// Returns the day on which the player came into the world, in days since 1970. One person may have hundreds of accounts, but few new ones
/// a day: so what all share goes to some of each day.
int64_t FirstDay(const Player& player);

}
