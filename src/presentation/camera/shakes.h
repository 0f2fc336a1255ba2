#pragma once

#include "platform/component.h"

#include <glm/vec3.hpp>

namespace stage {
class Eye;
}

namespace M::Battle {

/// Lets the picture of a camera swing without moving anything. Films set it up and drive it with their own time.
class CameraShakeSimple : public Component {
public:
    /// With `isUpdate` it goes on by itself in each frame.
    void ShakeStart(bool isUpdate);
    void ShakeUpdate(float time);
    void ShakeStop();

    Ref<stage::Eye> mainCamera; // the one on its own object, or else the scene's
    float duration = 1;
    int32_t numberOfShakes = 2; // in that time
    glm::vec3 shakeAmount { 1 }, rotationAmount { 1 }; // degrees
    float distance = 0.1f;
    float decay = 0.2f; // the share of its strength that each swing loses

private:
    void OnEnable() override { FindCamera(); }
    void OnFrame() override;
    void OnDisable() override { ShakeStop(); }
    bool FindCamera();

    float deltaTime = 0, currentDuration = 0; // seconds since this swing began, and seconds left of the whole shake
    float shakeDistance = 0, rotationStrength = 0, realSpeed = 0;
    glm::vec3 mod { 0 }; // 1 or -1 for each axis
    bool m_Run = false, IsUpdate = false;
};

}

/// Shakes the camera while a thing falls or bursts, from the moment it is switched on. Far away it is felt less.
class CameraShake : public Component {
public:
    void PlayShake();

    float duration = 0.9f, frequency = 30, strength = 1;

private:
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;
    Routine Shake();
    /// Returns the strength, which falls from 1 to 0 while `share` of the duration goes from 0 to 1.
    static float ShakeCurve(float share) { return 1 - share * share * (3 - 2 * share); }

    Ref<stage::Eye> shaken_;
    bool isPlaying = false; // the shake begins in the next frame
};

/// Fits a camera to the shape of the screen: on a wider one than 16:9 it sees less of the height.
class CameraResolution : public Component {
private:
    void OnStart() override;
};

/// Adapts a camera to the screen in each frame, because other code sets its angle or size again in each frame.
class CameraResolutionUpdate : public Component {
public:
    static constexpr int Order = 1050; // after the camera's rig

    bool onlyNarrow = false; // a wider screen shows more to the sides instead

private:
    void OnAfterFrame() override;

    /// The value that other code has set, and the adapted one that replaced it.
    struct Fitted {
        float wanted = 0, to = 0;
    };
    Fitted angle_, size_;
};
