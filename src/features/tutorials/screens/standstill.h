#pragma once

#include <glm/vec3.hpp>

class World;

/// Measures how long the player's character has stood still in town without an open window. A tutorial that waits for something else then
/// has lost the player's attention, and must react.
class Standstill {
public:
    /// Returns the time in seconds. Must be called each frame.
    double Seconds(World& world);

private:
    glm::vec3 place_ { 0 };
    double since_ = 0, lookedAt_ = 0;
};
