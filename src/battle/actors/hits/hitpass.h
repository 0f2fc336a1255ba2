#pragma once

#include "battle/actors/hits/hit.h"
#include "battle/fighter/moves/moveinfo.h"

namespace M {

class HitBoxesScript;

namespace Battle::BattleUtility {

/// Whether a hit or shot may be delivered now. Some only follow after their move has struck, or was blocked, parried or tested.
template <class Record>
bool MeetsConditions(const Record& record, const MoveInfo& move)
{
    return !record.useConditions || (move.hitConfirmOnStrike && record.onStrike) || (move.hitConfirmOnBlock && record.onBlock)
        || (move.hitConfirmOnParry && record.onParry) || (move.hitConfirmOnTestTrigger && record.onTestTrigger);
}
/// Updates which links to other moves are open in the move's present frame.
void OpenLinks(MoveInfo& move);

/// The fighter or trap that plays a move with hits.
struct Striker {
    BaseClass::StageObject& owner;
    const HitBoxesScript* body = nullptr;
    const Ptr<MoveInfo>& playing; // refers to the owner's current move, which changes when a blow ends the move
};
/// Delivers the hits of a move for one step. Returns false if the caller must not continue this step, because a throw began, the move ended
/// or the attacker died.
bool ReadHits(const Striker& striker, const Ptr<MoveInfo>& move);

/// Creates the volumes that a hit places in the scene. Does so only once in each play of its move.
void CreateHitTrigger(const Ptr<MoveInfo>& move, Hit& hit, BaseClass::StageObject& owner);
/// Removes the volumes that a hit has placed in the scene, except those with a duration of their own.
void DestroyHitTrigger(Hit& hit);
void DestroyHitTrigger(MoveInfo& move);

}

}
