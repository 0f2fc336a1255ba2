#pragma once

#include "battle/actors/hits/hit.h"
#include "battle/fighter/moves/moveinfo.h"

namespace M {

class HitBoxesScript;

namespace Battle::BattleUtility {

/// Whether a hit or shot may come now. Some wait until their move has struck, or was blocked, parried or tested.
template <class Record>
bool MeetsConditions(const Record& record, const MoveInfo& move)
{
    return !record.useConditions || (move.hitConfirmOnStrike && record.onStrike) || (move.hitConfirmOnBlock && record.onBlock)
        || (move.hitConfirmOnParry && record.onParry) || (move.hitConfirmOnTestTrigger && record.onTestTrigger);
}
/// Opens and closes the ways that lead from the move's present frame to others.
void OpenLinks(MoveInfo& move);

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
/// Removes the volumes that a hit has placed, except those with a duration of their own.
void DestroyHitTrigger(Hit& hit);
void DestroyHitTrigger(MoveInfo& move);

}

}
