#pragma once

#include "battle/fighter/moves/conditions.h"
#include "battle/fighter/moves/effects.h"

#include <optional>

class SkillData;
struct FightRoleVo;

namespace M {

struct Hit; // defined in battle/actors/hits/hit.h, like Projectile
struct Projectile;

namespace Battle {
struct HitStageObjectInfo;
}

/// A summary of a move, for code that chooses among moves.
struct MoveClassification {
    Enums::AttackType attackType {};
    Enums::HitType hitType {};
    Enums::FrameSpeed startupSpeed {}, recoverySpeed {};
    Enums::HitConfirmType hitConfirmType {};
    Enums::CharacterDistance preferableDistance {};
    Enums::GaugeUsage gaugeUsage {};
    bool anyAttackType = true, anyHitType = true, anyHitConfirmType = true;
};

/// A move of a fighter: an attack, a skill, a roll, an entrance. Content texts define it:
///
///     move Slash moveType=Attack animationClip=slash totalFrames=21 attackDistance=1.6
///       hits 9 12 hitStunOnHit=0.35 pushForce=0,0,140
///         hurtBoxes weapon1 radius=0.9
///
/// Each play of a move uses a copy, which also stores the state of the play. Moves refer to other moves by name. Code that uses `hits` or
/// `projectiles` must include battle/actors/hits/hit.h.
struct MoveInfo {
    enum class MoveType : int32_t { Default, Attack, Skill, Dodge, Attack_, Skill_, Dodge_ };

    MoveInfo();
    MoveInfo(const MoveInfo&);
    MoveInfo(MoveInfo&&) noexcept;
    MoveInfo& operator=(const MoveInfo&);
    MoveInfo& operator=(MoveInfo&&) noexcept;
    ~MoveInfo();

    /// Returns a copy for one play of the move, with its own count of hits.
    Ptr<MoveInfo> Allocate() const;

    bool isAttack() const { return moveType == MoveType::Attack || moveType == MoveType::Attack_; }
    bool isSkill() const { return moveType == MoveType::Skill || moveType == MoveType::Skill_; }
    bool isDodge() const { return moveType == MoveType::Dodge || moveType == MoveType::Dodge_; }

    /// The id of the move's skill: the part of `dataId` before "_". Empty without a skill.
    std::string CurrentDataID1() const;
    /// The part of `dataId` after "_", or all of it if there is no "_".
    std::string CurrentDataID2() const;

    /// Whether another move may replace this one, because a link is open or the cancelable frame has been reached.
    bool cancelable() const { return cancelable_ || IsPastCancelableFrame(); }
    void cancelable(bool value) { cancelable_ = value; }

    // Whether another move may follow this one, and whether the player can move or turn the fighter meanwhile. Without a move (null), all
    // three return true.
    static bool IsInCancelableFrame(const MoveInfo* move);
    static bool IsCanControlMovement(const MoveInfo* move);
    static bool IsCanControlRotation(const MoveInfo* move);

    /// Whether the move is a throw. With `techable`, only throws count that the opponent can escape; otherwise only the others.
    bool IsThrow(bool techable) const;
    /// Name of the move with which the fighter escapes if both fighters throw each other at the same time. Empty if the move has no such
    /// throw.
    std::string GetTechMove() const;

    // Identity

    std::string moveName;
    MoveType moveType = MoveType::Default;
    std::string dataId; // id of its skill, or "SKILL_VARIANT"
    std::string moveIconName, description;

    // Clip and frames

    std::string animationClip;
    Enums::WrapMode wrapMode = Enums::WrapMode::Once;
    int32_t totalFrames = 15, startUpFrames = 0, activeFrames = 1, recoveryFrames = 2;
    int32_t cancelableFrame = -1; // frame from which other moves may follow; below 1: none
    int32_t fps = 30;
    float animationSpeed = 1; // if negative, the clip runs backwards
    bool fixedSpeed = true; // false: animSpeedKeyFrame changes the speed
    std::vector<AnimSpeedKeyFrame> animSpeedKeyFrame;
    bool overrideBlendingIn = true, overrideBlendingOut = false;
    float blendingIn = 0, blendingOut = 0;
    bool applyRootMotion = false, forceGrounded = false;
    Enums::BodyPart rootMotionNode = Enums::BodyPart::none;

    // Input. `buttonExecution` starts the move. If there is a `buttonSequence`, those buttons must have been pressed before.

    std::vector<Enums::ButtonPress> buttonExecution, buttonSequence;
    bool onButtonDownExecution = true, onButtonExecution = false, onButtonUpExecution = false;
    bool chargeMove = false;
    float chargeTiming = 0.7f; // seconds for which the button must be held, if `chargeMove` is true
    float buttonValidTiming = -1; // the button doesn't count if it was held this many seconds; 0 or less: no limit
    bool allowInputLeniency = false; // true: other buttons may come between those of the sequence
    int32_t leniencyBuffer = 3; // maximum number of these other buttons
    bool allowNegativeEdge = true; // true: the first button of the sequence may be held
    std::vector<std::vector<Enums::ButtonPress>> simulatedInputs;

