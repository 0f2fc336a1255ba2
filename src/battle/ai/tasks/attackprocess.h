#pragma once

#include "battle/ai/tasks/movement.h"

namespace task {

/// One action of a fighter, from the wish to the hit: it waits until the present move lets another one follow, walks into reach, turns,
/// presses the action's buttons, and watches what comes of it. AttackNormal does this once, AttackNormalList for a list of actions.
class AttackProcess : public NavMeshDriverMovement {
public:
    void OnEnd() override;

    Target target;
    Var<glm::vec3> targetPosition; // without a target
    bool autoSeek = false; // walks into reach
    bool autoRotate = false; // turns to its target before it strikes
    bool checkAction = true; // fails at once if the fighter can't do it now
    bool checkReduceHp = false; // succeeds only if it took life from somebody
    bool waitComplete = false; // runs until the fighter rests
    float rhWait = 0.2f; // seconds that the fighter has to begin the move

protected:
    using Move = Ptr<M::MoveInfo>;

    /// Returns whether the task plays several moves, one after the other.
    virtual bool IsOneOfMany() const { return false; }
    /// Whether the fighter is given `rhWait` to begin the move.
    virtual bool WaitsForMove() const { return checkReduceHp || waitComplete; }
    /// Returns whether the target can be reached. If not, the walk ends.
    virtual bool IsReachable() { return true; }

    /// An unknown name means that nothing is done, and the attack fails.
    void Begin(const std::string& actionName);
    /// Success when everything is over; `result_` tells how it went.
    Status Process();

    bool result_ = false;

private:
    static constexpr int32_t NoFrame = -9999;

    bool CanUse(M::Battle::AIActionData& action) const;
    bool IsInRequired(const std::string& running, const M::MoveInfo& wanted) const;
    glm::vec3 TargetPlace() const;
    bool FindWindow(const M::Battle::AIActionData& action);
    void Press(const M::Battle::AIActionData& action, bool isDown, bool isDelay);

    // The steps. Success means that the next one begins in the same tick.
    Status GetReady(M::Battle::AIActionData& action);
    Status Walk(const M::Battle::AIActionData& action);
    bool Turn();
    Status PressButtons(const M::Battle::AIActionData& action);
    Status WaitForCombo(const M::Battle::AIActionData& action);
    Status WatchMove(const M::Battle::AIActionData& action);
    Status WatchHit(const M::Battle::AIActionData& action);

    std::string actionName_;
    Ref<M::Battle::Character> me_;
    Move startMove_; // that the fighter was in at the beginning
    float reach_ = 0, targetRadius_ = 0;
    int32_t windowFrame_ = NoFrame; // of the start move, from which on another may follow
    double pressEnd_ = 0, graceEnd_ = 0;
    bool canStart_ = false, isReady_ = false, hasWalked_ = false, hasTurned_ = false;
    bool hasPressed_ = false, isHeld_ = false, hasLeftStart_ = false, hasWatchedHit_ = false;
};

}
