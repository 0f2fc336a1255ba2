#pragma once

#include "battle/fighter/moves/enums.h"

#include "core/managers.h"
#include "presentation/camera/settings.h"

namespace M {

struct CameraMovement;

namespace BaseClass {
class StageObject;
}

namespace Battle {

class Character;

namespace Cameras {
class OrbitRig;
}

/// The camera of a battle: whom it follows, what moves make of it, and how it shakes. The rig below it does the rest.
class InGameCameraManager : public BaseINetSingleton<InGameCameraManager> {
public:
    /// Makes the camera follow another fighter, with that one's settings.
    void SetCameraTarget(Ref<Character> target);
    void SetCameraTarget(const Ref<Transform>& target);
    /// Stands there and looks that way.
    void LookFrom(const glm::vec3& place, const glm::vec3& at);
    void ResetCameraTarget() { SetCameraTarget(cameraTarget); }
    bool Follows(const BaseClass::StageObject& object) const;
    /// Jumps to the target instead of moving there.
    void FrameForceToCameraAnchor();
    const Ref<Cameras::OrbitRig>& orbitRig() const { return orbitRig_; }

    // Moves of the camera that a fighter's move asks for. Only their owner ends them.

    bool MoveCameraToLocation(Character& sender, const CameraMovement& movement, const Ref<Transform>& target);
    bool isIncinematic() const;
    /// Ends the cinematic that `owner` has begun. Returns false if the running one belongs to somebody else.
    bool ResetCameraCinematic(const GameObject& owner);
    /// Ends whatever cinematic runs, also that of an owner who is gone.
    bool ResetCameraCinematic();

    void ShakeCamera(Enums::ShakeType type, float density = 0, float time = 0);
    /// Shakes it if it is nearer than that. In a room only that of the player whose fighter it is.
    void ShakeNear(
        BaseClass::StageObject& owner, const glm::vec3& position, float distance, Enums::ShakeType type, float density, float time);
    void RumqRPC_ShakeCamera(int32_t viewId, glm::vec3 position, float distance, int32_t type, float density, float time);

    /// What hangs there stays before the camera.
    Ref<Transform> cameraFXParent() const { return cameraFXParent_; }

    Ref<Character> cameraTarget;
    Ref<GameObject> cinematicOwner; // of the move that runs, or null
    const CameraMovement* cinematicMovement = nullptr;
    const CameraMovement* fixedMovement = nullptr; // that stopped time

private:
    void OnStart() override;
    void OnFrame() override;
    void OnAfterFrame() override;
    bool MayMoveCamera(const Character& sender) const;

    Ref<Cameras::OrbitRig> orbitRig_;
    Ref<Transform> cameraFXParent_, shaken_; // the camera's parent
    bool cimematicUseSmoothFadeOut = true, overrideUserSetting = false; // of the cinematic that runs
    Cameras::TransitionInfo fadeOutTransitionInfo;
    float shakeTime_ = 0, shakeLength_ = 1, shakeStrength_ = 0;
};

}

}
