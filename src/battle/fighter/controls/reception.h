#pragma once

#include "battle/actors/hits/damage.h"
#include "battle/fighter/controls/controlsscript.h"
#include "battle/fighter/moves/movesetscript.h"

namespace M {

/// Applies one hit to a fighter: damage, reaction and stun. The virtual functions are overridden for buildings (hits/building.cpp).
class Reception {
public:
    Reception(ControlsScript& fighter, Battle::BattleStageObject& attacker, const HitData& data);
    virtual ~Reception() = default;
    /// Applies the hit, unless the fighter is invincible or a counter prevents that.
    void Take();

protected:
    static constexpr float forever = 9999, instant = 0.001f; // seconds of stun; dead fighters are stunned forever

    virtual bool IsInvincible() const { return fighter_.isInvincable(); }
    /// Replaces the damage values of the move by those of the skill in the tables.
    virtual void TakeSkillDamage();
    /// Applies a hit by an opponent. Hits that help a friend are handled elsewhere.
    virtual void Hurt();
    /// Calculates the damage, and whether the hit is critical or misses.
    virtual Battle::DamageResult Calculate();
    /// Whether armour protects the fighter from being interrupted by this kind of damage. Buffs can give armour, and some kinds of fighters
    /// always have it.
    bool WearsArmour() const;
    /// Like WearsArmour, but depending on the rules also true while the fighter lies or stands up.
    virtual bool IsArmoured() const;
    /// Whether that armour prevents the hit from ending the fighter's move.
    virtual bool ArmourHolds() const { return isArmoured_; }
    /// Shows the effect of the hit, with its sound and the camera's shake. With true, the hit's own setting for the position is used.
    virtual void ShowEffect(bool isWhereHitSays);
    /// Whether the hit belongs to a skill. Every hit of a skill increases the attacker's combo; of other moves only the first one does.
    virtual bool IsOfSkill() const;
    /// Gives the attacker energy and rage for killing the fighter.
    virtual void Reward();
    /// Counts the hit in the battle's statistics.
    virtual void CountHurt();
    virtual void CountCrumple();
    virtual void React();
    virtual void Push(const glm::vec3& force, bool stopsXZ, bool stopsY);

    // Parts of the reaction

    /// Chooses the clip for this type of hit, and whether the fighter falls down or flies up.
    void ChooseReaction();
    /// Starts the stun and returns its length in seconds.
    float Stun();
    /// Whether the fighter is thrown into the air, because it has crumpled too often in a row.
    bool IsThrown() const;
    /// The move of dying on the ground. Null if the fighter is alive or has no such move.
    const BasicMoveInfo* StandingDeath() const;
    bool RecoversAtOnce() const;
    const BasicMoveInfo& ChooseFlight();
    void Stagger(const BasicMoveInfo* death, float push, float stun);
    /// Plays the animation of the reaction. A `speed` above 0 replaces the animation's own speed or, with `isShare`, is a multiple of
    /// it.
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
    const BasicMoveInfo* move_ = nullptr; // the move that shows the reaction
    bool isKnockedDown_ = false, isSentUp_ = false;
    bool isArmoured_ = false; // true: the hit doesn't interrupt the fighter
    bool isCrit_ = false, isImmune_ = false;
    float damageFactor_ = 1, stunFactor_ = 1;
    Ptr<MoveInfo> running_; // the fighter's move when it was hit

private:
    /// Enables the counter moves that this hit allows. Returns true if they also prevent its impact.
    bool IsCountered();
    void PullToAttacker();
    void AddBuffs();
    /// Notifies the buffs of both fighters, which may change the values for this hit.
    void TellBuffsBefore();
    void Miss(float damage);
    /// Reduces the fighter's poise and shows the effect of the hit. Returns whether any poise is left; then the hit doesn't interrupt the
    /// fighter.
    bool TakePoise(const Battle::DamageResult& result, bool hadPoise);
    void Jolt();
    void CountCombo(float damage);
    /// Subtracts the damage from the fighter's life. `before` is its life before the hit. Returns how much it has lost. Also handles
    /// life stealing and rewards for the kill.
    float TakeLife(float damage, float before);
    /// Tests whether armour absorbs the hit. If not, and if no poise is left, the hit may end the fighter's move, and do more damage as
    /// a counter hit.
    void TestArmour(bool isPoised);
    /// Returns the damage, reduced by the length of the combo.
    float Deteriorated(float damage) const;
    void Score();
    void ShowNumber(float damage, float lost);
    glm::vec3 HeadOrHit() const;

    void Call(const BasicMoveInfo& move, std::string_view missing);
    float StunSeconds();
    /// Calculates the upward force `push`, which decreases during a combo. Returns whether the fighter leaves the ground.
    bool Rise(float& push, bool isThrown);
    void Fly(float push, float stun);
    void Push(float up);
    float Length() const;
};

}
