#pragma once

#include "platform/gameobject.h"
#include "platform/random.h"

namespace Quorl2::Walk {

/// The places of a scene where people may go: the objects directly below its own.
class GroundPlaces : public Component {
public:
    std::optional<glm::vec3> GetGroundPosition(Random& random) const;
};

namespace Test {

/// Who may come along: names of looks or templates, as the scene says.
class RoleAdd : public Component {
public:
    /// Returns one of them, each with the same probability.
    std::string RandomRole() const;

    std::vector<std::string> roles;
};

/// Stands about for a while, runs to some place, and so on. An agent on the same object leads it round what is in the way.
class GhostRoleCtrl : public Component {
public:
    Ref<GroundPlaces> creater; // null: those of the scene
    glm::vec2 timeRange { 2, 8 }; // it stands for so many seconds
    float speed = 5;

private:
    void OnStart() override;
    void OnFrame() override;
    void MakeMove();
    void UpdateMove();
    void Rest();

    Random random_; // nothing depends on where it goes
    float pause_ = 0, timeLeft_ = 0, moveLeft_ = 0; // seconds: of each rest, chosen once; left of this rest; left to arrive
    bool isMove_ = false;
    glm::vec3 targetPos_ { 0 };
};

}
}
