#include "battle/actors/hits/hitboxesscript.h"
#include "battle/fighter/character.h"
#include "battle/fighter/controls/controlsscript.h"
#include "battle/input/ostrelcontroller.h"
#include "battle/fighter/moves/movesetscript.h"
#include "battle/fighter/ostrel.h"
#include "battle/fighter/player.h"
#include "platform/vectors.h"
#include "platform/room/player.h"

using M::Enums::PossibleStates, M::Enums::StandUpOptions, M::Enums::SubStates;

/// The part of ControlsScript that handles stuns, lying and standing up, and the poses of blocks and parries.
namespace M {

namespace {

/// A way to stand up: the reactions to hits that it follows, its move, and its duration.
struct WayUp {
    std::vector<const BasicMoveInfo*> after;
    StandUpOptions forced;
    const BasicMoveInfo* standUp;
    const SubKnockdownOptions* options;
};

/// Returns the ways to stand up from the ground. The first that fits the last hit applies. If none does, the fighter stands up without an
/// animation when the stun ends.
std::vector<WayUp> WaysFromGround(const BasicMoves& basic, const KnockDownOptions& options)
{
    using O = StandUpOptions;
    std::vector<WayUp> all {
        { { &basic.getHitAir, &basic.fallingFromAirHit, &basic.fallDownFromAirHit }, O::AirJuggleClip, &basic.standUpFromAirHit,
            &options.air },
        { { &basic.getHitKnockBack, &basic.fallDownFromKnockBack }, O::KnockBackClip, &basic.standUpFromKnockBack, &options.air },
        { { &basic.getHitHighKnockdown }, O::HighKnockdownClip, &basic.standUpFromStandingHighHit, &options.high },
        { { &basic.getHitMidKnockdown }, O::LowKnockdownClip, &basic.standUpFromStandingMidHit, &options.highLow },
        { { &basic.getHitSweep }, O::SweepClip, &basic.standUpFromSweep, &options.sweep },
        { { &basic.airWallBounce }, O::AirWallBounceClip, &basic.standUpFromAirWallBounce, &options.wallbounce },
        { { &basic.fallingFromGroundBounce, &basic.groundBounce }, O::GroundBounceClip, &basic.standUpFromGroundBounce, &options.air },
    };
    // On the ground, `standUp` replaces a missing animation only after a hit in the air.
    std::erase_if(all, [](const WayUp& way) { return !way.standUp->Exists(); });
    all.push_back({ { &basic.getHitAir }, O::AirJuggleClip, &basic.standUp, &options.air });
    return all;
}

/// Returns the ways to recover for a fighter who doesn't lie on the ground. The first that fits the last hit applies, and `standUp`
/// replaces any missing animation.
std::vector<WayUp> WaysFromStagger(const BasicMoves& basic, const KnockDownOptions& options)
{
    using O = StandUpOptions;
    return {
        { { &basic.getHitAir }, O::AirJuggleClip, &basic.standUpFromAirHit, &options.air },
        { { &basic.getHitKnockBack }, O::KnockBackClip, &basic.standUpFromKnockBack, &options.air },
        { { &basic.getHitHighKnockdown }, O::HighKnockdownClip, &basic.standUpFromStandingHighHit, &options.high },
        { { &basic.getHitMidKnockdown }, O::LowKnockdownClip, &basic.standUpFromStandingMidHit, &options.highLow },
        { { &basic.getHitSweep }, O::SweepClip, &basic.standUpFromSweep, &options.sweep },
        { { &basic.airWallBounce }, O::AirWallBounceClip, &basic.standUpFromAirWallBounce, &options.wallbounce },
        { { &basic.groundBounce }, O::GroundBounceClip, &basic.standUpFromGroundBounce, &options.air },
        { { &basic.getHitCrumple }, O::CrumpleClip, &basic.standUpFromCrumple, &options.crumple },
        { { &basic.standingWallBounceKnockdown }, O::StandingWallBounceClip, &basic.standUpFromStandingWallBounce, &options.wallbounce },
    };
}

/// Resets the physical state that hits have caused.
void Recover(ControlsScript& fighter)
{
    PhysicsScript& physics = *fighter.Physics();
    fighter.standUpOverride = StandUpOptions::None;
    physics.isWallBouncing = false;
    physics.wallBounceTimes = 0;
    physics.ClearPhysicsData();
    physics.fallDownEffectDistance = 0;
    fighter.isAirRecovering = !physics.IsGrounded();
    if (!fighter.isAirRecovering)
        fighter.currentState = PossibleStates::Stand;
}

}

/// Counts down the stun, and lets the fighter stand up and recover at its end.
void ControlsScript::ApplyStun()
{
    if (realStunTime() <= 0 || physics_->freeze() || isDead) {
        const bool isStuck = !isDead && !physics_->freeze() && (currentSubState == SubStates::Stunned || blockStunned);
        if (isStuck) // a stun without a duration must be ended, too
            ReleaseStun1();
        else if (comboHits >= 1 && (lastComboHitTime -= deltaTime) <= 0)
            comboHits = 0, lastComboHitTime = 0;
        return;
    }
    const bool isStunned = currentSubState == SubStates::Stunned;
    if (airRecoveryType == Enums::AirRecoveryType::DontRecover && !physics_->IsGrounded() && isStunned
        && currentState != PossibleStates::Down)
        stunTime2 = deltaTime;
    else
        stunTime2 = std::max(0.f, stunTime2 - deltaTime);
    stunTime1 = std::max(0.f, stunTime1 - deltaTime);

    if (!isStunned && !blockStunned) {
        if (realStunTime() <= 0)
            ReleaseStun2();
        return;
    }
    // The animation of the hit slows down gradually, unless hitStunDeceleration is -9999.
    if (hitStunDeceleration > hitAnimationSpeed / -3 && !currentMove) {
        hitStunDeceleration -= deltaTime;
        moves_->SetAnimationNormalizedSpeed(currentHitAnimation, hitAnimationSpeed + hitStunDeceleration);
    }
    StandUp(realStunTime());
    if (realStunTime() <= 0)
        ReleaseStun1();
}

/// Begins to stand up when the rest of the stun is just long enough for it.
void ControlsScript::StandUp(float stun)
{
    if (isDead || currentMove || currentHitAnimation.empty() || !physics_->IsGrounded() || currentState == PossibleStates::StandUp)
        return;
    const bool isLying = currentState == PossibleStates::Down;
    const glm::vec3 slide = vectors::Flat(physics_->actorController->Velocity());
    if (isLying && glm::dot(slide, slide) > 0.1f) { // it still slides over the ground
        if (realStunTime() < deltaTime)
            stunTime2 = deltaTime;
        return;
    }
    const BasicMoves& basic = *moves_->basicMoves;
    const KnockDownOptions& options = Ostrel::config->knockDownOptions;
    const std::vector<WayUp> ways = isLying ? WaysFromGround(basic, options) : WaysFromStagger(basic, options);
    const auto way = std::ranges::find_if(ways, [this](const WayUp& each) {
        return standUpOverride == each.forced || std::ranges::any_of(each.after, [this](const BasicMoveInfo* hit) {
            return MoveSetScript::IsInBasicMoveInfo(*hit, currentHitAnimation);
        });
    });
    if (way == ways.end() || stun > way->options->standUpTime)
        return;
    const BasicMoveInfo& standUp = way->standUp->Exists() ? *way->standUp : basic.standUp;
    if (!standUp.Exists())
        spdlog::error("Stand Up animation not found! Make sure you have it set on Character -> Basic Moves -> Stand Up");
    const std::string clip = MoveSetScript::GetAnimationString(standUp, currentHitAnimation);
    if (moves_->IsAnimationPlaying(clip))
        return;

    const float time = way->options->standUpTime;
    BasicPlay how { .clipName = clip };
    if (basic.standUp.autoSpeed && time > 0) {
        how.autoSpeed = BasicPlay::Speed::Set;
        how.speed = moves_->GetAnimationLengh(clip) / time;
    }
    PlayBasicMove(basic.standUp, how);
    stunTime2 = std::max(stunTime2, time);
    if (way->options->hideHitBoxes)
        hitBoxes_->HideHitBoxes(true);
    currentState = PossibleStates::StandUp;
}

/// Resets the combo and the stun. Called whenever a stun ends.
void ControlsScript::ForgetCombo()
{
    currentHitAnimation.clear();
    currentHit = nullptr;
    blockStunned = false;
    stunTime1 = stunTime2 = 0;
    comboAttack(0);
    lastComboHitTime = comboDamage = comboHitDamage = 0;
    comboHits = airJuggleHits = consecutiveCrumple = 0;
    CharacterInfo& info = Info();
    if (info.currentHitRecover() <= 0 && info.HitRecoverTime() <= 0)
        info.currentHitRecover(info.HitRecover());
}

void ControlsScript::ReleaseStun1()
{
    if (currentSubState != SubStates::Stunned && !blockStunned)
        return;
    if (currentState == PossibleStates::StandUp && !currentHitAnimation.empty() && dynamic_cast<Battle::Player*>(character.Get()))
        SetInvincable(0.5f, /*showEffect=*/true, /*flashTimes=*/1);
    currentSubState = SubStates::Resting;
    ForgetCombo();
    CheckBlocking(false);
    ReleaseAllowPushBack();
    physics_->ResetWeight();
    Recover(*this);
    translateInputs(); // buttons that were pressed during the stun take effect at once
    hitBoxes_->HideHitBoxes(false);
}

void ControlsScript::ReleaseStun2()
{
    ForgetCombo();
    if (!currentMove)
        Recover(*this);
}

void ControlsScript::CheckBlocking(bool flag)
{
    if (physics_->freeze() || physics_->isTakingOff)
        return;
    if (!flag) {
        isBlocking = isBlocking && blockStunned;
        return;
    }
    const GlobalInfo& rules = *Ostrel::config;
    if (!potentialBlock || !rules.hitOptions.resetAnimationOnHit)
        return;
    if (currentMove && !currentMove->cancelable()) {
        potentialBlock = false;
        return;
    }
    const BasicMoves& basic = *moves_->basicMoves;
    const auto pose = [&]() -> std::pair<const BasicMoveInfo*, const char*> {
        if (currentState == PossibleStates::Stand)
            return { &basic.blockingHighPose, "Blocking High Pose" };
        if (currentState == PossibleStates::Crouch)
            return { &basic.blockingCrouchingPose, "Blocking Crouching Pose" };
        if (!physics_->IsGrounded() && rules.blockOptions.allowAirBlock)
            return { &basic.blockingAirPose, "Blocking Air Pose" };
        return {};
    }();
    if (!pose.first)
        return;
    if (!pose.first->Exists())
        spdlog::error("{0} animation not found! Make sure you have it set on Character -> Basic Moves -> {0}", pose.second);
    PlayBasicMove(*pose.first, { .replay = false });
    isBlocking = true;
}

}
