#pragma once

#include "battle/actors/things/breakable.h"

namespace bodies {
class FreeBody;
}

namespace M::Battle {

/// Strikes at whoever is near, again and again, with a move of its own, until somebody breaks it.
///
///     <Object name="Spikes"><M.Battle.BaseTrap attackMove="Spikes" attackInterval="3"/><stage.Prop scenery="Spikes"/></Object>
///
/// One that has a bodies.FreeBody hangs where it was put, and falls when it opens.
class BaseTrap : public Breakable {
public:
    void Open();
    void Close();
    /// Puts it back to where it stood at first, at rest.
    void ResetLocalPos();
    /// Moves the trap by one physics step.
    void DoUpdate(float seconds);
    /// Called on all machines of a room, so that the trap looks the same everywhere.
    void RumqRPC_PlayAnimation(std::string state);

    BaseClass::StageObjectTag stageObjectTag = BaseClass::StageObjectTag::OpponentObstacles;
    bool isActive = true;
    bool autoExecute = true; // it begins by itself
    bool executeAttack = true;
    bool excuteOnActive = false; // the first attack comes at once
    float attackInterval = 2;
    std::string attackMove; // by its name
    std::string stateAttack = "Attack";
    int32_t damageLevel = 1; // that of its enemy, if none has been given
    int32_t enemyId = 0; // whose row tells what its blows are worth
    bool overrideUpdate = false; // its group moves it on
    Ref<GameObject> trapParticle; // all effects on it and below it begin anew with each attack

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
    /// A copy of the move that an open link leads to, or null.
    Ptr<MoveInfo> GetNextMove() const;
    void ResolveMove();
    void ShowBody();
    void KillCurrentMove() override;

    Ref<bodies::FreeBody> trapRigidBody_;
    Ptr<MoveInfo> curMove_;
    Ptr<MoveInfo> storedMove_; // follows as soon as a link lets it
    float attackTime_ = 0, nextAttackTime_ = 0, animeTime_ = 0;
};

/// A corner of a trap's way, seen from its point. Texts write a way as "0 0 8,0 -3 8".
struct Corner : glm::vec3 {
    using glm::vec3::vec3;
    static Corner Read(std::string_view text);
    std::string Write() const { return fmt::format("{} {} {}", x, y, z); }
};

/// Moves things along a way, such as a rolling log: from point to point, once or for ever.
class TrapPoint : public Component {
public:
    void Init(const Ref<GameObject>& made, const Ptr<FightRoleVo>& data, bool isDriven);
    /// Puts the trap of that number under the point of that number, on each machine.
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

/// A group of traps of one kind, one at each point below it. The story may switch it.
class TrapController : public Component {
public:
    void Enter();
    void Exit();
    void Close();

    int32_t TrapIndex = 0;
    std::string templet; // of its traps
    int32_t enemyId = 0; // whose row tells what their blows are worth
    bool AutoPlay = true, OverrideUpdate = false, CloseOnExit = false;

private:
    void OnStart() override;
    void OnFrame() override;
    void OnDestroy() override;

    std::vector<Ref<TrapPoint>> points_;
};

}
