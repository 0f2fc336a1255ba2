#include "presentation/controls/ingamecharactercontrolmanager.h"

#include "battle/fighter/player.h"
#include "battle/flow/ingamemanager.h"
#include "platform/ui/keymap.h"
#include "presentation/camera/ingamecameramanager.h"
#include "presentation/camera/orbitrig.h"

DESCRIBE(M::Battle::InGameCharacterControlManager, cameraRotateSpeed, cameraRotateSpeedMax, GoOn)

namespace M::Battle {

void InGameCharacterControlManager::OnFrame()
{
    if (const Ref<Player> hero = InGameManager::IsValid() ? InGameManager::I()->player : nullptr; hero != controller_)
        Follow(hero);
}

/// Whoever holds the stick during a change steers the next hero at once. The one before must not go on running.
void InGameCharacterControlManager::Follow(const Ref<Player>& hero)
{
    ReleaseInput();
    controller_ = hero;
    if (hero && !moveEnd_)
        hero->OpenAutoAI(false);
}

bool InGameCharacterControlManager::MayControl() const { return controller_ && InGameCameraManager::IsValid(); }

void InGameCharacterControlManager::OnMoveStart()
{
    if (!MayControl())
        return;
    CancelLater("GoOn");
    controller_->OpenAutoAI(false);
    moveEnd_ = false;
}

/// Where the picture shows right, the world's x decreases as seen from the camera, so the way is mirrored here.
void InGameCharacterControlManager::OnMove(glm::vec2 way)
{
    if (!MayControl())
        return;
    const float length = glm::length(way);
    if (length > 0)
        way /= length;
    if (controller_->characterInfo->physics.rotateMoveToDir) { // it turns by itself to where it is steered
        controller_->horizontalDirection = { -way.x, controller_->horizontalDirection.y, way.y };
        return;
    }
    if (controller_->CanControlMovement())
        controller_->horizontalDirection = { 0, controller_->horizontalDirection.y, length > 0 ? 1 : 0 };
    // A full turn more tells straight ahead from no direction.
    const float angle = glm::degrees(std::acos(glm::clamp(way.y, -1.f, 1.f))) + 360;
    controller_->rotateDirection = length <= 0 ? 0 : way.x > 0 ? -angle : angle;
}

void InGameCharacterControlManager::OnMoveEnd()
{
    moveEnd_ = true;
    if (!controller_)
        return;
    controller_->horizontalDirection = { 0, controller_->horizontalDirection.y, 0 };
    controller_->rotateDirection = 0;
    CancelLater("GoOn");
    Later(2, "GoOn");
}

void InGameCharacterControlManager::GoOn()
{
    if (moveEnd_ && controller_)
        controller_->OpenAutoAI(true);
}

void InGameCharacterControlManager::ReleaseInput()
{
    if (!controller_)
        return;
    controller_->ResetAxis();
    controller_->SetAllKeyState(false);
}

// The camera

void InGameCharacterControlManager::RotateCamera(glm::vec2 moved)
{
    if (!InGameCameraManager::IsValid())
        return;
    const float speed = std::max(cameraRotateSpeedMax, cameraRotateSpeed * std::abs(moved.x));
    InGameCameraManager::I()->orbitRig()->ViewX = std::abs(moved.x) > 1 ? std::copysign(speed, -moved.x) : 0;
}

void InGameCharacterControlManager::LockTargetMode(bool value)
{
    if (InGameCameraManager::IsValid())
        InGameCameraManager::I()->orbitRig()->lockPlayerTarget = value;
}

void InGameCharacterControlManager::OnAfterFrame()
{
    const bool isDown = keyboard.GetButton("CameraReset");
    if (isDown && !std::exchange(wasResetDown_, isDown))
        ResetCamera();
    wasResetDown_ = isDown;
}

/// Only for a hero who stands quietly: in the middle of a move the picture would jump.
void InGameCharacterControlManager::ResetCamera()
{
    const Ref<Player> hero = InGameManager::IsValid() ? InGameManager::I()->player : nullptr;
    if (!hero || !InGameCameraManager::IsValid() || hero->currentState() != Enums::PossibleStates::Stand || hero->currentMove()
        || hero->currentSubState() == Enums::SubStates::Blocking || hero->currentSubState() == Enums::SubStates::Stunned)
        return;
    InGameCameraManager::I()->orbitRig()->cameraResetImmediate = true;
}

}
