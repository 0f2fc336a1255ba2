#include "battle/ai/siegecontroller.h"
#include "battle/ai/tasks/attackprocess.h"
#include "battle/fighter/moves/moveinfo.h"
#include "core/log.h"

using M::Battle::AIActionData, M::Battle::AIData, M::Battle::AIMoveData, M::Battle::Character;

namespace task {

/// Taps a button. With `checkMove`, first waits until a certain move is possible.
class Attack : public AiTask {
public:
    void OnStart() override { waitEnd_ = Now() + checkTime; }
    Status OnTick() override
    {
        const Ref<Character> me = Me();
        if (!me)
            return Status::Failure;
        const bool isWaiting = checkMove && !attackName->empty() && (checkTime <= 0 || Now() <= waitEnd_)
            && !me->ValidateMoveExecution(me->GetMove(*attackName).get(), nullptr);
        if (isWaiting)
            return Status::Running;
        return Result(!attackStr->empty() && me->InvokeAttack(*attackStr));
    }

    Var<std::string> attackStr; // name of the button
    Var<std::string> attackName; // name of the move to wait for
    bool checkMove = false;
    float checkTime = -1; // longest wait in seconds; 0 or less: no limit

private:
    double waitEnd_ = 0;
};

/// Moves the fighter near its target and presses the buttons of an action. Unlike AttackNormal, it doesn't check whether the action is
/// possible now.
class AttackBase : public NavMeshDriverMovement {
public:
    void OnStart() override
    {
        NavMeshDriverMovement::OnStart();
        hasWalked_ = hasPressed_ = result_ = false;
        AIActionData* action = Action();
        pressEnd_ = Now() + (action ? action->pressTime : 0);
        mayStart_ = limitedActionStrs.empty() || std::ranges::find(limitedActionStrs, *actionStr) != limitedActionStrs.end();
        if (autoSeek)
            SetDestination(TargetPlace());
    }

    /// Walks near the target if the action needs that. Then presses the buttons, for as long as the action wants.
    Status OnTick() override
    {
        const AIActionData* action = Action();
        if (!action || !mayStart_)
            return Status::Failure;
        if (autoSeek && !hasWalked_) {
            if (action->autoSeek && !IsNear(TargetPlace(), *ArriveDistance)) {
                SetDestination(TargetPlace());
                return Status::Running;
            }
            hasWalked_ = true;
        }
        const bool isHold = action->pressTime > 0 || action->autoLoop;
        if (!std::exchange(hasPressed_, true)) {
            result_ = Me()->InvokeAttackMultiple(action->buttons, /*isDown=*/true, !isHold);
            return !result_ ? Status::Failure : isHold ? Status::Running : Status::Success;
        }
        return !result_ ? Status::Failure : action->pressTime > 0 && Now() >= pressEnd_ ? Status::Success : Status::Running;
    }

    void OnEnd() override
    {
        NavMeshDriverMovement::OnEnd();
        const AIActionData* action = Action();
        if (action && (action->pressTime > 0 || action->autoLoop))
            Me()->InvokeAttackMultiple(action->buttons, /*isDown=*/false, /*isDelay=*/false);
    }

    Var<std::string> actionStr;
    Target target;
    Var<glm::vec3> targetPosition; // used if there is no target
    std::vector<std::string> limitedActionStrs; // the only actions allowed; empty: all
    bool autoSeek = false;

private:
    AIActionData* Action() const { return Me() ? Data()->FindAction(*actionStr) : nullptr; }
    glm::vec3 TargetPlace() const { return *target ? (*target)->transform->WorldPosition() : *targetPosition; }

    double pressEnd_ = 0;
    bool mayStart_ = false, hasWalked_ = false, hasPressed_ = false, result_ = false;
};

/// Performs an action that ChooseAction has chosen: moves the fighter near its target and presses the buttons as a player would.
class AttackNormal : public AttackProcess {
public:
    void OnStart() override
    {
        Note(*this, "Debug Start: ");
        if (const json::value* chance = Setting())
            startChance = values::ParsedFloat(*chance);
        waitEnd_ = -1;
        const bool isAllowed = limitedActionStrs.empty() || std::ranges::find(limitedActionStrs, *actionStr) != limitedActionStrs.end();
        Begin(Between(0, 100) <= startChance && isAllowed ? *actionStr : std::string());
    }

    Status OnTick() override
    {
        if (waitEnd_ < 0) {
            if (const Status status = Process(); status != Status::Success)
                return status;
            waitEnd_ = Now() + *waitAfter;
        }
        return Now() < waitEnd_ ? Status::Running : Result(result_);
    }

    Var<std::string> actionStr;
    float startChance = 101; // probability of the attack, in percent
    std::vector<std::string> limitedActionStrs; // the only actions allowed; empty: all
    Var<float> waitAfter; // seconds to wait after the action
    Var<bool> mHasPath;
    bool checkHasPath = false; // true: fails if no path leads to the target
    bool addIgnore = false; // true: also ignores that target from then on

private:
    bool IsReachable() override
    {
        if (!checkHasPath || !IsPathPartial())
            return true;
        if (addIgnore)
            Data()->Ignore(*target);
        mHasPath = false;
        return false;
    }

