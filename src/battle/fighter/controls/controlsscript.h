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

/// Controls one fighter. In each physics step, it converts input to moves and steps, plays the current move frame by frame, restores energy
/// and counts down stuns. Fighters that another machine controls only play their moves here. The other files of this folder implement
/// moves, hits and deaths.
class ControlsScript : public Component {
public:
    using Move = Ptr<MoveInfo>;
    using MoveEvent = Event<CharacterInfo&, Move>;

    // Setup and update

    /// Finds or creates the components that this one works with.
    void SetComponent();
    /// Creates the fighter's hit boxes, and prepares its physics and its moves.
    void Initialize();
    virtual void DoFixedUpdate(float seconds);
    /// Resets the fighter for another life.
    void ResetData();
    /// Ends the stun and the combo, and lets the fighter stand. Also called for fighters that start without an entrance.
    void ResetStun();
    /// Ends all moves and restores the initial state. Called when the fighter is destroyed or has returned to its pool.
    virtual void ClearControlsScriptData();

    // Moves. Each play uses a copy of the move's definition; moves that are passed to these functions are copies already.

    /// Returns the move that a button starts, or null. The move is stored until it may begin.
    Move testMoveExecution(Enums::ButtonPress button, float charge, int32_t inputState);
    virtual void CastMove(const Move& move, bool overrideCurrentMove = false, bool forceGrounded = false, bool castWarning = false);
    /// Makes this the current move, and gives it the data of its skill from the tables. Null stands for no move.
    void SetMove(const Move& move);
    void SetStoredMove(const Move& move) { storedMove = move; }
    /// Takes over the remembered presses of another hero whom this one replaces, with their remaining time.
    void TakePresses(ControlsScript& from);
    /// Ends the current move with its effects, sounds and buffs.
    void KillCurrentMove(Ref<BaseClass::StageObject> from = {}) { EndMove(from, /*isWhole=*/true); }
    /// Ends the current move like KillCurrentMove, but without preparing the fighter's next state. Used before a basic animation begins,
    /// and when the fighter disappears.
    void KillCurrentRunMove(Ref<BaseClass::StageObject> from = {}) { EndMove(from, /*isWhole=*/false); }
    void KillStoredRunMove() { storedMove = nullptr; }
    void SetMoveToIntro();
    void SetMoveToOutro();
    void SetMoveToSubstitution();
    void SetMoveToVictory();
    void SetMoveToFailure();
    /// Ends the current move and lets the fighter stand idle.
    void PlayIdle();
    /// Plays a variant of the idle animation.
    void PlayIdle2(int32_t clipNum);
    /// Plays a basic animation. If this machine controls the fighter, all members of the room play it.
    void PlayBasicMove(const BasicMoveInfo& move, const BasicPlay& how);
    void PlayBasicMove(const BasicMoveInfo& move);
    /// Whether a record for fighters of the given types applies to this one.
    bool IsActive(Enums::ActiveType type) const;
    /// Marks a record of a move as done and returns whether it applies to this fighter. Records that apply only once in a life are stored
    /// by `name`.
    bool Casts(CastingFrames& record, std::string_view name = "");
    /// Runs one step of the current move.
    virtual void ReadMove(const Move& move);

    // Movement

    bool CanControlMovement() const { return CanControl(/*isMovement=*/true); }
    bool CanControlRotation() const { return CanControl(/*isMovement=*/false); }
    void MoveBy(const glm::vec3& way);
    void Rotate(const glm::quat& rotation);
    /// Turns the fighter towards a target by at most `most` degrees. Returns false without a target.
    bool RotateToTarget(const Ref<Transform>& target, float most);
    /// Whether the player doesn't push the stick. Also true if the fighter can't move.
    bool IsAxisRested() const;

    // Hits that the fighter takes

