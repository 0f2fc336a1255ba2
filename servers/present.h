#pragma once

#include "servers/game.h"

namespace server {

/// Returns the players with these numbers, in the same order. Lists may also name somebody whose records were lost, such as with a file of
/// which a host could rescue only a part. Those are left out.
Players Present(Player& asking, const std::vector<int32_t>& uids);

/// Puts those first who have the most. There may be hundreds, so `amount` is asked only once for each.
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

/// Returns the beginning of the last day on which the player came. The callbacks for a player's new day still get the visit before.
int64_t LastVisit(const Player& player);

/// Returns since when lists of players show somebody as away; now for who is here. Residents were here a while ago, each at another time.
int64_t LastSeen(const Player& player);

/// The residents, those first whose level is nearest to the player's.
Players ResidentsNear(Player& player);

}
