/*
 * Advances the hits of a move by one step: it prepares each hit, creates its volumes, delivers it
 * to targets and removes the volumes when its frames are over. ReadHits drives this, testing
 * volumes without a duration through CheckHit and the fighter's own hurt boxes through
 * StrikeTargets. A strike can end the move or destroy the attacker, so the current move is
 * compared again after strikes, and false travels up to stop the step. Counts per target are kept
 * in hitScenodeInfo.
 */
#include "battle/actors/hits/hitpass.h"

#include "battle/actors/hits/attack.h"
#include "battle/actors/hits/hitboxesscript.h"
#include "battle/actors/hits/hitrecords.h"
#include "battle/actors/hits/hittrigger.h"
#include "battle/actors/stageobject.h"
#include "battle/fighter/moves/moveinfo.h"

using M::BaseClass::GetTargetType;

namespace M::Battle {

namespace {

/// Delivers one hit to its targets. Returns false if no other hit of the move may follow in this step.
bool StrikeTargets(const BattleUtility::Striker& striker, const Ptr<MoveInfo>& move, const Ptr<Hit>& hit)
{
    BaseClass::StageObject& owner = striker.owner;
    const Attack attack { owner, move, hit, owner.transform };
    if (attack.CheckOver())
        return true;
    Touches touches(owner.world);
    // A striker without a body adds no boxes, so its targets can't be found by touch here.
    if (striker.body)
        touches.Add(*striker.body, hit->hurtBoxes);
    for (const Ref<BaseClass::TagMark>& mark : attack.Targets(touches)) {
        const Ref<BaseClass::StageObject> target = mark ? mark->owner : nullptr;
        if (!target || !attack.IsOpen(*target))
            continue;
        std::vector<glm::vec3> points = touches.TestCollision(*target, hit->hitConfirmType);
        // With the Trigger flag, no contact means no hit. Other kinds of target are chosen without
        // touching, so their points are derived from the centres of both fighters.
        if (points.empty()) {
            if (hit->getTargetType & GetTargetType::Trigger)
                continue;
            points = HitPoints(owner.centerPosition(), target->centerPosition());
        }
        // Strike may destroy the attacker; this handle allows asking for that afterwards without
        // using `owner`.
        const Keep<BaseClass::StageObject> alive = owner;
        const Landing landing = attack.Strike(*target, std::move(points));
        // Leaves before the count, so a throw does not use up one of the hits on this target.
        if (landing == Landing::Threw || !alive.Alive())
            return false;
        // The target may have been destroyed by the strike, which empties the reference.
        if (target)
            hit->hitScenodeInfo->Count(*hit, *target);
        attack.Lock(mark);
        // `playing` refers to the owner's current move, so it differs as soon as the strike has
        // started another move or ended this one.
        if (striker.playing != move)
            return false;
        if (attack.CheckOver())
            break;
    }
    return true;
}

}

// It is intended that a strike opens only links of the type HitConfirm, while blocks, parries and tests open counters, too.
void BattleUtility::OpenLinks(MoveInfo& move)
{
    using Enums::LinkType;
    for (FrameLink& link : move.frameLinks) {
        const bool hasStruck = link.linkType == LinkType::HitConfirm && move.hitConfirmOnStrike && link.onStrike;
        link.cancelable = link.IsOpen(move.currentFrame)
            && (link.linkType == LinkType::NoConditions || hasStruck || (move.hitConfirmOnBlock && link.onBlock)
                || (move.hitConfirmOnParry && link.onParry) || (move.hitConfirmOnTestTrigger && link.onTestTrigger));
        // Only ever set to true here; closing the links again does not take it back.
        if (link.cancelable)
            move.cancelable(true);
    }
}

bool BattleUtility::ReadHits(const Striker& striker, const Ptr<MoveInfo>& move)
{
    BaseClass::StageObject& owner = striker.owner;
    // Other machines still prepare the hits and close their volumes below, but create no volumes
    // and strike nobody.
    const bool isLocal = owner.isLocalControl();
    for (size_t i = 0; i < move->hits.size(); ++i) {
        const Ptr<Hit> hit = Ptr<Hit>(move, &move->hits[i]); // shares ownership of the whole move, as targets keep the hit
        if (!hit->owner)
            hit->owner = owner;
        hit->currentMoveInfo = move.get();
        // Hits without records of their own share those of the move, where entries are told apart
        // by the address of the hit.
        if (!hit->hitScenodeInfo)
            hit->hitScenodeInfo = move->hitScenodeInfo;

        const int32_t frame = move->currentFrame;
        // A hit that begins in frame 10 gets its volumes in frame 9. One that begins in frame 0
        // gets them in frame 0, as the result can't be negative.
        const bool isSoon = frame == std::max(0, hit->activeFramesBegin - 1); // the volumes are created one frame before the hit opens
        // In the early frame the volumes are created even if the conditions aren't met yet. Later
        // frames require them, and repeated calls do nothing.
        if (isLocal && (isSoon || hit->IsOpen(frame)) && (isSoon || MeetsConditions(*hit, *move)))
            CreateHitTrigger(move, *hit, owner);
        if (isLocal && hit->IsOpen(frame) && MeetsConditions(*hit, *move)) {
            for (const HitTriggerInfo& info : hit->hitTriggers) {
                // Volumes with a duration are left out because they test themselves in OnStep and
                // would otherwise strike twice in a step.
                if (info.duration <= 0 && info.hitTriggerController)
                    info.hitTriggerController->CheckHit();
                if (striker.playing != move)
                    return false;
            }
            if (!StrikeTargets(striker, move, hit))
                return false;
        }
        if (frame >= hit->activeFramesEnd)
            DestroyHitTrigger(*hit);
    }
    return true;
}

void BattleUtility::DestroyHitTrigger(Hit& hit)
{
    if (std::exchange(hit.destroyTrigger, true))
        return;
    for (HitTriggerInfo& info : hit.hitTriggers) {
        // A volume with a duration outlives the hit unless its object is inactive. The reference
        // is cleared before the object is destroyed.
        if (info.hitTriggerController && (info.duration <= 0 || !info.hitTriggerController->object->Active()))
            std::exchange(info.hitTriggerController, nullptr)->object->Destroy();
    }
    // HitTriggerController::OnStep reads this flag and removes a volume without a duration that
    // still exists.
    hit.doEnd = true;
}

void BattleUtility::DestroyHitTrigger(MoveInfo& move)
{
    for (Hit& hit : move.hits)
        DestroyHitTrigger(hit);
}

}
