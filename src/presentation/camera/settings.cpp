/*
 * Blends one camera setting into another over time and computes the eased way between two
 * settings. TransitionInfo::Blend advances a timer for each channel and writes the mixed values
 * into the target setting that it is given. OrbiRigEasetween keeps both settings: the two
 * Calculate methods derive the end points from the target's position, and the Apply methods return
 * the point reached at runningTime. Nothing here adds to runningTime or moves a camera; callers
 * pass in positions and seconds and use the results.
 */
#include "presentation/camera/settings.h"

#include "core/scene/extensions.h"
#include "platform/gameobject.h"
#include "platform/text/records.h"
#include "presentation/camera/angles.h"

// These lists name the configured fields. Running state such as currentOrder,
// anchorFollowTransitionTime or currentFadeInTime is left out.
DESCRIBE(M::Battle::Cameras::CameraSettingProperty, target, offset, anchorFollowSpeed, anchorFollowSmoothTime, useAnchorFollowEasetween,
    anchorFollowEasetweenType, radius, moveSpeed, moveSmoothTime, useMoveEasetween, moveEasetweenType, cameraEulerAngles, turnSmoothSpeed,
    turnSmoothTime, useTurnEasetween, turnEasetweenType, fieldOfView, fieldOfViewSmoothSpeed, fieldOfViewSmoothTime,
    useFieldOfViewEasetween, fieldOfViewEasetweenType, useEasetweenPosition, useEasetweenAnchorPosition, useEasetweenEulerAngles,
    useCameraEulerAngles, useTargetFieldOfView, includeEffectsInSize, zoomAmountMultiplier, lookAtTarget, lockPosition)
DESCRIBE(M::Battle::Cameras::OverrideCameraSettingProperty, order, overrideTarget, overrideOffset, overrideRadius,
    overrideAnchorFollowSpeed, overrideAnchorFollowSmoothTime, overrideUseAnchorFollowEasetween, overrideAnchorFollowEasetweenType,
    overrideMoveSpeed, overrideMoveSmoothTime, overrideUseMoveEasetween, overrideMoveEasetweenType, overrideCameraEulerAnglesX,
    overrideCameraEulerAnglesY, overrideCameraEulerAnglesZ, overrideTurnSmoothSpeed, overrideTurnSmoothTime, overrideUseTurnEasetween,
    overrideTurnEasetweenType, overrideFieldOfView, overrideFieldOfViewSmoothSpeed, overrideFieldOfViewSmoothTime,
    overrideUseFieldOfViewEasetween, overrideFieldOfViewEasetweenType, overrideUseEasetweenPosition, overrideUseEasetweenAnchorPosition,
    overrideUseEasetweenEulerAngles, overrideUseCameraEulerAngles, overrideUseTargetFieldOfView, overrideIncludeEffectsInSize,
    overrideZoomAmountMultiplier, overrideLookAtTarget, overrideLockPosition)
DESCRIBE(M::Battle::Cameras::TransitionInfo, anchorFollowDuration, anchorFollowSpeed, anchorFollowSmoothTime, useAnchorFollowEasetween,
    anchorFollowEasetweenType, moveDuration, moveSpeed, moveSmoothTime, useMoveEasetween, moveEasetweenType, turnDuration, turnSmoothSpeed,
    turnSmoothTime, useTurnEasetween, turnEasetweenType, fieldOfViewDuration, fieldOfViewSmoothSpeed, fieldOfViewSmoothTime,
    useFieldOfViewEasetween, fieldOfViewEasetweenType, useCameraEulerAngles, useEasetweenPosition, useEasetweenAnchorPosition,
    useEasetweenEulerAngles, transitionDuration, useTargetFieldOfView, includeEffectsInSize, zoomAmountMultiplier, lookAtTarget,
    lockPosition)
DESCRIBE(M::Battle::Cameras::CinematicScenodeProperty, scenode, fadeInTime, fadeOutTime)
DESCRIBE(M::Battle::Cameras::RigSettings, name, originalSetting, forceToFollowAnchorSetting)

