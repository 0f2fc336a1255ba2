#pragma once

#include "battle/fighter/moves/conditions.h"
#include "battle/fighter/moves/effects.h"

class SkillData;
struct FightRoleVo;

namespace M {

struct Hit; // both in battle/actors/hits/hit.h
struct Projectile;

namespace Battle {
struct HitStageObjectInfo;
}

/// For whoever chooses among moves without playing them.
struct MoveClassification {
    Enums::AttackType attackType {};
    Enums::HitType hitType {};
    Enums::FrameSpeed startupSpeed {}, recoverySpeed {};
    Enums::HitConfirmType hitConfirmType {};
    Enums::CharacterDistance preferableDistance {};
    Enums::GaugeUsage gaugeUsage {};
    bool anyAttackType = true, anyHitType = true, anyHitConfirmType = true;
};

/// One move of a fighter: an attack, a skill, a roll, an entrance. Texts describe it:
///
///     move Slash moveType=Attack animationClip=slash totalFrames=21 attackDistance=1.6
///       hits 9 12 hitStunOnHit=0.35 pushForce=0,0,140
///         hurtBoxes weapon1 radius=0.9
///
/// A fighter plays copies, which also hold how far the play has come. Other moves are named, never held. Who reads `hits` or
/// `projectiles` includes battle/actors/hits/hit.h.
struct MoveInfo {
    enum class MoveType : int32_t { Default, Attack, Skill, Dodge, Attack_, Skill_, Dodge_ };

    MoveInfo();
    MoveInfo(const MoveInfo&);
    MoveInfo(MoveInfo&&) noexcept;
    MoveInfo& operator=(const MoveInfo&);
    MoveInfo& operator=(MoveInfo&&) noexcept;
    ~MoveInfo();

    /// A copy to play, with hits of its own to count.
    Ptr<MoveInfo> Allocate() const;

    bool isAttack() const { return moveType == MoveType::Attack || moveType == MoveType::Attack_; }
    bool isSkill() const { return moveType == MoveType::Skill || moveType == MoveType::Skill_; }
    bool isDodge() const { return moveType == MoveType::Dodge || moveType == MoveType::Dodge_; }

    /// The skill's id, which stands before "_" in `dataId`; empty without a skill.
    std::string CurrentDataID1() const;
    /// What follows "_", or else the whole.
    std::string CurrentDataID2() const;

    /// Whether another move may take over, because a link has opened or the move is past its cancelable frame.
    bool cancelable() const { return cancelable_ || IsPastCancelableFrame(); }
    void cancelable(bool value) { cancelable_ = value; }

    // The next three hold without a move, too.
    /// Past its cancelable frame, or over. Open links don't count.
    static bool IsInCancelableFrame(const MoveInfo* move);
    static bool IsCanControlMovement(const MoveInfo* move);
    static bool IsCanControlRotation(const MoveInfo* move);

    bool IsThrow(bool techable) const;
    /// What the attacker plays when its throw is escaped; empty when no hit is such a throw.
    std::string GetTechMove() const;

    // What it is

    std::string moveName;
    MoveType moveType = MoveType::Default;
    std::string dataId; // of its skill, or "SKILL_VARIANT"
    std::string moveIconName, description;

    // Its clip, and the frames

    std::string animationClip;
    Enums::WrapMode wrapMode = Enums::WrapMode::Once;
    int32_t totalFrames = 15, startUpFrames = 0, activeFrames = 1, recoveryFrames = 2;
    int32_t cancelableFrame = -1; // below 1 there is none
    int32_t fps = 30;
    float animationSpeed = 1; // below 0 the clip runs backwards
    bool fixedSpeed = true; // otherwise the keys below change it
    std::vector<AnimSpeedKeyFrame> animSpeedKeyFrame;
    bool overrideBlendingIn = true, overrideBlendingOut = false;
    float blendingIn = 0, blendingOut = 0;
    bool applyRootMotion = false, forceGrounded = false;
    Enums::BodyPart rootMotionNode = Enums::BodyPart::none;

