#pragma once

#include "battle/actors/hits/damage.h"
#include "battle/fighter/controlsscript.h"
#include "battle/fighter/moves/movesetscript.h"

namespace M {

/// What one blow does to a fighter: the damage, the way it staggers or flies, and how long it is stunned.
class Reception {
public:
    /// Buildings take blows, but are never moved by them.
    Reception(ControlsScript& fighter, Battle::BattleStageObject& attacker, const HitData& data, bool isBuilding);
    void Take();

private:
    /// True when a move was waiting for just this blow, and the blow does nothing more.
    bool IsCountered();
    void PullToAttacker();
    void AddBuffs();
    void TakeSkillDamage();
    void Hurt();
    /// Buffs of both sides may change the blow before it counts.
    void TellBuffsBefore();
    /// Finds out whether the blow is critical, and what it takes.
    Battle::DamageResult Calculate();
    void Miss(float damage);
    /// As long as some poise is left, no blow stops the fighter. Returns whether there is, and shows how the blow landed.
    bool TakePoise(const Battle::DamageResult& result, bool hadPoise);
    void CountCombo(float damage);
    /// Returns how much life was lost since it was `before`.
    float TakeLife(float damage, float before);
    /// Whether the blow gets through its armour. A running move may end of it.
    void TestArmour(bool isPoised);
    float Deteriorated(float damage, bool isImmune) const;
    void Score(float damage, float lost);
    glm::vec3 HeadOrHit() const;

    void ChooseReaction();
    void Call(const BasicMoveInfo& move, std::string_view missing);
    void React();
    float StunSeconds();
    /// How hard the blow throws it up, after what long combos take off. True when it leaves the ground.
    bool Rise(float& push, bool isThrown);
    void Fly(float push, float stun);
    void Stagger(const BasicMoveInfo* death, float push, float stun);
    void Push(float up) const;
    /// Its clip for the blow's strength, at that speed; 0 is the clip's own.
    void Play(const BasicMoveInfo& move, float speed = 0, bool isShare = false) const;
    float Length() const;

    ControlsScript& fighter_;
    Battle::Character& character_;
    Battle::BattleStageObject& attacker_;
    CharacterInfo& info_;
    const HitData& data_;
    Hit& hit_;
    const BasicMoves& basic_;
    const bool isBuilding_, wasDead_;

    const HitTypeOptions* options_;
    const BasicMoveInfo* move_ = nullptr; // the reaction
    bool isKnockedDown_ = false, isSentUp_ = false;
    bool isArmoured_ = false; // the blow doesn't stop it
    bool isCrit_ = false, isImmune_ = false;
    float damageFactor_ = 1, stunFactor_ = 1;
    Ptr<MoveInfo> running_; // what the fighter was doing
};

}
