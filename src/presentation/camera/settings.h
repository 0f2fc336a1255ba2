#pragma once

#include "core/scene/easetween.h"
#include "platform/ref.h"

#include <string>

class GameObject;
class Transform;

namespace M::Battle::Cameras {

using EaseType = M::Common::CustomEasetween::EaseType;

/// One complete way of framing: what the camera follows, from where, and how fast it gets there. Each of its four channels (anchor point,
/// position, angles, field of view) goes at a constant speed if its smoothing time is 0, and otherwise smoothly or along an ease curve.
struct CameraSettingProperty {
    /// Copies everything but the target.
    void Release(const CameraSettingProperty& source);
    bool IsEased() const { return useAnchorFollowEasetween || useMoveEasetween || useTurnEasetween || useFieldOfViewEasetween; }

    Ref<Transform> target;
    glm::vec3 offset { 0 }; // of the anchor point, in the frame of the target
    float anchorFollowSpeed = 120, anchorFollowSmoothTime = 0.15f;
    bool useAnchorFollowEasetween = false;
    EaseType anchorFollowEasetweenType = EaseType::linear;
    float radius = 4; // distance from the anchor point
    float moveSpeed = 120, moveSmoothTime = 0.15f;
    bool useMoveEasetween = false;
    EaseType moveEasetweenType = EaseType::linear;
    glm::vec3 cameraEulerAngles { 0 }; // pitch, yaw and roll in degrees
    float turnSmoothSpeed = 120, turnSmoothTime = 0.15f;
    bool useTurnEasetween = false;
    EaseType turnEasetweenType = EaseType::linear;
    float fieldOfView = 60, fieldOfViewSmoothSpeed = 30, fieldOfViewSmoothTime = 0.15f;
    bool useFieldOfViewEasetween = false;
    EaseType fieldOfViewEasetweenType = EaseType::linear;
    // Eased values run between two fixed ends instead of starting from where the camera is.
    bool useEasetweenPosition = false, useEasetweenAnchorPosition = false, useEasetweenEulerAngles = false;
    bool useCameraEulerAngles = false; // the camera doesn't look at the anchor
    bool useTargetFieldOfView = false, includeEffectsInSize = false; // fits the field of view to the target's size
    float zoomAmountMultiplier = 2;
    bool lookAtTarget = false; // and keeps the angles of that look
    bool lockPosition = false;
};

/// Replaces some values of the player's setting for a while: those whose flag is set.
struct OverrideCameraSettingProperty : CameraSettingProperty {
    int32_t order = 0; // of several overrides, the one with the lowest order wins
    int32_t currentOrder = 0; // under which the rig holds it now
    bool overrideTarget = false, overrideOffset = false, overrideRadius = false;
    bool overrideAnchorFollowSpeed = false, overrideAnchorFollowSmoothTime = false;
    bool overrideUseAnchorFollowEasetween = false, overrideAnchorFollowEasetweenType = false;
    bool overrideMoveSpeed = false, overrideMoveSmoothTime = false, overrideUseMoveEasetween = false, overrideMoveEasetweenType = false;
    bool overrideCameraEulerAnglesX = false, overrideCameraEulerAnglesY = false, overrideCameraEulerAnglesZ = false;
    bool overrideTurnSmoothSpeed = false, overrideTurnSmoothTime = false, overrideUseTurnEasetween = false,
         overrideTurnEasetweenType = false;
    bool overrideFieldOfView = false, overrideFieldOfViewSmoothSpeed = false, overrideFieldOfViewSmoothTime = false;
    bool overrideUseFieldOfViewEasetween = false, overrideFieldOfViewEasetweenType = false;
    bool overrideUseEasetweenPosition = false, overrideUseEasetweenAnchorPosition = false, overrideUseEasetweenEulerAngles = false;
    bool overrideUseCameraEulerAngles = false, overrideUseTargetFieldOfView = false, overrideIncludeEffectsInSize = false;
    bool overrideZoomAmountMultiplier = false, overrideLookAtTarget = false, overrideLockPosition = false;
};

/// Softens a change of setting: for some seconds, speeds and smoothing times run from these values to those of the new setting.
struct TransitionInfo {
    /// Moves the transition on and blends it into the setting. True when an eased channel runs.
    bool Blend(CameraSettingProperty& target, const CameraSettingProperty& current, float seconds);
    bool IsEased() const { return useAnchorFollowEasetween || useMoveEasetween || useTurnEasetween || useFieldOfViewEasetween; }

