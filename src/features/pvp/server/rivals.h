#pragma once

#include "servers/game.h"

/// Whom the server sends when nobody else looks for a match.
namespace rivals {

/// One of the five residents whose level is nearest to the player's, but none of those whom the wish calls "known".
server::Player& Nearest(server::Player& player, const json::object& params);

}
