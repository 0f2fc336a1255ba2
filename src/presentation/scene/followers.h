#pragma once

#include "core/messagebus.h"
#include "platform/component.h"

#include <glm/vec3.hpp>

namespace stage {
struct Air;
}

namespace M::Battle::Scene {

/// Keeps its object at the position of another one, by default that of the battle's camera.
class TransformFollow : public Component {
public:
    Ref<Transform> m_transform; // the object to move; if null, its own
    std::string followName; // if not empty, it follows the child with this name, at any depth
    bool lockY = false; // whether its height stays unchanged
    bool isLocal = true; // whether `offset` and `eulerAngles` are relative to the followed object's rotation
    glm::vec3 offset { 0 };
    glm::vec3 eulerAngles { 0 }; // degrees

    static constexpr int Order = 1000; // after the camera has moved

protected:
    void OnCreate() override;
    void OnAfterFrame() override { UpdateTransform(); }
    /// Returns what is followed, or null if there is nothing to follow yet.
    virtual Ref<Transform> GetFollowTransform();
    virtual void UpdateTransform();

    Ref<Transform> followTransform; // null until it was found
};

/// Follows the battle's camera.
class TransformFollowCamera : public TransformFollow { };

/// Follows the hero that the player controls, also after a change of heroes.
class TransformFollowPlayer : public TransformFollow {
protected:
    Ref<Transform> GetFollowTransform() override;

private:
    Ref<Transform> lastFollowTransfom; // the hero for whom `followTransform` was found
};

/// The content of a message that changes the fog (`MESSAGEGAMEEVENT` with the recipient `MESSAGEFILTERSETFOGSCALE`).
struct FogScale {
    glm::vec3 scale { 1 };
    float smoothTime = 0.1f; // seconds
    bool useMultiply = false; // whether `scale` is a factor for the current scale
};

/// Controls the fog of its scene, which begins and ends at certain distances from the camera. The object's scale along z is a factor for
/// both.
class FogFollowCamera : public TransformFollowCamera {
public:
    glm::vec3 localScale { 1 }; // the scale to which the fog changes
    float localScaleSmoothTime = 0.1f;
    bool useMultiply = true;

private:
    void OnCreate() override;
    void OnStart() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnSetScale(const Message& message);
    void FinishTween();
    void Thin(stage::Air& air) const;
};

}
