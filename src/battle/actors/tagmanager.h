#pragma once

#include "battle/actors/targetcontroller.h"

#include "core/managers.h"

namespace M::BaseClass {

/// The kinds of contacts that an attack's volume reports.
enum class OnTriggerType : int32_t { Default, Hit, Blockable };

/// Interface of classes that collect the objects which an attack's volumes touch.
class IOnTriggerTest {
public:
    virtual ~IOnTriggerTest() = default;
    /// The objects that the volumes touch now.
    virtual const std::vector<Ref<StageObject>>& hitTargets(OnTriggerType type) const = 0;
};

/// Stores which objects are on which side of the battle, and returns an object's friends or opponents: `TagManager::I()->GetTargets(*mark,
/// GetTargetType::Opponent)`. Results are in the order in which the objects joined.
class TagManager : public M::BaseISingleton<TagManager> {
public:
    using Marks = TargetController::Marks;

    void SetTarget(TagMark& mark, StageObjectTag tag);
    void RemoveTarget(TagMark& mark, StageObjectTag tag);

    /// All objects of one side.
    const Marks& GetTargets(StageObjectTag tag) const { return targets_[Side(tag)]; }
    /// Returns the friends, opponents and obstacles that `type` selects, as seen from one side. If the result includes `asking`, it does so
    /// only once.
    Marks GetTargets(StageObjectTag tag, GetTargetType type, const Ref<TagMark>& asking = {}) const;
    Marks GetTargets(const Ref<TagMark>& asking, GetTargetType type) const;
    /// The targets of several marks or sides together, without duplicates.
    Marks GetTargets(const Marks& asking, GetTargetType type) const;
    Marks GetTargets(std::span<const StageObjectTag> tags, GetTargetType type) const;

    // The targets of a shot, a hit or a block by the object `asking`. If `candidates` is given, only these are considered.

    /// Returns the targets at which an attack creates something, such as a shot.
    Marks GetSpawnTargets(TargetController& asking, GetTargetType type) const;
    /// Returns the targets that a hit may strike. `trigger` knows whom the attack touches.
    Marks GetHitTargets(
        TargetController& asking, const IOnTriggerTest* trigger, GetTargetType type, const Marks* candidates = nullptr) const;
    Marks GetBlockableTargets(
        TargetController& asking, const IOnTriggerTest* trigger, GetTargetType type, const Marks* candidates = nullptr) const;

    /// Removes all who are not on the field, as nothing may affect them.
    static Marks OnField(Marks marks);
    /// Sorts by horizontal distance, nearest first.
    static void SortByDistance(const Transform& from, Marks& marks);
    /// Changes the order of the targets at random.
    void RandomTargets(Marks& marks) const;

private:
    static constexpr std::array sides { StageObjectTag::None, StageObjectTag::Player, StageObjectTag::Opponent, StageObjectTag::Friend,
        StageObjectTag::FriendlyObstacles, StageObjectTag::OpponentObstacles };
    static size_t Side(StageObjectTag tag);
    Marks Touched(
        TargetController& asking, const IOnTriggerTest* trigger, OnTriggerType contact, GetTargetType type, Marks candidates) const;
    Marks LockOneOf(TargetController& asking, const Marks& candidates) const;

    std::array<Marks, sides.size()> targets_;
};

}
