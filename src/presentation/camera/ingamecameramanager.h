#pragma once

#include "battle/fighter/moves/enums.h"

#include "core/managers.h"
#include "presentation/camera/settings.h"

namespace M {

struct CameraMovement;
struct MoveInfo;

namespace BaseClass {
class StageObject;
}

namespace Battle {

class Character;

namespace Cameras {
class OrbitRig;
}

/// Controls the camera of a battle: which fighter it follows, how moves change it, and how it shakes. The OrbitRig in a child object then
/// positions the camera.
class InGameCameraManager : public BaseINetSingleton<InGameCameraManager> {
public:
    /// Makes the camera follow another fighter, with that fighter's settings.
    void SetCameraTarget(Ref<Character> target);
    /// Makes the camera follow any object, without the settings of a fighter.
    void SetCameraTarget(const Ref<Transform>& target);
    /// Turns the camera to the direction from `place` to `at`.
    void LookFrom(const glm::vec3& place, const glm::vec3& at);
    void ResetCameraTarget() { SetCameraTarget(cameraTarget); }
    bool Follows(const BaseClass::StageObject& object) const;
    /// Moves the camera to its target at once instead of gradually.
    void FrameForceToCameraAnchor();
    const Ref<Cameras::OrbitRig>& orbitRig() const { return orbitRig_; }

    // Camera movements that are part of a fighter's move. Only the fighter that has begun one can end it.

    /// Begins a cinematic movement of the camera around `target`. Returns false if the sender may not move the camera.
    bool MoveCameraToLocation(Character& sender, const CameraMovement& movement, const Ref<Transform>& target);
    /// Turns a fighter who is about to pose for the camera, if a wall leaves the camera too little room.
    void TurnFromWall(Character& fighter, const MoveInfo& pose) const;
    /// Moves the camera so that its target lies at the left of the picture, where results leave room for it. It stays where it is if walls
    /// would hide the target from all sides.
    void ShowBesideResult();
    bool isIncinematic() const;
    /// Ends the camera movement that `owner` has begun. Returns false if the current one belongs to another object.
    bool ResetCameraCinematic(const GameObject& owner);
    /// Ends the current camera movement, even if its owner no longer exists, and returns to the player's view. Returns false if there
    /// is none.
    bool ResetCameraCinematic();

    /// Starts to shake the camera, unless it is already shaking.
    void ShakeCamera(Enums::ShakeType type, float density = 0, float time = 0);
    /// Shakes the camera if it is closer to `position` than `distance`. In a room, this affects only the player to whom the fighter `owner`
    /// belongs.
    void ShakeNear(
        BaseClass::StageObject& owner, const glm::vec3& position, float distance, Enums::ShakeType type, float density, float time);
    /// Remote call: shakes the camera if it is closer to `position` than `distance`.
    void RumqRPC_ShakeCamera(int32_t viewId, glm::vec3 position, float distance, int32_t type, float density, float time);

    /// Returns the parent for effects that stay in front of the camera.
    Ref<Transform> cameraFXParent() const { return cameraFXParent_; }

    Ref<Character> cameraTarget;
    Ref<GameObject> cinematicOwner; // the object whose move controls the camera now, or null
    const CameraMovement* cinematicMovement = nullptr;
    const CameraMovement* fixedMovement = nullptr; // the camera movement that has stopped time

private:
    void OnStart() override;
    void OnFrame() override;
    void OnAfterFrame() override;
    bool MayMoveCamera(const Character& sender) const;

    Ref<Cameras::OrbitRig> orbitRig_;
    Ref<Transform> cameraFXParent_, shaken_; // `shaken_` is the parent of the camera
    bool cimematicUseSmoothFadeOut = true, overrideUserSetting = false; // options of the current camera movement
    Cameras::TransitionInfo fadeOutTransitionInfo;
    float shakeTime_ = 0, shakeLength_ = 1, shakeStrength_ = 0;
};

}

}
