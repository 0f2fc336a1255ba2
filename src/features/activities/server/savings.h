#pragma once

#include <cstdint>

namespace server {

class Player;

/// Takes pearls that will come back to the player with more. Player::Take would report them as spent, and whoever saves them again and
/// again would win all prizes for spending. Refuses if there aren't enough.
void PutAside(Player& player, int64_t pearls);

}
