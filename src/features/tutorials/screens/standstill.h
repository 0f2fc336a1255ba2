#pragma once

#include <glm/vec3.hpp>

class World;

/// Measures how long the player has stood still in the town without any window open. A lesson that waits for something else meanwhile
/// waits in vain.
class Standstill {
public:
    /// Call it each frame. Returns seconds of real time.
    double Seconds(World& world);

private:
    glm::vec3 place_ { 0 };
    double since_ = 0, lookedAt_ = 0;
};
