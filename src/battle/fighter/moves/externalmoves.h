#pragma once

#include "battle/fighter/moves/moveinfo.h"

namespace M::Battle::BattleUtility {

/// Gives a fighter the move that its weapon brings, and whatever that move leads to, in one stance. `skillName` is the move's name in
/// the content texts. Nothing happens when they know no such move.
void ChangeExternalMoves(CharacterInfo& info, Enums::CombatStances stance, const std::string& skillId, const std::string& skillName);
/// The same for moves at hand. One whose name the stance knows takes that one's place.
void ChangeExternalMoves(CharacterInfo& info, Enums::CombatStances stance, const std::vector<MoveInfo>& newMoves);

}
