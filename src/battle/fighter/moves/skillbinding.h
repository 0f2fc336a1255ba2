#pragma once

#include "battle/fighter/moves/moveinfo.h"

namespace M {

/// Connects moves with the skills of their fighter, so that all heroes of a career can share a set of moves. If the content text names no
/// skill, a move gets the skill whose `state` is the move's name; in a chain, the skill of an earlier move; other attacks get that of
/// "Attack1". Missing damage ids and buffs are also taken from the skill.
void BindSkills(std::vector<Ptr<MoveInfo>>& moves, const FightRoleVo* fighter);

/// Returns the name of the move that plays a skill with this `state`. All weapon skills play the move "W_Skill".
std::string GetMoveInfoState(std::string_view state);

}
