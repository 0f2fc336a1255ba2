#include "presentation/camera/ingamecameramanager.h"

#include "battle/fighter/moves/effects.h"
#include "battle/fighter/moves/movesetdata.h"
#include "battle/fighter/player.h"
#include "battle/flow/ingamemanager.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "core/scene/extensions.h"
#include "core/timemanager.h"
#include "platform/room/rooms.h"
#include "platform/stage/set.h"
#include "presentation/camera/angles.h"
#include "presentation/camera/orbitrig.h"

DESCRIBE(M::Battle::InGameCameraManager)
REMOTE(M::Battle::InGameCameraManager, RumqRPC_ShakeCamera, Master, int32_t, glm::vec3, float, int32_t, float, float)

namespace M::Battle {

namespace {

// Priorities of settings that override those of the camera; the lowest number wins.
constexpr int32_t targetOrder = 10000, characterOrder = 9999, moveSetOrder = 9998;
constexpr int32_t viewId = 994; // id of the camera's network view, which must be the same on every client

struct Shake {
    float seconds, strength;
};

/// Returns how long each kind of shake takes, in seconds, and how far it moves the camera, in metres.
Shake ShakeOf(Enums::ShakeType type, float density, float time)
{
    using Type = Enums::ShakeType;
    switch (type) {
    case Type::NormalAttack:
    case Type::NormalDamage: return { 0.1f, 0.1f };
    case Type::BlowAttack:
    case Type::BlowDamage: return { 0.15f, 0.4f };
    case Type::NormalShoot: return { 0.05f, 0.06f };
    case Type::HardShoot: return { 0.1f, 0.2f };
    default: return { time, 2 * density };
    }
}

/// Returns a setting of a camera movement for this target. Its angles are relative to the direction in which the target looks.
Cameras::CameraSettingProperty Around(const Ref<Transform>& target, Cameras::CameraSettingProperty setting)
{
    const glm::vec3 looks = Cameras::Angles(TransformExtensions::Rotation(*target->object));
    setting.target = target;
    setting.cameraEulerAngles = Cameras::Angles(Cameras::Rotation({ looks.x, looks.y, 0 }) * Cameras::Rotation(setting.cameraEulerAngles));
    return setting;
}

Random looks; // only for the picture, so it is separate from the world's random numbers

}

void InGameCameraManager::OnStart()
{
    View()->Id(viewId);
    orbitRig_ = object->FindAll<Cameras::OrbitRig>().at(0);
    shaken_ = object->FindAll<stage::Eye>().at(0)->transform->Parent()->transform;
    if (const Ref<GameObject> front = TransformExtensions::FindDeepChild(*object, "FX"))
        cameraFXParent_ = front->transform;
}

void InGameCameraManager::SetCameraTarget(Ref<Character> target)
{
    cameraTarget = target;
    if (!target)
        return SetCameraTarget(Ref<Transform>());
    orbitRig_->SetTarget(target->transform, targetOrder);
    if (!target->characterInfo)
        return;
    const auto push = [this](const Ptr<Cameras::OverrideCameraSettingProperty>& setting, int32_t order) {
        if (setting)
            orbitRig_->AddOverrideSetting(setting, nullptr, order);
        else
            orbitRig_->RemoveOverrideSetting(order);
    };
    push(target->characterInfo->overrideaCameraSetting, characterOrder);
    std::vector<MoveSetData>& sets = target->characterInfo->moves;
    const auto set = std::ranges::find(sets, target->characterInfo->currentCombatStance(), &MoveSetData::combatStance);
    push(set == sets.end() ? nullptr : set->runtimeMoveSetData()->overrideaCameraSetting, moveSetOrder);
}

void InGameCameraManager::SetCameraTarget(const Ref<Transform>& target)
{
    orbitRig_->SetTarget(target, targetOrder);
    orbitRig_->RemoveOverrideSetting(characterOrder);
    orbitRig_->RemoveOverrideSetting(moveSetOrder);
}

bool InGameCameraManager::Follows(const BaseClass::StageObject& object) const { return cameraTarget.Get() == &object; }

void InGameCameraManager::LookFrom(const glm::vec3& place, const glm::vec3& at)
{
    orbitRig_->userSetting.cameraEulerAngles.y = vectors::Yaw(at - place);
}

void InGameCameraManager::FrameForceToCameraAnchor()
{
    orbitRig_->FrameForceToCameraAnchor(/*value=*/true);
    orbitRig_->RigLateUpdate(/*seconds=*/0.02f);
}

/// Tells the fighter where the camera looks, because the directions of the control stick are relative to it. In a room, each client does
/// this only for its own player's fighter.
void InGameCameraManager::OnAfterFrame()
{
    if (orbitRig_ && orbitRig_->Camera()) // scenery must not hide the hero, nor what is less than 1.1 metres away from it
        orbitRig_->Camera()->clearing = cameraTarget ? glm::vec4(cameraTarget->centerPosition(), 1.1f) : glm::vec4(0);
    if (cameraTarget && orbitRig_ && cameraTarget->isLocalControl())
        cameraTarget->cameraForward = orbitRig_->Forward();
}

// Cinematics

bool InGameCameraManager::isIncinematic() const { return orbitRig_ && orbitRig_->cameraType == Cameras::CameraType::Cinematic; }

/// Returns whether a fighter's move may control the camera. Ordinary enemies can't take it away from a player.
bool InGameCameraManager::MayMoveCamera(const Character& sender) const
{
    if (!InGameManager::IsValid() || (cinematicOwner && cinematicOwner != sender.object))
        return false;
    return !InGameManager::I()->player || sender.Tag() == BaseClass::StageObjectTag::Player || sender.object->tag == ConstUtility::TagBoss;
}

bool InGameCameraManager::MoveCameraToLocation(Character& sender, const CameraMovement& movement, const Ref<Transform>& target)
{
    if (!movement.targetSetting || !MayMoveCamera(sender))
        return false;
    cinematicOwner = sender.object;
    cinematicMovement = &movement;
    cimematicUseSmoothFadeOut = movement.useSmoothFadeOut;
    if (movement.useSmoothFadeOut)
        fadeOutTransitionInfo = movement.fadeOutTransitionInfo ? *movement.fadeOutTransitionInfo : Cameras::TransitionInfo();
    overrideUserSetting = movement.overrideUserSetting;

    if (movement.useInitialSetting && movement.initialSetting)
        orbitRig_->CinematicFadeInUpdate(Around(target, *movement.initialSetting));
    const Cameras::CameraSettingProperty setting = Around(target, *movement.targetSetting);
    if (setting.IsEased()) {
        Cameras::OrbiRigEasetween& ease = orbitRig_->easetweenSetting;
        ease.ResetTime();
        ease.fromeSetting = orbitRig_->currentSetting;
        ease.toSetting = setting;
        ease.CalculateCameraPosition(target->WorldPosition());
        ease.CalculateanchorFollowPosition(target->WorldPosition());
    }
    orbitRig_->cinematicSetting = setting;
    orbitRig_->ResetRefVelocity();
    orbitRig_->cameraType = Cameras::CameraType::Cinematic;
    return true;
}

// Turning round is tried first. Whoever looks along a wall has to turn to the side.
void InGameCameraManager::TurnFromWall(Character& fighter, const MoveInfo& pose) const
{
    constexpr float least = 0.8f; // the part of the camera's distance at which the fighter is still in the picture
    if (!Follows(fighter) || !fighter.isLocalControl() || pose.cameraMovements.empty() || !pose.cameraMovements[0].targetSetting)
        return;
    const glm::quat before = fighter.transform->rotation;
    for (const float turn : { 0, 180, 90, -90, 45, -45, 135, -135 }) {
        fighter.transform->rotation = before * vectors::Turned(turn);
        if (orbitRig_->HasRoom(Around(fighter.transform, *pose.cameraMovements[0].targetSetting), least))
            return;
    }
    fighter.transform->rotation = before;
}

void InGameCameraManager::ShowBesideResult()
{
    if (cameraTarget && orbitRig_->LookPastTarget())
        cinematicOwner = cameraTarget->object;
}

bool InGameCameraManager::ResetCameraCinematic(const GameObject& owner)
{
    return cinematicOwner && cinematicOwner.Get() == &owner && ResetCameraCinematic();
}

bool InGameCameraManager::ResetCameraCinematic()
{
    if (!isIncinematic())
        return false;
    cinematicOwner = nullptr;
    cinematicMovement = fixedMovement = nullptr;
    orbitRig_->cameraType = Cameras::CameraType::User;
    if (std::exchange(overrideUserSetting, false))
        orbitRig_->userSetting.cameraEulerAngles = orbitRig_->OverrideUserSettingEulerAngles();
    else
        orbitRig_->ReturnToYaw();
    if (std::exchange(cimematicUseSmoothFadeOut, true)) {
        orbitRig_->transitionInfo = fadeOutTransitionInfo;
        if (fadeOutTransitionInfo.IsEased())
            orbitRig_->easetweenSetting.ResetTime();
    } else {
        orbitRig_->FrameForceToCameraAnchor(/*value=*/true);
    }
    return true;
}

// Shakes

/// Shakes the camera. This runs before the rig's update, which then turns the camera from its new position.
void InGameCameraManager::OnFrame()
{
    if (!shaken_ || shakeTime_ <= 0)
        return;
    shakeTime_ -= M::Common::TimeManager::unscaledDeltaTime();
    const float strength = shakeStrength_ * std::max(0.f, shakeTime_ / shakeLength_);
    shaken_->position = glm::vec3(looks.Share() * 2 - 1, looks.Share() * 2 - 1, 0) * strength;
}

void InGameCameraManager::ShakeCamera(Enums::ShakeType type, float density, float time)
{
    if (type == Enums::ShakeType::None || density <= 0 || shakeTime_ > 0)
        return;
    const Shake shake = ShakeOf(type, density, time);
    shakeTime_ = shakeLength_ = std::max(shake.seconds, 0.01f);
    shakeStrength_ = shake.strength;
    // In a close-up, the camera moves much less. Otherwise the bright lights there would flicker as they shake.
    constexpr float usual = 8; // metres between camera and hero
    if (cameraTarget) {
        const float away = glm::distance(shaken_->WorldPosition(), cameraTarget->transform->WorldPosition());
        const float share = std::min(1.f, away / usual);
        shakeStrength_ *= share * share;
    }
}

// In a room, the room's master simulates the fight, so it sends the shake to the client of the fighter's player.
void InGameCameraManager::ShakeNear(
    BaseClass::StageObject& owner, const glm::vec3& position, float distance, Enums::ShakeType type, float density, float time)
{
    if (!M_Utility::isNetGame)
        return RumqRPC_ShakeCamera(0, position, distance, int32_t(type), density, time);
    const Ptr<room::Player> player = M_Utility::IsServer() ? world.Get<Rooms>().Find(owner.netOwnerID()) : nullptr;
    if (player)
        room::Everywhere(View().Get(), player, *this, &InGameCameraManager::RumqRPC_ShakeCamera,
            M_Utility::GetRoomnetViewID(owner.transform), position, distance, int32_t(type), density, time);
}

void InGameCameraManager::RumqRPC_ShakeCamera(int32_t, glm::vec3 position, float distance, int32_t type, float density, float time)
{
    if (glm::distance(position, orbitRig_->transform->WorldPosition()) < distance)
        ShakeCamera(Enums::ShakeType(type), density, time);
}

}
