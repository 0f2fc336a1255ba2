#pragma once

namespace server {
class Player;
}

/// Whom the server sends when nobody else looks for a match.
namespace rivals {

/// One of the five residents whose level is nearest to the player's.
server::Player& Nearest(server::Player& player);

}