namespace M::Battle::Cameras {

namespace {

/// Advances one channel of a transition. Returns its progress from 0 to 1, or nothing when it has ended.
std::optional<float> Advance(float& passed, float& duration, float seconds)
{
    // The step is added before the share is computed, so the last step may overshoot; smoothstep
    // limits it to 1. With a duration of 0.5, 0.4 passed and a step of 0.2, the ratio is 1.2 and
    // the result 1. The next call then finds the channel ended.
    if (duration > 0 && duration > passed) {
        passed += seconds;
        return glm::smoothstep(0.f, 1.f, passed / duration);
    }
    // Clearing both values keeps the channel off until a new duration is set, which then starts
    // from 0 passed seconds.
    passed = duration = 0;
    return {};
}

/// Returns the anchor point of a setting whose target is at `at`.
glm::vec3 AnchorOf(const CameraSettingProperty& setting, const glm::vec3& at)
{
    // The offset turns with the target's object. Without a target there is no rotation to apply,
    // so the offset is ignored.
    return setting.target ? at + TransformExtensions::Rotation(*setting.target->object) * setting.offset : at;
}

/// Returns the camera's position for a setting whose target is at `at`.
glm::vec3 PlaceOf(const CameraSettingProperty& setting, const glm::vec3& at)
{
    // The camera stands `radius` behind the anchor, against its viewing direction, so with these
    // angles it looks straight at the anchor.
    return AnchorOf(setting, at) - Rotation(setting.cameraEulerAngles) * vectors::forward * setting.radius;
}

}

// Called on an OverrideCameraSettingProperty, this replaces just the inherited part; the order and
// the override flags stay.
void CameraSettingProperty::Release(const CameraSettingProperty& source)
{
    // The assignment below overwrites the target too, so it is held here and put back afterwards.
    const Ref<Transform> kept = target;
    *this = source;
    target = kept;
}

bool TransitionInfo::Blend(CameraSettingProperty& target, const CameraSettingProperty& current, float seconds)
{
    // Each channel has its own timer, so all of them must run in every call. `|=` ensures that;
    // `||` would skip the later channels, and their timers would stand still, once one is eased.
    bool isEased = BlendAnchor(target, seconds);
    isEased |= BlendMove(target, current, seconds);
    isEased |= BlendTurn(target, current, seconds);
    BlendFieldOfView(target, seconds);
    BlendRest(target, seconds);
    return isEased;
}

/// Changes speed and smoothing for following the anchor. Returns whether this movement is eased.
bool TransitionInfo::BlendAnchor(CameraSettingProperty& target, float seconds)
{
    const std::optional<float> share = Advance(anchorFollowTransitionTime, anchorFollowDuration, seconds);
    if (!share)
        return false;
    // A share of 0 gives the transition's value and 1 the target's: from 60 to 120, a share of 0.5
    // gives 90. The result replaces the input, so calling this repeatedly on the same struct
    // without restoring its values would mix them again and again.
    target.anchorFollowSpeed = glm::mix(anchorFollowSpeed, target.anchorFollowSpeed, *share);
    target.anchorFollowSmoothTime = glm::mix(anchorFollowSmoothTime, target.anchorFollowSmoothTime, *share);
    // Flags and easing types can't be mixed, so the transition's own apply for as long as the
    // channel runs.
    target.useAnchorFollowEasetween = useAnchorFollowEasetween;
    target.anchorFollowEasetweenType = anchorFollowEasetweenType;
    target.useEasetweenAnchorPosition = useEasetweenAnchorPosition;
    return useAnchorFollowEasetween;
}

/// Changes speed and smoothing for moving the camera. Returns whether this movement is eased.
bool TransitionInfo::BlendMove(CameraSettingProperty& target, const CameraSettingProperty& current, float seconds)
{
    const std::optional<float> share = Advance(moveTransitionTime, moveDuration, seconds);
    if (!share)
        return false;
    target.moveSpeed = glm::mix(moveSpeed, target.moveSpeed, *share);
    target.moveSmoothTime = glm::mix(moveSmoothTime, target.moveSmoothTime, *share);
    target.useMoveEasetween = useMoveEasetween;
    // The radius starts from the current setting, as the transition has none of its own. From 4 to
    // 8, a share of 0.5 gives 6. Without easing, the target's radius applies at once.
    if (useMoveEasetween)
        target.radius = glm::mix(current.radius, target.radius, *share);
    target.moveEasetweenType = moveEasetweenType;
    target.useEasetweenPosition = useEasetweenPosition;
    return useMoveEasetween;
}

/// Changes speed and smoothing for turning the camera. Returns whether this movement is eased.
bool TransitionInfo::BlendTurn(CameraSettingProperty& target, const CameraSettingProperty& current, float seconds)
{
    const std::optional<float> share = Advance(turnTransitionTime, turnDuration, seconds);
    if (!share)
        return false;
    target.turnSmoothSpeed = glm::mix(turnSmoothSpeed, target.turnSmoothSpeed, *share);
    target.turnSmoothTime = glm::mix(turnSmoothTime, target.turnSmoothTime, *share);
    target.useTurnEasetween = useTurnEasetween;
    if (useTurnEasetween) {
        // The angles advance linearly with time, unlike the speeds above, which use the smoothed
        // share. After 0.5 of 2 seconds the turn is at 0.25, but the share is about 0.16. The
        // division is valid because Advance returns a share just for a positive duration, and the
        // limit of 1 catches an overshooting last step.
        target.cameraEulerAngles = OrbiRigEasetween::ApplyEulerAngles(
            current.cameraEulerAngles, target.cameraEulerAngles, EaseType::linear, std::min(1.f, turnTransitionTime / turnDuration));
    }
    target.useCameraEulerAngles = useCameraEulerAngles;
    target.turnEasetweenType = turnEasetweenType;
    target.useEasetweenEulerAngles = useEasetweenEulerAngles;
    return useTurnEasetween;
}

/// Changes speed and smoothing for the field of view.
void TransitionInfo::BlendFieldOfView(CameraSettingProperty& target, float seconds)
{
    // Here the speed and smoothing change gradually; the angle of view itself stays that of the
    // target setting.
    const std::optional<float> share = Advance(fieldOfViewTransitionTime, fieldOfViewDuration, seconds);
    if (!share)
        return;
    target.fieldOfViewSmoothSpeed = glm::mix(fieldOfViewSmoothSpeed, target.fieldOfViewSmoothSpeed, *share);
    target.fieldOfViewSmoothTime = glm::mix(fieldOfViewSmoothTime, target.fieldOfViewSmoothTime, *share);
    target.useFieldOfViewEasetween = useFieldOfViewEasetween;
    target.fieldOfViewEasetweenType = fieldOfViewEasetweenType;
}

/// Blends the remaining values. Unlike the other channels, this one begins with the values of the transition itself.
void TransitionInfo::BlendRest(CameraSettingProperty& target, float seconds)
{
    // Both are read before Advance changes them. The first call therefore mixes with 0 and gives
    // exactly the transition's zoomAmountMultiplier.
    const float before = transitionTime, length = transitionDuration;
    if (!Advance(transitionTime, transitionDuration, seconds))
        return;
    target.useTargetFieldOfView = useTargetFieldOfView;
    // These two values belong to fitting the view to the target's size, so without it the target
    // setting keeps its own.
    if (useTargetFieldOfView) {
        target.includeEffectsInSize = includeEffectsInSize;
        target.zoomAmountMultiplier
            = glm::mix(zoomAmountMultiplier, target.zoomAmountMultiplier, glm::smoothstep(0.f, 1.f, before / length));
    }
    target.lookAtTarget = lookAtTarget;
    target.lockPosition = lockPosition;
}

// Both ends use the same `at`, so they move along with the target if this is called again with its
// new position.
void OrbiRigEasetween::CalculateanchorFollowPosition(const glm::vec3& at)
{
    anchorFollowToPosition = AnchorOf(toSetting, at);
    anchorFollowFromPosition = AnchorOf(fromeSetting, at);
}

// Each end uses its own setting's offset, angles and radius around the same `at`.
void OrbiRigEasetween::CalculateCameraPosition(const glm::vec3& at)
{
    toPosition = PlaceOf(toSetting, at);
    fromPosition = PlaceOf(fromeSetting, at);
}

/// Returns the value that the easing function has reached between `from` and `to` after this share of the time.
glm::vec3 OrbiRigEasetween::Run(EaseType type, const glm::vec3& from, const glm::vec3& to, float share)
{
    // The type must be set before GetEasingFunction, and both before `ease` is used. Every call
    // does this anew because the channels share this one object but may have different easing
    // types.
    easeType = type;
    GetEasingFunction();
    return { ease(from.x, to.x, share), ease(from.y, to.y, share), ease(from.z, to.z, share) };
}

glm::vec3 OrbiRigEasetween::ApplyAnchorFollowPosition(const glm::vec3& from, const glm::vec3& to)
{
    // The smoothing time serves as the length of the eased way: with 0.4 and a runningTime of 0.1,
    // the share is 0.25. A time of 0 gives a share of 1.
    return Run(toSetting.anchorFollowEasetweenType, from, to, Share(toSetting.anchorFollowSmoothTime));
}

glm::vec3 OrbiRigEasetween::ApplyMovePosition(const glm::vec3& from, const glm::vec3& to)
{
    return Run(toSetting.moveEasetweenType, from, to, Share(toSetting.moveSmoothTime));
}

glm::vec3 OrbiRigEasetween::ApplyEulerAngles(const glm::vec3& from, const glm::vec3& to)
{
    // The start is converted to a rotation and back, and the end is then derived from that same
    // start, so both must be passed on together.
    const glm::vec3 start = Angles(Rotation(from));
    return Run(toSetting.turnEasetweenType, start, ClerpEulerAngles(start, to), Share(toSetting.turnSmoothTime));
}

// Being static, this uses neither runningTime nor the stored settings, which lets TransitionInfo
// call it without an OrbiRigEasetween.
glm::vec3 OrbiRigEasetween::ApplyEulerAngles(const glm::vec3& from, const glm::vec3& to, EaseType type, float share)
{
    const glm::vec3 start = Angles(Rotation(from)), end = ClerpEulerAngles(start, to);
    return { Eased(type, start.x, end.x, share), Eased(type, start.y, end.y, share), Eased(type, start.z, end.z, share) };
}

float OrbiRigEasetween::ApplyFieldOfView(float from, float to)
{
    // The number is put into all three axes to reuse Run, so any one of them holds the result.
    return Run(toSetting.fieldOfViewEasetweenType, glm::vec3(from), glm::vec3(to), Share(toSetting.fieldOfViewSmoothTime)).x;
}

}