    // Conditions, and moves that may follow. Other moves are referred to by name.

    std::vector<std::string> previousMoves; // the move can only follow one of these; empty: any
    std::vector<FrameLink> frameLinks;
    std::vector<Enums::PossibleStates> possibleStates;
    std::vector<PossibleMoveStates> possibleMoveStates;
    PlayerConditions selfConditions, opponentConditions;
    double begunAt = 0; // time at which this play began, in seconds of physics steps
    bool canLoopMove = false; // true: starting it again while it runs continues it

    // Costs and gains

    int32_t times = -1; // maximum number of stored uses; if negative, no limit
    float timesCD = -1; // seconds until one use is restored
    bool ignoreSqlCd = false; // true: uses cdOnUsage instead of the cooldown of the skill
    float cdOnUsage = 0;
    bool ignoreSqlMp = false; // true: uses gaugeUsage instead of the cost of the skill
    int32_t gaugeUsage = 0;
    int32_t gaugeReduce = 0; // per second while the move plays
    int32_t gaugeGainOnMiss = 0, gaugeGainOnHit = 0, gaugeGainOnBlock = 0, gaugeGainOnKill = 0;
    int32_t opGaugeGainOnBlock = 0, opGaugeGainOnParry = 0, opGaugeGainOnHit = 0;
    int32_t rageOnHit = 0, rageOnKill = 0;

    // For behaviour trees

    float attackDistance = 0;
    std::string moveMode, judgmentMove;
    bool autoSeek = true, lastAttak = false;
    int32_t effectiveScore = 0;
    MoveClassification moveClassification;

    // Turning, movement and targets

    std::vector<AutoRotateToTargetFrames> autoRotateToTargetFrames;
    std::vector<ControllerMovementFrames> controlMovementFrames;
    std::vector<ControllerRotateFrames> controlRotationFrames;
    bool canMovementBeforeInMove = false, canRotationBeforeInMove = false;
    bool useGravityByCurve = false, ignoreGravity = false, ignoreFriction = false, cancelMoveWheLanding = false;
    bool autoSetAttackLockTarget = true, useLastAttackLockTarget = false;
    std::vector<AutoSetAttackLockTargetFrame> autoSetAttackLockTargetFrame;

    // Hits, shots and other effects on the fight

    std::vector<Hit> hits;
    std::vector<Projectile> projectiles;
    std::vector<AppliedForce> appliedForces;
    std::vector<BuffOption> buffOptions;
    std::vector<StanceChange> stanceChanges;
    std::vector<OpponentOverride> opponentOverride;
    BlockArea blockableArea;
    std::vector<InvincibleBodyParts> invincibleBodyParts;
    std::vector<AllowPushBack> allowPushBack;
    ArmorOptions armorOptions;

    // Effects, sounds and camera

    std::vector<MoveParticleEffect> particleEffects;
    std::vector<SoundEffect> soundEffects;
    std::vector<ShakeEffect> shakeEffects;
    std::vector<SlowMoEffect> slowMoEffects;
    std::vector<CameraMovement> cameraMovements;
    std::vector<MoveAlterSceneBackGround> alterSceneBackGround;
    std::vector<BodyPartVisibilityChange> bodyPartVisibilityChanges;
    std::vector<InGameEvent> inGameEvent;

    // State of this play

    Ptr<SkillData> skillData;
    Ptr<FightRoleVo> fightRoleVo;
    Ptr<Battle::HitStageObjectInfo> hitScenodeInfo; // the targets that the hits of this play have struck
    std::vector<CreateTempletResult> particleEffectsResult;
    std::vector<PlaySoundResult> soundEffectResult;
    std::optional<glm::vec3> leapEnd; // where the clip carries the fighter at most, if this play is a leap to a marked place
    int32_t currentFrame = 0;
    int32_t overrideStartupFrame = 0; // frame at which the clip begins
    float animationSpeedTemp = 0;
    bool isInit = false; // true: the play has been started
    bool isLoopInit = false; // true: a repetition of the same move, which costs no energy
    bool isInMove = false; // true: the clip is playing
    bool hitConfirmOnBlock = false, hitConfirmOnParry = false, hitConfirmOnStrike = false, hitConfirmOnTestTrigger = false;
    bool hitAnimationOverride = false;
    Enums::StandUpOptions standUpOptions = Enums::StandUpOptions::None;
    Enums::CurrentFrameData currentFrameData = Enums::CurrentFrameData::Any;
    bool isCanControlMovement = false, isCanControlRotation = false;

private:
    bool IsPastCancelableFrame() const { return cancelableFrame >= 1 && currentFrame >= cancelableFrame; }

    bool cancelable_ = false;
};

}