    virtual void GetHit(Ref<BaseClass::StageObject> from, const HitData& data);
    /// Reacts to a blocked hit. If even the blocked damage would kill the fighter, the hit counts in full.
    virtual void GetHitBlocking(Ref<BaseClass::StageObject> from, const HitData& data);
    /// Reacts to a parried hit, which does no damage.
    virtual void GetHitParry(Ref<BaseClass::StageObject> from, const HitData& data);
    /// Whether the hit can strike the fighter in its present state, such as lying or in the air.
    bool ValidateHit(const Hit& hit);
    bool TestBlockStances(Enums::HitType hitType);
    bool TestParryStances(Enums::HitType hitType);
    /// Kills the fighter other than by a hit. `killer` may be null.
    void DoKill(Ref<Battle::BattleStageObject> killer);
    /// Subtracts life. With `doesntKill`, at least one point is left. Returns true if the fighter has no life left.
    bool DamageMe(float damage, bool doesntKill = false);
    /// Returns the clip of a reaction to a hit of this strength.
    static std::string GetHitAnimation(const BasicMoveInfo& move, Enums::HitStrengh strength);
    /// Starts the fighter's death (messages, animation and removal), unless it has already begun.
    void BeginDeath(Ref<Battle::BattleStageObject> killer, bool wasDead);
    void HighlightOn(bool isLit);
    void HighlightOff() { HighlightOn(false); }
    /// Lets the fighter's figure shine in the colour of parries, or ends that.
    void RumqRPC_Highlight(bool isLit);
    float GetHitFreezingTime(Enums::HitStrengh strength) const;

    // Stuns and blocks

    /// Raises the guard if the fighter may block now. With `flag` false, lowers it.
    void CheckBlocking(bool flag);
    /// Ends the stun, so that the fighter can act again. A player's hero who stands up is invincible for a moment.
    void ReleaseStun1();
    /// Ends a stun whose time was still running although the fighter could already act again.
    void ReleaseStun2();
    /// The remaining seconds of the stun, plus half a second while the fighter is frozen.
    float realStunTime() const;

    // Energy, rage and combos

    /// Changes the fighter's energy, which moves cost.
    void AddGauge(float gain);
    void AddRage(float gain);
    /// Returns the number of hits that the fighter has dealt in its current combo. Ends the combo if the last hit was too long ago.
    int32_t comboAttack();
    /// Sets that number; 0 ends the combo.
    void comboAttack(int32_t hits);

    bool isInvincable() const;
    void SetInvincable(float seconds, bool showEffect, int32_t flashTimes);
    /// Lets the fighter flash on all machines of the room while it is invincible.
    void SetInvincableEffect(float seconds, int32_t flashTimes);

    bool IsLying() const { return currentState == Enums::PossibleStates::Down || currentState == Enums::PossibleStates::StandUp; }
    /// Restores the settings for pushing other fighters, which moves can change.
    void ReleaseAllowPushBack();
    /// Ends the camera move that this fighter has started, and the hit stop that belongs to it.
    void ReleaseCam();
    /// Ends the slow motion that this fighter's move has caused.
    void ResetSlowMoEffects();

    const Ref<MoveSetScript>& MoveSet() const { return moves_; }
    const Ref<PhysicsScript>& Physics() const { return physics_; }
    const Ref<HitBoxesScript>& HitBoxes() const { return hitBoxes_; }
    const Ref<OstrelController>& Input() const { return input_; }
    CharacterInfo& Info() const;
    static double Now();

    // Handlers of calls from other machines of the room

    void RumqRPC_ResolveMoveSetMove(std::string moveName, int32_t overrideStartupFrame);
    /// `viewId` is the network id of the object that has ended the move, or -1.
    void RumqRPC_KillCurrentMove(int32_t viewId);
    void RumqRPC_KillCurrentMovePlayBasicMove(int32_t basicMove);
    void RumqRPC_PlayIdle();
    void RumqRPC_PlayIdle2(int32_t clipNum);
    /// `basicMove` is an Enums::BasicMoveReference. The other parameters are the fields of BasicPlay.
    void RumqRPC_PlayBasicMove(int32_t basicMove, std::string clip, int32_t autoSpeed, float speed, bool replay, float blendingTime);

