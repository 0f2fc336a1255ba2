#include "presentation/scene/followers.h"

#include "battle/fighter/player.h"
#include "battle/flow/ingamemanager.h"
#include "core/constutility.h"
#include "core/scene/extensions.h"
#include "platform/stage/set.h"
#include "platform/stage/shown.h"
#include "platform/world.h"
#include "presentation/camera/angles.h"
#include "presentation/camera/ingamecameramanager.h"
#include "presentation/camera/orbitrig.h"

DESCRIBE(M::Battle::Scene::TransformFollow, followName, lockY, isLocal, offset, eulerAngles)
DESCRIBE(M::Battle::Scene::TransformFollowCamera)
DESCRIBE(M::Battle::Scene::TransformFollowPlayer)
DESCRIBE(M::Battle::Scene::FogFollowCamera, localScaleSmoothTime, useMultiply)

namespace M::Battle::Scene {

void TransformFollow::OnCreate()
{
    if (!m_transform)
        m_transform = transform;
}

Ref<Transform> TransformFollow::GetFollowTransform()
{
    const Ref<Cameras::OrbitRig> rig = InGameCameraManager::IsValid() ? InGameCameraManager::I()->orbitRig() : nullptr;
    if (followTransform || !rig || !rig->Camera())
        return followTransform;
    followTransform = rig->Camera()->transform;
    if (!followName.empty()) {
        const Ref<GameObject> part = TransformExtensions::FindDeepChild(*rig->Camera()->object, followName);
        followTransform = part ? part->transform : Ref<Transform>();
    }
    return followTransform;
}

/// Moves the object to the position of the one that it follows, with its offset and angles.
void TransformFollow::UpdateTransform()
{
    const Ref<Transform> followed = GetFollowTransform();
    if (!followed)
        return;
    const glm::quat turn = TransformExtensions::Rotation(*followed->object);
    // The angles are rotated like a vector. That isn't a combined rotation, but scenes have been made for it.
    TransformExtensions::Rotation(*m_transform->object, Cameras::Rotation(isLocal ? turn * eulerAngles : eulerAngles));
    glm::vec3 place = isLocal ? glm::vec3(followed->Matrix() * glm::vec4(offset, 1)) : followed->WorldPosition() + offset;
    if (lockY)
        place.y = m_transform->WorldPosition().y;
    m_transform->WorldPosition(place);
}

/// Returns the hero that the player controls, or the hero's part named `followName`.
Ref<Transform> TransformFollowPlayer::GetFollowTransform()
{
    const Ref<Player> hero = InGameManager::IsValid() ? InGameManager::I()->player : nullptr;
    if (!hero || (followTransform && lastFollowTransfom == hero->transform))
        return followTransform;
    lastFollowTransfom = hero->transform;
    const Ref<GameObject> part = followName.empty() ? nullptr : TransformExtensions::FindDeepChild(*hero->object, followName);
    return followTransform = part ? part->transform : hero->transform;
}

// Fog

void FogFollowCamera::OnCreate()
{
    TransformFollowCamera::OnCreate();
    localScale = m_transform->scale;
}

/// Lets the scale of this object influence the fog of the scene.
void FogFollowCamera::OnStart()
{
    const Ref<stage::Set> set = stage::ShownIn(world);
    if (!set)
        return;
    set->weather = [self = Ref<FogFollowCamera>(*this), before = set->weather](stage::Air& air) {
        if (before)
            before(air);
        if (self)
            self->Thin(air);
    };
}

/// Scales the distances at which the fog begins and ends.
void FogFollowCamera::Thin(stage::Air& air) const
{
    air.fogFrom *= m_transform->scale.z;
    air.fogTo *= m_transform->scale.z;
}

void FogFollowCamera::OnEnable()
{
    MessageBus::AddListener(ConstUtility::MESSAGEGAMEEVENT, *this, &FogFollowCamera::OnSetScale, ConstUtility::MESSAGEFILTERSETFOGSCALE);
}

void FogFollowCamera::OnDisable()
{
    MessageBus::RemoveListener(ConstUtility::MESSAGEGAMEEVENT, *this, &FogFollowCamera::OnSetScale, ConstUtility::MESSAGEFILTERSETFOGSCALE);
    FinishTween();
}

/// Ends a running change of the fog, which then has its final scale at once.
void FogFollowCamera::FinishTween()
{
    world.tweens.Kill(*m_transform);
    m_transform->scale = localScale;
}

/// Changes the fog gradually to the scale in the message.
void FogFollowCamera::OnSetScale(const Message& message)
{
    const auto* payload = message.data.Value<FogScale>();
    if (!payload)
        return;
    FinishTween();
    localScaleSmoothTime = payload->smoothTime;
    useMultiply = payload->useMultiply;
    localScale = useMultiply ? payload->scale * m_transform->scale : payload->scale;
    world.tweens.To(*m_transform, &Transform::scale, localScale, localScaleSmoothTime);
}

}
