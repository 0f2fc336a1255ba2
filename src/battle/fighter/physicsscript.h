#pragma once

#include "battle/fighter/charactercontroller.h"
#include "battle/fighter/moves/effects.h"
#include "battle/fighter/physicsdata.h"

namespace M {

class ControlsScript;
class MoveSetScript;
struct BasicMoveInfo;
struct MoveInfo;

namespace Battle {
class Character;
}

/// Calculates how a fighter moves: steps, jumps, forces, falls and landings. It collects everything that happens in a step and passes it to
/// the fighter's CharacterController in ApplyForces. It also plays the matching basic animations.
class PhysicsScript : public Component {
public:
    void Initialize() { SetComponent(); }
    /// Finds or creates the components that this one works with.
    void SetComponent();
    void ClearPhysicsData();

    /// Moves the fighter. With `isUseInput`, `direction` is that of the stick (x to the right, z forward); otherwise it is a velocity in
    /// the fighter's own space.
    void Move(glm::vec3 direction, bool resetVelocity, bool isUseInput);
    void Rotate(const glm::quat& turn) { actorController->Rotate(turn); }
    /// Turns the fighter towards an angle relative to the camera's direction. The angle is in degrees, the speed in degrees per second.
    void Rotate(float angle, float speed, float seconds);
    /// Starts a jump, also in the air if the fighter has jumps left.
    void Jump();
    /// Adds a force in world space.
    void AddForce(const glm::vec3& push);
    /// Stops the fighter's horizontal movement (XZ), its vertical movement (Y), or both.
    void ResetForces(bool resetXZ, bool resetY);
    /// Puts the fighter on the ground and cancels all forces.
    void ForceGrounded();
    /// Passes everything collected in this physics step to the fighter's body, and then handles landing or flight. Must be called once
    /// per step.
    void ApplyForces(const Ptr<MoveInfo>& move = nullptr, bool isJump = false);

    bool freeze() const;
    bool IsJumping() const { return currentAirJumps > 0; }
    bool IsMoving() const { return moveDirection != glm::vec3(0); }
    bool IsGrounded() const { return actorController->IsGrounded() || actorController->PrevIsGrounded(); }
    const PhysicsData& physicData() const;
    void ApplyNewWeight(float weight) { actorController->Mass = weight / CharacterController::WeightOfMass; }
    void ResetWeight() { ApplyNewWeight(physicData().weight); }

    struct AirTime {
        float whole = 0, up = 0;
    };
    /// How many seconds the fighter will be in the air, and how many of them rising, if it starts with this vertical speed or force.
    AirTime GetAirTimeByVelocity(float velocity, float gravity) const;
    AirTime GetPossibleAirTime(float push) const;

    /// Converts a force to world space. It is relative to the owner's rotation or, with `useForceDirection`, points from `offset` on the
    /// owner to the target.
    static glm::vec3 TransformForceDirection(const Transform& owner, const Transform* target, const glm::vec3& force,
        const glm::vec3& offset, bool useForceDirection, bool useForceDirY);

    Ref<CharacterController> actorController;
    bool isGroundBouncing = false, isWallBouncing = false;
    int32_t wallBounceTimes = 0;
    bool isTakingOff = false; // a jump has been started and begins after a short delay
    bool isLanding = false;
    int32_t currentAirJumps = 0;
    float airTime = 0, airUpTime = 0; // seconds in the air and seconds of rising, for the present flight
    Enums::BasicMoveReference overrideStunAnimation = Enums::BasicMoveReference::None; // replaces the animation that would match the stun
    Ptr<const HitTypeOptions> overrideFallDownEffect; // effect for the next landing
    float fallDownEffectDistance = 0;

private:
    /// A copy of what was collected in this step.
    struct Step {
        glm::vec3 push { 0 }, velocity { 0 }, direction { 0 };
    };

    void ResetLanding() { isLanding = false; }
    void SetVerticalData(float push);
    void SetGravity(const MoveInfo* move);
    void PullIn();
    void OnGround(const MoveInfo* move, Step& step);
    bool Bounce(const Step& step);
    /// Handles a landing. Returns true if nothing else may happen in this step.
    bool Land(const MoveInfo* move, Step& step);
    void FallDown();
    void ShowLanding();
    void Walk(const MoveInfo* move, const Step& step);
    void InAir(const MoveInfo* move, const Step& step);
    const BasicMoveInfo* StunnedInAir(const Step& step) const;
    const BasicMoveInfo* Rising(const Step& step);
    const BasicMoveInfo* Falling(const Step& step);
    void PlayInAir(const BasicMoveInfo& move, float seconds, float mark);
    void ChooseFallDownEffect();
    void Play(const BasicMoveInfo& move, const std::string& clip = "", float speed = 0, bool isShare = false);

    Ref<ControlsScript> controls_;
    Ref<MoveSetScript> moves_;
    Ref<Battle::Character> character_;
    glm::vec3 moveVelocity { 0 }, moveDirection { 0 }, horizontalForce { 0 };
    float verticalForce = 0;
    float verticalTotalForce = 0; // sum of the vertical forces since the fighter left the ground; never 0 while it is in the air
    int32_t prevIsGroundTimes = 0, groundBounceTimes = 0;
    float jumpAirTime = 0;
    double lastMoveTime = -1; // time at which the fighter started to run
    double gravityWeightTime = -1; // time at which gravity began to return to normal
};

}
