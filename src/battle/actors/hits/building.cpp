#include "battle/actors/hits/building.h"

#include "battle/fighter/controls/reception.h"
#include "battle/fighter/character.h"
#include "battle/fighter/moves/anmorphcontrol.h"
#include "battle/fighter/moves/movesetscript.h"
#include "battle/fighter/ostrel.h"

DESCRIBE(M::ControlsScriptBuilding)

using M::Battle::BattleStageObject;

namespace M {

namespace {

/// How a building takes a blow: it is never invincible and can fall, but no blow moves it. Armour only keeps it from playing reactions.
class BuildingReception : public Reception {
public:
    using Reception::Reception;

private:
    bool IsInvincible() const override { return false; }
    void TakeSkillDamage() override { }
    void Hurt() override
    {
        ChooseReaction(); // chosen in any case, even if the building then shows no reaction
        Reception::Hurt();
    }
    Battle::DamageResult Calculate() override
    {
        const Battle::DamageResult result = Reception::Calculate();
        isImmune_ = false; // so that even an immune building takes the minimum damage that the battle's rules define
        return result;
    }
    bool IsArmoured() const override { return WearsArmour(); }
    bool ArmourHolds() const override { return false; }
    void ShowEffect(bool) override { Reception::ShowEffect(/*isWhereHitSays=*/true); }
    bool IsOfSkill() const override { return hit_.currentMoveInfo && hit_.currentMoveInfo->moveName.starts_with("Skill"); }
    void Reward() override;
    void CountHurt() override { }
    void CountCrumple() override { ++fighter_.consecutiveCrumple; }
    void React() override;
    void Push(const glm::vec3&, bool, bool) override { }
};

/// Gives the attacker energy even if its move is over, as with shots and traps. Rage comes only during a move.
void BuildingReception::Reward()
{
    if (const MoveInfo* move = hit_.currentMoveInfo) {
        attacker_.AddGauge(float(attacker_.GetMoveGaugeKill(move->gaugeGainOnKill)));
        if (const Ptr<MoveInfo> now = attacker_.currentMove())
            attacker_.AddRage(float(now->rageOnKill));
    }
}

/// Chooses the animation with which the building reacts to a hit, and how long it is stunned.
void BuildingReception::React()
{
    float stun = Stun();
    const bool isThrown = IsThrown(), isLaunched = isThrown || isSentUp_;
    const BasicMoveInfo* death = isThrown || isKnockedDown_ ? nullptr : StandingDeath();
    if (fighter_.isDead) {
        fighter_.BeginDeath(attacker_, wasDead_);
        stun = forever;
    }
    if (isLaunched && RecoversAtOnce())
        stun = instant;
    if (death || !isLaunched)
        return Stagger(death, 0, stun);
    fighter_.stunTime1 = std::max(fighter_.stunTime1, stun);
    Play(ChooseFlight()); // plays the reaction without moving the building or ending its current move
}

}

void ControlsScriptBuilding::GetHit(Ref<BaseClass::StageObject> from, const HitData& data)
{
    if (auto* attacker = dynamic_cast<BattleStageObject*>(from.Get()); attacker && data.hit)
        BuildingReception(*this, *attacker, data).Take();
}

/// Reports the building's death, waits until its animation is over, and then reports its destruction.
Routine ControlsScriptBuilding::DiedDestory(Ref<BattleStageObject> killer, bool wasDead)
{
    bool isDied = character->IsDied();
    character->buff->BeforeDiedUpdate(*character, isDied);
    if (isDied && !wasDead) {
        Ostrel::FireOnCharacterDied(character, killer);
        character->DespawnAI();
    }
    co_await Seconds(0.2); // by then, the animation of the last blow has begun
    co_await Until([this] {
        const AnimationData* playing = MoveSet()->anmorphControl().GetCurrentAnimationData();
        return Physics()->IsGrounded() && (!playing || playing->normalizedTime >= 1);
    });
    co_await Seconds(0.1); // as long as the body of a fighter takes to fade
    character->buff->AfterDiedUpdate(*character);
    if (isDied)
        Ostrel::FireOnCharacterDestroy(*character);
}

}
