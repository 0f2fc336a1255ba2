#pragma once

#include "platform/data.h"

#include <vector>

namespace server {
class Player;
}

/// Functions that several social features of the local server have in common.
namespace social {

/// Returns the data of a player for a list of players.
json::object Brief(const server::Player& who);
/// Returns the data of the players with these ids for a list of players. Ids of players who don't exist are skipped.
json::array Briefs(server::Player& player, const std::vector<int32_t>& uids);
/// Returns the data with which the client shows `other` to `player`. The main hero comes first, or `firstHero`. If `other` has hidden the
/// profile, the data contains only what is visible in town, except for players in the same battle.
json::object CardFor(server::Player& player, const server::Player& other, int64_t firstHero = 0);

std::vector<int32_t> FriendsOf(const server::Player& player);
bool AreFriends(const server::Player& one, int32_t uid);
void MakeFriends(server::Player& one, server::Player& other);
void EndFriendship(server::Player& one, server::Player& other);

/// Returns the ids of the players in the arena, with the first place first.
std::vector<int32_t> ArenaPlaces(server::Player& anybody);
/// Returns when the week of the flower ranking ends, in seconds of the server's clock.
int64_t FlowerWeekEnd(const server::Player& anybody);
/// Gives a player a title that only the best players have. It expires at `until`.
void Crown(server::Player& player, int32_t tid, int64_t until);

}
