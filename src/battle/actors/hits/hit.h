#pragma once

#include "battle/actors/hits/hitbox.h"
#include "battle/fighter/moves/conditions.h"
#include "battle/fighter/moves/effects.h"

class User_skill_damage;

/// Describes what moves and shots do to those they strike. The values come from content texts. Fields marked "now" hold the state of one
/// play of a move, or of one shot in flight, and are reset in each copy.
namespace M {

struct MoveInfo;

namespace BaseClass {
class StageObject;
class TagMark;
}

namespace Battle {
class HitTriggerController;
struct HitStageObjectInfo;
}

/// A volume that strikes. It follows a part of the attacker's body.
struct HurtBox {
    Enums::BodyPart bodyPart = Enums::BodyPart::none;
    std::string customPart; // name of a marked object or bone of the attacker, instead of `bodyPart`
    Enums::HitBoxShape shape = Enums::HitBoxShape::sphere;
    glm::vec3 size { 0.5f };
    float radius = 0.5f;
    glm::vec3 offSet { 0 };
    glm::quat rotation { 1, 0, 0, 0 };
    bool isBlock = false; // true: the volume doesn't strike
};

/// The damage of a hit. If the tables have a row for the skill, its values replace those of the content text.
struct DamageValue {
    /// Copies the values of the skill's row in the tables, if there is one.
    void UpdateData();
    /// Returns the ids of the buffs that the hit gives to its targets.
    std::vector<int32_t> BuffIds() const;

    int32_t damageId = -1; // id of the damage row; -1 means the first row of the move's skill
    int32_t atkType = 0; // 0 physical, 1 magic
    std::string buffIds;
    Enums::DamageType damageType {}; // by default a percentage of the target's life
    float damageOnHit = 1, damageOnBlock = 0.1f;
    int32_t hitRecoverOnHit = -1, hitRecoverOnBlock = -1;
    float damagePercentage = 1;
    bool damageScaling = false; // true: the damage decreases in long combos

    Ptr<User_skill_damage> user_Skill_Damage;
};

/// A striking volume that stands in the scene by itself, such as burning ground.
struct HitTriggerInfo {
    std::string triggerTemplet;
    BaseClass::GetTargetType spawnTriggerTargetType {};
    float duration = -1; // seconds; 0 or less: as long as its hit lasts
    Enums::BodyPart bodyPart = Enums::BodyPart::none;
    std::string customBodyPart;
    glm::vec3 castingOffSet { 0 };
    Battle::Enum::Space castingOffSetSpace = Battle::Enum::Space::Self, rotationSpace = Battle::Enum::Space::Root;
    glm::quat rotation { 1, 0, 0, 0 };
    Battle::Enum::ScenodeBasedUpon basedUpon {}, baseUponRotation {}, baseUponPosition {};
    Battle::Enum::Space parent = Battle::Enum::Space::World, forceSpace = Battle::Enum::Space::Root;
    float delayHit = 0;
    bool stickGround = false, orientToGround = false;

    Ref<Battle::HitTriggerController> hitTriggerController; // the volume that was created in this play of the move
    bool makeTrigger = false; // also state of this play
};

/// One blow of a move, or of a shot.
struct Hit : ActiveFrames {
    // When the hit strikes, and whom

    bool useConditions = false; // true: only after the move has struck, been blocked etc., as the next flags say
    bool onStrike = true, onBlock = true, onParry = true, onTestTrigger = true;
    Enums::HitConfirmType hitConfirmType = Enums::HitConfirmType::Hit;
    std::string throwMove, techMove; // names of the moves of a throw, and of the escape from it
    bool techable = true;
    BaseClass::GetTargetType getTargetType
        = BaseClass::GetTargetType::Opponent | BaseClass::GetTargetType::NoSelf | BaseClass::GetTargetType::Trigger;
    std::vector<HurtBox> hurtBoxes;
    std::vector<HitTriggerInfo> hitTriggers;
    bool groundHit = true, crouchingHit = true, airHit = true, stunHit = true, downHit = false, standUpHit = false;
    PlayerConditions opponentConditions;
    bool unblockable = false, armorBreaker = false;

    // How often the hit strikes

    int32_t totalAllHits = 1, totalHits = 1; // limits for all targets together, and for each one
    bool continuousHit = false; // true: no limit; only the pause between two hits counts
    Enums::Sizes spaceBetweenHits {};
    float customSpaceBetweenHits = 0.15f;
    /// With `lockFirstTarget` or `lockHitTargets`, the hit only strikes those again whom it has struck before. `lockHitOwner` keeps other
    /// hits from striking them meanwhile.
    bool lockFirstTarget = false, lockHitTargets = false, lockHitOwner = false;

