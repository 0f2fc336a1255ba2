#include "presentation/camera/protectcameraclip.h"

#include "platform/bodies/space.h"
#include "platform/data.h"
#include "platform/stage/scenery.h"
#include "platform/stage/set.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "presentation/camera/angles.h"
#include "presentation/camera/ingamecameramanager.h"
#include "presentation/camera/orbitrig.h"
#include "presentation/effects/transparenteffect.h"

DESCRIBE(M::Battle::Cameras::ProtectCameraClip, layer, environment, clipMoveTime, returnTime, sphereCastRadius, closestDistance)
DESCRIBE(M::Battle::Cameras::SeenWalls)
DESCRIBE(M::Battle::Cameras::SetMainCameraProperty, m_camera, SetClippingPlanes)

namespace M::Battle::Cameras {

using M::Effect::EnvironmentTransparentEffect;

/// Creates a collider for each block of the scenery.
void SeenWalls::OnStart()
{
    const Ref<stage::Set> set = object->Find<stage::Set>();
    if (!set || set->scenery.empty())
        return;
    for (const stage::Block& block : stage::BlocksOf(stage::sceneries.Get(set->scenery))) {
        const Ref<GameObject> wall = world.Create("Seen wall", object, Born::Inactive);
        wall->transform->position = block.middle;
        wall->transform->rotation = glm::angleAxis(glm::radians(block.turn), glm::vec3(0, 1, 0));
        const Ref<bodies::Collider> solid = wall->Add<bodies::Collider>();
        solid->shape = bodies::Shape::Box(block.size);
        solid->matter = bodies::Matter::FixedSolid;
        solid->layer = Layer;
        wall->Active(true);
    }
}

glm::vec3 ProtectCameraClip::DoUpdate(const glm::vec3& anchor, const glm::vec3& wanted, float seconds)
{
    const glm::vec3 place = doProtectCameraClip ? BeforeWalls(anchor, wanted, seconds) : wanted;
    CheckEnvironment(anchor, place);
    return place;
}

/// Returns the position for the camera: the wanted one, or a closer one if a wall is between it and the anchor.
glm::vec3 ProtectCameraClip::BeforeWalls(const glm::vec3& anchor, const glm::vec3& wanted, float seconds)
{
    const float full = glm::distance(anchor, wanted);
    if (layer == 0 || full <= 0)
        return wanted;
    const glm::vec3 way = (wanted - anchor) / full;
    bodies::Asked walls;
    walls.layers.bits = layer;
    const auto blocked = world.Get<bodies::Space>().Cast(bodies::Shape::Sphere(sphereCastRadius), anchor, way * full, walls);
    const float goal = blocked ? blocked->distance : full;
    isProtecting_ = blocked || (isProtecting_ && currentDist_ < full - 0.01f);
    if (!isProtecting_ || currentDist_ < 0) {
        currentDist_ = full;
        moveVelocity_ = 0;
    }
    if (!isProtecting_)
        return wanted;
    const float time = currentDist_ > goal ? clipMoveTime : returnTime;
    currentDist_ = SmoothDamp(currentDist_, goal, moveVelocity_, time, std::numeric_limits<float>::max(), seconds);
    currentDist_ = std::clamp(currentDist_, std::min(closestDistance, full - 0.01f), full);
    return anchor + way * currentDist_;
}

bool ProtectCameraClip::IsWallBetween(const glm::vec3& from, const glm::vec3& to) const
{
    bodies::Asked walls;
    walls.layers.bits = layer;
    return world.Get<bodies::Space>().Cast(bodies::Shape::Sphere(sphereCastRadius), from, to - from, walls).has_value();
}

/// Makes things transparent that stand between the camera and the anchor, and restores those that no longer do.
void ProtectCameraClip::CheckEnvironment(const glm::vec3& anchor, const glm::vec3& place)
{
    const auto thingOf = [](const bodies::Hit& hit) {
        Ref<EnvironmentTransparentEffect> thing;
        for (Ref<GameObject> object = hit.collider->object; object && !thing; object = object->transform->Parent())
            thing = object->Find<EnvironmentTransparentEffect>();
        return thing;
    };
    bodies::Asked things;
    things.layers.bits = environment;
    std::vector<Ref<EnvironmentTransparentEffect>> hiding;
    for (const bodies::Hit& hit :
        world.Get<bodies::Space>().CastAll(bodies::Shape::Sphere(sphereCastRadius), place, anchor - place, things)) {
        if (const Ref<EnvironmentTransparentEffect> thing = thingOf(hit)) {
            thing->SetTransparent();
            hiding.push_back(thing);
        }
    }
    for (const Ref<EnvironmentTransparentEffect>& before : transparent_) {
        if (before && std::ranges::find(hiding, before) == hiding.end())
            before->SetOriginal();
    }
    transparent_ = std::move(hiding);
}

void ProtectCameraClip::OnDisable()
{
    for (const Ref<EnvironmentTransparentEffect>& thing : std::exchange(transparent_, {})) {
        if (thing)
            thing->SetOriginal();
    }
}

// Clipping planes

/// Returns the camera to change: `m_camera`, or else that of the battle, or else the one that is shown.
Ref<stage::Eye> SetMainCameraProperty::GetCamera() const
{
    if (m_camera)
        return m_camera;
    if (InGameCameraManager::IsValid())
        return InGameCameraManager::I()->orbitRig()->Camera();
    const auto& eyes = world.Get<stage::OnStage>().eyes;
    return eyes.empty() ? nullptr : eyes.back();
}

void SetMainCameraProperty::OnDestroy()
{
    for (const char* id : { "nearClip", "farClip" }) {
        if (const Ref<stage::Eye> eye = GetCamera())
            world.tweens.Kill(*eye, id);
    }
}

void SetMainCameraProperty::SetClippingPlanes(const std::string& value)
{
    const Ref<stage::Eye> eye = GetCamera();
    const std::vector<std::string> parts = ::values::SplitAll(value);
    if (!eye || parts.size() != 4)
        return;
    std::array<float, 4> numbers {};
    for (size_t i = 0; i < parts.size(); ++i)
        numbers[i] = float(ReadNumber(json::value(parts[i]))); // throws for an invalid number, before anything is changed
    auto [nearest, farthest, seconds, isRelative] = numbers;
    const auto change = [&, seconds = seconds](float stage::Eye::* plane, float goal, const char* id) {
        world.tweens.Kill(*eye, id);
        if (seconds <= 0)
            (*eye).*plane = goal;
        else
            world.tweens.To(*eye, plane, goal, seconds).Id(id);
    };
    if (nearest > 0)
        change(&stage::Eye::nearest, std::max(0.01f, isRelative != 0 ? nearest * eye->nearest : nearest), "nearClip");
    if (farthest > 0)
        change(&stage::Eye::farthest, std::max(eye->nearest + 0.01f, isRelative != 0 ? farthest * eye->farthest : farthest), "farClip");
}

}
