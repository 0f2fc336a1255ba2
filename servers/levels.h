#pragma once

#include "platform/ref.h"

#include <cstdint>

struct Base_vip;

namespace server {

class Player;

/// Returns the row of the player's VIP level, which says how often a day something is allowed, or null.
Ptr<Base_vip> RightsOf(const Player& player);
/// Adds experience, and raises the player's level as far as it reaches. The main roles get the same level, and each new level brings
/// stamina.
void GainExperience(Player& player, int64_t gained);
/// Whether all heroes that the player trains have reached the highest level. Then no task may ask for raising another one.
bool HasRaisedAllHeroes(Player& player);

}
