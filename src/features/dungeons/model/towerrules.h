#pragma once

#include "platform/data.h"

struct Base_copyActivityTower;

/// The tower's rules that the screen and the server share. Floors come from the table, in any order.
namespace TowerRules {

using Floors = std::vector<Ptr<Base_copyActivityTower>>;

/// The floors around the next fight: always five, or the whole part at the top once everything was won.
Floors Window(const Floors& floors, int32_t cleared);
/// The floor up to which one can sweep: the top of the last part that was cleared whole. 0: there is none yet.
int32_t SweepTarget(const Floors& floors, int32_t cleared);

}
