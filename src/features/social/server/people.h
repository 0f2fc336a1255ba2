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

bool AreFriends(server::Player& one, int32_t uid);
void MakeFriends(server::Player& one, server::Player& other);
void EndFriendship(server::Player& one, server::Player& other);

}
