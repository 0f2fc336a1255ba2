/*
 * Creates the volumes of a hit in the scene and lets them strike what they touch. CreateHitTrigger
 * places each volume and hands it move, hit and owner through Begin, which must come before the
 * first check. From then on OnStep runs the delay and the duration, and CheckHit, called from
 * there or by the move, gathers the colliders and strikes targets through an Attack. OnDisable
 * clears the hit, which the other methods take as the sign to stop.
 */
#include "battle/actors/hits/hittrigger.h"

#include "battle/actors/hits/attack.h"
#include "battle/actors/hits/hitboxesscript.h"
#include "battle/actors/hits/hitpass.h"
#include "battle/actors/hits/hitrecords.h"
#include "battle/actors/hits/placement.h"
#include "battle/actors/stageobject.h"
#include "battle/fighter/moves/moveinfo.h"
#include "platform/ui/templates.h"

DESCRIBE(M::Battle::HitTriggerController)

using M::BaseClass::GetTargetType, M::BaseClass::StageObject;

namespace M::Battle {

/// Creates the volumes with which the hit finds its targets.
void BattleUtility::CreateHitTrigger(const Ptr<MoveInfo>& move, Hit& hit, StageObject& owner)
{
    // The flag stays set, so the calls from later frames of the same hit return here.
    if (std::exchange(hit.createTrigger, true))
        return;
    for (HitTriggerInfo& info : hit.hitTriggers) {
        // With rotationSpace World, the rotation of the info is ignored and the identity is used
        // in its place.
        const Spawned place = Place(owner, owner.transform,
            { .bodyPart = info.bodyPart,
                .customBodyPart = info.customBodyPart,
                .offsetSpace = info.castingOffSetSpace,
                .rotationSpace = info.rotationSpace,
                .parent = info.parent,
                .offset = info.castingOffSet,
                .rotation = info.rotationSpace == Enum::Space::World ? glm::quat(1, 0, 0, 0) : info.rotation,
                .basedUpon = info.basedUpon,
                .rotationBase = info.baseUponRotation,
                .positionBase = info.baseUponPosition,
                .stickGround = info.stickGround,
                .orientToGround = info.orientToGround },
            SpawnTargets(owner, info.spawnTriggerTargetType, hit.getTargetType));
        Ref<GameObject> made;
        if (templates.Has(info.triggerTemplet)) {
            made = templates.Make(info.triggerTemplet, owner.world);
        } else {
            // A missing template is logged, but the hit continues with a newly created object, so
            // the code below still has something to place and to give a controller.
            spdlog::error("Cant Find TriggerTemplet In Move:{}", move->moveName);
            made = owner.world.Create("hitObj");
        }
        made->transform->position = place.at;
        made->transform->rotation = place.rotation;
        // A mirrored owner has a negative scale; the absolute value passes on the size without the
        // mirroring. An owner scaled by (-2, 2, 2) doubles the volume on each axis.
        made->transform->scale *= glm::abs(owner.transform->scale);
        // The parent is set last and with KeepWorld, so the pose assigned above remains valid in
        // the scene.
        if (place.parent)
            made->transform->Parent(place.parent->object, Placement::KeepWorld);
        info.hitTriggerController = made->Find<HitTriggerController>();
        if (!info.hitTriggerController)
            info.hitTriggerController = made->Add<HitTriggerController>();
        // The pointer to the hit shares ownership of the move, so `hit` must be an element of this
        // move. It stays valid while the volume outlives the move's play.
        info.hitTriggerController->Begin(move, Ptr<Hit>(move, &hit), info, owner);
    }
}

void HitTriggerController::Begin(const Ptr<MoveInfo>& move, const Ptr<Hit>& hit, const HitTriggerInfo& info, StageObject& owner)
{
    move_ = move;
    hit_ = hit;
    owner_ = owner;
    duration_ = info.duration;
    delay_ = info.delayHit;
    forceSpace_ = info.forceSpace;
    // Targets are fixed at this moment; if the owner locks another target later, this volume keeps
    // the old ones.
    if (hit->getTargetType & (GetTargetType::LockTarget | GetTargetType::AttackLockTarget))
        lockTarget_ = BattleUtility::SpawnTargets(owner, hit->getTargetType);
}

/// A volume with a duration tests its hit in each step; the others are tested by the move.
void HitTriggerController::OnStep()
{
    if (!hit_)
        return;
    const float step = float(world.clock.StepLength());
    if (delay_ > 0)
        delay_ -= step;
    // Not an else branch: the step that uses up the delay already counts as active. With a delay
    // of 0.25 and steps of 0.1, the third step leaves -0.05 and adds 0.1 of active time.
    if (delay_ <= 0)
        activeTime_ += step;
    if (duration_ > 0)
        CheckHit();
    // The duration is measured without the delay, and the check above still runs in the last step.
    // `hit_` is tested again because a strike in CheckHit may have disabled this component.
    if (duration_ > 0 ? activeTime_ >= duration_ : hit_ && hit_->doEnd)
        object->Destroy();
}

void HitTriggerController::OnDisable()
{
    // Deletes the counts and pauses of this hit for all targets, so a later use of the same hit
    // starts anew. It needs `hit_` and must precede the reset below.
    if (hit_ && hit_->hitScenodeInfo)
        hit_->hitScenodeInfo->Forget(*hit_);
    hit_ = nullptr;
    move_ = nullptr;
}

void HitTriggerController::CheckHit()
{
    if (!hit_ || !owner_ || delay_ > 0)
        return;
    const Keep<HitTriggerController> self = *this; // a hit may destroy the owner, and this component with it
    // A copy of its own, as OnDisable can clear `hit_` during a strike while the loop still uses
    // the hit.
    const Ptr<Hit> hit = hit_;
    // With forceSpace Root the attack starts from the owner's transform, otherwise from the
    // volume's own.
    const Attack attack { *owner_, move_, hit, forceSpace_ == Enum::Space::Root ? owner_->transform : transform, Attack::By::Volume,
        forceSpace_ };
    if (attack.CheckOver())
        return;
    Touches touches(world);
    for (const Ref<bodies::Collider>& volume : object->FindAll<bodies::Collider>()) {
        if (volume->IsVolume()) {
            volume->Moved();
            touches.Add(volume->Place(), transform->WorldPosition());
        }
    }
    const bool isForLocked = bool(hit->getTargetType & (GetTargetType::LockTarget | GetTargetType::AttackLockTarget));
    // The marks stored by Begin are used only if hitLockTarget is empty; otherwise the attack
    // selects its targets itself.
    const auto targets = isForLocked && hit->hitLockTarget.empty() ? lockTarget_ : attack.Targets(touches);
    for (const Ref<BaseClass::TagMark>& mark : targets) {
        const Ref<StageObject> target = mark ? mark->owner : nullptr;
        if (!target || !attack.IsOpen(*target))
            continue;
        const bool isTest = hit->hitConfirmType == Enums::HitConfirmType::TestTrigger; // tests find hidden parts, too
        // Without the Trigger flag no touch is required: the points come from the centres of
        // volume and target.
        std::vector<glm::vec3> points = hit->getTargetType & GetTargetType::Trigger
            ? touches.TestCollision(*target, isTest ? Enums::HitConfirmType::HelpOrBuff : hit->hitConfirmType)
            : HitPoints(transform->WorldPosition(), target->centerPosition());
        const bool isContact = !points.empty();
        const Landing landing = isContact ? attack.Strike(*target, std::move(points)) : Landing::Missed;
        // With 3 hits allowed, a miss leaves 2 just as a strike does. A throw is not counted, and
        // a target destroyed by the strike can't be.
        if (target && landing != Landing::Threw)
            hit->hitScenodeInfo->Count(*hit, *target); // counts even if the hit missed
        if (landing != Landing::Missed)
            attack.Lock(mark);
        // Alive must be asked first, since the other tests read members of this component. The
        // last test ends the call after one target if hitLockTarget is set and lockHitTargets is
        // not.
        if (!self.Alive() || !hit_ || !owner_ || attack.CheckOver() || (!hit->hitLockTarget.empty() && !hit->lockHitTargets))
            return;
    }
}

}