    // Input. A move starts by its buttons, after a sequence of others if it has one.

    std::vector<Enums::ButtonPress> buttonExecution, buttonSequence;
    bool onButtonDownExecution = true, onButtonExecution = false, onButtonUpExecution = false;
    bool chargeMove = false;
    float chargeTiming = 0.7f; // seconds that a charged move's button is held
    float buttonValidTiming = -1; // above 0: a button held so long no longer counts
    bool allowInputLeniency = false; // other buttons may come between those of the sequence …
    int32_t leniencyBuffer = 3; // … so many
    bool allowNegativeEdge = true; // the sequence's first button may be held
    std::vector<std::vector<Enums::ButtonPress>> simulatedInputs;

    // When it may come, and what may follow. Moves by name.

    std::vector<std::string> previousMoves; // it follows one of these
    std::vector<FrameLink> frameLinks;
    std::vector<Enums::PossibleStates> possibleStates;
    std::vector<PossibleMoveStates> possibleMoveStates;
    PlayerConditions selfConditions, opponentConditions;
    double begunAt = 0; // when this play began, by the world's steps
    bool canLoopMove = false; // asked for again while it runs, it goes on

    // What it costs, and what it earns

    int32_t times = -1; // stored uses; below 0 there is no limit
    float timesCD = -1; // seconds until one comes back
    bool ignoreSqlCd = false; // its own cooldown, not the skill's
    float cdOnUsage = 0;
    bool ignoreSqlMp = false; // its own price
    int32_t gaugeUsage = 0;
    int32_t gaugeReduce = 0; // per second while the move plays
    int32_t gaugeGainOnMiss = 0, gaugeGainOnHit = 0, gaugeGainOnBlock = 0, gaugeGainOnKill = 0;
    int32_t opGaugeGainOnBlock = 0, opGaugeGainOnParry = 0, opGaugeGainOnHit = 0;
    int32_t rageOnHit = 0, rageOnKill = 0;

    // For fighters that think for themselves

    float attackDistance = 0;
    std::string moveMode, judgmentMove;
    bool autoSeek = true, lastAttak = false;
    int32_t effectiveScore = 0;
    MoveClassification moveClassification;

    // Where the fighter turns and goes

    std::vector<AutoRotateToTargetFrames> autoRotateToTargetFrames;
    std::vector<ControllerMovementFrames> controlMovementFrames;
    std::vector<ControllerRotateFrames> controlRotationFrames;
    bool canMovementBeforeInMove = false, canRotationBeforeInMove = false;
    bool useGravityByCurve = false, ignoreGravity = false, ignoreFriction = false, cancelMoveWheLanding = false;
    bool autoSetAttackLockTarget = true, useLastAttackLockTarget = false;
    std::vector<AutoSetAttackLockTargetFrame> autoSetAttackLockTargetFrame;

    // What it does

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

    // What is seen and heard

    std::vector<MoveParticleEffect> particleEffects;
    std::vector<SoundEffect> soundEffects;
    std::vector<ShakeEffect> shakeEffects;
    std::vector<SlowMoEffect> slowMoEffects;
    std::vector<CameraMovement> cameraMovements;
    std::vector<MoveAlterSceneBackGround> alterSceneBackGround;
    std::vector<BodyPartVisibilityChange> bodyPartVisibilityChanges;
    std::vector<InGameEvent> inGameEvent;

    // This play

    Ptr<SkillData> skillData;
    Ptr<FightRoleVo> fightRoleVo;
    Ptr<Battle::HitStageObjectInfo> hitScenodeInfo; // whom its hits have struck, and when
    std::vector<CreateTempletResult> particleEffectsResult;
    std::vector<PlaySoundResult> soundEffectResult;
    int32_t currentFrame = 0;
    int32_t overrideStartupFrame = 0; // where the clip begins
    float animationSpeedTemp = 0;
    bool isInit = false; // its clip was asked for
    bool isLoopInit = false; // it repeats itself, which costs nothing
    bool isInMove = false; // its clip plays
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
