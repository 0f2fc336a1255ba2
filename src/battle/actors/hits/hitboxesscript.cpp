#include "battle/actors/hits/hitboxesscript.h"

#include "battle/actors/stageobject.h"
#include "core/constutility.h"
#include "core/scene/extensions.h"
#include "core/scene/layermask.h"
#include "core/scene/scenecomponents.h"
#include "platform/stage/body.h"

DESCRIBE(M::HurtTrigger)
DESCRIBE(M::HitBoxesScript)

using M::Enums::BodyPart, M::Enums::CollisionType, M::Enums::HitBoxShape, M::Enums::HitConfirmType;

namespace M {

namespace {

bodies::Layer HurtLayer()
{
    static const int32_t layer = LayerMask::NameToLayer(ConstUtility::LayerHurt);
    return bodies::Layer(layer);
}

bodies::Shape ShapeOf(HitBoxShape shape, const glm::vec3& size, float radius)
{
    return shape == HitBoxShape::box ? bodies::Shape::Box(size) : bodies::Shape::Sphere(radius);
}

}

HitBox* HurtTrigger::Box() const { return body && index < body->hitBoxes.size() ? &body->hitBoxes[index] : nullptr; }

void HitBoxesScript::CreateHitBox(BaseClass::StageObject& owner)
{
    if (std::exchange(isCreated_, true))
        return;
    for (size_t i = 0; i < hitBoxes.size(); ++i) {
        HitBox& box = hitBoxes[i];
        if (!box.position)
            box.position = FindTransform(box.bone);
        if (!box.position) {
            if (!box.bone.empty())
                spdlog::warn("{} has no bone {}", LogName(), box.bone);
            box.position = transform;
        }
        if (box.collisionType == CollisionType::noCollider || box.collisionType == CollisionType::weapon)
            continue;
        const Ref<Transform> bone = GetTransform(box.bodyPart); // if several boxes belong to a part, all follow the bone of the first
        box.position = bone ? bone : box.position;
        const Ref<GameObject> volume = world.Create("bT", box.position->object, Born::Inactive);
        volume->layer = HurtLayer();
        volume->transform->rotation = box.rotation;
        const Ref<HurtTrigger> trigger = volume->Add<HurtTrigger>();
        trigger->owner = owner;
        trigger->body = *this;
        trigger->index = i;
        if (box.shape == HitBoxShape::sphere || box.shape == HitBoxShape::box) {
            const Ref<bodies::Collider> collider = volume->Add<bodies::Collider>();
            collider->matter = bodies::Matter::Volume;
            collider->layer = HurtLayer();
            collider->shape = ShapeOf(box.shape, box.size, box.radius);
            collider->centre = box.offSet;
        }
        volume->Active(true);
    }
}

const HitBox* HitBoxesScript::Find(BodyPart part) const
{
    const auto found = std::ranges::find(hitBoxes, part, &HitBox::bodyPart);
    return found == hitBoxes.end() ? nullptr : &*found;
}

Ref<Transform> HitBoxesScript::GetTransform(BodyPart part) const
{
    const HitBox* box = Find(part);
    return box ? box->position : nullptr;
}

glm::vec3 HitBoxesScript::GetPosition(BodyPart part) const
{
    for (const HitBox& box : hitBoxes) {
        if (box.bodyPart == part && box.position)
            return box.position->WorldPosition();
    }
    return ConstUtility::Vector3Null;
}

void HitBoxesScript::SetTransform(BodyPart part, Ref<Transform> bone)
{
    const auto found = std::ranges::find(hitBoxes, part, &HitBox::bodyPart);
    if (found != hitBoxes.end())
        found->position = bone;
}

Ref<Transform> HitBoxesScript::FindTransform(std::string_view name) const
{
    const Ref<stage::Body> body = name.empty() ? nullptr : object->Find<stage::Body>();
    if (body && body->HasBone(name))
        return body->Bone(name)->transform;
    const Ref<GameObject> below = name.empty() ? nullptr : transform->Find(name);
    return below ? below->transform : nullptr;
}

Ref<Transform> HitBoxesScript::FindMarked(std::string_view name) const
{
    const auto mark = TransformExtensions::SearchComponent<Common::FindScenodeMark>(*object, name);
    return mark ? mark->transform : FindTransform(name);
}

const HitBox* HitBoxesScript::GetStrokeHitBox() const
{
    const auto found = std::ranges::find(hitBoxes, 1, &HitBox::state);
    return found == hitBoxes.end() ? nullptr : &*found;
}

void HitBoxesScript::Struck(const HitBox* struck)
{
    for (HitBox& box : hitBoxes)
        box.state = &box == struck;
}

void HitBoxesScript::HideHitBoxes(bool hide)
{
    for (HitBox& box : hitBoxes)
        box.hide = hide;
}

void HitBoxesScript::HideHitBoxes(const std::vector<BodyPart>& parts, bool hide)
{
    for (HitBox& box : hitBoxes) {
        if (std::ranges::find(parts, box.bodyPart) != parts.end())
            box.hide = hide;
    }
}

bool HitBoxesScript::GetDefaultVisibility(BodyPart part) const
{
    return std::ranges::any_of(hitBoxes, [part](const HitBox& box) { return box.bodyPart == part && box.defaultVisibility; });
}

void HitBoxesScript::ShowBodyPart(BodyPart part, bool isVisible)
{
    for (HitBox& box : hitBoxes) {
        if (box.bodyPart != part || !box.position || box.position == transform)
            continue;
        box.visibility = isVisible;
        if (box.position->object->Active() != isVisible)
            box.position->object->Active(isVisible);
    }
}

std::optional<bodies::Solid> HitBoxesScript::Place(const HurtBox& box) const
{
    const HitBox* part = Find(box.bodyPart);
    const Ref<Transform> marked = box.customPart.empty() ? nullptr : FindMarked(box.customPart);
    const glm::mat4 pose = marked ? marked->Matrix() : part && part->position ? part->position->Matrix() : transform->Matrix();
    const bool isWeapon = box.shape == HitBoxShape::weapon; // uses the shape of the weapon's hit box
    if (box.shape == HitBoxShape::none || (isWeapon && !part))
        return std::nullopt;
    const float scale = glm::length(glm::vec3(pose[0]));
    bodies::Shape shape = isWeapon ? ShapeOf(part->shape, part->size, part->radius) : ShapeOf(box.shape, box.size, box.radius);
    shape.size *= scale;
    shape.radius *= scale;
    const glm::quat turn = isWeapon ? part->rotation : box.rotation;
    const glm::vec3 centre = turn * (isWeapon ? part->offSet : box.offSet);
    return bodies::Solid(shape, glm::vec3(pose * glm::vec4(centre, 1)), glm::mat3(pose) / glm::max(scale, 1e-6f) * glm::mat3_cast(turn));
}

namespace Battle {

void Touches::Add(const bodies::Solid& volume, const glm::vec3& from, const glm::vec3& way)
{
    const auto add = [&](const Ref<bodies::Collider>& collider) {
        const Ref<HurtTrigger> part = collider->object->Find<HurtTrigger>();
        if (!part || !part->owner)
            return;
        contacts_.push_back({ part, from });
        if (std::ranges::find(targets_, part->owner) == targets_.end())
            targets_.push_back(part->owner);
    };
    const bodies::Asked hurt { .layers = { HurtLayer() }, .volumes = true };
    for (const Ref<bodies::Collider>& collider : space_.Overlap(volume, hurt))
        add(collider);
    if (way == glm::vec3(0))
        return;
    // A fast volume could pass through a body between two steps, so its way is tested, too.
    const bodies::Shape around
        = bodies::Shape::Sphere(volume.radius > 0 ? volume.radius : glm::length(volume.Extent().high - volume.Extent().low) / 4);
    for (const bodies::Hit& hit : space_.CastAll(around, volume.centre - way, way, hurt)) {
        if (std::ranges::none_of(contacts_, [&hit](const Contact& known) { return known.part->object == hit.collider->object; }))
            add(hit.collider);
    }
}

void Touches::Add(const HitBoxesScript& attacker, const std::vector<HurtBox>& boxes)
{
    for (const HurtBox& box : boxes) {
        const std::optional<bodies::Solid> volume = box.isBlock ? std::nullopt : attacker.Place(box);
        if (!volume)
            continue;
        const Ref<Transform> bone = attacker.GetTransform(box.bodyPart);
        const bool isMarked = !box.customPart.empty();
        Add(*volume, isMarked ? volume->centre : bone ? bone->WorldPosition() : attacker.transform->WorldPosition());
    }
}

std::vector<glm::vec3> Touches::TestCollision(const BaseClass::StageObject& target, HitConfirmType type) const
{
    for (const Contact& contact : contacts_) {
        HitBox* box = contact.part ? contact.part->Box() : nullptr;
        if (!box || contact.part->owner.Get() != &target || !target.isActivated() || !box->position
            || (box->hide && type != HitConfirmType::HelpOrBuff))
            continue;
        const bool isForThrows = box->collisionType == CollisionType::throwCollider;
        if (type != HitConfirmType::HelpOrBuff && isForThrows != (type == HitConfirmType::Throw))
            continue;
        contact.part->body->Struck(box);
        return HitPoints(contact.from, box->position->WorldPosition());
    }
    return {};
}

std::vector<glm::vec3> HitPoints(const glm::vec3& from, const glm::vec3& to) { return { from, to, (from + to) / 2.f }; }

}

}
