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

/// What moves a fighter: its steps, jumps, the pushes it takes, falls and landings. Everything of a step is collected, and goes to its
/// body (CharacterController) in ApplyForces. What it looks like on the way follows from that, too.
class PhysicsScript : public Component {
public:
    void Initialize() { SetComponent(); }
    void SetComponent();
    void ClearPhysicsData();

    /// As the stick says: x to the right, z ahead. `isUseInput` false means a velocity in the fighter's own axes.
    void Move(glm::vec3 direction, bool resetVelocity, bool isUseInput);
    void Rotate(const glm::quat& turn) { actorController->Rotate(turn); }
    /// Towards an angle from where the camera looks, in degrees and degrees a second.
    void Rotate(float angle, float speed, float seconds);
    void Jump();
    /// A push in the world.
    void AddForce(const glm::vec3& push);
    void ResetForces(bool resetXZ, bool resetY);
    /// Puts the fighter on the ground.
    void ForceGrounded();
    /// Once in each physics step.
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
    /// How long a flight lasts that begins with such a speed.
    AirTime GetAirTimeByVelocity(float velocity, float gravity) const;
    AirTime GetPossibleAirTime(float push) const;

    /// A push in the world: as the attacker stands, or along the way from a point of it to the target.
    static glm::vec3 TransformForceDirection(const Transform& owner, const Transform* target, const glm::vec3& force,
        const glm::vec3& offset, bool useForceDirection, bool useForceDirY);

    Ref<CharacterController> actorController;
    bool isGroundBouncing = false, isWallBouncing = false;
    int32_t wallBounceTimes = 0;
    bool isTakingOff = false; // a jump begins in a moment
    bool isLanding = false;
    int32_t currentAirJumps = 0;
    float airTime = 0, airUpTime = 0; // of this flight
    Enums::BasicMoveReference overrideStunAnimation = Enums::BasicMoveReference::None; // instead of the one that fits
    Ptr<const HitTypeOptions> overrideFallDownEffect; // shown at the next landing
    float fallDownEffectDistance = 0;

private:
    /// What the step's accumulators held before they were cleared.
    struct Step {
        glm::vec3 push { 0 }, velocity { 0 }, direction { 0 };
    };

    void ResetLanding() { isLanding = false; }
    void SetVerticalData(float push);
    void SetGravity(const MoveInfo* move);
    void PullIn();
    void OnGround(const MoveInfo* move, Step& step);
    bool Bounce(const Step& step);
    /// True when nothing more happens in this step.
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
    float verticalTotalForce = 0; // not 0 during a flight
    int32_t prevIsGroundTimes = 0, groundBounceTimes = 0;
    float jumpAirTime = 0;
    double lastMoveTime = -1; // since when it runs
    double gravityWeightTime = -1; // since when gravity comes back
};

}
