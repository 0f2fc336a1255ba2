#pragma once

#include "platform/component.h"
#include "presentation/camera/orbitrig.h"

#include <functional>

namespace M::Battle::Cameras {

/// Holds values that replace those of the camera. Each that is set counts.
class CameraChange : public Component {
public:
    Ptr<OverrideCameraSettingProperty> overrideCameraProperty = New<OverrideCameraSettingProperty>();

    // What scenes change most

    int32_t order() const { return overrideCameraProperty->order; }
    void order(int32_t value) { overrideCameraProperty->order = value; }
    float radius() const { return overrideCameraProperty->radius; }
    void radius(float value);
    float fieldOfView() const { return overrideCameraProperty->fieldOfView; }
    void fieldOfView(float value);
    float pitch() const { return overrideCameraProperty->cameraEulerAngles.x; }
    void pitch(float value);
    float yaw() const { return overrideCameraProperty->cameraEulerAngles.y; }
    void yaw(float value);
    glm::vec3 offset() const { return overrideCameraProperty->offset; }
    void offset(glm::vec3 value);
};

/// How a camera shows a target that has its own anchor, "overrideOrbitRigAnchor". It stands there, or below it.
class OverrideOrbitRigCameraSetting : public CameraChange { };

/// Changes the camera for a while: in a part of a scene, as long as a figure is inside this object's volume; on a trigger's word; or as
/// long as the object is on.
///
///     <M.Battle.Cameras.OverrideCameraSetting radius="9" fieldOfView="50" autoRemoveTime="6"/>
class OverrideCameraSetting : public CameraChange {
public:
    /// Returns false while there is no camera to change.
    bool OverrideSetting();
    void RemoveOverrideSetting();
    /// For a figure that came. With `conditionTriggerPlayer` only the one that the player steers counts.
    void OverrideSetting(const Ref<Transform>& actor);
    /// Ends the settings for a figure that has left.
    void RemoveOverrideSetting(const Ref<Transform>& actor);

    // For triggers of a scene, which call operations by their names. Whoever is steered has fired them.
    void BeginOverride() { OverrideSetting(Steered()); }
    void EndOverride() { RemoveOverrideSetting(Steered()); }

    /// The rig of a scene without a battle, and the figure that its player steers. The town sets them.
    static inline std::function<Ref<OrbitRig>()> townRig;
    static inline std::function<Ref<Transform>()> townPlayer;

    bool OverrideOnEnable = false;
    bool overrideSetting = true; // false switches this component off
    bool conditionTriggerPlayer = true;
    bool removeOnTriggerExit = true; // when the figure leaves the volume
    float delayRemoveTime = 0.5f; // seconds after which another hero may have come in the place of one who is gone
    float autoRemoveTime = -1; // seconds until it ends by itself; 0 or less is never
    bool useAddTransition = false, useRemoveTransition = false;
    TransitionInfo addTransitionInfo, removeTransitionInfo;

private:
    void OnEnable() override;
    void OnDisable() override;
    void OnStep() override;
    void Watch();
    static Ref<OrbitRig> Rig();
    static Ref<Transform> Steered();

    Ref<Transform> overrideSettingTr_; // who began it
    Ref<Transform> overrideSettingRemoveTr_; // who left while somebody else was steered
    Ref<Transform> inside_; // the steered figure, while it is in the volume
    bool hasRemoveTr_ = false, isDoOverride_ = false;
    double removeTime_ = -100;
    float currentAutoRemoveTime_ = 0;
};

}
