#pragma once

#include "battle/actors/hits/hit.h"
#include "battle/fighter/moves/moveinfo.h"
#include "battle/fighter/physicsscript.h"

#include "core/action.h"

namespace M {

class AbstractInputController;
class HitBoxesScript;
class MoveSetScript;
class OstrelController;
struct BasicPlay;
struct CharacterInfo;
struct HitData;
struct InputReferences;
struct SubKnockdownOptions;

namespace Battle {
class BattleStageObject;
class Character;
}

/// Runs one fighter. In each physics step it turns buttons into moves and steps, plays the present move frame by frame, regains
/// energy, counts stuns down and returns the fighter to rest.
///
/// A fighter of another machine only plays its moves here; what happens to it is decided where it belongs. What moves, hits and deaths
/// do to a fighter stands in the other files of this folder.
class ControlsScript : public Component {
public:
    using Move = Ptr<MoveInfo>;
    using MoveEvent = Event<CharacterInfo&, Move>;

    // Life

    void SetComponent();
    void Initialize();
    virtual void DoFixedUpdate(float seconds);
    /// Prepares the fighter for another life.
    void ResetData();
    /// For a fighter that begins without an entrance.
    void ResetStun();
    virtual void ClearControlsScriptData();

    // Moves. The fighter plays copies: what is stored or cast is one already.

    /// The buttons' move, remembered until it may begin; or null.
    Move testMoveExecution(Enums::ButtonPress button, float charge, int32_t inputState);
    virtual void CastMove(const Move& move, bool overrideCurrentMove = false, bool forceGrounded = false, bool castWarning = false);
    void SetMove(const Move& move);
    void SetStoredMove(const Move& move) { storedMove = move; }
    /// Takes over the buttons that were pressed for another hero and have started nothing yet, with the time for which they are
    /// remembered.
    void TakePresses(ControlsScript& from);
    /// Ends the present move, with everything that belonged to it.
    void KillCurrentMove(Ref<BaseClass::StageObject> from = {}) { EndMove(from, true); }
    /// The same at once, before the fighter rests or disappears.
    void KillCurrentRunMove(Ref<BaseClass::StageObject> from = {}) { EndMove(from, false); }
    void KillStoredRunMove() { storedMove = nullptr; }
    void SetMoveToIntro();
    void SetMoveToOutro();
    void SetMoveToSubstitution();
    void SetMoveToVictory();
    void SetMoveToFailure();
    void PlayIdle();
    void PlayIdle2(int32_t clipNum);
    /// Plays it for all members of a room if this machine controls the fighter.
    void PlayBasicMove(const BasicMoveInfo& move, const BasicPlay& how);
    void PlayBasicMove(const BasicMoveInfo& move);
    /// Whether what is meant for some fighters is meant for this one.
    bool IsActive(Enums::ActiveType type) const;
    /// The same for a record whose frame has come. What may happen only once in a life is remembered by its name.
    bool Casts(CastingFrames& record, std::string_view name = "");
    /// One step of the present move.
    virtual void ReadMove(const Move& move);

    // Steering

    bool CanControlMovement() const { return CanControl(true); }
    bool CanControlRotation() const { return CanControl(false); }
    void MoveBy(const glm::vec3& way);
    void Rotate(const glm::quat& rotation);
    /// By so many degrees at the most. False without a target.
    bool RotateToTarget(const Ref<Transform>& target, float most);
    bool IsAxisRested() const;

    // Being struck

