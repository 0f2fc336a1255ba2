#pragma once

#include "platform/data.h"

struct Base_copyActivityTower;

/// Rules of the tower that the screen and the server have in common. The rows of the floors may be in any order.
namespace TowerRules {

using Floors = std::vector<Ptr<Base_copyActivityTower>>;

/// Returns the floors that the screen shows: five around the next fight, or the whole last part if all floors are won.
Floors Window(const Floors& floors, int32_t cleared);
/// Returns the highest floor that can be swept (repeated without a fight), which is the top of the last part that the player has won
/// completely, or 0.
int32_t SweepTarget(const Floors& floors, int32_t cleared);

}
