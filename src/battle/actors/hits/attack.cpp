/*
 * Applies a single hit to the targets it reaches, from choosing them to pushing the attacker back.
 * `Targets` supplies candidates, `IsOpen` filters them, `Strike` settles one contact, and `Lock`
 * and `CheckOver` record what that means for later blows. The methods are const but write through
 * the pointer to the shared `Hit`: its forces, strength, locked targets and flags change for
 * everyone who holds it. The forces must be converted before anything pushes the attacker, because
 * the push reads the converted value.
 */
#include "battle/actors/hits/attack.h"

#include "battle/actors/battlestageobject.h"
#include "battle/actors/hits/hitrecords.h"
#include "battle/actors/tagmanager.h"
#include "battle/fighter/moves/moveinfo.h"
#include "battle/fighter/physicsscript.h"
#include "core/constutility.h"
#include "platform/values/lists.h"

#include <charconv>

using M::BaseClass::GetTargetType, M::BaseClass::StageObject;
using M::Enums::HitConfirmType;

namespace M::Battle {

namespace {

/// Sets the hit's strength to a random one of its list, a text such as "0,1,2". Entries that aren't numbers are ignored.
void DrawStrength(Hit& hit, Random& random)
{
    std::vector<int32_t> known;
    for (const std::string& part : values::Split(hit.randomStrength)) {
        int32_t strength = 0;
        // `from_chars` accepts a leading number and ignores what follows it, so "2x" counts as 2.
        // Repeated entries are kept, which makes them likelier to be drawn.
        if (std::from_chars(part.data(), part.data() + part.size(), strength).ec == std::errc())
            known.push_back(strength);
    }
    // With no usable entry the hit keeps its previous strength, and `Below` is never asked to
    // choose from zero entries.
    if (!known.empty())
        hit.hitStrength = Enums::HitStrengh(known[random.Below(known.size())]);
}

}

bool Attack::IsOpen(StageObject& target) const
{
    const auto* fighter = dynamic_cast<const BattleStageObject*>(&target);
    if (fighter && fighter->IsLockHitOwner(hit.get()))
        return false;
    // An invincible fighter isn't struck at all: the hit isn't used up, and doesn't count as landed for the attacker.
    if (fighter && hit->hitConfirmType != HitConfirmType::HelpOrBuff && fighter->IsInvincable())
        return false;
    HitStageObjectInfo& records = *hit->hitScenodeInfo;
    // A continuous hit skips only the count of remaining hits. The spacing test and the target's
    // own validation still apply to it.
    return (hit->continuousHit || records.currentHits(*hit, target) > 0) && !records.IsSpaced(*hit, target) && target.ValidateHit(*hit);
}

// `|=` only ever sets the flag: a hit that is already disabled stays so, whatever the records say
// later.
bool Attack::CheckOver() const { return hit->disabled |= hit->hitScenodeInfo->IsOver(*hit); }

BaseClass::TargetController::Marks Attack::Targets(const BaseClass::IOnTriggerTest& touches) const
{
    // Locked targets are returned without consulting `touches` or the type of target.
    if (!hit->hitLockTarget.empty())
        return hit->hitLockTarget;
    if (!BaseClass::TagManager::IsValid())
        return {};
    auto targets = BaseClass::TagManager::I()->GetHitTargets(*owner.m_targetController, &touches, hit->getTargetType);
    if (hit->isChaos)
        BaseClass::TagManager::I()->RandomTargets(targets);
    return targets;
}

void Attack::Lock(const Ref<BaseClass::TagMark>& target) const
{
    // `hadTargets` was captured when this `Attack` was built, so with `lockFirstTarget` every
    // target landed on in the same pass is added, not just the first. The search keeps duplicates
    // out.
    if (((hit->lockFirstTarget && !hadTargets) || hit->lockHitTargets)
        && std::ranges::find(hit->hitLockTarget, target) == hit->hitLockTarget.end())
        hit->hitLockTarget.push_back(target);
    if (auto* fighter = target ? dynamic_cast<BattleStageObject*>(target->owner.Get()) : nullptr)
        fighter->LockHit(hit.get(), hit->lockHitOwner);
}

/// Converts the hit's forces from the space in which they are defined to world space.
void Attack::SetForces(const StageObject& target) const
{
    const auto turned = [this](const glm::vec3& force) {
        // The `mat3` drops the translation, as a force only needs turning. World forces pass
        // unchanged even when `from` is null.
        return forces == Enum::Space::World ? force : from ? glm::quat_cast(glm::mat3(from->Matrix())) * force : glm::vec3(0);
    };
    hit->realAppliedForce = turned(hit->appliedForce);
    hit->realGroundBouncePushForce = turned(hit->groundBouncePushForce);
    hit->realPushForce = forces == Enum::Space::World ? hit->pushForce
        : from ? PhysicsScript::TransformForceDirection(*from, target.transform.Get(), hit->pushForce, hit->pushForceDirPosOffset,
                     hit->usePushForceDirection, hit->keepPushForceDirY)
               : glm::vec3(0);
}

/// Starts the throw, or the moves with which both fighters escape if the target is throwing, too.
Landing Attack::Throw(StageObject& target) const
{
    hit->hitScenodeInfo->Space(*hit, target);
    const Ptr<MoveInfo> other = target.currentMove();
    // Escaping requires both sides: this hit must be techable and the target must be in a techable
    // throw of its own. Each then casts its own escape move, and nobody is locked as caught.
    if (hit->techable && other && other->IsThrow(/*techable=*/true)) {
        const Ptr<MoveInfo> escape = target.GetMove(other->GetTechMove());
        owner.CastMove(owner.GetMove(hit->techMove), /*overrideCurrentMove=*/true);
        target.CastMove(escape, /*overrideCurrentMove=*/true);
    } else {
        // For a volume or a shot the roles are swapped: the target performs the throw and the
        // owner is the one caught.
        StageObject &thrower = by == By::Body ? owner : target, &caught = by == By::Body ? target : owner;
        thrower.CastMove(thrower.GetMove(hit->throwMove), /*overrideCurrentMove=*/true);
        thrower.m_targetController->currentAttackLockTargets = { caught.m_targetController->CurrentTag() };
    }
    return Landing::Threw;
}

Landing Attack::Strike(StageObject& target, std::vector<glm::vec3> points) const
{
    SetForces(target);
    if (hit->useRandomHitStrength)
        DrawStrength(*hit, owner.world.random);
    if (hit->hitConfirmType == HitConfirmType::Throw)
        return Throw(target);
    // A test plays no reaction and earns no energy, but it still marks the move and pushes the
    // attacker.
    if (hit->hitConfirmType == HitConfirmType::TestTrigger) {
        hit->hitScenodeInfo->Space(*hit, target);
        move->hitConfirmOnTestTrigger = true;
        PushAttacker();
        return Landing::Tested;
    }

    const Keep<StageObject> struck = target; // the blow may destroy the target
    const Ptr<MoveInfo> itsMove = target.currentMove();
    // Against a body, a target in a cancelable frame can still defend. Against volumes and shots
    // it must have no current move.
    const bool isFree = by == By::Body ? MoveInfo::IsInCancelableFrame(itsMove.get()) : !itsMove;
    // used for shots, as they have no move whose remaining frames could be counted
    constexpr int32_t framesOfWardedShot = 20, framesOfShot = 30;
    const int32_t framesLeft = by != By::Shot ? move->totalFrames - move->currentFrame : 0;
    // The energy comes from the shot if there is one, otherwise from the move. It is read before
    // the blow, which may end the move.
    const auto earned = [this](int32_t MoveInfo::* ofMove, int32_t Projectile::* ofShot) { return shot ? shot->*ofShot : (*move).*ofMove; };
    const int32_t onBlock = earned(&MoveInfo::gaugeGainOnBlock, &Projectile::gaugeGainOnBlock),
                  itsOnBlock = earned(&MoveInfo::opGaugeGainOnBlock, &Projectile::opGaugeGainOnBlock),
                  itsOnParry = earned(&MoveInfo::opGaugeGainOnParry, &Projectile::opGaugeGainOnParry),
                  onHit = earned(&MoveInfo::gaugeGainOnHit, &Projectile::gaugeGainOnHit),
                  itsOnHit = earned(&MoveInfo::opGaugeGainOnHit, &Projectile::opGaugeGainOnHit),
                  rage = earned(&MoveInfo::rageOnHit, &Projectile::rageOnHit);
    const bool isHelp = hit->hitConfirmType == HitConfirmType::HelpOrBuff; // help can't be blocked or parried
    Landing landing = Landing::Struck;
    // Blocking is tried before parrying. `unblockable` and being stunned rule out only the block,
    // so such a contact can still be parried.
    if (!isHelp && target.currentSubState() != Enums::SubStates::Stunned && isFree && target.isBlocking()
        && target.TestBlockStances(hit->hitType) && !hit->unblockable) {
        landing = Landing::Blocked;
        target.GetHitBlocking(owner, { hit, by == By::Shot ? framesOfWardedShot : framesLeft, std::move(points) });
        if (by != By::Body)
            owner.AddGauge(float(onBlock));
        target.AddGauge(float(itsOnBlock));
        move->hitConfirmOnBlock = true;
    } else if (!isHelp && target.potentialParry() > 0 && isFree && target.TestParryStances(hit->hitType)) {
        landing = Landing::Parried;
        target.GetHitParry(owner, { hit, by == By::Shot ? framesOfWardedShot : framesLeft, std::move(points) });
        target.AddGauge(float(itsOnParry));
        move->hitConfirmOnParry = true;
    } else {
        target.GetHit(owner, { hit, by == By::Shot ? framesOfShot : framesLeft, std::move(points) });
        // `struck` must be tested first, since `target` may no longer be valid after `GetHit`. A
        // killing blow earns nothing here.
        if (struck.Alive() && !target.IsDied()) {
            owner.AddGauge(float(owner.GetMoveGaugeHit(onHit)));
            target.AddGauge(float(target.GetMoveGaugeHurt(itsOnHit)));
            owner.AddRage(float(rage));
        }
        if (struck.Alive())
            PullSelf(target);
        move->hitConfirmOnStrike = true;
    }
    PushAttacker();
    return landing;
}

/// Pulls the attacker to a part of its target's body.
void Attack::PullSelf(const StageObject& target) const
{
    const PullIn* pull = by == By::Shot ? nullptr : hit->pullSelfIn.get();
    if (!pull || pull->enemyBodyPart == Enums::BodyPart::none || pull->characterBodyPart == Enums::BodyPart::none)
        return;
    const glm::vec3 goal = target.GetPosition(pull->enemyBodyPart);
    if (goal == ConstUtility::Vector3Null)
        return;
    const auto way = New<PullIn>();
    // Shifts the owner so that its body part, not its origin, meets the goal. With the owner at x
    // = 1, its part at 1.5 and the goal at 4, the result is 3.5.
    way->position = owner.transform->WorldPosition() + goal - owner.GetPosition(pull->characterBodyPart);
    way->speed = pull->speed;
    way->targetDistance = pull->targetDistance;
    way->forceStand = pull->forceStand;
    if (pull->forceStand) {
        // Grounding comes before reading the height, so the pull stays level with the grounded
        // position.
        owner.PhysicsForceGrounded();
        way->position.y = owner.transform->WorldPosition().y;
    }
    owner.activePullIn(way);
}

/// Applies the force that the hit has on the attacker. Some hits do so only once.
void Attack::PushAttacker() const
{
    // `exchange` returns the old flag while setting it: the first call goes on and later ones stop
    // here.
    if (hit->appliedForceOnce && std::exchange(hit->setAppliedForceOnce, true))
        return;
    hit->setAppliedForceOnce = true;
    // Old forces are cleared first; the other order could wipe out the force being added.
    owner.ResetForces(hit->resetPreviousHorizontal, hit->resetPreviousVertical);
    owner.AddForce(hit->realAppliedForce);
}

}
