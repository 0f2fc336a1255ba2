#pragma once

#include "platform/data.h"

#include <vector>

namespace server {
class Player;
}

/// What the social features of the local server share.
namespace social {

/// A player as lists of players describe one.
json::object Brief(const server::Player& who);
/// The same for every id, without those who don't exist.
json::array Briefs(server::Player& player, const std::vector<int32_t>& uids);
/// The card of one player for another. Whoever keeps the profile to themselves shows only what everybody sees in town.
json::object CardFor(server::Player& player, const server::Player& other);

std::vector<int32_t> FriendsOf(const server::Player& player);
bool AreFriends(const server::Player& one, int32_t uid);
void MakeFriends(server::Player& one, server::Player& other);
void EndFriendship(server::Player& one, server::Player& other);

/// Returns the uids of the arena's places, the first place first.
std::vector<int32_t> ArenaPlaces(server::Player& anybody);
/// Returns when the week of the flower ranking ends, in seconds of the server's clock.
int64_t FlowerWeekEnd(const server::Player& anybody);
/// Gives a title that only the best have, until that time.
void Crown(server::Player& player, int32_t tid, int64_t until);

}
