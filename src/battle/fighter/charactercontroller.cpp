#include "battle/fighter/charactercontroller.h"

#include "core/constutility.h"
#include "core/scene/layermask.h"
#include "platform/gameobject.h"
#include "platform/vectors.h"
#include "platform/world.h"

DESCRIBE(M::CharacterController, Gravity, Mass, simulatedMass, friction_C, MaxStepHeight, MaxSlopeAngle, AllowPushback, AllowOtherPushBack,
    PushBackWeights, isBuilding, autoDoFixedUpdate)

using glm::vec3;

namespace M {

namespace {

/// Returns the part of a vector that points in this direction.
vec3 Along(const vec3& way, const vec3& direction) { return direction * glm::dot(way, direction); }

/// Combines the friction of fighter and ground in the way that the ground prescribes.
float Friction(float own, const bodies::Collider& ground)
{
    switch (ground.grip) {
    case bodies::Grip::Least: return std::min(own, ground.friction);
    case bodies::Grip::Most: return std::max(own, ground.friction);
    case bodies::Grip::Product: return own * ground.friction;
    case bodies::Grip::Average: break;
    }
    return (own + ground.friction) / 2;
}

/// Returns a vector that is shorter by `loss`, or zero.
vec3 Less(const vec3& way, float loss)
{
    const float length = glm::length(way);
    return loss >= length ? vec3(0) : way * (1 - loss / length);
}

}

void CharacterController::SetUp(float radius, float height)
{
    if (motor_)
        return;
    motor_ = object->Find<bodies::Motor>();
    if (!motor_)
        motor_ = object->Add<bodies::Motor>();
    if (!motor_->body)
        motor_->body = object->Find<bodies::Collider>();
    if (!motor_->body) {
        const Ref<bodies::Collider> body = object->Add<bodies::Collider>();
        body->shape = bodies::Shape::Capsule(radius, std::max(height, 2 * radius));
        body->centre = { 0, std::max(height, 2 * radius) / 2, 0 };
        body->layer = bodies::Layer(LayerMask::NameToLayer(ConstUtility::LayerCharacterController));
        body->Moved();
        motor_->body = body;
    }
    motor_->groundLayers.bits = LayerMask::GetMask({ ConstUtility::LayerGround, ConstUtility::LayerWall, "Default" });
    bodies::TouchTable& table = world.Get<bodies::Space>().table;
    table.Touch(motor_->body->layer, motor_->groundLayers);
    table.Touch(motor_->body->layer, { motor_->body->layer });
    motor_->guide = Ref<bodies::MotorGuide>(this, *this);
}

void CharacterController::OnStep()
{
    if (autoDoFixedUpdate)
        DoUpdate(world.clock.StepLength());
}

void CharacterController::DoUpdate(float seconds, bool)
{
    if (isBuilding || !motor_ || !motor_->Enabled() || seconds <= 0)
        return;
    motor_->stepHeight = MaxStepHeight;
    motor_->steepest = MaxSlopeAngle;
    motor_->Update(seconds);
    if (pushFrame_ != world.clock.Frame())
        chainMass_ = chainRatio_ = 0;
}

void CharacterController::SetPosition(const vec3& feet)
{
    if (motor_)
        motor_->Place(feet);
    else
        transform->WorldPosition(feet);
}

float CharacterController::CharacterRadius() const { return motor_ && motor_->body ? motor_->body->shape.radius : 0.5f; }

void CharacterController::AddForce(const vec3& push, float seconds)
{
    forces_.push_back({ push, world.clock.StepNow(), seconds > 0 ? seconds : 1e9 }); // 1e9: until RemoveAllForce
}

std::optional<bodies::Hit> CharacterController::TestGrounding(const vec3& feet) const
{
    if (!motor_)
        return std::nullopt;
    const float half = motor_->body->shape.size.y / 2;
    const bodies::Asked asked { .layers = motor_->groundLayers, .except = motor_->body.Get() };
    std::optional<bodies::Hit> hit = world.Get<bodies::Space>().Cast(
        motor_->body->shape, feet + vectors::up * (2 * half), vec3(0, -(GroundingDistance * 3 + 0.001f + half), 0), asked);
    if (hit)
        hit->distance = std::max(0.f, hit->distance - half);
    return hit;
}

// Bodies that this one passes through

void CharacterController::IgnoreCollision(bodies::Collider& other, bool ignore)
{
    if (!ignore)
        ignored_.erase(other.Id());
    else if (motor_ && motor_->body && !ignored_.contains(other.Id()))
        ignored_.emplace(other.Id(), world.Get<bodies::Space>().Ignore(*this, *motor_->body, other));
}

/// Disables collisions with all fighters nearby.
void CharacterController::PassThroughOthers()
{
    bodies::Asked asked { .except = motor_->body.Get() };
    asked.layers.bits = 1u << motor_->body->layer;
    const bodies::Solid reach(bodies::Shape::Sphere(5 * CharacterRadius()), transform->WorldPosition());
    for (const Ref<bodies::Collider>& other : world.Get<bodies::Space>().Overlap(reach, asked))
        IgnoreCollision(*other, /*ignore=*/true);
}

/// A fighter that got stuck on others while falling passes through them.
void CharacterController::BeforeUpdate(float seconds)
{
    seconds_ = seconds;
    prevIsGrounded_ = isGrounded_;
    if (isGrounded_)
        hangs_ = false;
    else if (FallDuration > 0.05f && lastMaxtGroundDistance > MaxStepHeight && std::abs(Velocity().y) <= 0.1f)
        hangs_ = true;
    ignoreOtherController |= hangs_;
    if (ignoreOtherController)
        PassThroughOthers();
    else if (ignoredLast_)
        ClearIgnoreCollisions();
    ignoredLast_ = ignoreOtherController;

    const vec3 way = glm::length(Velocity()) > vectors::nothing ? Velocity() : glm::length(move_) > vectors::nothing ? move_ : vec3(0);
    if (way.y > 0.001f || (wantedVelocity_ && wantedVelocity_->y > 0.001f)) // moves upwards, such as in a jump
        motor_->LeaveGround();
}

// Velocity

void CharacterController::Turn(glm::quat& rotation, float seconds)
{
    rotation = glm::normalize(rotation * glm::quat(glm::radians(spin_ * seconds)) * turn_);
    turn_ = glm::quat(1, 0, 0, 0);
}

/// Subtracts the velocity that Move caused in the last update, as each Move is valid for one update only.
void CharacterController::TakeBackLastMove(vec3& velocity) const
{
    const vec3 lastFlat = vectors::Flat(*lastMoveVelocity_), flat = vectors::Flat(velocity);
    const float last = lastMoveVelocity_->y;
    // Where the fighter is faster than that Move, only the difference between the two directions remains.
    const vec3 left = glm::length(lastFlat) < glm::length(flat) ? flat - vectors::Direction(lastFlat) * glm::length(flat) : vec3(0);
    float height = velocity.y;
    if (motor_->OnGround() && height < 0)
        height = 0;
    else if (height * last > 0)
        height = std::abs(last) > std::abs(height) ? 0 : height - last;
    velocity = { left.x, height, left.z };
}

/// Returns the change of velocity by all current forces, and removes those that are over.
vec3 CharacterController::Pushed()
{
    const double now = world.clock.StepNow();
    vec3 sum(0);
    std::erase_if(forces_, [&](const Force& force) {
        const bool isOnce = force.seconds == 0;
        if (isOnce || now <= force.from + force.seconds)
            sum += force.value / (Mass * WeightOfMass);
        return isOnce || now > force.from + force.seconds;
    });
    return sum;
}

float CharacterController::GroundFriction() const
{
    return motor_->ground->collider ? Friction(friction_C, *motor_->ground->collider) : friction_C;
}

/// Whether the ground is so slippery that walking changes the velocity only gradually.
bool CharacterController::IsOnIce() const
{
    constexpr float leastHold = 0.1f;
    return motor_->OnGround() && motor_->ground->collider && !ignoreFriction && GroundFriction() < leastHold;
}

/// Reduces the velocity by the resistance of the air and, on the ground, by friction.
void CharacterController::SlowDown(vec3& velocity, float seconds) const
{
    const float weight = Mass * WeightOfMass, air = airResistance_C * 0.5f * airResistance_P * airResistance_S;
    if (!motor_->OnGround() || !IsGravityEnabled) {
        velocity = Less(velocity, air * glm::dot(velocity, velocity) / weight * seconds);
        return;
    }
    const vec3 flat = vectors::Flat(velocity);
    const float loss = (glm::length(Gravity) * GroundFriction() * weight + air * glm::dot(flat, flat)) / weight * seconds;
    const vec3 left = Less(flat, loss);
    velocity = { left.x, velocity.y, left.z };
}

/// Calculates the velocity of this step from the last one, gravity, pushes, friction and the fighter's own movement.
void CharacterController::Steer(vec3& velocity, float seconds)
{
    if (wantedVelocity_)
        velocity = *std::exchange(wantedVelocity_, std::nullopt);
    const bool slides = IsOnIce();
    if (lastMoveVelocity_ && !slides)
        TakeBackLastMove(velocity);
    lastMoveVelocity_ = std::nullopt;

    if (motor_->OnGround())
        velocity = bodies::Motor::Along(velocity, motor_->ground->normal);
    else if (IsGravityEnabled)
        velocity += Gravity * gravityWeight * seconds;
    velocity += Pushed();
    if (!ignoreFriction)
        SlowDown(velocity, seconds);
    if (slides) {
        constexpr float iceAcceleration = 7; // metres per second squared
        const vec3 missing = vectors::Flat(move_ / seconds - velocity);
        velocity += missing - Less(missing, iceAcceleration * seconds);
    } else if (glm::length(move_) > 0) {
        lastMoveVelocity_ = move_ / seconds;
        velocity = Along(velocity, vectors::up) + *lastMoveVelocity_;
    }
    move_ = vec3(0);
}

/// Turns the remembered walking velocity along the surface that was hit, so that TakeBackLastMove later subtracts the right direction.
void CharacterController::OnHit(const bodies::MotorHit& hit)
{
    if (lastMoveVelocity_ && hit.stable)
        lastMoveVelocity_ = bodies::Motor::Along(*lastMoveVelocity_, hit.normal);
}

/// Pushes another fighter aside. If several fighters push in a chain, the heaviest of them determines how fast the other one moves.
void CharacterController::OnPush(bodies::Motor& other, const bodies::MotorHit& hit, const vec3& velocity)
{
    const Ref<CharacterController> pushed = other.object->Find<CharacterController>();
    const auto pushes = [](int32_t rank) { return rank >= 0 && rank < NoPushing; };
    if (!AllowPushback || !pushed || !pushed->AllowOtherPushBack || !pushes(PushBackWeights) || !pushes(pushed->PushBackWeights)
        || PushBackWeights < pushed->PushBackWeights)
        return;
    pushFrame_ = pushed->pushFrame_ = world.clock.Frame();
    chainMass_ = std::max({ chainMass_, simulatedMass, pushed->chainMass_ });
    pushed->chainMass_ = chainMass_;
    float ratio = chainMass_ / pushed->Mass;
    if (chainRatio_ >= ratio) {
        ratio = ratio < 1 ? std::min(1.f, chainRatio_ + ratio * 1.5f) : ratio;
        chainRatio_ = pushed->chainRatio_ = ratio;
    } else {
        pushed->chainRatio_ = std::max(pushed->chainRatio_, ratio);
    }
    pushed->Move((Along(velocity, hit.normal) - other.velocity) * ratio * seconds_);
}

/// Updates how long and from which height the fighter has been falling.
void CharacterController::AfterUpdate(float seconds)
{
    lastMaxtGroundDistance = maxtGroundDistance;
    isGrounded_ = motor_->OnGround();
    if (isGrounded_) {
        FallDuration = maxtGroundDistance = 0;
        return;
    }
    FallDuration += seconds;
    const std::optional<bodies::Hit> ground = TestGrounding(transform->WorldPosition());
    // If no ground is found, it is deeper than TestGrounding reaches.
    maxtGroundDistance = ground ? std::max(maxtGroundDistance, ground->distance) : GroundingDistance * 3.5f;
}

}