    double waitEnd_ = -1;
};

/// Performs several actions in turn. Ends when one of them fails.
class AttackNormalList : public AttackProcess {
public:
    void OnStart() override
    {
        Note(*this, "Debug : ");
        if (const json::value* names = Setting()) {
            if (const auto parts = Parts(values::TextForm(*names)); !parts.empty())
                ActionStrArray = parts;
        }
        at_ = 0;
        if (!ActionStrArray.empty())
            Begin(ActionStrArray[0]);
    }

    Status OnTick() override
    {
        if (ActionStrArray.empty())
            return Status::Failure;
        const Status status = Process();
        if (status != Status::Running && AreNoted())
            spdlog::info("{} : {} {} - {}", title, status == Status::Success && result_ ? "success" : "failure", at_, ActionStrArray[at_]);
        if (status != Status::Success)
            return status;
        if (!result_ || ++at_ == ActionStrArray.size())
            return Result(result_);
        Begin(ActionStrArray[at_]);
        return Status::Running;
    }

    std::vector<std::string> ActionStrArray;
    bool waitNewMove = true; // true: waits up to `rhWait` seconds for each move to begin

private:
    bool IsOneOfMany() const override { return true; }
    bool WaitsForMove() const override { return waitNewMove; }

    size_t at_ = 0;
};

/// Calculates the probability of an attack. It falls with the number of fighters who already surround the target.
class AttackChance : public AiTask {
public:
    Status OnTick() override
    {
        const Ref<M::Battle::SiegeController> ring = M::Battle::SiegeController::Of(*target);
        if (!ring)
            return Status::Failure;
        const int32_t count = int32_t(ring->List(/*isFar=*/false).size()), most = ring->m_MaxNum;
        if (count >= 1 && most >= 1) {
            const float step = most == 1 ? 0 : float(maxAttack - minAttack) / float(most - 1);
            const float value = float(maxAttack) - step * float(count - 1);
            if (value >= 0)
                curAttack = int32_t(std::floor(value));
        }
        return Status::Success;
    }

    Target target;
    Var<int32_t> curAttack; // the result, in percent
    int32_t minAttack = 0, maxAttack = 100; // percent when the maximum number of attackers surrounds the target, and when there is only one
};

// Tasks that choose from the lists of attacks and skills

/// Chooses a normal attack: the one that continues the present chain if the target is in its reach, otherwise the first of the list.
class CheckRollAttack : public AiTask {
public:
    void OnCreate() override { defaultDis_ = *AttackDis; }

    void OnStart() override
    {
        AttackStr = std::string();
        AttackDis = 0.f;
        AttackCombo = false;
        const Ref<Character> me = Me();
        if (!me || Data()->AttackList.empty())
            return;
        const AIData& data = *Data();
        const int32_t now = data.AttackIndex(me->currentMove().get());
        const std::string& next = now < 0 ? "" : data.AttackList[size_t(now)].chainIdStr;
        const int32_t chain = next.empty() ? -1 : data.AttackIndex(next);
        if (chain >= 0 && Reaches(*me, data.AttackList[size_t(chain)])) {
            SetAttackData(chain);
            AttackCombo = true;
        } else {
            SetAttackData(0);
        }
    }

    /// If the attack continues a chain, waits until it can begin.
    Status OnTick() override
    {
        const Ptr<M::MoveInfo> move = *AttackCombo && Me() ? Me()->currentMove() : nullptr;
        const int32_t at = Data() ? Data()->AttackIndex(move.get()) : -1;
        if (at >= 0 && Data()->AttackList[size_t(at)].beginFrame > move->currentFrame)
            return Status::Running;
        return Result(!AttackStr->empty());
    }

    Target targetObj;
    Var<std::string> AttackStr; // name of the button
    Var<float> AttackDis;
    Var<bool> AttackCombo;
    Var<int32_t> AttackCurIndex;

private:
    float DistanceOf(const AIMoveData& attack) const { return std::abs(attack.distance) < 1e-4f ? defaultDis_ : attack.distance; }

    bool Reaches(const Character& me, const AIMoveData& attack) const
    {
        const Ref<Character> enemy = FighterOf(*targetObj);
        return !enemy
            || DistanceOf(attack) + enemy->BodyRadius() + me.BodyRadius()
            >= glm::distance(me.transform->WorldPosition(), enemy->transform->WorldPosition());
    }

    void SetAttackData(int32_t index)
    {
        const AIMoveData& attack = Data()->AttackList[size_t(index)];
        const Ref<Character> enemy = FighterOf(*targetObj);
        AttackCurIndex = index;
        AttackStr = attack.button;
        AttackDis = DistanceOf(attack) + (enemy ? enemy->BodyRadius() - Me()->BodyRadius() : 0);
    }

    float defaultDis_ = 0;
};

}

DESCRIBE(task::Attack, attackStr, attackName, checkMove, checkTime)
DESCRIBE(task::AttackBase, actionStr, target, targetPosition, limitedActionStrs, autoSeek)
DESCRIBE(task::AttackNormal, actionStr, startChance, limitedActionStrs, waitAfter, mHasPath, checkHasPath, addIgnore)
DESCRIBE(task::AttackNormalList, ActionStrArray, waitNewMove)
DESCRIBE(task::AttackChance, target, curAttack, minAttack, maxAttack)
DESCRIBE(task::CheckRollAttack, targetObj, AttackStr, AttackDis, AttackCombo, AttackCurIndex)