    // Damage, strength and stun

    DamageValue damageValue;
    bool doesntKill = false;
    Enums::HitType hitType {};
    Enums::HitStrengh hitStrength {};
    bool useRandomHitStrength = false;
    std::string randomStrength = "0,1,2";
    Enums::HitStunType hitStunType = Enums::HitStunType::Seconds;
    float hitStunOnHit = 0, hitStunOnBlock = 0;
    int32_t frameAdvantageOnHit = 0, frameAdvantageOnBlock = 0;
    bool resetPreviousHitStun = false, resetCrumples = false, airJuggleDeterioration = true;
    bool overrideJuggleWeight = false, overrideAirRecoveryType = false, instantAirRecovery = false;
    float newJuggleWeight = 0;
    Enums::AirRecoveryType newAirRecoveryType {};

    // Forces on the target and the attacker

    glm::vec3 pushForce { 0 }; // on the target, relative to the attacker's rotation
    bool resetPreviousXZPush = false, resetPreviousYPush = false;
    bool usePushForceDirection = false; // true: the push points away from the attacker
    bool keepPushForceDirY = false;
    glm::vec3 pushForceDirPosOffset { 0 };
    glm::vec3 appliedForce { 0 }; // on the attacker
    bool appliedForceOnce = true, resetPreviousHorizontal = false, resetPreviousVertical = false;
    bool groundBounce = true, overrideForcesOnGroundBounce = false, resetGroundBounceHorizontalPush = false,
         resetGroundBounceVerticalPush = false;
    glm::vec3 groundBouncePushForce { 0 };
    Ptr<PullIn> pullEnemyIn, pullSelfIn;

    // Effects and animation

    bool overrideHitEffects = false, overrideEffectSpawnPoint = false;
    HitTypeOptions hitEffects;
    Enums::HitEffectSpawnPoint effectSpawnPoint = Enums::HitEffectSpawnPoint::StrokeHitBox;
    bool overrideHitAnimationBlend = false, overrideHitAcceleration = true, overrideHitAnimationSpeed = false, overrideHitAnimation = false;
    float newHitBlendingIn = 0, newHitAnimationSpeedTime = 0.5f;
    Enums::BasicMoveReference newHitAnimation = Enums::BasicMoveReference::HitKnockBack;

    // State of the hit while its move plays

    glm::vec3 realPushForce { 0 }, realAppliedForce { 0 }, realGroundBouncePushForce { 0 }; // the forces in world space
    bool setAppliedForceOnce = false;
    Ptr<Battle::HitStageObjectInfo> hitScenodeInfo; // whom this play of the move has struck; shared by all its hits
    Ref<BaseClass::StageObject> owner;
    MoveInfo* currentMoveInfo = nullptr; // the play of the move that this hit belongs to
    std::vector<Ref<BaseClass::TagMark>> hitLockTarget;
    float currentDamageOnHit = 0, reduceHp = 0;
    bool isSetCombo = false, isSetHitScore = false, isChaos = false;
    bool createTrigger = false, setTriggerActive = false, destroyTrigger = false, doEnd = false;
    bool disabled = false; // true when the hit has struck as often as it may
    bool buffCrit = false, buffMiss = false;
    int32_t buffSkillType = 0;
};

/// What an attacker passes to the target of a hit.
struct HitData {
    Ptr<Hit> hit; // shares ownership of the whole move
    int32_t framesLeft = 0; // frames that the attacker's move still lasts
    /// Three positions: the striking volume, the part that was struck, and the middle between them. Empty without a contact.
    std::vector<glm::vec3> points;
};

/// The events that can start a shot which follows from another one.
FLAGS(P2PTriggerType, Delay = 1, HitTargetDelay = 2, HitObstaclesDelay = 4, HitAnyDelay = 8, FirstHitTargetDealy = 16, HitTargetTimes = 32)

/// A shot, and the shots that may follow from it.
struct Projectile {
    // When the shot is cast

    bool useConditions = false, onStrike = true, onBlock = true, onParry = true, onTestTrigger = true;
    std::vector<int32_t> castingFrames { 1 };
    std::vector<float> castingTimes { 0.02f };
    P2PTriggerType p2pTriggerType = P2PTriggerType::FirstHitTargetDealy;
    std::vector<Projectile> P2PData; // the shots that follow from this one
    int32_t p2pCastingTimes = 1;
    std::vector<float> p2pDelayTriggerTime { 0.02f };
    std::vector<int32_t> p2pTimesTrigger { 1 };
    bool p2pSpawnInHitPosition = true;

