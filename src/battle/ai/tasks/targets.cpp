#include "battle/actors/tagmanager.h"
#include "battle/actors/waves/enemytracker.h"
#include "battle/ai/aiutility.h"
#include "battle/ai/tasks/aitask.h"
#include "battle/flow/ingamemanager.h"
#include "battle/net/utility.h"

using M::BaseClass::StageObject, M::BaseClass::TagManager, M::BaseClass::TargetController;
using M::Battle::Character;

namespace task {

namespace {

Ref<TargetController> ControllerOf(const Ref<Character>& fighter) { return fighter ? fighter->m_targetController : nullptr; }

bool HasFirstTarget(const TargetController& targets) { return !targets.lockTargets.empty() && targets.lockTargets.front(); }

}

/// Tests whether any target of the given types, or of the given side, exists.
class HasTarget : public AiCondition {
public:
    bool OnTest() override
    {
        const Ref<Character> me = Me();
        if (useGetTargetType && me && !TagManager::I()->GetTargets(me->m_targetController->tags(), getTargetType).empty())
            return true;
        return useStageObjectTag ? !TagManager::I()->GetTargets(stageObjectTag).empty() : !useGetTargetType;
    }

    bool useGetTargetType = false, useStageObjectTag = false;
    M::BaseClass::GetTargetType getTargetType
        = M::BaseClass::GetTargetType::Opponent | M::BaseClass::GetTargetType::NoSelf | M::BaseClass::GetTargetType::Target;
    M::BaseClass::StageObjectTag stageObjectTag {};
};

/// Succeeds if the fighter has locked a target.
class IsHasLockTarget : public AiTask {
public:
    Status OnTick() override
    {
        const Ref<TargetController> targets = ControllerOf(Me());
        return targets ? Result(!targets->lockTargets.empty()) : Status::Running;
    }
};

/// Succeeds if the fighter is alive and its locked target doesn't lie stunned on the ground.
class IsLockTargetCanAttack : public AiTask {
public:
    Status OnTick() override
    {
        const Ref<Character> me = Me();
        if (!me)
            return Status::Running;
        const TargetController& targets = *me->m_targetController;
        return Result(!me->IsDied() && HasFirstTarget(targets) && M::Battle::AIUtility::TargetCanAttack(targets));
    }
};

/// Tests whether the locked target is alive and activated.
class IsTargetValid : public AiCondition {
public:
    bool OnTest() override
    {
        const Ref<TargetController> targets = ControllerOf(Me());
        if (!targets || !*conditionalIsDied)
            return bool(targets);
        const Ref<StageObject> target = HasFirstTarget(*targets) ? targets->lockTargets.front()->owner : nullptr;
        return target && !target->IsDied() && target->isActivated();
    }

    Var<bool> conditionalIsDied = true;
};

/// Compares the fighter's present target with a new one. With `changeTarget`, replaces the present target after they have differed for some
/// ticks.
class CompareScenode : public AiTask {
public:
    void OnStart() override
    {
        Note(*this, "Debug : ");
        if (storedOrigTarget && !*origTarget && *tempTarget)
            origTarget = *tempTarget;
        ticksLeft_ = changeCount;
    }

    Status OnTick() override
    {
        if (!*origTarget || !*tempTarget)
            return Result(includeAllNull && !*origTarget && !*tempTarget);
        const bool isSame = *origTarget == *tempTarget;
        if (!changeTarget)
            return Result(isSame);
        if (isSame || (IntervalChangeTarget > 0 && Now() - lastChange_ <= IntervalChangeTarget))
            return Status::Success;
        if (--ticksLeft_ >= 1)
            return Status::Running;
        ticksLeft_ = changeCount;
        lastChange_ = Now();
        origTarget = *tempTarget;
        return Status::Success;
    }

    void OnComplete() override
    {
        if (cleanOrigTarget)
            origTarget = Ref<GameObject>();
    }

