/*
 * Keeps one list of marks for each side and answers who may be shot at, hit or blocked. Marks
 * enter and leave through SetTarget and RemoveTarget. A query first gathers candidates by side
 * with GetTargets, then narrows them to locked, random or touched ones according to the flags in
 * the type. Locks are kept in the asking TargetController and not here, so a query can change that
 * controller although the manager itself stays constant.
 */
#include "battle/actors/tagmanager.h"

#include "battle/actors/stageobject.h"

DESCRIBE(M::BaseClass::TagManager)

namespace M::BaseClass {

namespace {

using Tag = StageObjectTag;

// Keeps the order of both lists and skips marks that are already there, so a mark reached by two
// ways is returned once.
void AddNew(TagManager::Marks& all, const TagManager::Marks& more)
{
    for (const Ref<TagMark>& mark : more) {
        if (std::ranges::find(all, mark) == all.end())
            all.push_back(mark);
    }
}

}

// Turns a tag into an index of `targets_`, as tag values have gaps: Opponent is 100 but has index
// 2. A value that isn't in `sides` throws.
size_t TagManager::Side(StageObjectTag tag)
{
    const auto found = std::ranges::find(sides, tag);
    if (found == sides.end())
        throw std::invalid_argument(fmt::format("there is no side {} in a battle", int32_t(tag)));
    return size_t(found - sides.begin());
}

void TagManager::SetTarget(TagMark& mark, StageObjectTag tag)
{
    Marks& side = targets_[Side(tag)];
    // Enabling a mark again must not enter it twice. A mark that changes sides goes to the end of
    // its new list.
    if (std::ranges::find(side, Ref<TagMark>(mark)) == side.end())
        side.push_back(mark);
}

void TagManager::RemoveTarget(TagMark& mark, StageObjectTag tag)
{
    // Also drops empty references that are left in this side's list.
    std::erase_if(targets_[Side(tag)], [&mark](const Ref<TagMark>& other) { return !other || other.Get() == &mark; });
}

TagManager::Marks TagManager::GetTargets(StageObjectTag tag, GetTargetType type, const Ref<TagMark>& asking) const
{
    const bool isOurs = tag == Tag::Player || tag == Tag::Friend, isTheirs = tag == Tag::Opponent;
    // Obstacles count as near a side but not as part of it. They share its opponents, but get its
    // members as friends in no case: FriendlyObstacles asking for Friend alone finds nobody.
    const bool isNearOurs = isOurs || tag == Tag::FriendlyObstacles, isNearTheirs = isTheirs || tag == Tag::OpponentObstacles;
    const bool wantsFriends = type & GetTargetType::Friend, wantsOpponents = type & GetTargetType::Opponent;
    const bool wantsObstacles = type & GetTargetType::Obstacles;
    Marks found;
    const auto add = [&](bool isWanted, std::initializer_list<Tag> wanted) {
        for (const Tag side : isWanted ? wanted : std::initializer_list<Tag>())
            AddNew(found, targets_[Side(side)]);
    };
    // For Player asking for Opponent and Obstacles, the third and the seventh line apply, so the
    // result is the Opponent side followed by OpponentObstacles. Side None matches no line.
    add(wantsFriends && isOurs, { Tag::Player, Tag::Friend });
    add(wantsFriends && isTheirs, { Tag::Opponent });
    add(wantsOpponents && isNearOurs, { Tag::Opponent });
    add(wantsOpponents && isNearTheirs, { Tag::Player, Tag::Friend });
    add(wantsObstacles && wantsFriends && isNearOurs, { Tag::FriendlyObstacles });
    add(wantsObstacles && wantsFriends && isNearTheirs, { Tag::OpponentObstacles });
    add(wantsObstacles && wantsOpponents && isNearOurs, { Tag::OpponentObstacles });
    add(wantsObstacles && wantsOpponents && isNearTheirs, { Tag::FriendlyObstacles });

    // NoSelf wins over Self. Self adds the asking mark even if its side wasn't selected.
    if (type & GetTargetType::NoSelf)
        std::erase(found, asking);
    else if (asking && type & GetTargetType::Self)
        AddNew(found, { asking });
    std::erase(found, nullptr);
    return found;
}

TagManager::Marks TagManager::GetTargets(const Ref<TagMark>& asking, GetTargetType type) const
{
    return asking ? GetTargets(asking->Tag(), type, asking) : Marks();
}

TagManager::Marks TagManager::GetTargets(const Marks& asking, GetTargetType type) const
{
    Marks all;
    // NoSelf works for each mark separately. If A and B are both on side Player, A's friends
    // include B and B's include A, so the joint result holds both.
    for (const Ref<TagMark>& mark : asking)
        AddNew(all, GetTargets(mark, type));
    return all;
}

TagManager::Marks TagManager::GetTargets(std::span<const StageObjectTag> tags, GetTargetType type) const
{
    Marks all;
    // No asking mark is passed on, so Self adds nobody and NoSelf excludes nobody.
    for (const StageObjectTag tag : tags)
        AddNew(all, GetTargets(tag, type));
    return all;
}

TagManager::Marks TagManager::OnField(Marks marks)
{
    std::erase_if(marks, [](const Ref<TagMark>& mark) { return !mark || !mark->IsOnField(); });
    return marks;
}

/// Returns the locked target. If there is none, locks a random candidate first.
TagManager::Marks TagManager::LockOneOf(TargetController& asking, const Marks& candidates) const
{
    // GetAttackLockTarget first removes marks that left the field, so a lock is replaced only when
    // none of its targets remains. The choice is stored in the controller, and later calls return
    // the same target.
    if (!asking.GetAttackLockTarget() && !candidates.empty())
        asking.currentAttackLockTargets = { candidates[world.random.Below(candidates.size())] };
    return OnField(asking.currentAttackLockTargets);
}

TagManager::Marks TagManager::GetSpawnTargets(TargetController& asking, GetTargetType type) const
{
    // The order of the checks decides when several flags are set: the attack's target, then the
    // locked ones, then a random one, then all candidates.
    if (type & GetTargetType::AttackLockTarget)
        return OnField(asking.currentAttackLockTargets);
    if (type & GetTargetType::LockTarget)
        return OnField(asking.lockTargets);
    const Marks candidates = GetTargets(asking.tags(), type);
    if (type & GetTargetType::RandomLockTarget)
        return LockOneOf(asking, candidates);
    return type & GetTargetType::Target ? candidates : Marks();
}

TagManager::Marks TagManager::GetHitTargets(
    TargetController& asking, const IOnTriggerTest* trigger, GetTargetType type, const Marks* candidates) const
{
    // A type without any of these flags strikes exactly the given candidates.
    if (!(type
            & (GetTargetType::Trigger | GetTargetType::Target | GetTargetType::AttackLockTarget | GetTargetType::LockTarget
                | GetTargetType::RandomLockTarget)))
        return candidates ? *candidates : Marks();
    // An attack on opponents also hits their obstacles.
    const GetTargetType wanted = type & GetTargetType::Opponent ? type | GetTargetType::Obstacles : type;
    // Obstacles are added only to candidates gathered here; a given list is used as it stands.
    return Touched(asking, trigger, OnTriggerType::Hit, type, candidates ? *candidates : GetTargets(asking.tags(), wanted));
}

TagManager::Marks TagManager::GetBlockableTargets(
    TargetController& asking, const IOnTriggerTest* trigger, GetTargetType type, const Marks* candidates) const
{
    // Unlike GetHitTargets, this has no early return. For the type Opponent alone it returns all
    // opponents, where GetHitTargets returns none.
    return Touched(asking, trigger, OnTriggerType::Blockable, type, candidates ? *candidates : GetTargets(asking.tags(), type));
}

/// Returns the locked targets if `type` asks for them, otherwise the candidates; with `Trigger`, only those that the attack touches.
TagManager::Marks TagManager::Touched(
    TargetController& asking, const IOnTriggerTest* trigger, OnTriggerType contact, GetTargetType type, Marks candidates) const
{
    // Locked targets are returned without a test for contact, even if Trigger is set too.
    if (type & GetTargetType::AttackLockTarget)
        return OnField(asking.currentAttackLockTargets);
    if (type & GetTargetType::LockTarget)
        return OnField(asking.lockTargets);
    if (type & GetTargetType::RandomLockTarget)
        return LockOneOf(asking, candidates);
    if (type & GetTargetType::Trigger) {
        std::erase_if(candidates, [&](const Ref<TagMark>& mark) {
            // The trigger reports objects, not marks, so owners are compared. Without a trigger
            // nothing counts as touched and the result is empty.
            return !trigger || !mark || std::ranges::find(trigger->hitTargets(contact), mark->owner) == trigger->hitTargets(contact).end();
        });
    }
    return candidates;
}

void TagManager::SortByDistance(const Transform& from, Marks& marks)
{
    // Needs marks that are not null and have an owner, as OnField leaves them. Squared distances
    // give the same order as real ones, and height is left out: an offset of (3, 9, 4) counts as
    // 25 and comes before (6, 0, 0) with 36. Equal distances keep their order.
    const glm::vec3 place = from.WorldPosition();
    std::ranges::stable_sort(marks, {}, [&place](const Ref<TagMark>& mark) {
        const glm::vec3 way = mark->owner->transform->WorldPosition() - place;
        return way.x * way.x + way.z * way.z;
    });
}

void TagManager::RandomTargets(Marks& marks) const
{
    // Five marks get two swaps, and a list of one or none gets no swap, so Below is not called
    // with 0. Both indices may be equal, which changes nothing.
    for (size_t i = 0; i < marks.size() / 2; ++i)
        std::swap(marks[world.random.Below(marks.size())], marks[world.random.Below(marks.size())]);
}

}
