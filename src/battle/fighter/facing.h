#pragma once

#include "platform/vectors.h"

namespace M::Battle::BattleUtility {

/// Returns the rotation of somebody who stands upright and looks where the camera looks.
inline glm::quat GetMoveCameraRotation(const glm::vec3& cameraForward) { return vectors::Upright(cameraForward); }

/// The turn about its own axis that brings a fighter towards where it is steered, seen from the camera. Only whoever is on the move
/// already turns at its own speed, in degrees a second.
inline glm::quat CalculateMoveRotate(
    const glm::quat& rotation, const glm::vec3& way, const glm::quat& cameraRotation, float speed, bool isLastMove, float seconds)
{
    const float wanted = vectors::Difference(vectors::Yaw(rotation), vectors::Yaw(cameraRotation * way));
    const float most = (isLastMove ? speed : 18000) * seconds;
    return vectors::Turned(glm::clamp(wanted, -most, most));
}

}
