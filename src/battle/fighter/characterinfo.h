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

/// The definition of a kind of fighter, as described in content texts, and the combat values of one fighter:
///
///     fighter wolf like=Beast look="wolf coat=#5a5468"
///       moves Stance1 moveSetData=Biter
///
/// Each fighter works on a copy. Its data from the tables (FightRoleVo) takes precedence over these values. Attack and defence exist in
/// three versions: `AttackPhy` without buffs, `currentAttackPhy` with buffs, `finalAttackPhy` also reduced by weakening buffs.
struct CharacterInfo {
    // Identity and looks

    std::string name;
    std::string look; // description of its figure; see stage/figure.h
    std::string dataId, characterName, militaryRank, characterDescription;
    Enums::Career career {};
    Enums::CharacterCamp camp {};
    Enums::Gender gender {};
    std::string portraitTexture;
    std::vector<HitBox> hitBoxes;
    std::vector<MoveSetData> moves; // one set of moves for each stance
    Enums::CombatStances combatStance = Enums::CombatStances::Stance1;
    PhysicsData physics;
    Ptr<Battle::Cameras::OverrideCameraSettingProperty> overrideaCameraSetting;

    // Combat values of fighters without a row in the tables

    float lifePoints = 4500;
    int32_t attack = 100, defensive = 100; // both physical and magic
    float crit = 0.2f, tenacity = 0;
    bool armored = false;
    int32_t hitRecover = 100; // poise: blows reduce it, and don't interrupt the fighter until it is 0
    int32_t hitRecoverAttack = 50;
    float hitRecoverTime = -1; // seconds until lost poise is restored; if negative, it is restored after the stun
    int32_t maxGaugePoints = 0, maxRagePoint = 100;
    float rageRecover = -4; // change per second
    float rageOnHurt = 0;

    // Animation and input

    float executionTiming = 0.3f; // seconds for which a pressed button is remembered
    int32_t possibleAirMoves = 1;
    float blendingTime = 0.1f, landingMinDistanceFromAir = 0.3f;
    bool applyRootMotion = false;
    bool canUseInGameEvent = true, canUseSlowMotionEffect = true, canUseAlterSceneBackGround = true, canUseCinematicOptions = true;
    bool useHitRecoverBreakerEffect = false, overrideFalldownEffect = false;
    HitTypeOptions hitRecoverBreakerEffect, FallDownLowEffect, FallDownHightEffect;

    // State during a battle

    /// Sets the fighter that these values belong to.
    void Initialize(Ref<Battle::Character> owner) { character = owner; }
    /// Sets the fighter's data from the tables. With null, the values of this object are used.
    void InitCharacterData(Ptr<FightRoleVo> record);
    /// Restores full life, poise, energy and rage.
    void ResetData();
    /// Changes the stance. Each stance has its own cooldowns and stored uses of moves.
    void currentCombatStance(Enums::CombatStances stance) { currentCombatStance_ = stance; }
    Enums::CombatStances currentCombatStance() const { return currentCombatStance_; }

    float LifePoints() const;
    void LifePoints(float value);
    /// Life points including those of shields.
    float currentLifePoints() const;
    /// Sets the life points including shields. A loss is first subtracted from the shields. Negative values count as 0.
    void currentLifePoints(float value);
    /// Life points without those of shields.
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
    /// The totals of the fighter's buffs. Without a fighter, totals that change nothing.
    const Buff::BuffValues& Buffs() const;

    /// Returns the maximum energy without buffs.
    float GaugePointOrig() const;
    /// Returns the maximum energy, including buffs.
    float GaugePoints() const;
    /// Sets the maximum energy without buffs.
    void GaugePointOrig(float value);
    float currentGaugePoints() const;
    void currentGaugePoints(float value);

    float HitRecover() const;
    /// Sets the maximum poise.
    void HitRecover(float value);
    float HitRecoverTime() const;
    /// The remaining poise; 0 while it is broken.
    float currentHitRecover();
    /// Sets the remaining poise. If it breaks, the time until it is restored begins.
    void currentHitRecover(float value);

    float currentWalkForwardSpeed() const;
    float currentRunForwardSpeed() const;
    float currentDashForwardSpeed() const;
    float currentRunToDashTime() const;
    float currentRotateSpeed() const;
    int32_t lv() const;
    std::string CurrentCharacterName() const;

    // Energy with the changes of all buffs: the cost of a move, and the gain when the fighter hits, is struck, or kills.
    int32_t GetMoveGaugeUsage(int32_t gauge) const;
    int32_t GetMoveGaugeHit(int32_t gauge) const;
    int32_t GetMoveGaugeHurt(int32_t gauge) const;
    int32_t GetMoveGaugeKill(int32_t gauge) const;

    // Cooldowns and stored uses of moves, in seconds of physics steps. For unknown moves, the functions return `Never`.

    static constexpr float Never = -86400; // a day ago, so that every cooldown is over
    float GetCD(const std::string& moveName) { return GetCD(moveName, moveName); }
    /// Returns the cooldown of a move in seconds, with the changes of all buffs, or `Never` for an unknown move.
    float GetCD(const std::string& fullName, const std::string& moveName);
    /// The remaining cooldown; -1 for an unknown move.
    float GetLaveCD(const std::string& moveName) { return GetLaveCD(moveName, GetCD(moveName)); }
    float GetLaveCD(const std::string& moveName, float cd);
    /// The maximum number of stored uses; -1 means no limit.
    int32_t GetMoveTimes(const std::string& moveName);
    /// Returns the seconds after which one more use of the move is stored.
    float GetMoveTimesCD(const std::string& moveName);
    /// Returns how many uses of the move are stored now; 1 if there is no limit.
    int32_t GetCurrentMoveTimes(const std::string& moveName);
    /// Returns the seconds until the next use is stored, or 0 if there are already as many as possible.
    float GetCurrentMoveTimesCD(const std::string& moveName);
    /// Starts the cooldown of a move and takes one of its stored uses. Returns the present time.
    double UseMove(const std::string& moveName);
    /// Resets all cooldowns and stored uses, as at the beginning of a new life.
    void ForgetUsedMoves();
    /// The time at which the move was used last.
    double MoveUsedTime(const std::string& moveName);
    /// Counts the move in the fighter's statistics, `characterBattleData`.
    void CollectSkillData(const MoveInfo* move);

    Ref<Battle::Character> character;
    Ptr<FightRoleVo> fightRoleVo; // the fighter's data from the tables; null if there is none
    Ptr<CharacterBattleData> characterBattleData;
    float currentRagePoint = 0, currentHitRecoverAttack = 0;
    float movementScale = 1, rotateScale = 1;
    double lastHitRecoverTime = -1; // time at which the poise was broken
    float lastDamageValue = 0;
    float currentAttack = 0, currentDefensive = 0, currentPen = 0; // used if fightRoleVo is null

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

/// All definitions `fighter NAME ...` of the content texts.
extern text::Records<CharacterInfo> fighters;

}
