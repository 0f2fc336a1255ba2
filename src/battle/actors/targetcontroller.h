#pragma once

#include "battle/fighter/moves/enums.h"

#include "platform/gameobject.h"

namespace M::BaseClass {

class StageObject;
class TargetController;

/// The side that an object of a battle is on. Traps and walls stand on one as well.
ENUM(StageObjectTag, None = 0, Player = 1, Opponent = 100, Friend = 200, FriendlyObstacles = 300, OpponentObstacles = 400)

/// Makes an object a member of its side: TagManager finds it there as long as this mark is enabled.
class TagMark : public Component {
public:
    StageObjectTag Tag() const { return m_Tag; }
    /// Changes sides.
    void Tag(StageObjectTag tag);
    /// Whoever has left the field, such as a hero who waits, is no target for anybody.
    bool IsOnField() const { return owner && object->ActiveInScene(); }

    Ref<StageObject> owner; // for whom it stands
    Ref<TargetController> targetController; // that made it

private:
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

    StageObjectTag m_Tag = StageObjectTag::None;
};

/// The side of one object, and the targets it has locked. Marks of dead targets are skipped and forgotten.
class TargetController : public Component {
public:
    using Marks = std::vector<Ref<TagMark>>;

    /// Called by the object when it wakes.
    void Begin(StageObject& object);

    StageObjectTag Tag() const;
    void SetTarget(StageObjectTag tag);
    /// Replaces the target `before` with `now` wherever it is used.
    void AimInstead(const Ref<TagMark>& before, const Ref<TagMark>& now);
    /// Its own mark, or null.
    Ref<TagMark> CurrentTag() const;
    void CleanTarget();
    void OnTagDestroy(const TagMark& mark);

    Ref<StageObject> GetLockTarget() { return First(lockTargets); }
    Ref<StageObject> GetAttackLockTarget() { return First(currentAttackLockTargets); }
    /// The one that the present attack is aimed at, else the one locked before.
    Ref<StageObject> GetCurrentLockTarget();

    const Marks& tags() const { return m_tags; }
    const Ref<TagMark>& searchTarget() const { return m_searchTarget; }
    /// In a room only its master chooses.
    void searchTarget(Ref<TagMark> mark);

    Ref<StageObject> owner;
    Marks lockTargets;
    Marks currentAttackLockTargets; // of the present attack
    Marks lastAttackLockTargets; // of the one before, for behaviour trees

private:
    static Ref<StageObject> First(Marks& marks);

    Marks m_tags;
    Ref<TagMark> m_searchTarget;
    Ref<GameObject> targetObject; // carries the marks
};

}
