#pragma once

#include "platform/vectors.h"

namespace M::Battle::BattleUtility {

/// Returns the rotation of an upright figure that faces in the camera's direction.
inline glm::quat GetMoveCameraRotation(const glm::vec3& cameraForward) { return vectors::Upright(cameraForward); }

/// Returns the rotation that turns a fighter towards its direction of movement. `way` is relative to the camera. A fighter that was already
/// moving (`isLastMove`) turns by at most `speed` degrees per second; others turn at once.
inline glm::quat CalculateMoveRotate(
    const glm::quat& rotation, const glm::vec3& way, const glm::quat& cameraRotation, float speed, bool isLastMove, float seconds)
{
    const float wanted = vectors::Difference(vectors::Yaw(rotation), vectors::Yaw(cameraRotation * way));
    const float most = (isLastMove ? speed : 18000) * seconds; // 18000: so fast that it turns at once
    return vectors::Turned(glm::clamp(wanted, -most, most));
}

}