    // What flies, and where it starts

    std::string projectileTemplet, impactTemplet, hitGroundTemplet;
    BaseClass::GetTargetType spawnProjectileTargetType {};
    Enums::BodyPart bodyPart = Enums::BodyPart::none;
    std::string customBodyPart;
    glm::vec3 positionOffSet { 0 };
    Battle::Enum::Space positionOffSetSpace = Battle::Enum::Space::Self, rotationSpace = Battle::Enum::Space::Root,
                        parent = Battle::Enum::Space::World;
    glm::quat rotation { 1, 0, 0, 0 };
    Battle::Enum::ScenodeBasedUpon basedUpon {}, baseUponRotation {}, baseUponPosition {};
    bool lookAtTarget = false, stickGround = false, orientToGround = false;

    // How it flies

    glm::vec3 speed { 0 }; // metres per second, relative to the shot's own rotation
    float duration = -1, delayPhysics = 0, angleSpeed = 360;
    bool isKinematic = false, isFreezeRotationX = false, isFreezeRotationY = false, isFreezeRotationZ = false;
    bool ignoreGravity = true, overrideGravity = false;
    float gravityMultiples = 1;
    glm::vec3 gravity { 0, -9.81f, 0 };
    bool keepSpeed = false, rotateBySpeed = false, moveToTarget = false, moveToPosition = false, followTarget = false,
         followRotation = false;
    Enums::BodyPart moveToBodyPart = Enums::BodyPart::upperTorso;
    uint32_t obstaclesLayers = 3; // "Default" and the ground
    bool destroyOnHitObstacles = false, overgoObstacles = true, destroyOnHitOver = true;

    // Whom it strikes, and what it does

    BaseClass::GetTargetType getTargetType
        = BaseClass::GetTargetType::Opponent | BaseClass::GetTargetType::NoSelf | BaseClass::GetTargetType::Trigger;
    HurtBox hurtBox { .shape = Enums::HitBoxShape::none };
    BlockArea blockableArea;
    float delayHit = 0, hitDuration = -1;
    Enums::HitConfirmType hitConfirmType = Enums::HitConfirmType::Hit;
    bool continuousHit = false, lockFirstTarget = false, lockHitOwner = false;
    int32_t totalAllHits = 1, totalHits = 1;
    Enums::Sizes spaceBetweenHits {};
    float customSpaceBetweenHits = 0.15f;
    bool groundHit = true, airHit = true, downHit = false, standUpHit = false, armorBreaker = false, doesntKill = false;
    DamageValue damageValue;
    Enums::HitStrengh hitStrength {};
    bool useRandomHitStrength = false;
    std::string randomStrength = "0,1,2";
    Enums::HitType hitType {};
    Enums::HitStunType hitStunType = Enums::HitStunType::FrameAdvantage;
    bool resetPreviousHitStun = true, resetCrumples = false, airJuggleDeterioration = true;
    int32_t frameAdvantageOnHit = 0, frameAdvantageOnBlock = 0;
    float hitStunOnHit = 0, hitStunOnBlock = 0;
    glm::vec3 pushForce { 0 }, usePushForceDirPosOffset { 0 };
    bool usePushForceDirection = false, keepPushForceDirY = false, resetPreviousXZPush = true, resetPreviousYPush = false;
    std::string moveLinkOnStrike, moveLinkOnBlock, moveLinkOnParry; // names of moves that the caster then plays
    bool forceGrounded = false;

    // Effects and sounds

    bool overrideHitEffects = false, overrideHitAcceleration = true, overrideHitAnimationSpeed = false, hitEffectsOnHit = true;
    float newHitAnimationSpeedTime = 0.5f;
    HitTypeOptions hitEffects;
    std::vector<ProjectileSoundEffect> soundEffects;

    // State of this play ("now")

    std::vector<bool> casted; // for each casting frame, whether the shot has been cast
    bool firstCast = false, casting = false, casted2P = false, isChaos = false;
    /// Energy and rage that the shot earns. A shot cast by a move earns as much as the move's own blows; shots that follow from another
    /// shot earn nothing.
    int32_t gaugeGainOnHit = 0, gaugeGainOnBlock = 0, opGaugeGainOnHit = 0, opGaugeGainOnBlock = 0, opGaugeGainOnParry = 0;
    int32_t rageOnHit = 0, rageOnKill = 0;
};

}
