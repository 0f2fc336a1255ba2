#pragma once

#include "servers/game.h"

namespace server {

/// Returns the players with these uids, in the same order. Players whose data were lost are left out, as lists may still name them.
Players Present(Player& asking, const std::vector<int32_t>& uids);

/// Sorts players by what `amount` returns, the largest first. It is called only once for each player, as there may be hundreds.
template <class Amount>
void SortByMost(Players& players, Amount amount)
{
    using Found = decltype(amount(players.front().get()));
    std::vector<std::pair<Found, Players::value_type>> found;
    for (Player& each : players)
        found.emplace_back(amount(each), each);
    std::ranges::stable_sort(found, std::greater(), &std::pair<Found, Players::value_type>::first);
    std::ranges::transform(found, players.begin(), &std::pair<Found, Players::value_type>::second);
}

/// Returns the beginning of the last day on which the player came. The callbacks for a player's new day (see Daily) still get that of the
/// visit before.
int64_t LastVisit(const Player& player);

/// Returns the time at which lists of players say somebody was last online. It is the present time for players who are online. Residents
/// get different times within the last 30 hours.
int64_t LastSeen(const Player& player);

/// Returns all residents, those first whose level at their beginning is nearest to the player's present one.
Players ResidentsNear(Player& player);

}
