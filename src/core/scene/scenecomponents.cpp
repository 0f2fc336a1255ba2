#include "core/scene/scenecomponents.h"

#include "core/constutility.h"
#include "core/scene/layermask.h"
#include "platform/behaviour/tree.h"
#include "platform/bodies/space.h"
#include "platform/stage/set.h"
#include "platform/walk/mesh.h"
#include "platform/world.h"

using namespace M::Common;

DESCRIBE(M::Common::AssetLink, sceneAssetLink, assetLink)
DESCRIBE(M::Common::FindScenodeMark)
DESCRIBE(M::Common::InstantiateSetActive, m_active, destroyOnAwake)
DESCRIBE(M::Common::AutoCameraAttributeClone, F_Camera, M_Camera, autoDoLateUpdate, clonePosition, cloneRotation, cloneFieldOfView,
    cloneClippingPlanes, cloneProjection, cloneCullingMask, fadeInTime, currentFadeInTime, fadeDeltaTime)
DESCRIBE(M::Common::CustomLayerSet, customLayer)
DESCRIBE(M::Common::NavigationController, replaceSceneNavMeshData)
DESCRIBE(M::Common::ProjectorShadowLOD, projector, shadowProjector)
DESCRIBE(M::Common::AutoBehaviorTreeInit, behaviorTree)
DESCRIBE(M::Common::SoundEffect, castingTime, endTime, isSound3D, useDynamicKey, soundNames)

/// Shows or hides the object as soon as it is created.
void InstantiateSetActive::OnCreate()
{
    DoAwake = true;
    object->Active(m_active);
    if (destroyOnAwake)
        Destroy();
}

void InstantiateSetActive::ShowAll(World& world)
{
    for (const auto& parent : world.FindTagged(ConstUtility::TagDialogueParent)) {
        for (const auto& waiting : parent->FindAll<InstantiateSetActive>(::Look::Everywhere)) {
            if (!waiting->DoAwake || waiting->m_active)
                continue;
            waiting->object->Active(true);
            waiting->Destroy();
        }
    }
}

void AutoCameraAttributeClone::OnCreate()
{
    if (!M_Camera)
        M_Camera = object->Find<stage::Eye>();
}

void AutoCameraAttributeClone::OnAfterFrame()
{
    if (autoDoLateUpdate)
        DoLateUpdate();
}

/// Returns the present settings of a camera.
AutoCameraAttributeClone::Look AutoCameraAttributeClone::Of(const stage::Eye& eye)
{
    const glm::vec3 position = eye.transform->WorldPosition();
    return { position, eye.target - position, eye.angle, eye.orthographicSize, eye.nearest, eye.farthest };
}

void AutoCameraAttributeClone::DoLateUpdate()
{
    if (!M_Camera)
        return;
    if (!F_Camera && fadeInTime <= 0)
        last_.reset();
    if (fadeInTime > 0)
        currentFadeInTime = std::min(currentFadeInTime + fadeDeltaTime, fadeInTime);
    const std::optional<Look> goal = F_Camera ? Of(*F_Camera) : last_;
    if (!goal)
        return;
    const float share = fadeInTime > 0 ? std::clamp(currentFadeInTime / fadeInTime, 0.f, 1.f) : 1;
    const Look now = Of(*M_Camera);
    if (clonePosition)
        M_Camera->transform->WorldPosition(glm::mix(now.position, goal->position, share));
    M_Camera->target = M_Camera->transform->WorldPosition() + (cloneRotation ? glm::mix(now.ahead, goal->ahead, share) : now.ahead);
    if (cloneFieldOfView)
        M_Camera->angle = glm::mix(now.angle, goal->angle, share);
    if (cloneProjection)
        M_Camera->orthographicSize = glm::mix(now.orthographicSize, goal->orthographicSize, share);
    if (cloneClippingPlanes) {
        M_Camera->nearest = glm::mix(now.nearest, goal->nearest, share);
        M_Camera->farthest = glm::mix(now.farthest, goal->farthest, share);
    }
    if (cloneCullingMask && F_Camera)
        M_Camera->layers = F_Camera->layers;
    last_ = Of(*M_Camera);
}

/// Adds the ground of this scene to the area where figures can walk. If the scene replaces the ground but has none of its own, it is
/// computed first.
void NavigationController::OnStart()
{
    isStarted_ = true;
    bodies::Layers met; // the layers on which figures can walk; others are only for cameras and attacks
    met.bits = LayerMask::GetMask({ "Default", ConstUtility::LayerGround, ConstUtility::LayerWall });
    if (replaceSceneNavMeshData && !sceneNavMeshData)
        sceneNavMeshData = New<walk::Ground>(world.Get<bodies::Space>(), met, walk::WalkerSize(), object.Get());
    OnEnable();
}

/// Adds the ground of this scene to the area where figures can walk.
void NavigationController::OnEnable()
{
    if (!isStarted_)
        return; // the scene's objects aren't complete yet
    auto& mesh = world.Get<walk::Mesh>();
    added_.clear();
    if (replaceSceneNavMeshData)
        added_.push_back(mesh.Add(*this, sceneNavMeshData));
    for (const auto& ground : navMesheDatas)
        added_.push_back(mesh.Add(*this, ground));
}

void ProjectorShadowLOD::OnStart()
{
    if (linkRenders.empty())
        linkRenders = object->FindAll<stage::Body>(::Look::Everywhere);
}

/// Shows the shadows only while at least one of the figures that cast them is visible.
void ProjectorShadowLOD::OnAfterFrame()
{
    const bool isSeen = std::ranges::any_of(
        linkRenders, [](const Ref<stage::Body>& body) { return body && body->Enabled() && body->object->ActiveInScene(); });
    if (projector)
        projector->Enabled(isSeen);
    if (shadowProjector)
        shadowProjector->object->Active(isSeen);
}

/// Initializes the tree's tasks, unless the tree is already running.
void AutoBehaviorTreeInit::OnCreate()
{
    if (behaviorTree && !(behaviorTree->Enabled() && behaviorTree->object->ActiveInScene())) {
        behaviorTree->Enabled(true); // initializes the tree's tasks
        behaviorTree->Enabled(false);
    }
    Destroy();
}
