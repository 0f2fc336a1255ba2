#pragma once

#include "battle/actors/battlestageobject.h"

namespace M {
struct HitTypeOptions;
}

namespace M::Battle {

/// How much a blow damages an object: fixed points, a percentage of its life, one of a number of blows, or the damage of the attack.
enum class ThingDamage : int32_t { Points, Percentage, Times, FromAttack };

/// An object of a stage that fighters can break, such as a crate or a trap. Blows of other objects do nothing. Its game object has hit
/// boxes, and an animator or a prop that shows damage and destruction.
class Breakable : public BattleStageObject {
public:
    Ref<HitBoxesScript> HitBoxes() const override { return hitBoxesScript; }
    /// Returns the position of the part that is struck, or Vector3Null if the object hasn't got that part. Hooks then can't attach to it.
    glm::vec3 GetPosition(Enums::BodyPart part) const override;
    bool ValidateHit(const Hit&) override { return !IsDied(); }
    void GetHit(Ref<StageObject> from, const HitData& data) override;
    float LifePoints() const override { return lifePoints; }
    void LifePoints(float value) override { lifePoints = value; }
    float CurrentLifePoints() const override { return currentLifePoints; }
    void CurrentLifePoints(float value) override { currentLifePoints = value; }

    // Set by the template

    ThingDamage damageType = ThingDamage::Points;
    float lifePoints = 100, damagePercentage = 0.3f, damagePoints = 10; // damagePercentage: 0.3 means 0.3 %
    int32_t times = 1;
    bool canBreak = true; // false: the object can't be struck at all
    float hitRadius = 0.6f, hitHeight = 0.6f; // radius and height of the hit box that is created if the template has none
    std::string diedEffect; // template of the effect that shows when it breaks
    bool autoDestroy = true;
    std::string stateIdle = "Idle", stateHit = "Hit", stateDied = "Died", stateInactive = "Inactivated";

    float currentLifePoints = 0;
    int32_t currentTimes = 0;

protected:
    void OnStart() override;
    /// Restores full life.
    void Restore();
    /// The effects that a blow shows on this object.
    virtual const HitTypeOptions& EffectsOf(const Hit& hit) const;
    /// Called when the object breaks.
    virtual void OnBroken() { }
    /// Plays the animation of breaking, then destroys the object or leaves its remains.
    virtual void ShowBroken();
    /// Called when the object has broken and isn't destroyed.
    virtual void OnRemains() { }
    void Play(const std::string& state);

    Ref<HitBoxesScript> hitBoxesScript;

private:
    /// Subtracts the damage of a blow. Returns whether the object breaks.
    bool Wear(const Hit& hit);
    void Shake();
    Routine CheckDiedEnd();

    bool hasDied_ = false;
};

}
