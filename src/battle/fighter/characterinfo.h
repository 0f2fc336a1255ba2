#pragma once

#include "battle/actors/hits/hitbox.h"
#include "battle/buffs/buffvalues.h"
#include "battle/fighter/moves/movesetdata.h"
#include "battle/fighter/physicsdata.h"

struct FightRoleVo;

namespace M {

struct CharacterBattleData;

namespace Battle {
class Character;
}

/// A kind of fighter, and the combat values of one. Texts describe it:
///
///     fighter wolf like=Beast look="wolf coat=#5a5468"
///       moves Stance1 moveSetData=Biter
///
/// A fighter works on a copy. What the tables say of it (FightRoleVo) goes before what the text says. Each value exists up to three
/// times: `AttackPhy` is its own, `currentAttackPhy` that with all buffs, `finalAttackPhy` that after weakening.
struct CharacterInfo {
    // What it is

    std::string name;
    std::string look; // its figure, as in stage/figure.h
    std::string dataId, characterName, militaryRank, characterDescription;
    Enums::Career career {};
    Enums::CharacterCamp camp {};
    Enums::Gender gender {};
    std::string portraitTexture;
    std::vector<HitBox> hitBoxes;
    std::vector<MoveSetData> moves; // one for each stance
    Enums::CombatStances combatStance = Enums::CombatStances::Stance1;
    PhysicsData physics;
    Ptr<Battle::Cameras::OverrideCameraSettingProperty> overrideaCameraSetting;

    // Its values when no table names it

    float lifePoints = 4500;
    int32_t attack = 100, defensive = 100; // physical and magic
    float crit = 0.2f, tenacity = 0;
    bool armored = false;
    int32_t hitRecover = 100; // blows wear it down; while it lasts they don't stop the fighter
    int32_t hitRecoverAttack = 50;
    float hitRecoverTime = -1; // seconds after which it is full again; otherwise it is so after the stun
    int32_t maxGaugePoints = 0, maxRagePoint = 100;
    float rageRecover = -4; // a second
    float rageOnHurt = 0;

    // How it plays

    float executionTiming = 0.3f; // seconds that a button is remembered
    int32_t possibleAirMoves = 1;
    float blendingTime = 0.1f, landingMinDistanceFromAir = 0.3f;
    bool applyRootMotion = false;
    bool canUseInGameEvent = true, canUseSlowMotionEffect = true, canUseAlterSceneBackGround = true, canUseCinematicOptions = true;
    bool useHitRecoverBreakerEffect = false, overrideFalldownEffect = false;
    HitTypeOptions hitRecoverBreakerEffect, FallDownLowEffect, FallDownHightEffect;

    // The battle

    /// From now on it belongs to that fighter.
    void Initialize(Ref<Battle::Character> owner) { character = owner; }
    /// Takes what the tables say of it, or fills the values of its own with null.
    void InitCharacterData(Ptr<FightRoleVo> record);
    /// Full life, energy and rage.
    void ResetData();
    /// Moves have cooldowns and charges for each stance.
    void currentCombatStance(Enums::CombatStances stance) { currentCombatStance_ = stance; }
    Enums::CombatStances currentCombatStance() const { return currentCombatStance_; }

    float LifePoints() const;
    void LifePoints(float value);
    /// With its shields.
    float currentLifePoints() const;
    /// Shields take what they can of a loss. Nothing remains of a life of 0 or less.
    void currentLifePoints(float value);
    /// Without its shields.
    float& Life();

