#include "presentation/camera/overridecamerasetting.h"

#include "battle/flow/ingamemanager.h"
#include "platform/bodies/collider.h"
#include "platform/world.h"
#include "presentation/camera/ingamecameramanager.h"

DESCRIBE(M::Battle::Cameras::OverrideCameraSetting, OverrideOnEnable, autoRemoveTime, useAddTransition, useRemoveTransition,
    addTransitionInfo, removeTransitionInfo)

namespace M::Battle::Cameras {

Ref<OrbitRig> OverrideCameraSetting::Rig()
{
    if (InGameCameraManager::IsValid())
        return InGameCameraManager::I()->orbitRig();
    return townRig ? townRig() : nullptr;
}

bool OverrideCameraSetting::OverrideSetting()
{
    const Ref<OrbitRig> rig = Rig();
    if (rig)
        rig->AddOverrideSetting(overrideCameraProperty, useAddTransition ? &addTransitionInfo : nullptr, overrideCameraProperty->order);
    return bool(rig);
}

void OverrideCameraSetting::RemoveOverrideSetting()
{
    if (const Ref<OrbitRig> rig = Rig())
        rig->RemoveOverrideSetting(overrideCameraProperty, useRemoveTransition ? &removeTransitionInfo : nullptr);
}

void OverrideCameraSetting::OnEnable() { isDoOverride_ = OverrideOnEnable && OverrideSetting(); }

void OverrideCameraSetting::OnDisable()
{
    if (std::exchange(isDoOverride_, false))
        RemoveOverrideSetting();
}

bool OverrideCameraSetting::HasPlayerInside() const
{
    const Ref<Transform> player = InGameManager::IsValid() ? (InGameManager::I()->player ? InGameManager::I()->player->transform : nullptr)
                                                           : (townPlayer ? townPlayer() : nullptr);
    const Ref<bodies::Collider> volume = object->Find<bodies::Collider>();
    return player && volume && volume->Extent().Meets({ player->WorldPosition(), player->WorldPosition() });
}

/// Whoever the player steers counts: another hero who comes in the place of one inside is inside, too.
void OverrideCameraSetting::OnStep()
{
    if (OverrideOnEnable) {
        isDoOverride_ = isDoOverride_ || OverrideSetting(); // until there is a camera
        return;
    }
    const bool isInside = HasPlayerInside();
    hasEnded_ = hasEnded_ && isInside;
    if (isInside && !isDoOverride_ && !hasEnded_) {
        isDoOverride_ = OverrideSetting();
        seconds_ = 0;
    } else if (isDoOverride_) {
        seconds_ += world.clock.StepLength();
        hasEnded_ = isInside && autoRemoveTime > 0 && seconds_ > autoRemoveTime;
        if (!isInside || hasEnded_) {
            isDoOverride_ = false;
            RemoveOverrideSetting();
        }
    }
}

}
