#pragma once

#include "core/scene/easetween.h"
#include "platform/ref.h"

#include <string>

class GameObject;
class Transform;

namespace M::Battle::Cameras {

using EaseType = M::Common::CustomEasetween::EaseType;

/// A complete camera setting: what the camera follows, from where, and how fast it moves there. It has four channels: anchor point,
/// position, angles and field of view. Each moves at a constant speed if its smoothing time is 0, and otherwise smoothly or with an easing
/// function.
struct CameraSettingProperty {
    /// Copies everything but the target.
    void Release(const CameraSettingProperty& source);
    bool IsEased() const { return useAnchorFollowEasetween || useMoveEasetween || useTurnEasetween || useFieldOfViewEasetween; }

    Ref<Transform> target;
    glm::vec3 offset { 0 }; // offset of the anchor point in the target's coordinates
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
    // Whether eased values run between two fixed ends, instead of starting from the camera's current values.
    bool useEasetweenPosition = false, useEasetweenAnchorPosition = false, useEasetweenEulerAngles = false;
    bool useCameraEulerAngles = false; // whether the camera uses these angles instead of looking at the anchor
    // whether the field of view is fitted to the target's size, and whether effects count for that size
    bool useTargetFieldOfView = false, includeEffectsInSize = false;
    float zoomAmountMultiplier = 2;
    bool lookAtTarget = false; // whether the camera looks at the target, and stores the resulting angles
    bool lockPosition = false;
};

/// Replaces some values of the player's setting temporarily: those whose flag is set.
struct OverrideCameraSettingProperty : CameraSettingProperty {
    int32_t order = 0; // of several overrides, the one with the lowest order wins
    int32_t currentOrder = 0; // the order with which the rig has stored it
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

/// Makes the change to another setting smoother: for some seconds, speeds and smoothing times change gradually from these values to those
/// of the new setting.
struct TransitionInfo {
    /// Advances the transition and applies it to the target setting. Returns whether an eased channel is active.
    bool Blend(CameraSettingProperty& target, const CameraSettingProperty& current, float seconds);
    bool IsEased() const { return useAnchorFollowEasetween || useMoveEasetween || useTurnEasetween || useFieldOfViewEasetween; }

    // Each channel has the seconds that have passed, and its length. A length of 0 switches the channel off.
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

/// Computes the eased channels while a camera changes from one setting to another.
class OrbiRigEasetween : public M::Common::CustomEasetween {
public:
    void ResetTime() { runningTime = 0; }
    /// Sets from where to where the anchor point moves. The target is at `at`.
    void CalculateanchorFollowPosition(const glm::vec3& at);
    /// Sets from where to where the camera moves. Its target is at `at`.
    void CalculateCameraPosition(const glm::vec3& at);
    /// Returns where the anchor point is now on its eased way.
    glm::vec3 ApplyAnchorFollowPosition(const glm::vec3& from, const glm::vec3& to);
    /// Returns where the camera is now on its eased way.
    glm::vec3 ApplyMovePosition(const glm::vec3& from, const glm::vec3& to);
    /// Returns the angles that an eased turn has reached now.
    glm::vec3 ApplyEulerAngles(const glm::vec3& from, const glm::vec3& to);
    /// Returns the field of view that an eased zoom has reached now.
    float ApplyFieldOfView(float from, float to);
    /// Returns the angles that a turn has reached after this share of its time.
    static glm::vec3 ApplyEulerAngles(const glm::vec3& from, const glm::vec3& to, EaseType type, float share);

    CameraSettingProperty fromeSetting, toSetting;
    glm::vec3 fromPosition { 0 }, toPosition { 0 }, anchorFollowFromPosition { 0 }, anchorFollowToPosition { 0 };

private:
    float Share(float time) const { return time <= 0 ? 1 : std::clamp(runningTime / time, 0.f, 1.f); }
    glm::vec3 Run(EaseType type, const glm::vec3& from, const glm::vec3& to, float share);
};

/// A scene object with a camera that the rig's camera copies, for example because an animation moves it.
struct CinematicScenodeProperty {
    Ref<GameObject> scenode;
    float fadeInTime = 0, fadeOutTime = 0; // seconds for the change to that camera and back; each is used once
    float currentFadeInTime = 0, currentFadeOutTime = 0;
};

/// The settings with which a rig begins.
struct RigSettings {
    std::string name;
    CameraSettingProperty originalSetting; // for the player's camera
    CameraSettingProperty forceToFollowAnchorSetting; // the speeds for turning while the camera is kept behind its anchor
};

}