    virtual void GetHit(Ref<BaseClass::StageObject> from, const HitData& data);
    virtual void GetHitBlocking(Ref<BaseClass::StageObject> from, const HitData& data);
    virtual void GetHitParry(Ref<BaseClass::StageObject> from, const HitData& data);
    bool ValidateHit(const Hit& hit);
    bool TestBlockStances(Enums::HitType hitType);
    bool TestParryStances(Enums::HitType hitType);
    /// Kills the fighter without a hit.
    void DoKill(Ref<Battle::BattleStageObject> killer);
    /// Takes so much of its life, but for the last point if the hit doesn't kill. True when nothing is left.
    bool DamageMe(float damage, bool doesntKill = false);
    /// The clip of a reaction for that strength.
    static std::string GetHitAnimation(const BasicMoveInfo& move, Enums::HitStrengh strength);
    /// Its own way to die: what it tells, and when it is gone.
    void BeginDeath(Ref<Battle::BattleStageObject> killer, bool wasDead);
    void HighlightOn(bool isLit);
    void HighlightOff() { HighlightOn(false); }
    void RumqRPC_Highlight(bool isLit);
    float GetHitFreezingTime(Enums::HitStrengh strength) const;

    // Stuns and blocks

    void CheckBlocking(bool flag);
    void ReleaseStun1();
    void ReleaseStun2();
    /// Stun that is left, and a little more while the fighter is frozen.
    float realStunTime() const;

    // Energy, rage and combos

    void AddGauge(float gain);
    void AddRage(float gain);
    /// Hits dealt in the running combo.
    int32_t comboAttack();
    void comboAttack(int32_t hits);

    bool isInvincable() const;
    void SetInvincable(float seconds, bool showEffect, int32_t flashTimes);
    void SetInvincableEffect(float seconds, int32_t flashTimes);

    bool IsLying() const { return currentState == Enums::PossibleStates::Down || currentState == Enums::PossibleStates::StandUp; }
    /// Its body's own rules about pushing hold again.
    void ReleaseAllowPushBack();
    /// Ends this fighter's camera move and hit stop.
    void ReleaseCam();
    void ResetSlowMoEffects();

    const Ref<MoveSetScript>& MoveSet() const { return moves_; }
    const Ref<PhysicsScript>& Physics() const { return physics_; }
    const Ref<HitBoxesScript>& HitBoxes() const { return hitBoxes_; }
    const Ref<OstrelController>& Input() const { return input_; }
    CharacterInfo& Info() const;
    static double Now();

    // Calls of the room

    void RumqRPC_ResolveMoveSetMove(std::string moveName, int32_t overrideStartupFrame);
    void RumqRPC_KillCurrentMove(int32_t viewId);
    void RumqRPC_KillCurrentMovePlayBasicMove(int32_t basicMove);
    void RumqRPC_PlayIdle();
    void RumqRPC_PlayIdle2(int32_t clipNum);
    void RumqRPC_PlayBasicMove(int32_t basicMove, std::string clip, int32_t autoSpeed, float speed, bool replay, float blendingTime);

    // Who listens to moves. Those in the second row are told once, and forgotten then.

    MoveEvent OnMoveEnter, OnMoveUpdate, OnMoveExit;
    MoveEvent OnNextStateEnter, OnNextMoveEnter, OnCurrentMoveUpdate, OnCurrentMoveExit;
    Event<CharacterInfo&, CharacterInfo&> OnGetHit; // who struck, and this fighter

    // What the fighter is doing

    Ref<Battle::Character> character;
    Enums::PossibleStates currentState {};
    Enums::SubStates currentSubState {};
    Move currentMove, storedMove;
    std::string currentMoveName;
    Enums::BasicMoveReference currentBasicMove = Enums::BasicMoveReference::None;
    bool introPlayed = false, outroPlayed = false;
    bool isDead = false;
    bool isBlocking = false, blockStunned = false;
    bool potentialBlock = false; // would block now
    float potentialParry = 0; // seconds in which it would parry
    float deltaTime = 0; // of this step
    float normalizedDistance = 0, normalizedJumpArc = 1;
    bool applyRootMotion = false, applyBasicMoveRootMotion = false;
    Ptr<PullIn> activePullIn;

    // What was done to it

