#pragma once

#include "platform/data.h"

struct Base_copyActivityTower;

/// Rules of the tower that the screen and the server have in common. The rows of the floors may be in any order.
namespace TowerRules {

using Floors = std::vector<Ptr<Base_copyActivityTower>>;

/// Returns the floors that the screen shows: the group of five that contains the next fight, such as 6 to 10. If all floors are won, it is
/// the whole last part of the tower.
Floors Window(const Floors& floors, int32_t cleared);
/// Returns the highest floor that can be swept (repeated without a fight), which is the top of the last part that the player has won
/// completely, or 0.
int32_t SweepTarget(const Floors& floors, int32_t cleared);

}
