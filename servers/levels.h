#pragma once

#include <cstdint>

namespace server {

class Player;

/// Adds experience, and raises the player's level as far as it reaches. The main roles get the same level, and each new level brings
/// stamina.
void GainExperience(Player& player, int64_t gained);
/// Whether all heroes that the player trains have reached the highest level. Then no task may ask for raising another one.
bool HasRaisedAllHeroes(Player& player);

}
