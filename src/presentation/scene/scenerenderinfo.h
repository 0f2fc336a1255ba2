#pragma once

#include "core/managers.h"
#include "platform/stage/scenery.h"

namespace M {

struct MoveAlterSceneBackGround;

namespace Battle::Scene {

class Storm;

/// The look of the scene that a battle is in. It stands on the scene's object.
class SceneRenderInfo : public Single<SceneRenderInfo> {
public:
    /// The scene takes another colour for a while. Until it begins to go, only the same owner can change it.
    void SetBackGroundColorTo(const GameObject& owner, const MoveAlterSceneBackGround& change);

    bool isUnderWater = false; // no rain gets there

private:
    void OnStart() override;
    void OnDisable() override;
    Routine Fade(glm::vec4 from, glm::vec4 to, float seconds, bool isUnscaled, float most = 1e9f); // seconds at the most
    Routine Change(Ptr<const MoveAlterSceneBackGround> change);

    Ref<Storm> storm_; // in hard stages
    std::optional<stage::Air> air_; // of the stage, if it is fought at another hour than the scenery shows
    glm::vec4 colour_ { 0 }; // its strength is the last value
    RoutineHandle change_;
    Ref<GameObject> owner_;
};

}

}