    // Each channel has the seconds that passed and its length, at which it ends. A length of 0 switches it off.
    float anchorFollowTransitionTime = 0, anchorFollowDuration = 0, anchorFollowSpeed = 0, anchorFollowSmoothTime = 0;
    bool useAnchorFollowEasetween = false;
    EaseType anchorFollowEasetweenType {};
    float moveTransitionTime = 0, moveDuration = 0, moveSpeed = 0, moveSmoothTime = 0;
    bool useMoveEasetween = false;
    EaseType moveEasetweenType {};
    float turnTransitionTime = 0, turnDuration = 0, turnSmoothSpeed = 0, turnSmoothTime = 0;
    bool useTurnEasetween = false;
    EaseType turnEasetweenType {};
    float fieldOfViewTransitionTime = 0, fieldOfViewDuration = 0, fieldOfViewSmoothSpeed = 0, fieldOfViewSmoothTime = 0;
    bool useFieldOfViewEasetween = false;
    EaseType fieldOfViewEasetweenType {};
    bool useCameraEulerAngles = false, useEasetweenPosition = false, useEasetweenAnchorPosition = false, useEasetweenEulerAngles = false;
    float transitionDuration = 0, transitionTime = 0;
    bool useTargetFieldOfView = false, includeEffectsInSize = false;
    float zoomAmountMultiplier = 0;
    bool lookAtTarget = false, lockPosition = false;

private:
    bool BlendAnchor(CameraSettingProperty& target, float seconds);
    bool BlendMove(CameraSettingProperty& target, const CameraSettingProperty& current, float seconds);
    bool BlendTurn(CameraSettingProperty& target, const CameraSettingProperty& current, float seconds);
    void BlendFieldOfView(CameraSettingProperty& target, float seconds);
    void BlendRest(CameraSettingProperty& target, float seconds);
};

/// Runs the eased channels of a camera from one setting to another.
class OrbiRigEasetween : public M::Common::CustomEasetween {
public:
    void ResetTime() { runningTime = 0; }
    void CalculateanchorFollowPosition(const glm::vec3& at);
    void CalculateCameraPosition(const glm::vec3& at);
    glm::vec3 ApplyAnchorFollowPosition(const glm::vec3& from, const glm::vec3& to);
    glm::vec3 ApplyMovePosition(const glm::vec3& from, const glm::vec3& to);
    glm::vec3 ApplyEulerAngles(const glm::vec3& from, const glm::vec3& to);
    float ApplyFieldOfView(float from, float to);
    static glm::vec3 ApplyEulerAngles(const glm::vec3& from, const glm::vec3& to, EaseType type, float share);

    CameraSettingProperty fromeSetting, toSetting;
    glm::vec3 fromPosition { 0 }, toPosition { 0 }, anchorFollowFromPosition { 0 }, anchorFollowToPosition { 0 };

private:
    float Share(float time) const { return time <= 0 ? 1 : std::clamp(runningTime / time, 0.f, 1.f); }
    glm::vec3 Run(EaseType type, const glm::vec3& from, const glm::vec3& to, float share);
};

/// A scene object whose camera the rig's own imitates, such as one that an animation moves.
struct CinematicScenodeProperty {
    Ref<GameObject> scenode;
    float fadeInTime = 0, fadeOutTime = 0; // seconds; each fade happens once
    float currentFadeInTime = 0, currentFadeOutTime = 0;
};

/// The settings that a rig begins with.
struct RigSettings {
    std::string name;
    CameraSettingProperty originalSetting; // of the player's camera
    CameraSettingProperty forceToFollowAnchorSetting; // how fast it turns while it is kept behind its anchor
};

}
