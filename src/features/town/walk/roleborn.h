#pragma once

#include "platform/component.h"

#include <glm/vec3.hpp>

class World;

namespace Quorl2::Walk {

enum class BornPosType : int32_t { Born, OpenUI, ChangeScene };

/// A marked point of a town: where the player's figure arrives, the entrance to the stages, or a portal to another town. It looks into the
/// town. `<Object name="10001" position="14,0,-4" rotation="0,270,0"><Quorl2.Walk.RoleBorn type="ChangeScene" changeSceneName="2"
/// targetScenePos="20000"/></Object>`
class RoleBorn : public Component {
public:
    /// Null without a point of that name.
    static Ref<RoleBorn> Named(const World& world, std::string_view name);
    /// Whether somebody who stands there has entered it.
    bool Covers(const glm::vec3& place) const;
    /// Returns a position one step away from this point, towards the town.
    glm::vec3 Before() const;

    BornPosType type = BornPosType::Born;
    float radius = 1.1f;
    std::string changeSceneName; // the number of the town that a portal leads to
    std::string targetScenePos; // and the point where one arrives there

private:
    void OnStep() override;
    void OnDisable() override { isLeave_ = true, isPlaced_ = false; }
    void OnEnter();

    bool isLeave_ = true; // it acts only when somebody comes from outside
    bool isPlaced_ = false; // until then it isn't known whether the figure already stands inside
};

}
