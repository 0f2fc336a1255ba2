#pragma once

#include <cstdint>

namespace server {

class Player;

/// Raises the player's level as far as the experience reaches. The main roles rise along, and each level brings stamina.
void GainExperience(Player& player, int64_t gained);
/// Whether all heroes whom the player raises have reached the highest level, so that no task may ask for another one.
bool HasRaisedAllHeroes(Player& player);

}
