#pragma once

#include "battle/actors/hits/damage.h"
#include "battle/fighter/controls/controlsscript.h"
#include "battle/fighter/moves/movesetscript.h"

namespace M {

/// What one blow does to a fighter: the damage, the way it staggers or flies, and how long it is stunned. What is virtual differs for
/// buildings (building.cpp).
class Reception {
public:
    Reception(ControlsScript& fighter, Battle::BattleStageObject& attacker, const HitData& data);
    virtual ~Reception() = default;
    void Take();

protected:
    static constexpr float forever = 9999, instant = 0.001f; // seconds of stun. The dead don't recover

    virtual bool IsInvincible() const { return fighter_.isInvincable(); }
    /// Takes over what the tables say about the skill's damage. It goes before the values of the move.
    virtual void TakeSkillDamage();
    /// Everything that a blow does unless it comes from a helping friend.
    virtual void Hurt();
    /// Finds out whether the blow is critical, and its damage.
    virtual Battle::DamageResult Calculate();
    /// Whether a buff or the fighter's kind protects it from being stopped by this kind of damage.
    bool WearsArmour() const;
    /// The same, or it is protected because it lies or stands up.
    virtual bool IsArmoured() const;
    /// Whether armour that is worn also keeps the fighter's move from being broken off.
    virtual bool ArmourHolds() const { return isArmoured_; }
    /// Shows the effect where the hit says, or else where the effect's own options say.
    virtual void ShowEffect(bool isWhereHitSays);
    /// Whether the blow belongs to a skill. Each blow of a skill raises the attacker's combo, otherwise only the first one of a move.
    virtual bool IsOfSkill() const;
    /// Gives the attacker energy and rage for the kill.
    virtual void Reward();
    /// Tells the battle's statistics.
    virtual void CountHurt();
    virtual void CountCrumple();
    virtual void React();
    virtual void Push(const glm::vec3& force, bool stopsXZ, bool stopsY);

    // Steps of a reaction

    /// Chooses the clip by the kind of the blow, and whether it knocks the fighter down or sends it up.
    void ChooseReaction();
    /// Begins the stun and returns its seconds.
    float Stun();
    /// After too many crumples in a row the fighter is thrown into the air.
    bool IsThrown() const;
    /// The clip of a death on the ground, or null if the fighter lives or has none.
    const BasicMoveInfo* StandingDeath() const;
    bool RecoversAtOnce() const;
    const BasicMoveInfo& ChooseFlight();
    void Stagger(const BasicMoveInfo* death, float push, float stun);
    /// Plays the clip for the blow's strength. With a speed of 0 the clip has its own.
    void Play(const BasicMoveInfo& move, float speed = 0, bool isShare = false) const;

    ControlsScript& fighter_;
    Battle::Character& character_;
    Battle::BattleStageObject& attacker_;
    CharacterInfo& info_;
    const HitData& data_;
    Hit& hit_;
    const BasicMoves& basic_;
    const bool wasDead_;

    const HitTypeOptions* options_;
    const BasicMoveInfo* move_ = nullptr; // the reaction
    bool isKnockedDown_ = false, isSentUp_ = false;
    bool isArmoured_ = false; // the blow doesn't stop it
    bool isCrit_ = false, isImmune_ = false;
    float damageFactor_ = 1, stunFactor_ = 1;
    Ptr<MoveInfo> running_; // what the fighter was doing

private:
    /// Returns whether the fighter's move was waiting for just this blow, which then does nothing more.
    bool IsCountered();
    void PullToAttacker();
    void AddBuffs();
    /// Buffs of both sides may change the blow before it counts.
    void TellBuffsBefore();
    void Miss(float damage);
    /// As long as some poise is left, no blow stops the fighter. Returns whether there is, and shows how the blow landed.
    bool TakePoise(const Battle::DamageResult& result, bool hadPoise);
    void CountCombo(float damage);
    /// Returns how much life was lost since it was `before`.
    float TakeLife(float damage, float before);
    /// Finds out whether armour takes the blow. Otherwise it breaks off the running move.
    void TestArmour(bool isPoised);
    /// The damage after what long combos take off.
    float Deteriorated(float damage) const;
    void Score(float damage, float lost);
    glm::vec3 HeadOrHit() const;

    void Call(const BasicMoveInfo& move, std::string_view missing);
    float StunSeconds();
    /// How hard the blow throws it up, after what long combos take off. True when it leaves the ground.
    bool Rise(float& push, bool isThrown);
    void Fly(float push, float stun);
    void Push(float up);
    float Length() const;
};

}
