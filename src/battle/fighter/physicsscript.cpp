/*
 * Collects the walking, jumps and pushes of a fighter during a physics step and hands them to its
 * body in one go. Move, Jump and AddForce fill shared sums of velocity and force, and ApplyForces
 * copies these, passes them on, clears them and then handles ground or flight. Each new vertical
 * force also renews the forecast of the flight time, from which ApplyForces derives the progress
 * of the jump. SetComponent must have found a character before fighters can move, because the
 * other methods use its controls and body unchecked.
 */
#include "battle/fighter/physicsscript.h"

#include "battle/fighter/character.h"
#include "battle/fighter/controls/controlsscript.h"
#include "battle/fighter/facing.h"
#include "battle/fighter/moves/anmorphcontrol.h"
#include "battle/fighter/moves/movesetscript.h"
#include "battle/fighter/ostrel.h"
#include "core/scene/extensions.h"

DESCRIBE(M::PhysicsScript, ResetLanding)

using glm::vec3;
using M::Enums::PossibleStates, M::Enums::SubStates;

namespace M {

// Can be repeated: a character or body that is already known is kept, but controls, move set and
// body size are read anew. Without a character it stops early and leaves the rest unset.
void PhysicsScript::SetComponent()
{
    if (!character_)
        character_ = object->Find<Battle::Character>();
    if (!character_)
        return;
    controls_ = character_->ControlsScript();
    moves_ = controls_->MoveSet();
    if (!actorController)
        actorController = object->Find<CharacterController>();
    if (!actorController)
        actorController = object->Add<CharacterController>();
    actorController->SetUp(physicData().bodyRadius, physicData().bodyHeight);
}

void PhysicsScript::ClearPhysicsData()
{
    overrideStunAnimation = Enums::BasicMoveReference::None;
    overrideFallDownEffect = nullptr;
}

const PhysicsData& PhysicsScript::physicData() const
{
    // Static because the method returns a reference, which must outlive the call. It serves while
    // there is no character or no description of it.
    static const PhysicsData usual;
    return character_ && character_->characterInfo ? character_->characterInfo->physics : usual;
}

bool PhysicsScript::freeze() const { return character_ && character_->buff->isFreeze; }

// Moves, forces and turns for the current step

void PhysicsScript::Move(vec3 direction, bool resetVelocity, bool isUseInput)
{
    const PhysicsData& data = physicData();
    CharacterInfo& info = *character_->characterInfo;
    const bool isMoving = controls_->currentSubState == SubStates::MovingForward;
    if (isUseInput && data.rotateMoveToDir) {
        actorController->Rotate(Battle::BattleUtility::CalculateMoveRotate(transform->rotation,
            vectors::Direction(vectors::Flat(direction)), Battle::BattleUtility::GetMoveCameraRotation(character_->cameraForward),
            info.currentRotateSpeed(), isMoving, world.clock.StepLength()));
    }
    if (resetVelocity)
        moveVelocity = moveDirection = vec3(0);
    if (isUseInput) {
        const float walk = info.currentWalkForwardSpeed(), run = info.currentRunForwardSpeed();
        const double now = world.clock.StepNow();
        // The time of running starts again unless the fighter was already moving forward. A dash
        // therefore needs an unbroken run.
        if (lastMoveTime < 0 || !isMoving)
            lastMoveTime = now;
        const bool dashes = now - lastMoveTime > info.currentRunToDashTime();
        const float tilt = glm::length(direction);
        if (data.rotateMoveToDir) // it has turned, so it walks forward
            direction = { 0, direction.y, std::max(1.f, tilt) };
        // A stick that is tilted halfway means walking, a fully tilted one running. During a move, the speed begins at 0 instead.
        const float least = controls_->currentMove ? 0 : walk;
        // With walking speed 2 and running speed 6, a tilt of 0.75 gives a share of 0.5 and thus
        // speed 4. During a move the share is the tilt itself, giving 0.75 * 6 = 4.5. A dash
        // ignores the tilt.
        const float share = controls_->currentMove ? glm::clamp(tilt, 0.f, 1.f) : glm::clamp((tilt - 0.5f) * 2, 0.f, 1.f);
        moveVelocity = vectors::Direction(direction) * (dashes ? info.currentDashForwardSpeed() : glm::mix(least, run, share));
    } else {
        // Velocities that don't come from the stick add up until ApplyForces clears them, unless
        // the caller asks for a reset.
        moveVelocity += direction;
    }
    moveDirection = vectors::Direction(moveVelocity);
    controls_->currentSubState = SubStates::MovingForward;
}

void PhysicsScript::Rotate(float angle, float speed, float seconds)
{
    const float camera = vectors::Yaw(Battle::BattleUtility::GetMoveCameraRotation(character_->cameraForward));
    // The turn is limited in both directions: at 180 degrees per second and a step of 0.02
    // seconds, at most 3.6 degrees, even if 90 are wanted.
    const float wanted = vectors::Difference(vectors::Yaw(transform->rotation), camera + angle), most = speed * seconds;
    actorController->Rotate(vectors::Turned(glm::clamp(wanted, -most, most)));
}

void PhysicsScript::Jump()
{
    if ((isTakingOff && currentAirJumps >= 1) || controls_->currentMove)
        return;
    isTakingOff = isLanding = false;
    controls_->SetStoredMove(nullptr);
    controls_->potentialBlock = false;
    // The stored move and the readiness to block are already gone here, even if the jump is now
    // refused.
    if (controls_->IsLying() || controls_->currentSubState == SubStates::Stunned || controls_->currentSubState == SubStates::Blocking
        || currentAirJumps >= physicData().multiJumps)
        return;
    moveDirection.y = 1;
    ++currentAirJumps;
    // The direction comes from a Move earlier in the same step; without one, the jump goes
    // straight up. The y part set above has no effect on the force, since ApplyForces takes only x
    // and z from it.
    horizontalForce = moveDirection * physicData().jumpDistance;
    verticalForce = physicData().jumpForce;
    SetVerticalData(physicData().jumpForce);
    // Remembers where the body's fall timer stood at the start, so that ApplyForces can measure
    // the time since this jump.
    jumpAirTime = actorController->FallDuration;
    ApplyForces(controls_->currentMove, /*isJump=*/true);
}

void PhysicsScript::AddForce(const vec3& push)
{
    isGroundBouncing = isWallBouncing = false;
    if (!physicData().cumulativeForce) {
        verticalForce = 0;
        horizontalForce = vec3(0);
    } else if (push.y > 0 && verticalForce < 0 && Ostrel::config->comboOptions.resetFallingForceOnHit) {
        // Drops only the downward force collected in this step, not the speed the body already
        // has. With -50 collected, a push of 80 results in 80 instead of 30.
        verticalForce = 0;
    }
    horizontalForce += vectors::Flat(push);
    verticalForce += push.y;
    SetVerticalData(verticalForce);
}

void PhysicsScript::ResetForces(bool resetXZ, bool resetY)
{
    if (!resetXZ && !resetY)
        return;
    // Works on the body's present velocity. Forces still waiting for ApplyForces are kept.
    const vec3 velocity = actorController->Velocity();
    actorController->SetVelocity({ resetXZ ? 0 : velocity.x, resetY ? 0 : velocity.y, resetXZ ? 0 : velocity.z });
}

void PhysicsScript::ForceGrounded()
{
    verticalForce = 0;
    horizontalForce = vec3(0);
    SetVerticalData(0);
    currentAirJumps = 0;
    isTakingOff = isLanding = isGroundBouncing = isWallBouncing = false;
    if (const auto ground = actorController->TestGrounding(transform->WorldPosition()))
        actorController->SetPosition(ground->point);
    controls_->currentState = PossibleStates::Stand;
}

vec3 PhysicsScript::TransformForceDirection(
    const Transform& owner, const Transform* target, const vec3& force, const vec3& offset, bool useForceDirection, bool useForceDirY)
{
    if (!useForceDirection || !target)
        return TransformExtensions::Rotation(*owner.object) * force;
    const vec3 to = target->WorldPosition();
    vec3 from = owner.WorldPosition() + owner.rotation * offset;
    // At equal heights the direction is level, so only force.y lifts. For a target 3 metres ahead
    // and 4 above, a force of (0, 5, 10) stays (0, 5, 10); with the height included it becomes (0,
    // 13, 6). The x part is not used towards a target.
    if (!useForceDirY)
        from.y = to.y;
    return vectors::Direction(to - from) * force.z + vec3(0, force.y, 0);
}

// Time in the air

PhysicsScript::AirTime PhysicsScript::GetAirTimeByVelocity(float velocity, float gravity) const
{
    // The lower limit prevents a division by zero without gravity. A speed of 10 against a pull of
    // 20 rises for 0.5 seconds, and on level ground the flight lasts 1 second.
    const float pull = std::max(std::abs(gravity), 0.000001f), up = velocity > 0 ? velocity / pull : 0;
    if (IsGrounded())
        return { 2 * up, up };
    const auto ground = actorController->TestGrounding(transform->WorldPosition());
    constexpr float unknownHeight = 20; // metres; used if no ground is found below
    const float height = ground && ground->distance > 0 ? ground->distance : unknownHeight;
    // A rising fighter passes its starting height again at its starting speed, so only the rest of
    // the fall is calculated here. With speed 10, pull 20 and height 7.5 this is (20 - 10) / 20 =
    // 0.5 seconds, 1.5 in total.
    const float down = (std::sqrt(velocity * velocity + 2 * pull * height) - std::abs(velocity)) / pull;
    return { down + 2 * up, up };
}

PhysicsScript::AirTime PhysicsScript::GetPossibleAirTime(float push) const
{
    const float weight = actorController->Mass * CharacterController::WeightOfMass;
    return GetAirTimeByVelocity(actorController->Velocity().y + push / weight, actorController->Gravity.y);
}

/// Adds a vertical force to the sum of this flight, and calculates how long the flight will last.
void PhysicsScript::SetVerticalData(float push)
{
    // Must happen before the force reaches the body: the forecast adds the push to the present
    // velocity, and would otherwise count it twice.
    const AirTime flight = GetPossibleAirTime(push);
    airTime = flight.whole;
    airUpTime = flight.up;
    const float before = verticalTotalForce;
    verticalTotalForce += push;
    if (before != 0 && verticalTotalForce == 0) // 0 would mean that the fighter is on the ground
        verticalTotalForce = before > 0 ? 0.000001f : -0.000001f;
}

/// Sets gravity as the current move requires. After a move with reduced gravity, it returns to normal within 0.1 seconds.
void PhysicsScript::SetGravity(const MoveInfo* move)
{
    // A current move decides alone whether gravity is felt; the fighter's own setting counts only
    // without one.
    const bool isFelt = move ? !move->ignoreGravity : !physicData().ignoreGravity;
    actorController->IsGravityEnabled = isFelt;
    actorController->ignoreFriction = move && move->ignoreFriction;
    if (move)
        lastMoveTime = -1;
    float& weight = actorController->gravityWeight;
    const float curve = moves_->anmorphControl().GetCurve("GW", 1);
    const double now = world.clock.Now();
    if (!isFelt) {
        weight = 0;
    } else if (move && move->useGravityByCurve) {
        weight = curve;
        // Marks that the return to normal has not begun, so the next step without the curve starts
        // its timer.
        if (weight < 1)
            gravityWeightTime = -1;
    } else if (move || weight < 1) {
        if (gravityWeightTime < 0) {
            gravityWeightTime = now;
            weight = curve;
        } else {
            // Each step blends from the weight already reached, so the return is faster than a
            // straight line: from 0, after 0.02 seconds it is 0.2, after 0.04 already 0.52.
            weight = glm::mix(weight, 1.f, glm::clamp(float(now - gravityWeightTime) / 0.1f, 0.f, 1.f));
        }
    }
}

/// Moves the fighter towards the place to which an opponent's move pulls it.
void PhysicsScript::PullIn()
{
    const Ptr<M::PullIn> pull = controls_->activePullIn;
    actorController->ignoreOtherController = true;
    const vec3 from = transform->WorldPosition();
    // Covers a share of the remaining distance, for example a fifth at speed 10 and 0.02 seconds.
    // The limit of 1 prevents overshooting.
    actorController->Move((pull->position - from) * glm::clamp(controls_->deltaTime * float(pull->speed), 0.f, 1.f));
    if (glm::distance(pull->position, from) <= pull->targetDistance || controls_->currentSubState != SubStates::Stunned)
        controls_->activePullIn = nullptr;
}

void PhysicsScript::ApplyForces(const Ptr<MoveInfo>& move, bool isJump)
{
    // Returns before anything is cleared, so forces collected by a frozen fighter take effect once
    // it can move again.
    if (!Enabled() || !object->ActiveInScene() || freeze())
        return;
    actorController->airResistance_P = Ostrel::config->airDensity;
    // `normalizedJumpArc` is the progress of the flight: 0 at its start, 0.5 at the highest point, 1 at the landing.
    const float flown = actorController->FallDuration - jumpAirTime;
    // With 0.5 seconds of rising in a flight of 1.5, the progress is 0.25 after 0.25 seconds and
    // 0.75 after 1 second.
    controls_->normalizedJumpArc = airTime <= 0 ? 1
        : flown < airUpTime                     ? 0.5f * flown / airUpTime
                            : glm::clamp(0.5f + 0.5f * (flown - airUpTime) / std::max(0.001f, airTime - airUpTime), 0.5f, 1.f);
    SetGravity(move.get());

    if (controls_->activePullIn)
        PullIn();
    else if ((!move || !move->ignoreGravity) && verticalForce < 0 && IsGrounded() && controls_->currentSubState != SubStates::Stunned)
        verticalForce = 0;

    Step step { { horizontalForce.x, verticalForce, horizontalForce.z }, moveVelocity, moveDirection };
    if (step.push != vec3(0))
        actorController->AddImpulse(step.push);
    // While the animation moves the fighter, collected velocity is ignored unless the current move
    // permits control.
    if (step.velocity != vec3(0) && (!controls_->applyBasicMoveRootMotion || (move && MoveInfo::IsCanControlMovement(move.get()))))
        actorController->RelativeMove(step.velocity * controls_->deltaTime);
    if (isJump)
        actorController->DoUpdate(controls_->deltaTime);
    // Cleared before ground or flight is handled, so that a force added there is kept for the next
    // step. Those methods read the copy in `step`.
    verticalForce = 0;
    horizontalForce = moveDirection = moveVelocity = vec3(0);
    if (controls_->IsLying())
        return;
    if (IsGrounded()) {
        OnGround(move.get(), step);
    } else {
        prevIsGroundTimes = 0;
        InAir(move.get(), step);
    }
}

}
