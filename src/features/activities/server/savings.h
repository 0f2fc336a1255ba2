#pragma once

#include <cstdint>

namespace server {

class Player;

/// Takes pearls for a deposit, which the player will get back with interest. Throws a Refusal if there aren't enough. Player::Take isn't
/// used, because it counts the pearls as spent: repeated deposits would win all prizes for spending.
void PutAside(Player& player, int64_t pearls);

}
