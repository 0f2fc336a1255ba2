#include "presentation/camera/camerafollow.h"

#include "platform/stage/set.h"
#include "platform/world.h"

DESCRIBE(Quorl2::Walk::CameraFollow, targetObject, speedscale, sfscale, camOffsetXScale, distance, lookatoffset, xrange, copyPos)
DESCRIBE(Quorl2::Walk::CameraFollowA)

using glm::vec3;

namespace Quorl2::Walk {

void CameraFollow::OnCreate()
{
    eye_ = object->Find<stage::Eye>();
    origin_ = transform->WorldPosition();
}

Ref<Transform> CameraFollow::Target() const
{
    const Ref<GameObject> found = targetObject.empty() ? nullptr : world.Find(targetObject);
    return found ? found->transform : nullptr;
}

float CameraFollow::Depth(float x) const { return (std::abs(x) * sfscale + origin_.z) * distance; }

void CameraFollow::Close(const vec3& wanted)
{
    transform->WorldPosition(glm::mix(transform->WorldPosition(), wanted, std::min(1.f, world.clock.Delta() * speedscale)));
}

void CameraFollow::Style_LRR()
{
    const Ref<Transform> target = Target();
    if (!target)
        return;
    const vec3 place = target->WorldPosition();
    Close({ place.x * (1 + camOffsetXScale), transform->WorldPosition().y, Depth(place.x) });
    eye_->target = place;
}

void CameraFollow::Style_LRRL3()
{
    constexpr float lead = 0.7f, turnSpeed = 4.5f, near = 0.05f;
    const Ref<Transform> target = Target();
    if (!target)
        return;
    const vec3 place = target->WorldPosition(), look = place + vec3(0, lookatoffset, 0);
    const float ahead = place.x * (1 + lead), x = std::clamp(ahead, xrange.x, std::max(xrange.x, xrange.y));
    const bool isAtEnd = x != ahead;
    isLimit_ |= isAtEnd;
    Close({ x, transform->WorldPosition().y, Depth(place.x) });
    if (isAtEnd)
        return;
    if (!isLimit_) {
        eye_->target = look;
        return;
    }
    eye_->target = glm::mix(eye_->target, look, std::min(1.f, world.clock.Delta() * turnSpeed));
    isLimit_ = glm::distance(eye_->target, look) > near;
}

void CameraFollow::SetPos() { transform->WorldPosition({ copyPos.x, transform->WorldPosition().y, copyPos.y }); }

}
