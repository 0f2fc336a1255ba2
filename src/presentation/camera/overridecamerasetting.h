#pragma once

#include "platform/component.h"
#include "presentation/camera/orbitrig.h"

#include <functional>

namespace M::Battle::Cameras {

/// Changes the camera in a part of a scene: while the player's figure is inside this object's volume, or as long as the object is on.
class OverrideCameraSetting : public Component {
public:
    /// False while there is no camera to change.
    bool OverrideSetting();
    void RemoveOverrideSetting();

    /// The rig of a scene without a battle, and the figure that its player steers. The town sets them.
    static inline std::function<Ref<OrbitRig>()> townRig;
    static inline std::function<Ref<Transform>()> townPlayer;

    bool OverrideOnEnable = false; // else only for the player's figure
    float autoRemoveTime = -1; // seconds until it ends by itself; 0 or less is never
    Ptr<OverrideCameraSettingProperty> overrideCameraProperty = New<OverrideCameraSettingProperty>();
    bool useAddTransition = false, useRemoveTransition = false;
    TransitionInfo addTransitionInfo, removeTransitionInfo;

private:
    void OnEnable() override;
    void OnDisable() override;
    void OnStep() override;
    bool HasPlayerInside() const;
    static Ref<OrbitRig> Rig();

    bool isDoOverride_ = false, hasEnded_ = false;
    float seconds_ = 0;
};

}
