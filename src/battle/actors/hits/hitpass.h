#pragma once

#include "battle/actors/hits/hit.h"

namespace M {

class HitBoxesScript;

namespace Battle::BattleUtility {

/// Who plays a move that strikes: a fighter or a trap.
struct Striker {
    BaseClass::StageObject& owner;
    const HitBoxesScript* body = nullptr;
    const Ptr<MoveInfo>& playing; // changes when a blow ends the move
};
/// Lets the hits of a move strike, for one step. False when that ended the step: a throw, or the attacker's own end.
bool ReadHits(const Striker& striker, const Ptr<MoveInfo>& move);

/// The volumes that a hit places in the scene. Once in each play of its move.
void CreateHitTrigger(const Ptr<MoveInfo>& move, Hit& hit, BaseClass::StageObject& owner);
/// Those with a time of their own go on.
void DestroyHitTrigger(Hit& hit);
void DestroyHitTrigger(MoveInfo& move);

}

}
