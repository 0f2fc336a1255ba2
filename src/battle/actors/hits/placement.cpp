#include "battle/actors/hits/placement.h"

#include "battle/actors/hits/hitboxesscript.h"
#include "battle/actors/stageobject.h"
#include "battle/actors/tagmanager.h"
#include "core/constutility.h"
#include "core/scene/extensions.h"
#include "core/scene/layermask.h"
#include "core/scene/scenecomponents.h"
#include "platform/bodies/space.h"

using M::BaseClass::GetTargetType, M::BaseClass::StageObject, M::BaseClass::TagManager;

namespace M::Battle {

BaseClass::TargetController::Marks BattleUtility::SpawnTargets(StageObject& owner, GetTargetType own, GetTargetType ofHit)
{
    const GetTargetType both = own | ofHit;
    const GetTargetType wanted = both & GetTargetType::AttackLockTarget ? GetTargetType::AttackLockTarget
        : both & GetTargetType::LockTarget                              ? GetTargetType::LockTarget
                                                                        : own;
    if (wanted == GetTargetType() || !TagManager::IsValid())
        return {};
    return TagManager::I()->GetSpawnTargets(*owner.m_targetController, wanted);
}

Spawned BattleUtility::Place(
    StageObject& owner, const Ref<Transform>& from, const Spawn& spawn, const BaseClass::TargetController::Marks& targets)
{
    using Base = Spawn::Base;
    using Space = Spawn::Space;
    Spawned result;
    if (spawn.UsesTarget()) {
        const auto living = std::ranges::find_if(targets, [](const auto& mark) { return mark && mark->owner; });
        result.target = living == targets.end() ? nullptr : (*living)->owner;
    }
    const Ref<Transform> target = result.target ? result.target->transform : nullptr;
    const auto base = [&](Base wanted) { return wanted == Base::Target && target ? target : from; };

    const Ref<Transform> root = base(spawn.basedUpon);
    Ref<Transform> anchor;
    if (!spawn.customBodyPart.empty()) {
        const auto mark
            = TransformExtensions::SearchComponent<M::Common::FindScenodeMark>(*root->object, spawn.customBodyPart, Look::Everywhere);
        const Ref<HitBoxesScript> body = root->object->Find<HitBoxesScript>();
        anchor = mark ? mark->transform : body ? body->FindTransform(spawn.customBodyPart) : nullptr;
    } else if (spawn.bodyPart != Enums::BodyPart::none) {
        anchor = (root == target ? *result.target : owner).GetTransform(spawn.bodyPart);
    }
    if (!anchor)
        anchor = root;

    const auto turned = [](const Ref<Transform>& by) {
        return glm::quat_cast(glm::mat3(by->Matrix()) / glm::max(glm::length(glm::vec3(by->Matrix()[0])), 1e-6f));
    };
    const auto way = [&spawn](const Ref<Transform>& by) { return glm::mat3(by->Matrix()) * spawn.offset; };
    result.at = anchor->WorldPosition()
        + (spawn.offsetSpace == Space::World       ? spawn.offset
                : spawn.offsetSpace == Space::Self ? way(anchor)
                                                   : way(base(spawn.positionBase)));
    result.rotation = spawn.rotationSpace == Space::World ? spawn.rotation
        : spawn.rotationSpace == Space::Self              ? turned(anchor) * spawn.rotation
                                                          : turned(base(spawn.rotationBase)) * spawn.rotation;
    if (spawn.parent == Space::Self)
        result.parent = anchor;
    else if (spawn.parent == Space::Root)
        result.parent = spawn.basedUpon == Base::Target ? target : from;
    OrientToGround(owner.world, spawn, result.at, result.rotation);
    return result;
}

void BattleUtility::OrientToGround(World& world, const Spawn& spawn, glm::vec3& at, glm::quat& rotation)
{
    if (!spawn.stickGround && !spawn.orientToGround)
        return;
    const bodies::Asked ground { .layers = { bodies::Layer(LayerMask::NameToLayer(ConstUtility::LayerGround)) } };
    const auto hit = world.Get<bodies::Space>().Cast(bodies::Shape::Point(), at + glm::vec3(0, 0.01f, 0), { 0, -1000, 0 }, ground);
    if (!hit)
        return;
    if (spawn.stickGround)
        at.y = hit->point.y + 0.001f;
    if (spawn.orientToGround)
        rotation = glm::quat(rotation * glm::vec3(0, 1, 0), hit->normal) * rotation;
}

}
