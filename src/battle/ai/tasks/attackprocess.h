#pragma once

#include "battle/ai/tasks/movement.h"

namespace task {

/// Performs one action of a fighter. Waits until the present move allows another one, moves into reach of the target, turns, presses the
/// buttons and checks the result. AttackNormal does this once, AttackNormalList for a list of actions.
class AttackProcess : public NavMeshDriverMovement {
public:
    void OnEnd() override;

    Target target;
    Var<glm::vec3> targetPosition; // used if there is no target
    bool autoSeek = false; // true: moves into reach of the target first
    bool autoRotate = false; // true: turns to the target before the attack
    bool checkAction = true; // true: fails at once if the action isn't possible now
    bool checkReduceHp = false; // true: succeeds only if the attack has dealt damage
    bool waitComplete = false; // true: runs until the fighter plays no move any more
    float rhWait = 0.2f; // seconds to wait for the move to begin after the buttons were pressed

protected:
    using Move = Ptr<M::MoveInfo>;

    /// Whether the task performs a list of actions.
    virtual bool IsOneOfMany() const { return false; }
    /// Whether to wait up to `rhWait` seconds for the move to begin.
    virtual bool WaitsForMove() const { return checkReduceHp || waitComplete; }
    /// Called while the fighter moves to its target. If it returns false, the action fails.
    virtual bool IsReachable() { return true; }

    /// Starts an action. With an unknown name, Process fails.
    void Begin(const std::string& actionName);
    /// Continues the action in each tick. When it returns Success, the action is over, and `result_` says whether it succeeded.
    Status Process();

    bool result_ = false;

private:
    static constexpr int32_t NoFrame = -9999;

    bool CanUse(M::Battle::AIActionData& action) const;
    bool IsInRequired(const std::string& running, const M::MoveInfo& wanted) const;
    glm::vec3 TargetPlace() const;
    bool FindWindow(const M::Battle::AIActionData& action);
    void Press(const M::Battle::AIActionData& action, bool isDown, bool isDelay);

    // The steps of an action. Success means that the next step may begin in the same tick.
    Status GetReady(M::Battle::AIActionData& action);
    Status Walk(const M::Battle::AIActionData& action);
    bool Turn();
    Status PressButtons(const M::Battle::AIActionData& action);
    Status WaitForCombo(const M::Battle::AIActionData& action);
    Status WatchMove(const M::Battle::AIActionData& action);
    Status WatchHit(const M::Battle::AIActionData& action);

    std::string actionName_;
    Ref<M::Battle::Character> me_;
    Move startMove_; // the move that was running when the action began
    float reach_ = 0, targetRadius_ = 0;
    int32_t windowFrame_ = NoFrame; // frame of startMove_ from which another move may follow
    double pressEnd_ = 0, graceEnd_ = 0;
    bool canStart_ = false, isReady_ = false, hasWalked_ = false, hasTurned_ = false;
    bool hasPressed_ = false, isHeld_ = false, hasLeftStart_ = false, hasWatchedHit_ = false;
};

}