    // Events of moves. The listeners of `OnNext...` and `OnCurrent...` are removed after the first call.

    MoveEvent OnMoveEnter, OnMoveUpdate, OnMoveExit;
    MoveEvent OnNextStateEnter, OnNextMoveEnter, OnCurrentMoveUpdate, OnCurrentMoveExit;
    Event<CharacterInfo&, CharacterInfo&> OnGetHit; // arguments: the attacker and this fighter

    // State of the fighter

    Ref<Battle::Character> character;
    Enums::PossibleStates currentState {};
    Enums::SubStates currentSubState {};
    Move currentMove, storedMove;
    std::string currentMoveName;
    Enums::BasicMoveReference currentBasicMove = Enums::BasicMoveReference::None;
    bool introPlayed = false, outroPlayed = false;
    bool isDead = false;
    bool isBlocking = false, blockStunned = false;
    bool potentialBlock = false; // true: a blow would be blocked now
    float potentialParry = 0; // remaining seconds in which a blow would be parried
    float deltaTime = 0; // length of the current step in seconds
    float normalizedDistance = 0, normalizedJumpArc = 1;
    bool applyRootMotion = false, applyBasicMoveRootMotion = false;
    Ptr<PullIn> activePullIn;

    // Results of hits

    Ptr<Hit> currentHit;
    std::string currentHitAnimation;
    float stunTime1 = 0, stunTime2 = 0; // remaining seconds of the stun: by the hit itself, and for flying, lying and standing up
    /// `hitStunDeceleration` is added to the speed of a hit's animation and decreases in each step, so that the animation slows down; -9999
    /// means that it doesn't.
    float hitStunDeceleration = -9999, hitAnimationSpeed = 0;
    Enums::AirRecoveryType airRecoveryType {};
    bool isAirRecovering = false;
    Enums::StandUpOptions standUpOverride = Enums::StandUpOptions::None;
    // how often in a row the fighter was struck, was struck in the air, and crumpled
    int32_t comboHits = 0, airJuggleHits = 0, consecutiveCrumple = 0;
    float comboDamage = 0, comboHitDamage = 0;
    float lastComboHitTime = 0; // remaining seconds until `comboHits` is reset
    static constexpr float resetComboHitTime = 0.3f;
    double diedTime = 0;
    double invincableTime = -1; // time until which the fighter is invincible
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

    // Implemented in translate.cpp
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
    bool IsHeldUp() const;
    bool CanControl(bool isMovement) const;

    // Implemented in resolve.cpp
    void resolveMove();
    void Follow(const Move& next);
    bool MayFollow();
    void ResolveMoveSetMove();
    void EndMove(Ref<BaseClass::StageObject> from, bool isWhole);
    static void ProcessLoopMove(MoveInfo& move, const CharacterInfo& info);
    void ShowBodyParts();
    float BufferTime() const;

    // Implemented in stun.cpp
    void ApplyStun();
    void StandUp(float stun);
    void ForgetCombo();

    // Implemented in controlsscript.cpp
    void Rest();
    void ProcessFreeze();
    bool RealApplyRootMotion(const MoveInfo* move) const;

    // Implemented in readmove.cpp and casting.cpp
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
    float storedMoveTime = 0; // remaining seconds for which the stored move is kept
    float storedMoveAge_ = 0; // seconds since a press or a link has last selected the stored move
    bool isStoredByPress_ = false;
    struct Pressed {
        Enums::ButtonPress button;
        float left; // remaining seconds for which the press is remembered
    };
    std::vector<Pressed> pressed_; // buttons that were pressed and whose moves haven't begun yet
    float afkTimer = 0; // seconds for which the fighter has been idle
    uint32_t lastStateHash = 0;
    bool lastFreeze = false;
};

}
