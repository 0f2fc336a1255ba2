#pragma once

#include "platform/component.h"

#include <glm/vec3.hpp>

namespace M::Battle::Cameras {

/// Keeps a camera in front of walls: it comes nearer when one of these layers stands between it and its anchor, and goes back slowly.
/// Scenery that only hides the hero is drawn see-through instead.
class ProtectCameraClip : public Component {
public:
    /// Where the camera may stand.
    glm::vec3 DoUpdate(const glm::vec3& anchor, const glm::vec3& wanted, float seconds);

    uint32_t layer = 0; // a bit for each layer that blocks the view
    float clipMoveTime = 0.05f, returnTime = 0.4f; // of smoothing, on the way in and out
    float sphereCastRadius = 0.1f;
    float closestDistance = 0.5f;

private:
    float currentDist_ = -1, moveVelocity_ = 0;
};

}
