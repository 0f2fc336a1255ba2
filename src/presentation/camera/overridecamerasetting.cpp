#include "presentation/camera/overridecamerasetting.h"

#include "battle/flow/ingamemanager.h"
#include "platform/bodies/collider.h"
#include "platform/world.h"
#include "presentation/camera/ingamecameramanager.h"

DESCRIBE(M::Battle::Cameras::CameraChange, order, radius, fieldOfView, pitch, yaw, offset)
DESCRIBE(M::Battle::Cameras::OverrideOrbitRigCameraSetting)
DESCRIBE(M::Battle::Cameras::OverrideCameraSetting, OverrideOnEnable, overrideSetting, conditionTriggerPlayer, removeOnTriggerExit,
    delayRemoveTime, autoRemoveTime, useAddTransition, useRemoveTransition, addTransitionInfo, removeTransitionInfo, BeginOverride,
    EndOverride)

namespace M::Battle::Cameras {

void CameraChange::radius(float value)
{
    overrideCameraProperty->overrideRadius = true;
    overrideCameraProperty->radius = value;
}

void CameraChange::fieldOfView(float value)
{
    overrideCameraProperty->overrideFieldOfView = true;
    overrideCameraProperty->fieldOfView = value;
}

void CameraChange::pitch(float value)
{
    overrideCameraProperty->overrideCameraEulerAnglesX = true;
    overrideCameraProperty->cameraEulerAngles.x = value;
}

void CameraChange::yaw(float value)
{
    overrideCameraProperty->overrideCameraEulerAnglesY = true;
    overrideCameraProperty->cameraEulerAngles.y = value;
}

void CameraChange::offset(glm::vec3 value)
{
    overrideCameraProperty->overrideOffset = true;
    overrideCameraProperty->offset = value;
}

/// Returns the camera rig of the battle or of the town, or null.
Ref<OrbitRig> OverrideCameraSetting::Rig()
{
    if (InGameCameraManager::IsValid())
        return InGameCameraManager::I()->orbitRig();
    return townRig ? townRig() : nullptr;
}

/// Returns the figure that the player controls, or null.
Ref<Transform> OverrideCameraSetting::Steered()
{
    if (InGameManager::IsValid())
        return InGameManager::I()->player ? InGameManager::I()->player->transform : nullptr;
    return townPlayer ? townPlayer() : nullptr;
}

bool OverrideCameraSetting::OverrideSetting()
{
    const Ref<OrbitRig> rig = overrideSetting ? Rig() : nullptr;
    if (rig)
        rig->AddOverrideSetting(overrideCameraProperty, useAddTransition ? &addTransitionInfo : nullptr, overrideCameraProperty->order);
    return bool(rig);
}

void OverrideCameraSetting::RemoveOverrideSetting()
{
    if (const Ref<OrbitRig> rig = overrideSetting ? Rig() : nullptr)
        rig->RemoveOverrideSetting(overrideCameraProperty, useRemoveTransition ? &removeTransitionInfo : nullptr);
}

void OverrideCameraSetting::OverrideSetting(const Ref<Transform>& actor)
{
    if (conditionTriggerPlayer && (!actor || actor != Steered()))
        return;
    hasRemoveTr_ = false;
    overrideSettingTr_ = actor;
    overrideSettingRemoveTr_ = nullptr;
    isDoOverride_ = OverrideSetting();
}

void OverrideCameraSetting::RemoveOverrideSetting(const Ref<Transform>& actor)
{
    if (conditionTriggerPlayer && !actor)
        return;
    if (!conditionTriggerPlayer || actor == Steered()) {
        overrideSettingTr_ = nullptr;
        RemoveOverrideSetting();
    } else if (actor == overrideSettingTr_) {
        hasRemoveTr_ = true;
        overrideSettingRemoveTr_ = std::exchange(overrideSettingTr_, nullptr);
        removeTime_ = world.clock.StepNow();
    }
}

void OverrideCameraSetting::OnEnable() { isDoOverride_ = OverrideOnEnable && OverrideSetting(); }

void OverrideCameraSetting::OnDisable()
{
    if (OverrideOnEnable || isDoOverride_)
        RemoveOverrideSetting();
    isDoOverride_ = false;
    inside_ = overrideSettingTr_ = nullptr;
}

/// Begins the change when the player's figure enters the volume. Ends it when the figure has left, or when the player controls another one.
void OverrideCameraSetting::Watch()
{
    const Ref<bodies::Collider> volume = object->Find<bodies::Collider>();
    if (!volume)
        return;
    const Ref<Transform> steered = Steered();
    const auto isIn = [&](const Ref<Transform>& figure) {
        return figure && volume->Extent().Meets({ figure->WorldPosition(), figure->WorldPosition() });
    };
    if (inside_ && (inside_ != steered || !isIn(inside_))) {
        if (removeOnTriggerExit)
            RemoveOverrideSetting(inside_);
        inside_ = nullptr;
    }
    if (!inside_ && isIn(steered)) {
        inside_ = steered;
        OverrideSetting(steered);
    }
}

/// Begins and ends the change as the player's figure moves, and ends it when its time is over.
void OverrideCameraSetting::OnStep()
{
    if (OverrideOnEnable) {
        isDoOverride_ = isDoOverride_ || OverrideSetting(); // tries again in each frame until there is a camera
        return;
    }
    Watch();
    if (hasRemoveTr_) {
        if (world.clock.StepNow() - removeTime_ <= double(delayRemoveTime))
            return;
        hasRemoveTr_ = false;
        // If the figure no longer exists, another hero may have replaced it. Without a volume, it is unknown whether that one is still
        // there, so the change continues.
        const bool isGone = !overrideSettingRemoveTr_ || !overrideSettingRemoveTr_->object->ActiveInScene();
        if (!isGone || object->Find<bodies::Collider>())
            RemoveOverrideSetting();
    } else if (overrideSettingTr_ && autoRemoveTime > 0) {
        currentAutoRemoveTime_ += world.clock.StepLength();
        if (currentAutoRemoveTime_ <= autoRemoveTime)
            return;
        overrideSettingTr_ = nullptr;
        currentAutoRemoveTime_ = 0;
        RemoveOverrideSetting();
    }
}

}
