#pragma once

#include "platform/bodies/motor.h"
#include "platform/gameobject.h"

#include <map>

namespace M {

/// The body of a fighter, or of anybody who walks: its weight, what drives it, and whom it pushes aside. The motor beside it finds the
/// way; this class decides how fast, and where to.
///
/// Its owner moves it on with DoUpdate once in each physics step, after all wishes of that step.
class CharacterController : public Component, public bodies::MotorGuide {
public:
    static constexpr int32_t NoPushing = 9999; // from this rank on nobody pushes, or is pushed
    static constexpr float WeightOfMass = 35; // the weight of a body with the mass 1

    /// Finds or makes the motor and its capsule.
    void SetUp(float radius, float height);
    void DoUpdate(float seconds, bool isFixedUpdate = true);

    // For the next update. Moves add up.

    void Move(const glm::vec3& way) { move_ += way; }
    void RelativeMove(const glm::vec3& way) { move_ += transform->rotation * way; }
    void SetVelocity(const glm::vec3& velocity) { wantedVelocity_ = velocity; }
    void SetRelativeVelocity(const glm::vec3& velocity) { wantedVelocity_ = transform->rotation * velocity; }
    void Rotate(const glm::quat& turn) { turn_ = turn_ * turn; }
    /// Degrees a second about each axis, until it is changed.
    void SetRotationVelocity(const glm::vec3& velocity) { spin_ = velocity; }
    /// Changes the velocity once, by the push divided by the weight.
    void AddImpulse(const glm::vec3& push) { forces_.push_back({ push, 0, 0 }); }
    /// Pushes for so many seconds; 0 or less means until it is removed.
    void AddForce(const glm::vec3& push, float seconds);
    void RemoveAllForce() { forces_.clear(); }

    // At once.

    void SetPosition(const glm::vec3& feet);
    void SetRotation(const glm::quat& rotation) { transform->rotation = rotation; }

    glm::vec3 Velocity() const { return motor_ ? motor_->velocity : glm::vec3(0); }
    bool IsGrounded() const { return isGrounded_; }
    /// For the copy of a fighter that another machine moves.
    void IsGrounded(bool value) { isGrounded_ = value; }
    bool PrevIsGrounded() const { return prevIsGrounded_; }
    float CharacterRadius() const;
    /// How far the ground lies below. Nothing when there is none within reach.
    std::optional<bodies::Hit> TestGrounding(const glm::vec3& feet) const;
    Ref<bodies::Collider> Body() const { return motor_ ? motor_->body : nullptr; }

    /// Passes through the other one, and is passed through, until told otherwise.
    void IgnoreCollision(bodies::Collider& other, bool ignore);
    void ClearIgnoreCollisions() { ignored_.clear(); }

    glm::vec3 Gravity { 0, -9.81f, 0 };
    float gravityWeight = 1;
    bool IsGravityEnabled = true, ignoreFriction = false;
    float Mass = 2; // the weight divided by WeightOfMass
    float simulatedMass = 0.3f; // how hard it pushes
    float friction_C = 1, airResistance_S = 1, airResistance_C = 0.8f, airResistance_P = 0.8f;
    float MaxStepHeight = 0.3f, MaxSlopeAngle = 45, GroundingDistance = 3;
    bool AllowPushback = true, AllowOtherPushBack = true; // it pushes others, others push it
    int32_t PushBackWeights = 0; // nobody pushes those of a higher rank
    bool ignoreOtherController = false; // passes through other bodies
    bool isBuilding = false; // never moves
    bool autoDoFixedUpdate = false; // moves on by itself

    float FallDuration = 0; // seconds since it stood
    float maxtGroundDistance = 0, lastMaxtGroundDistance = 0; // the greatest height of this fall, and the same before the last update
    glm::vec3 GroundSurfacePoint { 0 };

private:
    struct Force {
        glm::vec3 value;
        double from, seconds;
    };

    void OnStep() override;
    void OnDisable() override { ClearIgnoreCollisions(); }

    void BeforeUpdate(float seconds) override;
    void OnGroundHit(const bodies::MotorHit& hit) override { GroundSurfacePoint = hit.point; }
    void Turn(glm::quat& rotation, float seconds) override;
    void Steer(glm::vec3& velocity, float seconds) override;
    void OnHit(const bodies::MotorHit& hit) override;
    void OnPush(bodies::Motor& other, const bodies::MotorHit& hit, const glm::vec3& velocity) override;
    void AfterUpdate(float seconds) override;

    void PassThroughOthers();
    void TakeBackLastMove(glm::vec3& velocity) const;
    glm::vec3 Pushed();
    float GroundFriction() const;
    void SlowDown(glm::vec3& velocity, float seconds) const;
    bool IsOnIce() const;

    Ref<bodies::Motor> motor_;
    glm::vec3 move_ { 0 }, spin_ { 0 };
    glm::quat turn_ { 1, 0, 0, 0 };
    std::optional<glm::vec3> wantedVelocity_, lastMoveVelocity_;
    std::vector<Force> forces_;
    std::map<uint32_t, Hold> ignored_; // by the other collider
    bool isGrounded_ = true, prevIsGrounded_ = true;
    bool hangs_ = false; // falling, it got stuck on somebody
    bool ignoredLast_ = false;
    float seconds_ = 0; // of this update
    float chainMass_ = 0, chainRatio_ = 0; // of those who push each other in this frame
    uint64_t pushFrame_ = 0;
};

}
