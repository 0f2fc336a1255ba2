#pragma once

#include "battle/fighter/moves/enums.h"

#include "core/managers.h"
#include "core/timemanager.h"

namespace M {

struct CameraMovement;

namespace BaseClass {
class StageObject;
}

namespace Battle {

class Character;

/// The camera of a battle: whom it follows, what moves make of it, and how it shakes.
class InGameCameraManager : public BaseINetSingleton<InGameCameraManager> {
public:
    /// From now on it follows that one, and its settings hold.
    void SetCameraTarget(Ref<Character> target);
    void SetCameraTarget(const Ref<Transform>& target);
    /// Stands there and looks that way.
    void LookFrom(const glm::vec3& place, const glm::vec3& at);
    void ResetCameraTarget() { SetCameraTarget(cameraTarget); }
    bool Follows(const BaseClass::StageObject& object) const;
    /// At once, without a way there.
    void FrameForceToCameraAnchor();

    // Moves of the camera that a fighter's move asks for. Only their owner ends them.

    bool MoveCameraToLocation(Character& sender, const CameraMovement& movement, const Ref<Transform>& target);
    bool isIncinematic() const { return bool(cinematicOwner); }
    /// False when it wasn't that one's.
    bool ResetCameraCinematic(const GameObject& owner);
    bool ResetCameraCinematic() { return cinematicOwner && ResetCameraCinematic(*cinematicOwner); }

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

    float distance = 8.5f, pitch = 32; // from whom it follows, and how far down it looks

private:
    void OnAfterFrame() override;
    void Place();

    Ref<Transform> cameraFXParent_, followed_;
    glm::vec3 anchor_ { 0 }, drift_ { 0 };
    float yaw_ = 180;
    float shakeTime_ = 0, shakeLength_ = 1, shakeStrength_ = 0;
};

}

}
