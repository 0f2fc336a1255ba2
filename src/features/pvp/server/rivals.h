#pragma once

#include "servers/game.h"

/// Whom the server sends when nobody else looks for a match.
namespace rivals {

/// Returns the card of one of the five residents whose level is nearest to the player's, but none of those whom the wish calls "known". It
/// doesn't name the power of all that the resident has: what counts in a match is that of each hero.
json::object Nearest(server::Player& player, const json::object& params);
/// Sends residents of about the player's level into a room in which players wait for more.
void Join(server::Player& player, const std::string& room, size_t count);

}
