#pragma once

#include "battle/fighter/moves/moveinfo.h"

namespace M {

/// Gives moves the skills of their fighter, so that heroes of one career can share a set. A move belongs to the skill whose `state`
/// is its name, and a chain to the skill of its first move, unless the text names a skill. Any other blow is worth what "Attack1" is.
/// From the skill come its first row of damage and its buffs, where the text names none.
void BindSkills(std::vector<Ptr<MoveInfo>>& moves, const FightRoleVo* fighter);

/// What skills and moves are matched by: all weapon skills play the move "W_Skill".
std::string GetMoveInfoState(std::string_view state);

}
