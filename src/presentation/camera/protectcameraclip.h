#pragma once

#include "platform/component.h"

#include <glm/vec3.hpp>

namespace stage {
class Eye;
}

namespace M::Effect {
class EnvironmentTransparentEffect;
}

namespace M::Battle::Cameras {

/// Gives the buildings and walls of the scenery solids that only cameras meet. The walls that stop fighters can't serve for that: the
/// borders of open places are among them, which nobody sees. It stands on the scene's object, beside its stage.
class SeenWalls : public Component {
public:
    static constexpr uint8_t Layer = 31; // has no name, since nothing else may use it

private:
    void OnStart() override;
};

/// Keeps a camera in front of walls: it comes nearer when one of these layers stands between it and its anchor, and goes back slowly.
/// Things that can become see-through (EnvironmentTransparentEffect) do so instead, while they hide the anchor.
class ProtectCameraClip : public Component {
public:
    /// Returns where the camera may stand.
    glm::vec3 DoUpdate(const glm::vec3& anchor, const glm::vec3& wanted, float seconds);

    uint32_t layer = 1u << SeenWalls::Layer; // a bit for each layer that blocks the view
    uint32_t environment = 1u << 2; // the same for layers of things that become see-through
    bool doProtectCameraClip = true; // otherwise walls don't matter
    float clipMoveTime = 0.05f, returnTime = 0.4f; // of smoothing, on the way in and out
    float sphereCastRadius = 0.1f;
    float closestDistance = 0.5f;

private:
    glm::vec3 BeforeWalls(const glm::vec3& anchor, const glm::vec3& wanted, float seconds);
    void CheckEnvironment(const glm::vec3& anchor, const glm::vec3& place);
    void OnDisable() override;

    float currentDist_ = -1, moveVelocity_ = 0;
    bool isProtecting_ = false; // a wall keeps the camera near, or it is on its way back
    std::vector<Ref<M::Effect::EnvironmentTransparentEffect>> transparent_; // since the last update
};

/// Changes how near and how far a camera sees. Events of a scene call it with one text.
class SetMainCameraProperty : public Component {
public:
    /// "nearest,farthest,seconds,isRelative": a distance of 0 stays as it is, and a relative one is a factor. Any other text does nothing.
    void SetClippingPlanes(const std::string& value);

    Ref<stage::Eye> m_camera; // null: the battle's camera, or else the one that is seen

private:
    void OnDestroy() override;
    Ref<stage::Eye> GetCamera() const;
};

}
