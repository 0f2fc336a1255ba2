#pragma once

#include "platform/component.h"

#include <glm/vec3.hpp>

namespace stage {
class Eye;
}

namespace M::Battle {

/// Shakes the picture of a camera without moving objects. Films configure it, and advance it with their own time.
class CameraShakeSimple : public Component {
public:
    /// Starts the shake. With `isUpdate`, it advances automatically in each frame; otherwise ShakeUpdate must be called.
    void ShakeStart(bool isUpdate);
    /// Advances the shake by `time` seconds. Each swing is weaker than the one before.
    void ShakeUpdate(float time);
    void ShakeStop();

    Ref<stage::Eye> mainCamera; // if null, that of its own object, or else the scene's
    float duration = 1;
    int32_t numberOfShakes = 2; // number of swings during `duration`
    glm::vec3 shakeAmount { 1 }, rotationAmount { 1 }; // how far the camera turns, in degrees
    float distance = 0.1f;
    float decay = 0.2f; // the fraction of its strength that the shake loses with each swing

private:
    void OnEnable() override { FindCamera(); }
    void OnFrame() override;
    void OnDisable() override { ShakeStop(); }
    bool FindCamera();

    float deltaTime = 0, currentDuration = 0; // seconds since this swing began, and seconds left of the whole shake
    float shakeDistance = 0, rotationStrength = 0, realSpeed = 0;
    glm::vec3 mod { 0 }; // the direction in which the shake begins along each axis: 1 or -1
    bool m_Run = false, IsUpdate = false;
};

}

/// Shakes the camera when it is enabled, for example while an object falls or explodes. The shake is weaker at a greater distance.
class CameraShake : public Component {
public:
    void PlayShake();

    float duration = 0.9f, frequency = 30, strength = 1;

private:
    void OnEnable() override;
    void OnFrame() override;
    void OnDisable() override;
    Routine Shake();
    /// Returns the strength, which falls from 1 to 0 while `share` of the duration rises from 0 to 1.
    static float ShakeCurve(float share) { return 1 - share * share * (3 - 2 * share); }

    Ref<stage::Eye> shaken_;
    bool isPlaying = false; // whether the shake begins in the next frame
};

/// Adapts a camera to the shape of the screen: if that is wider than 16:9, the camera shows less in height.
class CameraResolution : public Component {
private:
    void OnStart() override;
};

/// Adapts a camera to the screen in each frame, because other code sets its angle or size again in each frame.
class CameraResolutionUpdate : public Component {
public:
    static constexpr int Order = 1050; // after the camera's rig has moved it

    bool onlyNarrow = false; // whether the camera is adapted only to narrow screens, so that wide ones show more at the sides

private:
    void OnAfterFrame() override;

    /// The value that other code has set, and the adapted one that replaced it.
    struct Fitted {
        float wanted = 0, to = 0;
    };
    Fitted angle_, size_;
};
