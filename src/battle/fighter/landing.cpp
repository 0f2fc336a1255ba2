/*
 * Keeps a fighter's state and basic animation in step with its contact to the ground. InAir
 * handles steps without contact: it marks the flight with a jump state and a verticalTotalForce
 * other than 0. OnGround reads that force to see whether a bounce or a landing is still due, and
 * Land clears it. Rising and Falling choose animations, which PlayInAir fits to the time left in
 * the air. Meanwhile ChooseFallDownEffect keeps the effect for the greatest height so far, until
 * ShowLanding shows and forgets it. A landing with its own animation holds back Walk through
 * isLanding.
 */
#include "battle/fighter/character.h"
#include "battle/fighter/controls/controlsscript.h"
#include "battle/actors/hits/hiteffects.h"
#include "battle/fighter/moves/movesetscript.h"
#include "battle/fighter/ostrel.h"
#include "battle/fighter/physicsscript.h"

#include "battle/actors/hits/hit.h"
#include "core/delayedactions.h"
#include "platform/vectors.h"

using glm::vec3;
using M::Enums::PossibleStates, M::Enums::SubStates;

/// The part of PhysicsScript that lands fighters and plays their walking, flying and falling animations.
namespace M {

/// Plays a basic animation, or only this clip of it. A `speed` above 0 replaces the animation's own speed or, with `isShare`, is a multiple
/// of it.
void PhysicsScript::Play(const BasicMoveInfo& move, const std::string& clip, float speed, bool isShare)
{
    BasicPlay how { .clipName = clip };
    if (speed > 0) {
        how.autoSpeed = isShare ? BasicPlay::Speed::SetNormalized : BasicPlay::Speed::Set;
        how.speed = speed;
    }
    controls_->PlayBasicMove(move, how);
}

/// Handles a step on the ground: the fighter bounces, lands, or walks on.
void PhysicsScript::OnGround(const MoveInfo* move, Step& step)
{
    // The fighter lands at once if it was in the air in the last step. Otherwise it must have been on the ground for some steps.
    const bool hasFlown = verticalTotalForce != 0;
    // The count rises by one in each grounded step that still has a force, so from 0 the fighter
    // can settle in the fifth such step at the earliest. This gives a jump that has just begun,
    // and still touches the ground, time to leave it.
    const bool hasSettled = prevIsGroundTimes >= 4 && actorController->Velocity().y <= 0.001f && std::abs(step.push.y) < vectors::nothing;
    if (hasFlown && (!actorController->PrevIsGrounded() || hasSettled)) {
        // Bounce must come first, because Land clears the force and the bounce count. When Land
        // returns false, Walk still runs, so a low landing can go over to walking within the same
        // step.
        if (Bounce(step) || Land(move, step))
            return;
    } else if (hasFlown) {
        ++prevIsGroundTimes;
    }
    Walk(move, step);
}

/// Lets a stunned fighter who falls hard bounce off the ground. Returns false if it doesn't bounce.
bool PhysicsScript::Bounce(const Step& step)
{
    const BounceOptions& options = Ostrel::config->groundBounceOptions;
    const Ptr<Hit>& hit = controls_->currentHit;
    // A downward push is negative: with a minimum of 10, a push of -12 bounces and one of -8
    // doesn't. Without a hit that allows it there is no bounce, and the count goes back to 0 only
    // in Land.
    if (groundBounceTimes >= options.maximumBounces || controls_->currentSubState != SubStates::Stunned
        || options.bounceForce == Enums::Sizes::None || step.push.y > -options.minimumBounceForce || !hit || !hit->groundBounce)
        return false;
    // A smaller divisor gives a higher bounce: a push of -12 becomes 5 upwards for Small, about
    // 6.7 for Medium and 10 otherwise. Custom adds no force of its own, so it depends on the hit's
    // override.
    const float divisor = options.bounceForce == Enums::Sizes::Small ? 2.4f : options.bounceForce == Enums::Sizes::Medium ? 1.8f : 1.2f;
    if (hit->overrideForcesOnGroundBounce)
        AddForce(hit->groundBouncePushForce);
    else if (options.bounceForce != Enums::Sizes::Custom)
        AddForce({ 0, -step.push.y / divisor, 0 });
    ++groundBounceTimes;
    // A further bounce of the same fall adds its force and is counted, but it neither lengthens
    // the stun nor starts the animation again.
    if (isGroundBouncing)
        return true;
    controls_->stunTime2 += airUpTime + Ostrel::config->knockDownOptions.air.knockedOutTime;
    const BasicMoveInfo& bounce = moves_->basicMoves->groundBounce;
    if (bounce.Exists()) {
        controls_->currentHitAnimation = bounce.name;
        Play(bounce);
    }
    Battle::BattleUtility::ShowBounce(*character_, options, actorController->GroundSurfacePoint);
    isGroundBouncing = true;
    return true;
}

// Ends the flight and brings the fighter to Stand, Down or, if it was crouching, leaves it in
// Crouch. Returns true only if a move forced by an opponent goes on; OnGround then skips Walk.
bool PhysicsScript::Land(const MoveInfo* move, Step& step)
{
    // OnGround takes a force other than 0 for an unfinished flight, so without this reset the
    // fighter could land again in later steps.
    verticalTotalForce = airTime = airUpTime = 0;
    prevIsGroundTimes = currentAirJumps = groundBounceTimes = 0;
    moves_->totalAirMoves = 0;
    isGroundBouncing = false;
    const bool isFree = MoveInfo::IsInCancelableFrame(move);
    if (!isFree && move->hitAnimationOverride) // an opponent's move has forced this one on the fighter, so it continues
        return true;

    const BasicMoves& basic = *moves_->basicMoves;
    if (controls_->currentSubState == SubStates::Stunned) {
        // A fighter who is recovering in the air lands on its feet: its stun ends here, and it is
        // spared the fall and the lying time that FallDown sets.
        if (moves_->IsBasicMovePlaying(basic.airRecovery)) {
            controls_->stunTime1 = controls_->stunTime2 = 0;
            controls_->currentState = PossibleStates::Stand;
            return false;
        }
        FallDown();
        return false;
    }

    // InAir turns Stand into a jump state once the fighter is high enough or a falling animation
    // is chosen. Whoever still stands here has made no real flight, so there is nothing to play.
    if (controls_->currentState == PossibleStates::Stand)
        return false;
    const bool isHigh = actorController->lastMaxtGroundDistance >= character_->characterInfo->landingMinDistanceFromAir;
    // `move` is read only when it isn't free. A move that can't be cancelled yet gives way to the
    // landing animation only if it says so itself.
    const bool lands = isHigh && basic.landing.Exists() && (isFree || move->cancelMoveWheLanding);
    if (controls_->currentState != PossibleStates::Crouch)
        controls_->currentState = PossibleStates::Stand;
    // The state has been set before this return, so a jump that is too low for a landing animation
    // still ends in Stand and the fighter can walk at once.
    if (!lands)
        return false;
    controls_->isAirRecovering = false;
    step.direction.x = step.direction.z = 0;
    // This keeps Walk from replacing the landing animation, and the controls from moving the
    // fighter or starting another jump. It has to stay set until the delayed ResetLanding call.
    isLanding = true;
    const float delay = physicData().landingDelay;
    Common::DelayActionManager::I()->DelayAction(Action<>(*this, &PhysicsScript::ResetLanding), delay);
    // The animation is stretched to last as long as the delay: 0.6 seconds of animation in a delay
    // of 0.3 give a speed of 2. Without a delay the speed is 0, which leaves the animation its own
    // and avoids a division by zero.
    Play(basic.landing, "", basic.landing.autoSpeed && delay > 0 ? moves_->GetAnimationLengh(basic.landing.name) / delay : 0);
    ShowLanding();
    return false;
}

/// Plays the animation of hitting the ground that matches the present falling animation.
void PhysicsScript::FallDown()
{
    const BasicMoves& basic = *moves_->basicMoves;
    const KnockDownOptions& options = Ostrel::config->knockDownOptions;
    controls_->stunTime2 = options.air.knockedOutTime + options.air.standUpTime;
    // This must be read before Play starts the new animation, because the falling clip decides
    // which way of hitting the ground fits.
    const AnimationData* playing = moves_->anmorphControl().GetCurrentAnimationData();
    const std::string current = playing ? playing->clipName : "";
    // Each pair holds the animation on the ground and the falling one that leads to it. The first
    // pair that matches and has a ground animation wins, so the order counts if a clip belongs to
    // several; without a match, the general fallDown is used.
    const std::pair<const BasicMoveInfo*, const BasicMoveInfo*> falls[] {
        { &basic.fallDownFromAirHit, &basic.fallingFromAirHit },
        { &basic.fallDownFromKnockBack, &basic.getHitKnockBack },
        { &basic.fallDownFromStandingHighHit, &basic.getHitHighKnockdown },
        { &basic.fallDownFromStandingMidHit, &basic.getHitMidKnockdown },
        { &basic.fallDownFromCrumple, &basic.getHitCrumple },
        { &basic.fallDownFromSweep, &basic.getHitSweep },
        { &basic.fallDownFromStandingWallBounce, &basic.standingWallBounceKnockdown },
        { &basic.fallDownFromGroundBounce, &basic.fallingFromGroundBounce },
        { &basic.fallDownFromAirWallBounce, &basic.airWallBounce },
    };
    const auto fall = std::ranges::find_if(
        falls, [&current](const auto& each) { return each.first->Exists() && MoveSetScript::IsInBasicMoveInfo(*each.second, current); });
    const BasicMoveInfo& chosen = fall == std::end(falls) ? basic.fallDown : *fall->first;
    // The comparison is by address, which works because `chosen` refers to the entry in basicMoves
    // itself. A copy would never match, and the wall bounce would keep the times of an ordinary
    // fall.
    if (&chosen == &basic.fallDownFromAirWallBounce)
        controls_->stunTime2 = options.wallbounce.knockedOutTime + options.wallbounce.standUpTime;
    if (!chosen.Exists())
        spdlog::error(
            "Fall Down From Air Hit animation not found! Make sure you have it set on Character -> Basic Moves -> Fall Down From Air Hit");
    controls_->currentState = PossibleStates::Down;
    Play(chosen, MoveSetScript::GetAnimationString(chosen, current));
    ShowLanding();
}

/// Shows the effect that ChooseFallDownEffect has chosen during the fall.
void PhysicsScript::ShowLanding()
{
    // Taking the effect out and setting the distance to 0 belong together: the effect is shown
    // once, and the next fall is measured from the start, even if it is lower than this one.
    const Ptr<const HitTypeOptions> effect = std::exchange(overrideFallDownEffect, nullptr);
    fallDownEffectDistance = 0;
    if (effect)
        Battle::BattleUtility::ShowFall(*character_, *effect, actorController->GroundSurfacePoint);
}

/// Plays the animation that matches the fighter's direction and speed: sideways, backwards, walk, run or dash.
void PhysicsScript::Walk(const MoveInfo* move, const Step& step)
{
    if (controls_->currentSubState == SubStates::Stunned || controls_->isBlocking || controls_->blockStunned
        || !MoveInfo::IsInCancelableFrame(move) || isTakingOff || isLanding || controls_->currentState != PossibleStates::Stand)
        return;
    const BasicMoves& basic = *moves_->basicMoves;
    const CharacterInfo& info = *character_->characterInfo;
    const float speed = glm::length(vectors::Flat(step.velocity));
    const auto orRun = [&basic](const BasicMoveInfo& wanted) { return wanted.Exists() ? &wanted : &basic.moveForward; };
    const BasicMoveInfo* chosen = nullptr;
    if (step.direction.z > 0) {
        // With a walking speed of 3 and a dashing speed of 8, 2.9 walks, 5 runs and 7.995 dashes;
        // the 0.01 absorbs rounding. Movement to the front or back takes precedence, so a diagonal
        // step doesn't use the sideways animations.
        chosen = speed - 0.01f <= info.currentWalkForwardSpeed() ? orRun(basic.walkForward)
            : speed + 0.01f >= info.currentDashForwardSpeed()    ? orRun(basic.dashForward)
                                                                 : &basic.moveForward;
    } else if (step.direction.z < 0) {
        chosen = &basic.moveBack;
    } else if (step.direction.x != 0) {
        chosen = step.direction.x > 0 ? &basic.walkRight : &basic.walkLeft;
    }
    // Starting an animation that is already playing would set it back in every step.
    if (!chosen || !chosen->Exists() || moves_->IsBasicMovePlaying(*chosen))
        return;
    // When root motion takes over from an animation without it, the distance of this step is taken
    // back: at a speed of 5 and a step of 0.02 seconds, that is 0.1. The test comes before Play,
    // since it concerns the previous animation.
    if (!controls_->applyBasicMoveRootMotion && chosen->applyRootMotion)
        actorController->RelativeMove(-step.velocity * controls_->deltaTime);
    Play(*chosen);
}

// In the air

/// Returns the animation for a stunned fighter who is knocked back through the air, or null if it isn't.
const BasicMoveInfo* PhysicsScript::StunnedInAir(const Step& step) const
{
    const BasicMoves& basic = *moves_->basicMoves;
    const float least = Ostrel::config->comboOptions.knockBackMinForce;
    // Only the horizontal push counts, and a least force of 0 turns this test off. The second
    // condition keeps a knock-back that has begun, even when its push has dropped below the limit.
    const bool isKnockedBack
        = (least > 0 && glm::length(vectors::Flat(step.push)) > least) || controls_->currentBasicMove == basic.getHitKnockBack.reference;
    return isKnockedBack && basic.getHitKnockBack.Exists() ? &basic.getHitKnockBack : nullptr;
}

/// Chooses the animation for the way up, or null if there is none.
const BasicMoveInfo* PhysicsScript::Rising(const Step& step)
{
    const BasicMoves& basic = *moves_->basicMoves;
    const auto existing = [](const BasicMoveInfo& move) { return move.Exists() ? &move : nullptr; };
    if (controls_->currentSubState == SubStates::Stunned) {
        // An animation that the hit demands goes before wall bounce and knock-back, which in turn
        // go before the general getHitAir.
        if (const BasicMoveInfo* other = moves_->GetBasicAnimationInfo(overrideStunAnimation))
            return other;
        if (isWallBouncing && basic.airWallBounce.Exists())
            return &basic.airWallBounce;
        const BasicMoveInfo* back = StunnedInAir(step);
        return back ? back : existing(basic.getHitAir);
    }
    if (controls_->isAirRecovering && basic.airRecovery.Exists())
        return &basic.airRecovery;
    if (controls_->currentState == PossibleStates::ForwardJump && basic.jumpForward.Exists())
        return &basic.jumpForward;
    if (controls_->currentState == PossibleStates::BackJump && basic.jumpBack.Exists())
        return &basic.jumpBack;
    if (controls_->currentState == PossibleStates::ForwardJump && !basic.jumpStraight.Exists())
        spdlog::error("Jump animation not found! Make sure you have it set on Character -> Basic Moves -> Jump Straight");
    // Forward and backward jumps without an animation of their own end up here, too.
    return existing(basic.jumpStraight);
}

/// Chooses the animation for the way down, or null if there is none.
const BasicMoveInfo* PhysicsScript::Falling(const Step& step)
{
    const BasicMoves& basic = *moves_->basicMoves;
    const auto existing = [](const BasicMoveInfo& move) { return move.Exists() ? &move : nullptr; };
    // Unlike in Rising, bounces are tested before the stun, so on the way down they also go before
    // overrideStunAnimation.
    if (isGroundBouncing && basic.fallingFromGroundBounce.Exists())
        return &basic.fallingFromGroundBounce;
    if (isWallBouncing && basic.airWallBounce.Exists())
        return &basic.airWallBounce;
    if (controls_->currentSubState == SubStates::Stunned) {
        if (const BasicMoveInfo* other = moves_->GetBasicAnimationInfo(overrideStunAnimation))
            return other;
        const BasicMoveInfo* back = StunnedInAir(step);
        return back ? back : basic.fallingFromAirHit.Exists() ? &basic.fallingFromAirHit : existing(basic.getHitAir);
    }
    if (controls_->isAirRecovering && basic.airRecovery.Exists())
        return &basic.airRecovery;
    if (controls_->currentState == PossibleStates::ForwardJump && basic.fallForward.Exists())
        return &basic.fallForward;
    if (controls_->currentState == PossibleStates::BackJump && basic.fallBack.Exists())
        return &basic.fallBack;
    // A fighter that hasn't jumped needs more than two step heights below it, for example over 0.6
    // for a step height of 0.3, so that stairs and small edges don't play a fall.
    const bool isHigh = actorController->maxtGroundDistance > 2 * actorController->MaxStepHeight;
    return controls_->currentState == PossibleStates::StraightJump || isHigh ? existing(basic.fallStraight) : nullptr;
}

/// Plays the animation within `seconds`. `mark` replaces a total force of 0, which would mean that the fighter is on the ground.
void PhysicsScript::PlayInAir(const BasicMoveInfo& move, float seconds, float mark)
{
    const AnimationData* playing = moves_->anmorphControl().GetCurrentAnimationData();
    const std::string clip = MoveSetScript::GetAnimationString(move, playing ? playing->clipName : "");
    // This runs in every step of the flight, so it must return before KillCurrentMove and Play, or
    // the clip would start over each time.
    if (moves_->IsAnimationPlaying(clip))
        return;
    if (verticalTotalForce == 0)
        verticalTotalForce = mark;
    controls_->KillCurrentMove();
    // A clip of 0.5 seconds for a flight of 0.25 gets the factor 2. The lower limit of 0.02
    // seconds keeps the factor finite near the top of a jump, where hardly any time is left.
    Play(move, clip, move.autoSpeed ? moves_->GetAnimationLengh(clip) / std::max(seconds, 0.02f) : 0, /*isShare=*/true);
}

/// Handles a step in the air: plays the animation of rising or falling, and turns standing into a fall.
void PhysicsScript::InAir(const MoveInfo* move, const Step& step)
{
    const float velocity = actorController->Velocity().y;
    const bool isFree = MoveInfo::IsInCancelableFrame(move);
    const float stepTime = controls_->deltaTime;
    if (isFree && velocity > 0) {
        if (isGroundBouncing)
            return;
        // The state must be set before Rising is called, which chooses between the forward and the
        // backward jump by it.
        if (step.direction.y > 0 && step.direction.z != 0)
            controls_->currentState = step.direction.z > 0 ? PossibleStates::ForwardJump : PossibleStates::BackJump;
        if (const BasicMoveInfo* chosen = Rising(step))
            PlayInAir(*chosen, GetAirTimeByVelocity(velocity, actorController->Gravity.y).up, /*mark=*/0.0001f);
    } else if (isFree && velocity <= -0.0001f && actorController->maxtGroundDistance > actorController->MaxStepHeight) {
        if (controls_->currentSubState == SubStates::Stunned)
            actorController->ignoreOtherController = true;
        if (const BasicMoveInfo* chosen = Falling(step)) {
            // The change comes after Falling, which judges a standing fighter by height. From the
            // next step on, the state alone is enough for fallStraight, and Land no longer takes
            // the fighter for one that never left the ground.
            if (controls_->currentState == PossibleStates::Stand)
                controls_->currentState = PossibleStates::StraightJump;
            // The way down is the whole time without the way up, less one step: 0.8 - 0.3 - 0.02
            // leaves 0.48 seconds. It is never less than one step.
            const AirTime flight = GetAirTimeByVelocity(velocity, actorController->Gravity.y);
            PlayInAir(*chosen, std::max(flight.whole - flight.up - stepTime, stepTime), /*mark=*/-0.0001f);
        }
    }
    ChooseFallDownEffect();
    // Somebody who walks off a ledge is in the air, too.
    if (controls_->currentState == PossibleStates::Stand && actorController->maxtGroundDistance > 2 * actorController->MaxStepHeight) {
        // This also reaches fighters in a move that can't be cancelled, whom the branches above
        // pass over. State and force must change together: without a force OnGround wouldn't call
        // Land, and Walk refuses any state but Stand.
        controls_->currentState = PossibleStates::StraightJump;
        if (verticalTotalForce == 0)
            verticalTotalForce = 0.001f; // 0 would mean that the fighter is on the ground
    }
}

/// Chooses the effect of the fall by its height.
void PhysicsScript::ChooseFallDownEffect()
{
    const HitOptions& options = Ostrel::config->hitOptions;
    const CharacterInfo& info = *character_->characterInfo;
    const float height = actorController->maxtGroundDistance;
    // Only a new greatest height goes on, so the effect doesn't weaken as the fighter nears the
    // ground. With limits of 2 and 5, a height of 1.5 chooses nothing, 3 the low effect and 6 the
    // high one.
    if (height <= fallDownEffectDistance || height < options.FallDownLowEffectMinDistance)
        return;
    const bool isHigh = height >= options.FallDownHightEffectMinDistance;
    const HitTypeOptions& chosen = info.overrideFalldownEffect ? (isHigh ? info.FallDownHightEffect : info.FallDownLowEffect)
        : isHigh                                               ? options.FallDownHightEffect
                                                               : options.FallDownLowEffect;
    // This can run in many steps of one flight, so a new copy is made only when the particle
    // differs from that of the effect already kept.
    if (!overrideFallDownEffect || overrideFallDownEffect->hitParticle != chosen.hitParticle)
        overrideFallDownEffect = New<const HitTypeOptions>(chosen);
    fallDownEffectDistance = height;
}

}
