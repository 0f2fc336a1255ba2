#pragma once

#include "servers/game.h"

/// Opponents whom the server chooses when no other player searches for a match.
namespace rivals {

/// Returns the data of one of the five residents (simulated players) whose level is nearest to the player's. Leaves out those whom the
/// request lists as "known". The data doesn't contain the power of all the resident's heroes, since only those who fight count.
json::object Nearest(server::Player& player, const json::object& params);
/// Sends residents of about the player's level into a room that waits for more players.
void Join(server::Player& player, const std::string& room, size_t count);

}