    Ptr<Hit> currentHit;
    std::string currentHitAnimation;
    float stunTime1 = 0, stunTime2 = 0;
    float hitStunDeceleration = -9999, hitAnimationSpeed = 0;
    Enums::AirRecoveryType airRecoveryType {};
    bool isAirRecovering = false;
    Enums::StandUpOptions standUpOverride = Enums::StandUpOptions::None;
    int32_t comboHits = 0, airJuggleHits = 0, consecutiveCrumple = 0;
    float comboDamage = 0, comboHitDamage = 0;
    float lastComboHitTime = 0;
    static constexpr float resetComboHitTime = 0.3f;
    double diedTime = 0;
    double invincableTime = -1; // until then
    RoutineHandle diedDestoryRoutine;

protected:
    virtual bool IsBuilding() const { return false; }
    virtual Routine DiedDestory(Ref<Battle::BattleStageObject> killer, bool wasDead);
    void OnDisable() override;
    void OnDestroy() override;

private:
    struct Steering;

    bool TestStances(Enums::HitType hitType, bool isInAirToo) const;

    void ForgetListeners();
    void FireMove(MoveEvent& event, const Move& move, bool isOnce = false);
    void SetMoveToMove(const Move& move);

    // translate.cpp
    void translateInputs();
    void ReadAxis(InputReferences& axis, Steering& steering);
    void ReadUpDown(const InputReferences& axis, Steering& steering);
    void ReadButton(InputReferences& button, Steering& steering);
    Move Look(Enums::ButtonPress button, float charge, int32_t inputState);
    void Store(const Move& found, float seconds);
    void LookAgain();
    void Remember(Enums::ButtonPress button);
    void ForgetPresses();
    void Crouch();
    void TakeOff();
    bool CanControl(bool isMovement) const;

    // resolve.cpp
    void resolveMove();
    void Follow(const Move& next);
    bool MayFollow();
    void ResolveMoveSetMove();
    void EndMove(Ref<BaseClass::StageObject> from, bool isWhole);
    static void ProcessLoopMove(MoveInfo& move, const CharacterInfo& info);
    void ShowBodyParts();
    float BufferTime() const;

    // stun.cpp
    void ApplyStun();
    void StandUp(float stun);
    void ForgetCombo();

    // rest
    void Rest();
    void ProcessFreeze();
    bool RealApplyRootMotion(const MoveInfo* move) const;

    // readmove.cpp, casting.cpp
    void StartMove(MoveInfo& move);
    void ReadMoveInitState();
    void LockTargets(MoveInfo& move, bool isFirstFrame);
    void TurnToTarget(MoveInfo& move);
    void OpenControl(MoveInfo& move);
    void ChangeSpeed(const MoveInfo& move);
    void OpenWindows(MoveInfo& move);
    void CastRecords(const Move& move);
    void Shoot(const Move& move);
    void CastEffects(MoveInfo& move);
    void CastForces(MoveInfo& move);
    void CastSounds(MoveInfo& move);
    void SlowDown(const MoveInfo& move, const SlowMoEffect& slow);
    void MoveCamera(MoveInfo& move);
    void CastBuffs(MoveInfo& move);
    void OverrideOpponent(MoveInfo& move);
    static void RemoveBuffs(BuffOption& option);

    Ref<MoveSetScript> moves_;
    Ref<PhysicsScript> physics_;
    Ref<HitBoxesScript> hitBoxes_;
    Ref<OstrelController> input_;
    int32_t m_comboAttack = 0;
    double lastComboAttackTime = 1;
    float storedMoveTime = 0; // seconds for which the stored move is remembered
    float storedMoveAge_ = 0; // seconds since it was last found to fit
    bool isStoredByPress_ = false;
    struct Pressed {
        Enums::ButtonPress button;
        float left; // seconds for which it is remembered
    };
    std::vector<Pressed> pressed_; // buttons that went down, until their moves begin: the only memory of presses
    float afkTimer = 0;
    uint32_t lastStateHash = 0;
    bool lastFreeze = false;
};

}
