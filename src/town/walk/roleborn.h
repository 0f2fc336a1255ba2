#pragma once

#include "platform/component.h"

#include <glm/vec3.hpp>

class World;

namespace Quorl2::Walk {

enum class BornPosType : int32_t { Born, OpenUI, ChangeScene };

/// A marked point of a town: the place where the player's character arrives, the entrance to the stages, or a portal to another town. Its
/// rotation faces the town. `<Object name="10001" position="14,0,-4" rotation="0,270,0"><Quorl2.Walk.RoleBorn type="ChangeScene"
/// changeSceneName="2" targetScenePos="20000"/></Object>`
class RoleBorn : public Component {
public:
    /// Returns the point with that name, or null.
    static Ref<RoleBorn> Named(const World& world, std::string_view name);
    /// Returns whether the place lies within the point's radius. Always false for a point at which the character only arrives (`Born`), as
    /// entering it has no effect.
    bool Covers(const glm::vec3& place) const;
    /// Returns a position one step away from this point, towards the town.
    glm::vec3 Before() const;

    BornPosType type = BornPosType::Born;
    float radius = 1.1f;
    std::string changeSceneName; // the number of the town that a portal leads to
    std::string targetScenePos; // the name of the point at which the character arrives in that town

private:
    void OnStep() override;
    void OnDisable() override { isLeave_ = true, isPlaced_ = false; }
    void OnEnter();

    bool isLeave_ = true; // true while the character is outside; the point acts only when the character enters it
    bool isPlaced_ = false; // false until the first step, which checks whether the character stands inside already
};

}
