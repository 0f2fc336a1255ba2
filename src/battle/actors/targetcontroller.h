#pragma once

#include "battle/fighter/moves/enums.h"

#include "platform/gameobject.h"

namespace M::BaseClass {

class StageObject;
class TargetController;

/// The sides of a battle. Traps and walls belong to a side, too.
ENUM(StageObjectTag, None = 0, Player = 1, Opponent = 100, Friend = 200, FriendlyObstacles = 300, OpponentObstacles = 400)

/// Registers an object with the TagManager as a member of its side, as long as this component is enabled.
class TagMark : public Component {
public:
    StageObjectTag Tag() const { return m_Tag; }
    /// Moves the object to another side.
    void Tag(StageObjectTag tag);
    /// False for objects that are inactive, such as a waiting hero. Nobody may target these.
    bool IsOnField() const { return owner && object->ActiveInScene(); }

    Ref<StageObject> owner; // the object that this mark registers
    Ref<TargetController> targetController; // the controller that created this mark

private:
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

    StageObjectTag m_Tag = StageObjectTag::None;
};

/// Stores an object's side and the targets that it has locked. Targets that are dead or not on the field are removed when the lists are
/// read.
class TargetController : public Component {
public:
    using Marks = std::vector<Ref<TagMark>>;

    /// Called by the object in its OnCreate.
    void Begin(StageObject& object);

    StageObjectTag Tag() const;
    /// Assigns the object to a side, as a target that attacks can find.
    void SetTarget(StageObjectTag tag);
    /// Replaces the target `before` with `now` in all lists of targets.
    void AimInstead(const Ref<TagMark>& before, const Ref<TagMark>& now);
    /// The mark that registers this object, or null.
    Ref<TagMark> CurrentTag() const;
    /// Removes the object from its side, so that attacks no longer find it.
    void CleanTarget();
    void OnTagDestroy(const TagMark& mark);

    Ref<StageObject> GetLockTarget() { return First(lockTargets); }
    Ref<StageObject> GetAttackLockTarget() { return First(currentAttackLockTargets); }
    /// Returns the target of the present attack or, if there is none, the locked target.
    Ref<StageObject> GetCurrentLockTarget();

    const Marks& tags() const { return m_tags; }
    const Ref<TagMark>& searchTarget() const { return m_searchTarget; }
    /// In a room, this works only on the master; other machines ignore the call.
    void searchTarget(Ref<TagMark> mark);

    Ref<StageObject> owner;
    Marks lockTargets;
    Marks currentAttackLockTargets; // targets of the present attack
    Marks lastAttackLockTargets; // targets of the previous attack, for behaviour trees

private:
    static Ref<StageObject> First(Marks& marks);

    Marks m_tags;
    Ref<TagMark> m_searchTarget;
    Ref<GameObject> targetObject; // child object that carries the marks
};

}
