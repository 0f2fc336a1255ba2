#pragma once

#include "battle/actors/targetcontroller.h"

#include "core/managers.h"

namespace M::BaseClass {

/// What a volume has met, by the kind of its contacts.
enum class OnTriggerType : int32_t { Default, Hit, Blockable };

/// Whoever collects what volumes of attacks touch.
class IOnTriggerTest {
public:
    virtual ~IOnTriggerTest() = default;
    /// Whom they touch now.
    virtual const std::vector<Ref<StageObject>>& hitTargets(OnTriggerType type) const = 0;
};

/// Knows who is on which side of the battle, and answers who is friend or opponent of whom:
/// `TagManager::I()->GetTargets(*mark, GetTargetType::Opponent)`. Answers come in the order in which the objects joined.
class TagManager : public M::BaseISingleton<TagManager> {
public:
    using Marks = TargetController::Marks;

    void SetTarget(TagMark& mark, StageObjectTag tag);
    void RemoveTarget(TagMark& mark, StageObjectTag tag);

    /// All of one side.
    const Marks& GetTargets(StageObjectTag tag) const { return targets_[Side(tag)]; }
    /// Friends, opponents and their obstacles, as the flags ask, seen from one side. A mark that asks for itself comes once.
    Marks GetTargets(StageObjectTag tag, GetTargetType type, const Ref<TagMark>& asking = {}) const;
    Marks GetTargets(const Ref<TagMark>& asking, GetTargetType type) const;
    /// Of all these marks or sides together, each target once.
    Marks GetTargets(const Marks& asking, GetTargetType type) const;
    Marks GetTargets(std::span<const StageObjectTag> tags, GetTargetType type) const;

    // Whom a shot, a hit or a block of this object looks for. `candidates` may limit them.

    Marks GetSpawnTargets(TargetController& asking, GetTargetType type) const;
    Marks GetHitTargets(
        TargetController& asking, const IOnTriggerTest* trigger, GetTargetType type, const Marks* candidates = nullptr) const;
    Marks GetBlockableTargets(
        TargetController& asking, const IOnTriggerTest* trigger, GetTargetType type, const Marks* candidates = nullptr) const;

    /// Those of them who are on the field: nothing reaches anybody else.
    static Marks OnField(Marks marks);
    /// Nearest on the ground first.
    static void SortByDistance(const Transform& from, Marks& marks);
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
