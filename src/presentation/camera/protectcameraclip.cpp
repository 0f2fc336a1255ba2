#include "presentation/camera/protectcameraclip.h"

#include "platform/bodies/space.h"
#include "platform/world.h"
#include "presentation/camera/angles.h"

DESCRIBE(M::Battle::Cameras::ProtectCameraClip, layer, clipMoveTime, returnTime, sphereCastRadius, closestDistance)

namespace M::Battle::Cameras {

glm::vec3 ProtectCameraClip::DoUpdate(const glm::vec3& anchor, const glm::vec3& wanted, float seconds)
{
    const float full = glm::distance(anchor, wanted);
    if (layer == 0 || full <= 0)
        return wanted;
    const glm::vec3 way = (wanted - anchor) / full;
    bodies::Asked walls;
    walls.layers.bits = layer;
    const auto blocked = world.Get<bodies::Space>().Cast(bodies::Shape::Sphere(sphereCastRadius), anchor, way * full, walls);
    const float goal = blocked ? blocked->distance : full;
    if (currentDist_ < 0)
        currentDist_ = full;
    const float time = currentDist_ > goal ? clipMoveTime : returnTime;
    currentDist_ = SmoothDamp(currentDist_, goal, moveVelocity_, time, std::numeric_limits<float>::max(), seconds);
    currentDist_ = std::clamp(currentDist_, std::min(closestDistance, full - 0.01f), full);
    return anchor + way * currentDist_;
}

}