    float weakProperty() const { return 1 - Buffs().totalPropertyM; }
    float AttackPhy() const;
    float AttackMag() const;
    float DefensivePhy() const;
    float DefensiveMag() const;
    float PenPhy() const;
    float PenMag() const;
    float currentAttackPhy() const;
    float currentAttackMag() const;
    float currentDefensivePhy() const;
    float currentDefensiveMag() const;
    float currentPenPhy() const;
    float currentPenMag() const;
    float finalAttackPhy() const { return currentAttackPhy() * weakProperty(); }
    float finalAttackMag() const { return currentAttackMag() * weakProperty(); }
    float finalDefensivePhy() const { return currentDefensivePhy() * weakProperty(); }
    float finalDefensiveMag() const { return currentDefensiveMag() * weakProperty(); }
    float finalPenPhy() const { return currentPenPhy() * weakProperty(); }
    float finalPenMag() const { return currentPenMag() * weakProperty(); }
    float Crit() const;
    float Tenacity() const;
    float finalCrit() const { return Crit() * weakProperty(); }
    float finalTenacity() const { return Tenacity() * weakProperty(); }
    /// The totals of its buffs; neutral ones without a fighter.
    const Buff::BuffValues& Buffs() const;

    float GaugePointOrig() const;
    float GaugePoints() const;
    /// Raises the maximum that it has without buffs.
    void GaugePointOrig(float value);
    float currentGaugePoints() const;
    void currentGaugePoints(float value);

    float HitRecover() const;
    void HitRecover(float value);
    float HitRecoverTime() const;
    /// 0 while it is broken.
    float currentHitRecover();
    void currentHitRecover(float value);

    float currentWalkForwardSpeed() const;
    float currentRunForwardSpeed() const;
    float currentDashForwardSpeed() const;
    float currentRunToDashTime() const;
    float currentRotateSpeed() const;
    int32_t lv() const;
    std::string CurrentCharacterName() const;

    // Energy that a move costs, or earns when it hits, when the fighter is struck, and when it kills.
    int32_t GetMoveGaugeUsage(int32_t gauge) const;
    int32_t GetMoveGaugeHit(int32_t gauge) const;
    int32_t GetMoveGaugeHurt(int32_t gauge) const;
    int32_t GetMoveGaugeKill(int32_t gauge) const;

    // Cooldowns and charges, in seconds of physics steps. What the fighter doesn't have answers with a day before now.

    static constexpr float Never = -86400;
    float GetCD(const std::string& moveName) { return GetCD(moveName, moveName); }
    float GetCD(const std::string& fullName, const std::string& moveName);
    /// What is left of it; -1 when there is no such move.
    float GetLaveCD(const std::string& moveName) { return GetLaveCD(moveName, GetCD(moveName)); }
    float GetLaveCD(const std::string& moveName, float cd);
    /// How many uses can be stored; -1 is no limit.
    int32_t GetMoveTimes(const std::string& moveName);
    float GetMoveTimesCD(const std::string& moveName);
    int32_t GetCurrentMoveTimes(const std::string& moveName);
    float GetCurrentMoveTimesCD(const std::string& moveName);
    /// Returns the time.
    double UseMove(const std::string& moveName);
    /// All moves are ready again, as in a new life.
    void ForgetUsedMoves();
    /// When it was used last.
    double MoveUsedTime(const std::string& moveName);
    void CollectSkillData(const MoveInfo* move);

    Ref<Battle::Character> character;
    Ptr<FightRoleVo> fightRoleVo; // null for fighters that no table names
    Ptr<CharacterBattleData> characterBattleData;
    float currentRagePoint = 0, currentHitRecoverAttack = 0;
    float movementScale = 1, rotateScale = 1;
    double lastHitRecoverTime = -1; // when it broke
    float lastDamageValue = 0;
    float currentAttack = 0, currentDefensive = 0, currentPen = 0; // without a table

private:
    struct Move {
        float cd = 0, timesCD = 0;
        double usedTime = Never, timesUsedTime = Never;
        int32_t times = -1;
        bool exists = false;
    };
    static double Now();
    Move& Find(const std::string& fullName, const std::string& moveName);
    static int32_t Gauge(int32_t gauge, int32_t added, float multiple);
    float Speed(float base) const;

    float life_ = 0, energy_ = 0, hitRecover_ = 0;
    int32_t lv_ = 1;
    Enums::CombatStances currentCombatStance_ = Enums::CombatStances::None;
    std::map<Enums::CombatStances, std::map<std::string, Move>> usedMoves_;
};

/// `fighter NAME ...` of all content texts.
extern text::Records<CharacterInfo> fighters;

}
