#pragma once

#include "battle/fighter/moves/moveinfo.h"

namespace M::Battle::BattleUtility {

/// Adds the move of a skill that comes from a weapon or a master, and all moves that it leads to, to one stance. `skillName` is the name of
/// the move in the content texts. Does nothing if there is no such move.
void ChangeExternalMoves(CharacterInfo& info, Enums::CombatStances stance, const std::string& skillId, const std::string& skillName);
/// Adds the given moves, and all those that they name, to one stance. A given move replaces an existing one with the same name.
void ChangeExternalMoves(CharacterInfo& info, Enums::CombatStances stance, const std::vector<MoveInfo>& newMoves);

}
