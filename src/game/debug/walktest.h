#pragma once

#include "platform/gameobject.h"
#include "platform/random.h"

namespace Quorl2::Walk {

/// Places in a scene to which figures can walk: the positions of this object's children.
class GroundPlaces : public Component {
public:
    /// Returns the position of a random place, or nothing if there is none.
    std::optional<glm::vec3> GetGroundPosition(Random& random) const;
};

namespace Test {

/// Names of the looks or templates from which the test creates its figures.
class RoleAdd : public Component {
public:
    /// Returns one of the names in `roles` at random.
    std::string RandomRole() const;

    std::vector<std::string> roles;
};

/// Moves a figure for a test: it stands for a while, then runs to a random place, and so on. If the object also has an Agent component, the
/// figure walks around obstacles.
class GhostRoleCtrl : public Component {
public:
    Ref<GroundPlaces> creater; // where to find places; null for those of the scene
    glm::vec2 timeRange { 2, 8 }; // the least and the longest time to stand, in seconds
    float speed = 5;

private:
    void OnStart() override;
    void OnFrame() override;
    void MakeMove();
    void UpdateMove();
    void Rest();

    Random random_; // separate from the world's random numbers, since nothing depends on these
    // in seconds: the length of each rest, chosen once; what is left of this rest; what is left until arrival
    float pause_ = 0, timeLeft_ = 0, moveLeft_ = 0;
    bool isMove_ = false;
    glm::vec3 targetPos_ { 0 };
};

}
}
