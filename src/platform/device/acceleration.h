#pragma once

#include <glm/vec3.hpp>

namespace device {

/// How the device is held, by its own axes: about (0, -1, 0) upright. Zero on a machine that doesn't know.
glm::vec3 Acceleration();

}