    Target origTarget, tempTarget;
    bool includeAllNull = false; // true: succeeds if both are null
    bool changeTarget = false;
    int32_t changeCount = 2; // number of ticks for which the targets must differ
    float IntervalChangeTarget = 0; // minimum seconds between two changes
    bool storedOrigTarget = false; // true: takes the new target at once if there is no present one
    bool cleanOrigTarget = false; // true: clears the present target when the tree ends

private:
    int32_t ticksLeft_ = 0;
    double lastChange_ = -1000;
};

/// Locks one target, or all of a list, for the fighter's next attacks.
class SetAttackLockTarget : public AiTask {
public:
    void OnStart() override
    {
        Note(*this, "Debug : ");
        const Ref<Character> me = Me();
        if (!me || M_Utility::isNetGameAndNotServer())
            return;
        std::vector<Ref<StageObject>> wanted;
        if (*target)
            Add(wanted, *target);
        else
            std::ranges::for_each(*targets, [&](const Ref<GameObject>& each) { Add(wanted, each); });
        // Nothing changes if these are locked already, or if the one target can't be locked. A list of such targets clears the lock.
        if (*target ? wanted.empty() || me->GetLockTarget() == wanted.front() : targets->empty() || IsLocked(*me, wanted))
            return;
        if (M_Utility::isNetGame)
            return Tell(*me, wanted);
        me->ClearLockTarget();
        for (const Ref<StageObject>& each : wanted)
            me->AddlockTarget(*each);
    }
    Status OnTick() override { return Result(Me() && (*target || !targets.IsAbsent())); }

    Target target;
    Var<std::vector<Ref<GameObject>>> targets; // used if `target` is null

private:
    static void Add(std::vector<Ref<StageObject>>& to, const Ref<GameObject>& object)
    {
        const Ref<TargetController> other = object ? object->Find<TargetController>() : nullptr;
        if (other && !other->tags().empty() && other->tags().front())
            to.push_back(other->owner);
    }

    /// Whether the fighter has locked exactly these targets. Several different ones never count as locked, as each is compared with the
    /// first.
    static bool IsLocked(const Character& me, const std::vector<Ref<StageObject>>& wanted)
    {
        const TargetController::Marks& locked = me.m_targetController->lockTargets;
        return locked.size() == wanted.size()
            && std::ranges::all_of(wanted, [&](const auto& each) { return locked.front() && each == locked.front()->owner; });
    }

    /// In a room, sends the new targets to all machines. Only the master calls this.
    void Tell(Character& me, const std::vector<Ref<StageObject>>& wanted) const
    {
        std::vector<int32_t> ids;
        for (const Ref<StageObject>& each : wanted)
            ids.push_back(M_Utility::GetRoomnetViewID(each->transform));
        RoomView* view = me.View().Get();
        if (*target)
            room::Everywhere(view, room::To::All, static_cast<StageObject&>(me),
                static_cast<void (StageObject::*)(int32_t)>(&StageObject::RumqRPC_ClearLockTargetThenAdd), ids.front());
        else
            room::Everywhere(view, room::To::All, static_cast<StageObject&>(me),
                static_cast<void (StageObject::*)(const std::vector<int32_t>&)>(&StageObject::RumqRPC_ClearLockTargetThenAdd), ids);
    }
};

/// Clears the fighter's targets.
class ResetTagertValues : public AiTask {
public:
    void OnStart() override
    {
        if (M_Utility::isNetGameAndNotServer())
            return;
        if (const Ref<TargetController> targets = ControllerOf(Me())) {
            if (resetSearchTarget)
                targets->searchTarget(nullptr);
            if (resetLockTarget && !targets->lockTargets.empty())
                Me()->Everywhere(static_cast<StageObject&>(*Me()), &StageObject::RumqRPC_ClearLockTarget);
            if (resetCurrentAttackLockTargets)
                targets->currentAttackLockTargets.clear();
        }
        target = Ref<GameObject>();
        seaTarget = Ref<GameObject>();
    }

