#pragma once

#include "platform/component.h"
#include "presentation/camera/orbitrig.h"

#include <functional>

namespace M::Battle::Cameras {

/// Values that replace those of the camera. Calling one of the setters below also sets the flag that makes the value count.
class CameraChange : public Component {
public:
    Ptr<OverrideCameraSettingProperty> overrideCameraProperty = New<OverrideCameraSettingProperty>();

    // The values that scenes change most often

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

/// Camera settings for a target that has its own anchor. It is a component of the child "overrideOrbitRigAnchor", or of an object below it.
class OverrideOrbitRigCameraSetting : public CameraChange { };

/// Changes the camera temporarily: while a figure is inside this object's volume, between two events of a trigger, or while the object is
/// enabled.
///
///     <M.Battle.Cameras.OverrideCameraSetting radius="9" fieldOfView="50" autoRemoveTime="6"/>
class OverrideCameraSetting : public CameraChange {
public:
    /// Begins the change. Returns false if there is no camera yet.
    bool OverrideSetting();
    void RemoveOverrideSetting();
    /// Begins the change for a figure that has arrived. With `conditionTriggerPlayer`, only the figure that the player controls counts.
    void OverrideSetting(const Ref<Transform>& actor);
    /// Ends the change for a figure that has left. With `conditionTriggerPlayer`, it ends after a pause if the player controls another
    /// figure meanwhile.
    void RemoveOverrideSetting(const Ref<Transform>& actor);

    // For triggers of a scene, which call functions by their names. They act for the figure that the player controls.
    void BeginOverride() { OverrideSetting(Steered()); }
    void EndOverride() { RemoveOverrideSetting(Steered()); }

    /// Return the camera rig of a scene without a battle, and the figure that the player controls there. The town sets both functions.
    static inline std::function<Ref<OrbitRig>()> townRig;
    static inline std::function<Ref<Transform>()> townPlayer;

    bool OverrideOnEnable = false;
    bool overrideSetting = true; // whether this component has any effect
    bool conditionTriggerPlayer = true;
    bool removeOnTriggerExit = true; // whether the change ends when the figure leaves the volume
    float delayRemoveTime = 0.5f; // seconds to wait before the end, because another hero can replace one who has disappeared
    float autoRemoveTime = -1; // seconds until the change ends by itself; 0 or less means never
    bool useAddTransition = false, useRemoveTransition = false;
    TransitionInfo addTransitionInfo, removeTransitionInfo;

private:
    void OnEnable() override;
    void OnDisable() override;
    void OnStep() override;
    void Watch();
    static Ref<OrbitRig> Rig();
    static Ref<Transform> Steered();

    Ref<Transform> overrideSettingTr_; // the figure for which the change has begun
    Ref<Transform> overrideSettingRemoveTr_; // a figure that has left while the player controlled another one
    Ref<Transform> inside_; // the player's figure while it is in the volume
    bool hasRemoveTr_ = false, isDoOverride_ = false;
    double removeTime_ = -100;
    float currentAutoRemoveTime_ = 0;
};

}
