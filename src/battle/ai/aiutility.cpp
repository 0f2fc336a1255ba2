#include "battle/ai/aiutility.h"

#include "battle/actors/stageobject.h"
#include "battle/actors/tagmanager.h"
#include "core/scene/layermask.h"
#include "platform/bodies/space.h"
#include "platform/world.h"

using glm::vec3;
using M::BaseClass::StageObject, M::BaseClass::TagManager, M::BaseClass::TagMark;

namespace M::Battle::AIUtility {

namespace {

/// Where a target is seen: its angle from the middle of the view in degrees, and its distance.
struct Seen {
    float angle = 0, distance = 0;
};

/// Converts a point from an object's own space to world space.
vec3 PointOf(const Transform& transform, const vec3& offset) { return vec3(transform.Matrix() * glm::vec4(offset, 1)); }

/// Returns whether `part` is the object `whole` itself or belongs to it.
bool IsPartOf(const Ref<GameObject>& part, const GameObject& whole)
{
    for (Ref<GameObject> at = part; at; at = at->transform->Parent()) {
        if (at.Get() == &whole)
            return true;
    }
    return false;
}

/// Returns angle and distance of the target if it is in the field of view and nothing hides it.
std::optional<Seen> Look(const View& view, GameObject& target)
{
    const vec3 way = PointOf(*target.transform, view.targetOffset) - PointOf(*view.from, view.offset);
    const float distance = glm::length(way);
    if (distance >= view.distance)
        return {};
    const vec3 ahead = glm::mat3(view.from->Matrix()) * vec3(0, 0, 1);
    const float most = distance * glm::length(ahead);
    const float angle = most > 0 ? glm::degrees(std::acos(glm::clamp(glm::dot(way, ahead) / most, -1.f, 1.f))) : 0;
    if (angle > view.angle / 2)
        return {};
    const bool isSeen = view.noSight ? target.ActiveInScene()
                                     : LineOfSight(*view.from, view.offset, target, view.targetOffset, view.sightLayers)
            || (target.ActiveInScene() && target.FindAll<bodies::Collider>().empty());
    return isSeen ? std::optional(Seen { angle, distance }) : std::nullopt;
}

/// Keeps the best object that was offered: the one nearest to the middle of the view, unless another is closer to the eye by more than
/// `preferred`.
class Best {
public:
    explicit Best(float preferred)
        : preferred_(preferred)
    {
    }
    void Offer(const Seen& seen, const Ref<GameObject>& object)
    {
        const float nearer = found ? distance_ - seen.distance : std::numeric_limits<float>::infinity();
        const bool isBetter = !found || (seen.angle < angle_ ? nearer > 0 || -nearer <= preferred_ : nearer > preferred_);
        if (!isBetter)
            return;
        found = object;
        angle_ = seen.angle;
        distance_ = seen.distance;
    }

    Ref<GameObject> found;

private:
    float preferred_, angle_ = 0, distance_ = 0;
};

/// Searches only the middle of the view at first, then all of it if nothing was found.
template <class Pass>
Ref<GameObject> InTwoPasses(View view, const Pass& pass)
{
    const float whole = view.angle;
    if (view.bestAngle > 0 && view.bestAngle < whole) {
        view.angle = view.bestAngle;
        if (const Ref<GameObject> found = pass(view))
            return found;
        view.angle = whole;
    }
    return pass(view);
}

/// Calls use(object, seen) for each living fighter of the list who is in view.
template <class Use>
void EachInSight(const View& view, const TagManager::Marks& marks, bool seeCanAttack, const Use& use)
{
    for (const Ref<TagMark>& mark : marks) {
        const Ref<StageObject> owner = mark ? mark->owner : nullptr;
        if (!owner || owner->IsDied() || (seeCanAttack && !TargetCanAttack(*mark)))
            continue;
        if (const auto seen = Look(view, *owner->object))
            use(owner->object, *seen);
    }
}

}

uint32_t LayersOf(const std::vector<std::string>& names)
{
    uint32_t mask = 0;
    for (const std::string& name : names)
        mask |= LayerMask::GetMask({ name });
    return mask;
}

Ref<GameObject> WithinSight(const View& view, const Ref<GameObject>& target) { return target && Look(view, *target) ? target : nullptr; }

Ref<GameObject> WithinSight(const View& view, uint32_t objectLayers)
{
    bodies::Asked asked;
    asked.layers.bits = objectLayers;
    const bodies::Solid around(bodies::Shape::Sphere(view.distance), view.from->WorldPosition());
    const auto near = view.from->object->world.Get<bodies::Space>().Overlap(around, asked);
    return InTwoPasses(view, [&near](const View& pass) {
        Best best(pass.bestDistance);
        for (const Ref<bodies::Collider>& collider : near) {
            if (const auto seen = Look(pass, *collider->object))
                best.Offer(*seen, collider->object);
        }
        return best.found;
    });
}

Ref<GameObject> WithinSight(const View& view, const Ref<TagMark>& looker, BaseClass::GetTargetType type, bool seeCanAttack)
{
    const TagManager::Marks marks = TagManager::I()->GetTargets(looker, type);
    return InTwoPasses(view, [&](const View& pass) {
        Best best(pass.bestDistance);
        EachInSight(pass, marks, seeCanAttack, [&best](const Ref<GameObject>& object, const Seen& seen) { best.Offer(seen, object); });
        return best.found;
    });
}

void WithinSightList(
    std::vector<Ref<GameObject>>& to, const View& view, const Ref<TagMark>& looker, BaseClass::GetTargetType type, bool seeCanAttack)
{
    EachInSight(view, TagManager::I()->GetTargets(looker, type), seeCanAttack, [&to](const Ref<GameObject>& object, const Seen&) {
        if (std::ranges::find(to, object) == to.end())
            to.push_back(object);
    });
}

bool LineOfSight(const Transform& from, const vec3& offset, GameObject& target, const vec3& targetOffset, uint32_t layers)
{
    bodies::Asked asked;
    asked.layers.bits = layers;
    const vec3 eye = PointOf(from, offset);
    const auto hit
        = target.world.Get<bodies::Space>().Cast(bodies::Shape::Point(), eye, PointOf(*target.transform, targetOffset) - eye, asked);
    return hit && (IsPartOf(hit->collider->object, target) || IsPartOf(target, *hit->collider->object));
}

bool TargetCanAttack(const TagMark& mark)
{
    return !mark.owner || mark.owner->currentSubState() != Enums::SubStates::Stunned
        || mark.owner->currentState() != Enums::PossibleStates::Down;
}

bool TargetCanAttack(const BaseClass::TargetController& controller)
{
    const TagMark& mark = *controller.lockTargets.front();
    return TargetCanAttack(mark) || !mark.owner->isActivated() || !mark.owner->object->ActiveInScene();
}

}
