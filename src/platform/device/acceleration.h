#pragma once

#include <glm/vec3.hpp>

namespace device {

/// Returns the acceleration along the device's own axes, in units of gravity: about (0, -1, 0) when it is held upright. Zero if
/// the machine has no sensor.
glm::vec3 Acceleration();

}
