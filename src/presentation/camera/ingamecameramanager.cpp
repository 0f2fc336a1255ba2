#include "presentation/camera/ingamecameramanager.h"

#include "battle/fighter/character.h"
#include "battle/net/utility.h"
#include "platform/stage/set.h"
#include "platform/vectors.h"

DESCRIBE(M::Battle::InGameCameraManager, distance, pitch)
REMOTE(M::Battle::InGameCameraManager, RumqRPC_ShakeCamera, Master, int32_t, glm::vec3, float, int32_t, float, float)

namespace M::Battle {

namespace {

struct Shake {
    float seconds, strength;
};

/// How long and how far each kind shakes it, in metres.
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

Random looks; // a shake changes no fight

}

void InGameCameraManager::SetCameraTarget(Ref<Character> target)
{
    cameraTarget = target;
    followed_ = target ? target->transform : nullptr;
}

void InGameCameraManager::SetCameraTarget(const Ref<Transform>& target) { followed_ = target; }
bool InGameCameraManager::Follows(const BaseClass::StageObject& object) const { return cameraTarget.Get() == &object; }

void InGameCameraManager::LookFrom(const glm::vec3& place, const glm::vec3& at) { yaw_ = vectors::Yaw(at - place); }

void InGameCameraManager::FrameForceToCameraAnchor()
{
    if (followed_)
        anchor_ = followed_->WorldPosition();
    Place();
}

void InGameCameraManager::OnAfterFrame()
{
    const float seconds = M::Common::TimeManager::unscaledDeltaTime();
    if (followed_)
        anchor_ = vectors::Smooth(anchor_, followed_->WorldPosition(), drift_, 0.15f, std::max(seconds, 1e-4f));
    shakeTime_ -= seconds;
    Place();
    if (cameraTarget)
        cameraTarget->cameraForward = vectors::Turned(yaw_) * vectors::forward;
}

void InGameCameraManager::Place()
{
    const Ref<stage::Eye> eye = object->Find<stage::Eye>();
    const glm::vec3 back = vectors::Turned(yaw_) * glm::angleAxis(glm::radians(pitch), glm::vec3(1, 0, 0)) * glm::vec3(0, 0, -distance);
    const glm::vec3 middle = anchor_ + glm::vec3(0, 1, 0);
    glm::vec3 shift(0);
    if (shakeTime_ > 0)
        shift = glm::vec3(looks.Share() - 0.5f, looks.Share() - 0.5f, 0) * shakeStrength_ * (shakeTime_ / shakeLength_);
    transform->WorldPosition(middle + back + shift);
    if (eye)
        eye->target = middle + shift;
}

bool InGameCameraManager::MoveCameraToLocation(Character& sender, const CameraMovement& movement, const Ref<Transform>&)
{
    if (cinematicOwner && cinematicOwner != sender.object)
        return false;
    cinematicOwner = sender.object;
    cinematicMovement = &movement;
    return true;
}

bool InGameCameraManager::ResetCameraCinematic(const GameObject& owner)
{
    if (!cinematicOwner || cinematicOwner.Get() != &owner)
        return false;
    cinematicOwner = nullptr;
    cinematicMovement = fixedMovement = nullptr;
    return true;
}

void InGameCameraManager::ShakeCamera(Enums::ShakeType type, float density, float time)
{
    if (type == Enums::ShakeType::None || density <= 0 || shakeTime_ > 0)
        return;
    const Shake shake = ShakeOf(type, density, time);
    shakeTime_ = shakeLength_ = std::max(shake.seconds, 0.01f);
    shakeStrength_ = shake.strength;
}

void InGameCameraManager::ShakeNear(
    BaseClass::StageObject&, const glm::vec3& position, float distance, Enums::ShakeType type, float density, float time)
{
    RumqRPC_ShakeCamera(0, position, distance, int32_t(type), density, time);
}

void InGameCameraManager::RumqRPC_ShakeCamera(int32_t, glm::vec3 position, float distance, int32_t type, float density, float time)
{
    if (glm::distance(position, transform->WorldPosition()) < distance)
        ShakeCamera(Enums::ShakeType(type), density, time);
}

}
