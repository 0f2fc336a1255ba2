#pragma once

#include "platform/bodies/motor.h"
#include "platform/gameobject.h"

#include <map>

namespace M {

/// Moves the body of a fighter: calculates its velocity from moves, forces, gravity and friction, and pushes other bodies aside. The
/// bodies::Motor of the same object then moves it through the scene and handles obstacles. The owner calls DoUpdate once in each physics
/// step, after it has called Move, AddForce etc.
class CharacterController : public Component, public bodies::MotorGuide {
public:
    static constexpr int32_t NoPushing = 9999; // bodies of this rank and above push nobody and can't be pushed
    static constexpr float WeightOfMass = 35; // the weight of a body with the mass 1

    /// Finds or creates the motor, with a capsule of this size that collides with ground, walls and other fighters.
    void SetUp(float radius, float height);
    /// Moves the body for a step of this length. `isFixedUpdate` has no effect.
    void DoUpdate(float seconds, bool isFixedUpdate = true);

    // Movements and forces. They take effect in the next update; several calls of Move add up.

    void Move(const glm::vec3& way) { move_ += way; }
    void RelativeMove(const glm::vec3& way) { move_ += transform->rotation * way; }
    void SetVelocity(const glm::vec3& velocity) { wantedVelocity_ = velocity; }
    void SetRelativeVelocity(const glm::vec3& velocity) { wantedVelocity_ = transform->rotation * velocity; }
    void Rotate(const glm::quat& turn) { turn_ = turn_ * turn; }
    /// Sets the rotation in degrees per second about each axis. It stays until it is changed.
    void SetRotationVelocity(const glm::vec3& velocity) { spin_ = velocity; }
    /// Changes the velocity once, by the push divided by the weight.
    void AddImpulse(const glm::vec3& push) { forces_.push_back({ push, 0, 0 }); }
    /// Applies a force for this many seconds; 0 or less means until RemoveAllForce.
    void AddForce(const glm::vec3& push, float seconds);
    void RemoveAllForce() { forces_.clear(); }

    // Position and rotation. These calls take effect immediately.

    void SetPosition(const glm::vec3& feet);
    void SetRotation(const glm::quat& rotation) { transform->rotation = rotation; }

    glm::vec3 Velocity() const { return motor_ ? motor_->velocity : glm::vec3(0); }
    bool IsGrounded() const { return isGrounded_; }
    /// Sets whether the fighter stands on the ground, as reported by the machine that controls it.
    void IsGrounded(bool value) { isGrounded_ = value; }
    bool PrevIsGrounded() const { return prevIsGrounded_; }
    float CharacterRadius() const;
    /// Finds the ground below a position. Returns nullopt if there is none within reach.
    std::optional<bodies::Hit> TestGrounding(const glm::vec3& feet) const;
    Ref<bodies::Collider> Body() const { return motor_ ? motor_->body : nullptr; }

    /// Lets this body and the other one pass through each other until `ignore` is false.
    void IgnoreCollision(bodies::Collider& other, bool ignore);
    void ClearIgnoreCollisions() { ignored_.clear(); }

    glm::vec3 Gravity { 0, -9.81f, 0 };
    float gravityWeight = 1;
    bool IsGravityEnabled = true, ignoreFriction = false;
    float Mass = 2; // the weight divided by WeightOfMass
    float simulatedMass = 0.3f; // mass that counts when it pushes others
    float friction_C = 1, airResistance_S = 1, airResistance_C = 0.8f, airResistance_P = 0.8f; // air drag: area, coefficient, density
    float MaxStepHeight = 0.3f, MaxSlopeAngle = 45, GroundingDistance = 3;
    bool AllowPushback = true, AllowOtherPushBack = true; // whether it pushes others, and whether others push it
    int32_t PushBackWeights = 0; // its rank; a body can't push others of a higher rank
    bool ignoreOtherController = false; // true: passes through other fighters
    bool isBuilding = false; // true: never moves
    bool autoDoFixedUpdate = false; // true: calls DoUpdate itself in each physics step

    float FallDuration = 0; // seconds since it left the ground
    // greatest height above the ground during this fall, now and before the last update
    float maxtGroundDistance = 0, lastMaxtGroundDistance = 0;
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
    std::map<uint32_t, Hold> ignored_; // by the id of the other collider
    bool isGrounded_ = true, prevIsGrounded_ = true;
    bool hangs_ = false; // true: it got stuck on another body while falling
    bool ignoredLast_ = false;
    float seconds_ = 0; // length of the current update
    // for bodies that push each other in a chain: the largest `simulatedMass` among them, and the share of the velocity that is passed on
    float chainMass_ = 0, chainRatio_ = 0;
    uint64_t pushFrame_ = 0;
};

}
