#pragma once

#include "core/managers.h"
#include "platform/stage/scenery.h"

namespace M {

struct MoveAlterSceneBackGround;

namespace Battle::Scene {

class Storm;

/// Changes light, weather and colours of the scene of a battle. Must be a component of the scene's object.
class SceneRenderInfo : public Single<SceneRenderInfo> {
public:
    /// Gives the scene another colour for a while. Until it begins to fade out, only the same owner can change it again.
    void SetBackGroundColorTo(const GameObject& owner, const MoveAlterSceneBackGround& change);

    bool isUnderWater = false; // whether the scene is under water, where it doesn't rain

private:
    void OnStart() override;
    void OnDisable() override;
    // fades the colour within `seconds`, but at most `most` seconds
    Routine Fade(glm::vec4 from, glm::vec4 to, float seconds, bool isUnscaled, float most = 1e9f);
    Routine Change(Ptr<const MoveAlterSceneBackGround> change);

    Ref<Storm> storm_; // exists only in hard stages
    std::optional<stage::Air> air_; // light and sky, if they aren't those of the scenery
    glm::vec4 colour_ { 0 }; // the fourth value is the strength
    RoutineHandle change_;
    Ref<GameObject> owner_;
};

}

}
