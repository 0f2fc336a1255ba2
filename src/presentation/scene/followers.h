#pragma once

#include "core/messagebus.h"
#include "platform/component.h"

#include <glm/vec3.hpp>

namespace stage {
struct Air;
}

namespace M::Battle::Scene {

/// Keeps its object at another one: by default at the battle's camera.
class TransformFollow : public Component {
public:
    Ref<Transform> m_transform; // what is moved; its own object if it is null
    std::string followName; // a descendant of the followed object, at any depth
    bool lockY = false; // keeps its height
    bool isLocal = true; // offset and angles turn with what it follows
    glm::vec3 offset { 0 };
    glm::vec3 eulerAngles { 0 }; // degrees

    static constexpr int Order = 1000; // after the camera

protected:
    void OnCreate() override;
    void OnAfterFrame() override { UpdateTransform(); }
    /// Null while there is nothing to follow.
    virtual Ref<Transform> GetFollowTransform();
    virtual void UpdateTransform();

    Ref<Transform> followTransform; // once it is found
};

/// Follows the battle's camera.
class TransformFollowCamera : public TransformFollow { };

/// Follows the hero that the player steers, whoever that is.
class TransformFollowPlayer : public TransformFollow {
protected:
    Ref<Transform> GetFollowTransform() override;

private:
    Ref<Transform> lastFollowTransfom; // the hero for whom it was found
};

/// What a message about the fog tells (`MESSAGEGAMEEVENT` to `MESSAGEFILTERSETFOGSCALE`).
struct FogScale {
    glm::vec3 scale { 1 };
    float smoothTime = 0.1f; // seconds
    bool useMultiply = false; // the scale is a factor for the present one
};

/// The fog of its scene, which begins and ends at a distance from the camera. Its depth, the scale along z, moves both.
class FogFollowCamera : public TransformFollowCamera {
public:
    glm::vec3 localScale { 1 }; // that it aims for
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
