#include "presentation/camera/orbitrig.h"

#include "battle/fighter/player.h"
#include "battle/flow/ingamemanager.h"
#include "platform/stage/set.h"
#include "platform/stage/shown.h"
#include "platform/stage/sparks.h"
#include "presentation/camera/angles.h"

/// Keeps the player's target visible: the camera turns just enough to bring the target into a vertical band in the middle of the screen.
namespace M::Battle::Cameras {

namespace {

/// Returns the horizontal field of view for a vertical one, in degrees.
float Across(float fieldOfView, float aspect) { return 2 * glm::degrees(std::atan(std::tan(glm::radians(fieldOfView) / 2) * aspect)); }
float PitchOf(const glm::vec3& way) { return glm::degrees(std::asin(glm::clamp(-vectors::Direction(way).y, -1.f, 1.f))); }

/// Returns the angle between the middle of the picture and a position on the screen, which is between 0 and 1.
float AngleAt(float place, float fieldOfView) { return glm::degrees(std::atan((2 * place - 1) * std::tan(glm::radians(fieldOfView) / 2))); }

/// Returns by how much an angle is outside the limits, or 0.
float Beyond(float angle, float low, float high) { return angle < low ? angle - low : angle > high ? angle - high : 0; }

/// Returns the smallest rotation after which `way` is within a band of the screen; `margin` is the space on both sides of it. Of this
/// rotation, only the given share is applied.
glm::quat PlaceWithin(const glm::quat& from, const glm::vec3& way, float margin, float fieldOfView, float aspect, float share)
{
    const glm::vec3 ahead = from * vectors::forward;
    const float across = -AngleAt(margin, Across(fieldOfView, aspect));
    const float yaw = Beyond(vectors::Difference(vectors::Yaw(ahead), vectors::Yaw(way)), -across, across);
    const float pitch = Beyond(PitchOf(way) - PitchOf(ahead), -fieldOfView / 2, fieldOfView / 2);
    return vectors::Turned(yaw * share) * from * glm::angleAxis(glm::radians(pitch * share), glm::vec3(1, 0, 0));
}

}

/// Returns the width of the picture divided by its height.
float OrbitRig::Aspect() const
{
    const Ref<stage::Set> set = stage::ShownIn(world);
    return set ? set->Seen().aspect : stage::Camera().aspect;
}

/// Returns the real field of view; on a narrow screen, it is larger than that in the settings.
float OrbitRig::Angle() const { return eye_ ? eye_->angle : currentSetting.fieldOfView; }

/// Returns the position of a point on the screen, from 0 to 1 in both directions, and its distance from the camera.
glm::vec3 OrbitRig::InView(const glm::vec3& point) const
{
    const glm::vec3 from = eye_ ? eye_->transform->WorldPosition() : place_; // a wall can have moved the camera away from `place_`
    const glm::vec3 seen = glm::inverse(rotation_) * (point - from);
    const float half = seen.z * std::tan(glm::radians(Angle()) / 2);
    return { 0.5f - seen.x / (half * Aspect()) / 2, 0.5f + seen.y / half / 2, seen.z };
}

bool OrbitRig::IsOutOfScreenX(const glm::vec3& point, float margin)
{
    const glm::vec3 seen = InView(point);
    const float edge = margin - 0.1f;
    outOfScreenX_ = -edge;
    return seen.x <= -edge || seen.x >= edge + 1 || seen.z < 0;
}

bool OrbitRig::IsOutOfScreen(const glm::vec3& point, float horizontal, float vertical) const
{
    const glm::vec3 seen = InView(point);
    return seen.x <= 0.1f - horizontal || seen.x >= horizontal + 1 || seen.y <= -vertical || seen.y >= vertical + 0.9f;
}

/// Returns a rotation that brings the target to the edge of the band at once, and then slowly further in.
glm::quat OrbitRig::GetQuaternion(const glm::vec3& way, float seconds) const
{
    const float angle = Angle(), aspect = Aspect();
    const glm::quat edge = PlaceWithin(vectors::Look(Forward()), way, outOfScreenX_, angle, aspect, 1);
    return PlaceWithin(edge, way, outOfScreenX_ + 0.05f, angle, aspect, seconds > 0 ? seconds / std::max(100.f, seconds) : 1);
}

/// Turns the camera to the locked target if that is beyond the side of the screen. Returns whether it turns.
bool OrbitRig::TurnToLockTarget(float seconds)
{
    const bool isAttack = UseAttackLock && attackLock;
    if ((!lockPlayerTarget && !isAttack) || !InGameManager::IsValid())
        return false;
    const Ref<Player>& player = InGameManager::I()->player;
    const Ref<BaseClass::StageObject> target = player ? player->GetCurrentLockTarget() : nullptr;
    if (!target || !IsOutOfScreenX(target->transform->WorldPosition())) {
        attackLock = false;
        lockVelocity_ = 0;
        return false;
    }
    constexpr float anySpeed = std::numeric_limits<float>::max();
    const float yaw = targetSetting.cameraEulerAngles.y;
    const float goal = vectors::Yaw(GetQuaternion(target->transform->WorldPosition() - anchorPosition_, seconds));
    if (lockVelocity_ == 0) { // limits the speed at the beginning of the turn
        SmoothDampAngle(yaw, goal, lockVelocity_, seconds, anySpeed, seconds);
        lockVelocity_ = glm::clamp(lockVelocity_, -refLockViewStartVelocity, refLockViewStartVelocity);
    }
    SetYaw(SmoothDampAngle(yaw, goal, lockVelocity_, isAttack ? attackLockSmoothTime : lockPlayerViewSmoothTime, anySpeed, seconds));
    return true;
}

}
