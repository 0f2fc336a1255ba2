#pragma once

#include "battle/fighter/moves/moveinfo.h"

namespace M {

/// Moves belong to the skills of their fighter that name them in `state`, and what follows from such a move belongs to the same skill.
/// Moves that name a skill themselves keep it. Null for fighters without skills.
void BindSkills(const std::vector<Ptr<MoveInfo>>& moves, const FightRoleVo* fighter);

}
