#include "battle/ai/tasks/attackprocess.h"

#include "battle/actors/hits/hit.h"
#include "battle/fighter/controls/controlsscript.h"

using M::MoveInfo, M::Battle::AIActionData;

DESCRIBE(task::AttackProcess, target, targetPosition, autoSeek, autoRotate, checkAction, checkReduceHp, waitComplete, rhWait)

namespace task {

namespace {

/// Returns the damage of the move's first hit that has dealt any, or -1.
float GetReduceHp(const MoveInfo& move)
{
    const auto hit = std::ranges::find_if(move.hits, [](const M::Hit& each) { return each.reduceHp > 0; });
    return hit == move.hits.end() ? -1 : hit->reduceHp;
}

}

void AttackProcess::Begin(const std::string& actionName)
{
    NavMeshDriverMovement::OnStart();
    me_ = Me();
    actionName_ = actionName;
    const Ref<M::Battle::Character> enemy = FighterOf(*target);
    targetRadius_ = enemy ? enemy->BodyRadius() : 0;
    reach_ = *ArriveDistance + targetRadius_ + (Data() ? Data()->bodyRadius : 0);
    canStart_ = true;
    isReady_ = hasWalked_ = hasTurned_ = hasPressed_ = isHeld_ = hasLeftStart_ = hasWatchedHit_ = result_ = false;
    windowFrame_ = NoFrame;
    startMove_ = nullptr;
    AIActionData* action = me_ ? Data()->FindAction(actionName) : nullptr;
    if (!action)
        return;
    action->selectMove = nullptr;
    pressEnd_ = Now() + action->pressTime;
    startMove_ = me_->currentMove();
    if (checkAction && (!startMove_ || !FindWindow(*action)))
        canStart_ = CanUse(*action);
}

/// Finds the frame of the running move from which the action may follow. Returns false if that time is already over.
bool AttackProcess::FindWindow(const AIActionData& action)
{
    for (const M::FrameLink& link : startMove_->frameLinks) {
        if (!std::ranges::any_of(link.linkableMoves, [&action](const std::string& name) { return action.HasMove(name); }))
            continue;
        windowFrame_ = link.activeFramesBegin;
        return startMove_->currentFrame < link.activeFramesEnd;
    }
    windowFrame_ = startMove_->cancelableFrame;
    return true;
}

/// Selects the first move of the action that the fighter may begin now.
bool AttackProcess::CanUse(AIActionData& action) const
{
    for (const Move& move : action.moveList) {
        const Move tested = move->judgmentMove.empty() ? move : me_->GetMove(move->judgmentMove);
        if (tested && me_->ValidateMoveExecution(tested.get(), nullptr)) {
            action.selectMove = move;
            return true;
        }
    }
    return false;
}

glm::vec3 AttackProcess::TargetPlace() const { return *target ? (*target)->transform->WorldPosition() : *targetPosition; }

Status AttackProcess::Process()
{
    AIActionData* found = me_ && Data() ? Data()->FindAction(actionName_) : nullptr;
    if (!found || !canStart_)
        return Status::Failure;
    AIActionData& action = *found;
    if (const Status status = GetReady(action); status != Status::Success)
        return status;
    if (const Status status = Walk(action); status != Status::Success)
        return status;
    if (Turn())
        return Status::Running;
    if (const Status status = PressButtons(action); status != Status::Success)
        return status;
    if (const Status status = WatchMove(action); status != Status::Success)
        return status;
    return waitComplete && me_->currentMove() ? Status::Running : Status::Success;
}

/// Waits until the running move may be replaced, and then selects the new one.
Status AttackProcess::GetReady(AIActionData& action)
{
    if (isReady_)
        return Status::Success;
    const Move move = me_->currentMove();
    // a task with a list of actions waits for one frame more
    if (move && move == startMove_ && windowFrame_ != NoFrame && move->currentFrame < windowFrame_ + IsOneOfMany())
        return Status::Running;
    if (!CanUse(action))
        return Status::Failure;
    // The fighter must stop before its own wide body touches the target, so the reach is at least its radius and a gap.
    constexpr float gap = 0.2f;
    const float own = Data()->bodyRadius, distance = action.selectMove->attackDistance;
    if (distance > 0.01f)
        reach_ = targetRadius_ + std::max(distance - own, own + gap);
    isReady_ = true;
    return Status::Success;
}

/// Moves the fighter into reach of its target.
Status AttackProcess::Walk(const AIActionData& action)
{
    if (hasWalked_ || !autoSeek || !action.autoSeek || glm::distance(Place(), TargetPlace()) <= reach_) {
        hasWalked_ = true;
        return Status::Success;
    }
    SetDestination(TargetPlace());
    return IsReachable() ? Status::Running : Status::Failure;
}

/// Turns the fighter to its target once. Returns true in the tick in which it does so.
bool AttackProcess::Turn()
{
    if (!autoRotate || hasTurned_ || !*target || !me_->ControlsScript() || (!IsOneOfMany() && !me_->CanControlMovement()))
        return false;
    hasTurned_ = true;
    me_->ControlsScript()->RotateToTarget((*target)->transform, immediateTurn);
    return true;
}

/// Presses or releases the buttons of the action. With `isDelay`, they are released again after a moment.
void AttackProcess::Press(const AIActionData& action, bool isDown, bool isDelay)
{
    result_ = me_->InvokeAttackMultiple(action.buttons, isDown, isDelay);
    isHeld_ = isDown && !isDelay;
}

/// Taps the buttons of the action, or holds them: for `pressTime` seconds, or until the tree ends the task.
Status AttackProcess::PressButtons(const AIActionData& action)
{
    const bool isHold = action.pressTime > 0 || action.autoLoop;
    if (!std::exchange(hasPressed_, true))
        Press(action, /*isDown=*/true, !isHold);
    if (isHold && (action.pressTime <= 0 || Now() < pressEnd_))
        return result_ ? Status::Running : Status::Failure;
    if (const Status status = WaitForCombo(action); status != Status::Success)
        return status;
    if (isHeld_) {
        const bool wasAccepted = result_;
        Press(action, /*isDown=*/false, /*isDelay=*/false);
        result_ = wasAccepted && result_;
    }
    return result_ ? Status::Success : Status::Failure;
}

/// If the wanted move is the end of a combo (it has a `judgmentMove`), waits until it may follow the running move. Fails if the running
/// move isn't part of that combo.
Status AttackProcess::WaitForCombo(const AIActionData& action)
{
    const Move running = me_->currentMove(), &wanted = action.selectMove;
    if (!running || !wanted || wanted->judgmentMove.empty() || running->moveName == wanted->moveName)
        return Status::Success;
    if (!IsInRequired(running->moveName, *wanted))
        return Status::Failure;
    return me_->ValidateMoveExecution(wanted.get(), nullptr) ? Status::Success : Status::Running;
}

/// Whether `running` is among the moves that must precede the wanted one, directly or through others.
bool AttackProcess::IsInRequired(const std::string& running, const MoveInfo& wanted) const
{
    std::vector<std::string> seen;
    for (const MoveInfo* at = &wanted; at;) {
        if (std::ranges::find(at->previousMoves, running) != at->previousMoves.end())
            return true;
        seen.push_back(at->moveName);
        const MoveInfo* next = nullptr;
        for (const std::string& name : at->previousMoves) {
            if (std::ranges::find(seen, name) == seen.end() && (next = me_->GetMove(name).get()))
                break;
        }
        at = next;
    }
    return false;
}

/// Waits until the running move has ended and the new one begins. With `checkReduceHp`, also waits until it has hurt somebody.
Status AttackProcess::WatchMove(const AIActionData& action)
{
    const Move move = me_->currentMove();
    if (!hasLeftStart_) {
        if (checkAction && move && move == startMove_)
            return Status::Running;
        hasLeftStart_ = true;
        graceEnd_ = Now() + rhWait;
    }
    if (WaitsForMove() && !move && Now() < graceEnd_)
        return Status::Running;
    return checkReduceHp && !hasWatchedHit_ ? WatchHit(action) : Status::Success;
}

/// Waits until the move has hurt somebody or can be cancelled.
Status AttackProcess::WatchHit(const AIActionData& action)
{
    const Move move = me_->currentMove();
    if (move && move != startMove_) {
        if (!action.HasMove(move->moveName)) {
            if (Now() < graceEnd_) // another move is running, and the wanted one may follow
                return Status::Running;
        } else if (GetReduceHp(*move) <= 0) {
            if (move->currentFrame < move->cancelableFrame)
                return Status::Running;
            result_ = false; // the attack has hurt nobody
        }
    }
    hasWatchedHit_ = true;
    return Status::Success;
}

/// Releases the buttons that the attack still holds.
void AttackProcess::OnEnd()
{
    NavMeshDriverMovement::OnEnd();
    if (isHeld_ && me_ && Data()) {
        if (const AIActionData* action = Data()->FindAction(actionName_))
            Press(*action, /*isDown=*/false, /*isDelay=*/false);
        else
            me_->SetAllKeyState(false);
    }
    isHeld_ = false;
    startMove_ = nullptr;
}

}
