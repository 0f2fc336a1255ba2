#include "presentation/camera/camerafollow.h"

#include "platform/stage/set.h"
#include "platform/vectors.h"
#include "platform/world.h"

DESCRIBE(Quorl2::Walk::CameraFollow, targetObject, speedscale, sfscale, camOffsetXScale, distance, xrange, copyPos, copyRotY)
DESCRIBE(Quorl2::Walk::CameraFollowA)

using glm::vec3;

namespace Quorl2::Walk {

void CameraFollow::OnCreate()
{
    eye_ = object->Find<stage::Eye>();
    origin_ = transform->WorldPosition();
    ahead_ = eye_->target - origin_;
}

Ref<Transform> CameraFollow::Target() const
{
    const Ref<GameObject> found = targetObject.empty() ? nullptr : world.Find(targetObject);
    return found ? found->transform : nullptr;
}

/// Returns how far back the camera stands if the figure is at `x`.
float CameraFollow::Depth(float x) const { return (std::abs(x) * sfscale + origin_.z) * distance; }

/// Moves the camera a part of the way to the wanted position.
void CameraFollow::Close(const vec3& wanted)
{
    transform->WorldPosition(glm::mix(transform->WorldPosition(), wanted, std::min(1.f, world.clock.Delta() * speedscale)));
}

float CameraFollow::TurnTo(const vec3& place, float share)
{
    const float yaw = vectors::Yaw(ahead_), left = std::remainder(vectors::Yaw(place - transform->WorldPosition()) - yaw, 360.f);
    const vec3 flat = vectors::Turned(yaw + left * share) * vectors::forward * glm::length(vectors::Flat(ahead_));
    ahead_ = { flat.x, ahead_.y, flat.z };
    return std::abs(left * (1 - share));
}

void CameraFollow::Style_LRR()
{
    const Ref<Transform> target = Target();
    if (!target)
        return;
    const vec3 place = target->WorldPosition();
    Close({ place.x * (1 + camOffsetXScale), transform->WorldPosition().y, Depth(place.x) });
    TurnTo(place, 1);
    eye_->target = transform->WorldPosition() + ahead_;
}

void CameraFollow::Style_LRRL3()
{
    // `near` in degrees: closer than that, the camera no longer has to turn back
    constexpr float lead = 0.7f, turnSpeed = 4.5f, near = 0.5f;
    const Ref<Transform> target = Target();
    if (!target)
        return;
    const vec3 place = target->WorldPosition();
    const float ahead = place.x * (1 + lead), x = std::clamp(ahead, xrange.x, std::max(xrange.x, xrange.y));
    const bool isAtEnd = x != ahead;
    isLimit_ |= isAtEnd;
    Close({ x, transform->WorldPosition().y, Depth(place.x) });
    if (!isAtEnd)
        isLimit_ = TurnTo(place, isLimit_ ? std::min(1.f, world.clock.Delta() * turnSpeed) : 1) >= near;
    eye_->target = transform->WorldPosition() + ahead_;
}

void CameraFollow::SetPos()
{
    transform->WorldPosition({ copyPos.x, transform->WorldPosition().y, copyPos.y });
    transform->rotation = vectors::Turned(copyRotY);
}

}
