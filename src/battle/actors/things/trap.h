#pragma once

#include "battle/actors/things/breakable.h"

namespace bodies {
class FreeBody;
}

namespace M::Battle {

/// A trap that attacks whoever is near at regular intervals, with a move of its own, until somebody breaks it.
///
///     <Object name="Spikes"><M.Battle.BaseTrap attackMove="Spikes" attackInterval="3"/><stage.Prop scenery="Spikes"/></Object>
///
/// A trap with a bodies.FreeBody hangs in the air, and falls when it is opened.
class BaseTrap : public Breakable {
public:
    /// Starts the trap's attacks.
    void Open();
    /// Deactivates the trap, so that it no longer attacks.
    void Close();
    /// Moves the trap back to its original position and stops its fall.
    void ResetLocalPos();
    /// Advances the trap by this many seconds.
    void DoUpdate(float seconds);
    /// Plays an animation state. Called on all machines of a room.
    void RumqRPC_PlayAnimation(std::string state);

    BaseClass::StageObjectTag stageObjectTag = BaseClass::StageObjectTag::OpponentObstacles;
    bool isActive = true;
    bool autoExecute = true; // true: the trap opens by itself
    bool executeAttack = true;
    bool excuteOnActive = false; // true: the first attack comes as soon as the trap opens
    float attackInterval = 2;
    std::string attackMove; // name of the move
    std::string stateAttack = "Attack";
    int32_t damageLevel = 1; // level of the enemy `enemyId`
    int32_t enemyId = 0; // the enemy whose combat values the trap uses, unless `characterInfo` has been set
    bool overrideUpdate = false; // true: its TrapController calls DoUpdate
    Ref<GameObject> trapParticle; // the effects on this object and its children restart with each attack

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnStart() override;
    void OnStep() override;
    void OnBroken() override { KillCurrentMove(); }
    void ShowBroken() override { Tell(stateDied); }

    void SetParticles();
    void DoAttack();
    void SetMove(Ptr<MoveInfo> move);
    void Tell(const std::string& state);
    void ReadMove();
    void CastRecords(const Ptr<MoveInfo>& move);
    bool IsSunk() const;
    /// A copy of the move that an open link leads to, or null.
    Ptr<MoveInfo> GetNextMove() const;
    void ResolveMove();
    void ShowBody();
    void KillCurrentMove() override;

    Ref<bodies::FreeBody> trapRigidBody_;
    Ptr<MoveInfo> curMove_;
    Ptr<MoveInfo> storedMove_; // the move that begins as soon as a link allows it
    float attackTime_ = 0, nextAttackTime_ = 0, animeTime_ = 0;
};

/// One point of a trap's path, relative to its TrapPoint. Templates write a path as "0 0 8,0 -3 8".
struct Corner : glm::vec3 {
    using glm::vec3::vec3;
    static Corner Read(std::string_view text);
    std::string Write() const { return fmt::format("{} {} {}", x, y, z); }
};

/// Moves a trap, such as a rolling log, along a path, once or in a loop.
class TrapPoint : public Component {
public:
    /// Attaches a new trap to this point and gives it its combat values. With `isDriven`, the TrapController updates it.
    void Init(const Ref<GameObject>& made, const Ptr<FightRoleVo>& data, bool isDriven);
    /// Attaches the trap with the first view id to the point with the second one. Called on all machines of a room.
    void RumqRPC_SetTrapParent(int32_t viewId, int32_t parentViewId);
    void TrapOpen();
    void TrapClose();
    void PathPlay();
    void PathKill() { way_.Stop(); }

    bool execute = true;
    bool loop = false;
    float speed = 3;
    std::vector<Corner> path;
    Ref<BaseTrap> trap;

private:
    static void SetTrapParent(GameObject& made, const GameObject& parent);
    Routine Travel();

    RoutineHandle way_;
};

/// Creates a trap of the same kind at each TrapPoint below it, and opens and closes them together. Stories can call its functions.
class TrapController : public Component {
public:
    /// Opens all traps, and starts those that have a path.
    void Enter();
    /// Closes the traps if `CloseOnExit` is set.
    void Exit();
    /// Closes all traps, and stops those that move along a path.
    void Close();

    int32_t TrapIndex = 0;
    std::string templet; // template of the traps
    int32_t enemyId = 0; // the enemy whose combat values the traps use
    bool AutoPlay = true, OverrideUpdate = false, CloseOnExit = false;

private:
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;

    std::vector<Ref<TrapPoint>> points_;
};

}
