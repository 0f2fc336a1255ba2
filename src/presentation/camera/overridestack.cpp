#include "presentation/camera/orbitrig.h"

#include "core/constutility.h"
#include "core/scene/extensions.h"
#include "platform/gameobject.h"
#include "presentation/camera/overridecamerasetting.h"

/// Functions of OrbitRig for overrides of the player's camera setting.
namespace M::Battle::Cameras {

namespace {

using Over = OverrideCameraSettingProperty;
using Base = CameraSettingProperty;

/// Copies the values that an override replaces.
void Copy(const Over& flags, const Base& from, Base& to)
{
    const auto copy = [&](bool Over::* flag, auto... values) {
        if (flags.*flag)
            ((to.*values = from.*values), ...);
    };
    copy(&Over::overrideFieldOfView, &Base::fieldOfView);
    copy(&Over::overrideFieldOfViewSmoothSpeed, &Base::fieldOfViewSmoothSpeed);
    copy(&Over::overrideFieldOfViewSmoothTime, &Base::fieldOfViewSmoothTime);
    copy(&Over::overrideMoveSmoothTime, &Base::moveSmoothTime);
    copy(&Over::overrideMoveSpeed, &Base::moveSpeed);
    copy(&Over::overrideOffset, &Base::offset);
    copy(&Over::overrideRadius, &Base::radius);
    copy(&Over::overrideTarget, &Base::target);
    copy(&Over::overrideTurnSmoothSpeed, &Base::turnSmoothSpeed);
    copy(&Over::overrideTurnSmoothTime, &Base::turnSmoothTime);
    copy(&Over::overrideUseTurnEasetween, &Base::useTurnEasetween);
    copy(&Over::overrideUseMoveEasetween, &Base::useMoveEasetween);
    copy(&Over::overrideUseFieldOfViewEasetween, &Base::useFieldOfViewEasetween);
    copy(&Over::overrideTurnEasetweenType, &Base::turnEasetweenType);
    copy(&Over::overrideFieldOfViewEasetweenType, &Base::fieldOfViewEasetweenType);
    copy(&Over::overrideMoveEasetweenType, &Base::moveEasetweenType);
    copy(&Over::overrideUseEasetweenPosition, &Base::useEasetweenPosition);
    copy(&Over::overrideUseEasetweenEulerAngles, &Base::useEasetweenEulerAngles);
    copy(&Over::overrideUseTargetFieldOfView, &Base::useTargetFieldOfView);
    copy(&Over::overrideIncludeEffectsInSize, &Base::includeEffectsInSize);
    copy(&Over::overrideZoomAmountMultiplier, &Base::zoomAmountMultiplier);
    copy(&Over::overrideUseCameraEulerAngles, &Base::useCameraEulerAngles);
    copy(&Over::overrideUseAnchorFollowEasetween, &Base::useAnchorFollowEasetween);
    copy(&Over::overrideAnchorFollowEasetweenType, &Base::anchorFollowEasetweenType);
    copy(&Over::overrideAnchorFollowSmoothTime, &Base::anchorFollowSmoothTime);
    copy(&Over::overrideAnchorFollowSpeed, &Base::anchorFollowSpeed);
    copy(&Over::overrideUseEasetweenAnchorPosition, &Base::useEasetweenAnchorPosition);
    copy(&Over::overrideLookAtTarget, &Base::lookAtTarget);
    copy(&Over::overrideLockPosition, &Base::lockPosition);
}

}

/// Copies the values that this override replaces to the player's setting.
void OrbitRig::Use(const Over& setting, const TransitionInfo* transition)
{
    if (transition)
        transitionInfo = *transition;
    if (setting.overrideCameraEulerAnglesX)
        userSetting.cameraEulerAngles.x = setting.cameraEulerAngles.x;
    if (setting.overrideCameraEulerAnglesY) {
        userSetting.cameraEulerAngles.y = setting.cameraEulerAngles.y;
        isYawOverridden_ = true;
    }
    if (setting.overrideCameraEulerAnglesZ)
        userSetting.cameraEulerAngles.z = setting.cameraEulerAngles.z;
    Copy(setting, setting, userSetting);
}

/// Restores the original values in place of those that this setting has overridden.
void OrbitRig::Release(const Over& setting)
{
    if (setting.overrideCameraEulerAnglesX)
        userSetting.cameraEulerAngles.x = originalSetting.cameraEulerAngles.x;
    if (setting.overrideCameraEulerAnglesY && !freeCameraEulearY)
        userSetting.cameraEulerAngles.y = originalSetting.cameraEulerAngles.y;
    if (setting.overrideCameraEulerAnglesZ)
        userSetting.cameraEulerAngles.z = originalSetting.cameraEulerAngles.z;
    Copy(setting, originalSetting, userSetting);
}

/// Applies the overrides from the highest order down to index `last`. The lowest order wins, so it is applied last.
void OrbitRig::UseAll(size_t last)
{
    for (size_t i = overrides_.size(); i > last; --i)
        Use(*overrides_[i - 1]);
}

void OrbitRig::AddOverrideSetting(const Override& setting, const TransitionInfo* transition, int32_t order)
{
    if (order < -1)
        return Use(*setting, transition);
    setting->currentOrder = order;
    const auto found = std::ranges::find_if(overrides_, [order](const Override& each) { return each->currentOrder >= order; });
    const size_t place = size_t(found - overrides_.begin());
    const bool replaces = found != overrides_.end() && (*found)->currentOrder == order;
    if (replaces) {
        Release(**found);
        *found = setting;
    } else {
        overrides_.insert(found, setting);
    }
    if (place > 0)
        return UseAll();
    if (replaces)
        UseAll(/*last=*/1);
    Use(*setting, transition);
}

void OrbitRig::RemoveOverrideSetting(const Override& setting, const TransitionInfo* transition)
{
    const auto found = std::ranges::find(overrides_, setting);
    if (found == overrides_.end())
        return;
    const bool isFirst = found == overrides_.begin();
    const Override removed = *found;
    Release(*removed);
    overrides_.erase(found);
    if (!isFirst)
        return UseAll();
    if (overrides_.empty())
        return;
    UseAll(/*last=*/1);
    Use(*overrides_.front(), transition);
}

void OrbitRig::RemoveOverrideSetting(int32_t order, const TransitionInfo* transition)
{
    for (const Override& each : std::vector<Override>(overrides_)) {
        if (each->currentOrder == order)
            RemoveOverrideSetting(each, transition);
    }
}

void OrbitRig::SetTarget(const Ref<Transform>& target, int32_t order)
{
    const Ref<GameObject> own
        = target ? TransformExtensions::FindDeepChild(*target->object, ConstUtility::OVERRIDEORBITRIGANCHOR) : nullptr;
    const auto changes
        = own ? own->FindAll<OverrideOrbitRigCameraSetting>(Look::Everywhere) : std::vector<Ref<OverrideOrbitRigCameraSetting>>();
    const Override setting = changes.empty() ? New<OverrideCameraSettingProperty>() : changes.front()->overrideCameraProperty;
    if (!setting->overrideTarget)
        setting->target = own ? own->transform : target;
    setting->overrideTarget = true;
    AddOverrideSetting(setting, nullptr, order);
}

}