    bool resetSearchTarget = true, resetLockTarget = true, resetCurrentAttackLockTargets = true;
    Target target, seaTarget;
};

/// Shows or hides an effect that belongs to the fighter's tree. The fighter's row in base_ai can set the name of the effect.
class SetScenode : public AiTask {
public:
    void OnStart() override
    {
        Note(*this, "Debug : ");
        if (const json::value* name = Setting())
            effectStr = values::TextForm(*name);
        const auto& effects = Mind().controller->effectDic;
        if (const auto known = effects.find(effectStr); known != effects.end())
            effect = known->second;
        if (*effect && effectStr.empty())
            (*effect)->Active(activeOnStart); // an effect that another task has stored in the variable
        else if (*effect && Me())
            Me()->Everywhere(*Mind().controller, &M::Battle::AiController::RumqRPC_ShowEffect, effectStr, activeOnStart);
    }
    Status OnTick() override
    {
        if (storedScenode.IsBound() && *effect)
            storedScenode = *effect;
        return Result(!storedScenode.IsBound() || *effect);
    }
    void OnComplete() override { effect = Ref<GameObject>(); }

    Target effect, storedScenode;
    std::string effectStr;
    bool activeOnStart = false;
};

/// Finds whom the fighter should follow: its summoner, the player's hero, or the leader of its wave. The first one that is enabled and
/// exists is chosen. The fighter's row in base_ai can enable them: `"GetLeader":{"master":1,"player":0}`.
class GetLeader : public AiTask {
public:
    void OnStart() override
    {
        const json::value* own = Setting();
        const std::pair<const char*, bool*> all[] { { "master", &followMaster }, { "player", &followPlayer }, { "leader", &followLeader } };
        for (const auto& [name, follows] : all) {
            if (const json::value* value = own && own->is_object() ? own->get_object().if_contains(name) : nullptr)
                *follows = values::ParsedInt(*value) == 1;
        }
        LeaderObj = Find();
        end_ = Now() + waitTime;
    }
    Status OnTick() override { return Now() <= end_ && waitTime > 0 ? Status::Running : Result(bool(*LeaderObj)); }
    void OnComplete() override { LeaderObj = Ref<GameObject>(); }

    Target LeaderObj;
    bool followMaster = false, followPlayer = false, followLeader = false;
    float waitTime = 0;

private:
    Ref<GameObject> Find() const
    {
        const Ref<Character> me = Me();
        if (followMaster && me && me->hasMaster() && !me->master()->IsDied())
            return me->master()->object;
        if (followPlayer && M::Battle::InGameManager::IsValid() && M::Battle::InGameManager::I()->player)
            return M::Battle::InGameManager::I()->player->object;
        const auto tracker = followLeader ? FindAbove<Tidewell::TidewellEnemyTracker>(Self()) : nullptr;
        return tracker ? tracker->LeaderPoint : nullptr;
    }

    double end_ = 0;
};

}

DESCRIBE(task::HasTarget, useGetTargetType, useStageObjectTag, getTargetType, stageObjectTag)
DESCRIBE(task::IsHasLockTarget)
DESCRIBE(task::IsLockTargetCanAttack)
DESCRIBE(task::IsTargetValid, conditionalIsDied)
DESCRIBE(task::CompareScenode, origTarget, tempTarget, includeAllNull, changeTarget, changeCount, IntervalChangeTarget, storedOrigTarget,
    cleanOrigTarget)
DESCRIBE(task::SetAttackLockTarget, target, targets)
DESCRIBE(task::ResetTagertValues, resetSearchTarget, resetLockTarget, resetCurrentAttackLockTargets, target, seaTarget)
DESCRIBE(task::SetScenode, effect, storedScenode, effectStr, activeOnStart)
DESCRIBE(task::GetLeader, LeaderObj, followMaster, followPlayer, followLeader, waitTime)
