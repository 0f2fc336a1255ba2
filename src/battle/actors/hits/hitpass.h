#pragma once

#include "battle/actors/hits/hit.h"

namespace M {

class ControlsScript;
class HitBoxesScript;

namespace Battle::BattleUtility {

/// Lets the hits of a fighter's move strike, for one step. False when that ended the step: a throw, or the attacker's own end.
bool ReadHits(ControlsScript& controls, const Ptr<MoveInfo>& move);

/// The volumes that a hit places in the scene. Once in each play of its move.
void CreateHitTrigger(const Ptr<MoveInfo>& move, Hit& hit, BaseClass::StageObject& owner);
/// Those with a time of their own go on.
void DestroyHitTrigger(Hit& hit);
void DestroyHitTrigger(MoveInfo& move);

}

}
