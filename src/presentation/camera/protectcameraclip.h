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

/// Adds colliders for the buildings and walls of the scenery that only block cameras. The walls that stop fighters can't be used for this,
/// because some of them are invisible, such as those around open places. Must be on the scene's object, like its stage.
class SeenWalls : public Component {
public:
    static constexpr uint8_t Layer = 31; // this layer has no name, since nothing else may use it

private:
    void OnStart() override;
};

/// Keeps a camera in front of walls. If an object on one of the given layers is between the camera and its anchor, the camera moves closer,
/// and later slowly back. Objects with an EnvironmentTransparentEffect become transparent instead.
class ProtectCameraClip : public Component {
public:
    /// Returns the position for the camera, given the one that it should have.
    glm::vec3 DoUpdate(const glm::vec3& anchor, const glm::vec3& wanted, float seconds);
    /// Returns whether a wall is between two points.
    bool IsWallBetween(const glm::vec3& from, const glm::vec3& to) const;

    uint32_t layer = 1u << SeenWalls::Layer; // has a bit for each layer that blocks the view
    uint32_t environment = 1u << 2; // has a bit for each layer whose objects become transparent
    bool doProtectCameraClip = true; // false ignores walls
    float clipMoveTime = 0.05f, returnTime = 0.4f; // smoothing time in seconds, for moving closer and back
    float sphereCastRadius = 0.1f;
    float closestDistance = 0.5f;

private:
    glm::vec3 BeforeWalls(const glm::vec3& anchor, const glm::vec3& wanted, float seconds);
    void CheckEnvironment(const glm::vec3& anchor, const glm::vec3& place);
    void OnDisable() override;

    float currentDist_ = -1, moveVelocity_ = 0;
    bool isProtecting_ = false; // whether a wall keeps the camera close, or it is still moving back
    std::vector<Ref<M::Effect::EnvironmentTransparentEffect>> transparent_; // objects that are transparent since the last update
};

/// Changes the clipping planes of a camera, which are the nearest and farthest distance that it shows. Events of a scene call it with one
/// text.
class SetMainCameraProperty : public Component {
public:
    /// Changes the two distances as the text "nearest,farthest,seconds,isRelative" says. With 0, a distance stays as it is. If `isRelative`
    /// isn't 0, both are factors for the present distances. An invalid text changes nothing.
    void SetClippingPlanes(const std::string& value);

    Ref<stage::Eye> m_camera; // if null, that of the battle, or else the one that is shown

private:
    void OnDestroy() override;
    Ref<stage::Eye> GetCamera() const;
};

}
