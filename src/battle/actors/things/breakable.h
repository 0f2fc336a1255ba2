#pragma once

#include "battle/actors/battlestageobject.h"

namespace M {
struct HitTypeOptions;
}

namespace M::Battle {

/// How blows wear a thing down: each takes some points, a share, one of so many, or what the attacker deals.
enum class ThingDamage : int32_t { Points, Percentage, Times, FromAttack };

/// A thing of a stage that fighters can break, such as a crate or a trap. Only fighters can.
///
/// Its object has hit boxes, and shows what happens by an animator, or by a prop that shakes and sinks.
class Breakable : public BattleStageObject {
public:
    Ref<HitBoxesScript> HitBoxes() const override { return hitBoxesScript; }
    /// Of the part that is struck; Vector3Null for a part that it doesn't have, so that no rope holds there.
    glm::vec3 GetPosition(Enums::BodyPart part) const override;
    bool ValidateHit(const Hit&) override { return !IsDied(); }
    void GetHit(Ref<StageObject> from, const HitData& data) override;
    float LifePoints() const override { return lifePoints; }
    void LifePoints(float value) override { lifePoints = value; }
    float CurrentLifePoints() const override { return currentLifePoints; }
    void CurrentLifePoints(float value) override { currentLifePoints = value; }

    // From the template

    ThingDamage damageType = ThingDamage::Points;
    float lifePoints = 100, damagePercentage = 0.3f, damagePoints = 10; // 0.3 is 0.3 percent
    int32_t times = 1;
    bool canBreak = true; // otherwise it can't be struck at all
    float hitRadius = 0.6f, hitHeight = 0.6f; // where it can be struck, if it has no hit boxes of its own
    std::string diedEffect; // the template of an effect
    bool autoDestroy = true;
    std::string stateIdle = "Idle", stateHit = "Hit", stateDied = "Died", stateInactive = "Inactivated";

    float currentLifePoints = 0;
    int32_t currentTimes = 0;

protected:
    void OnStart() override;
    /// Makes the object whole again.
    void Restore();
    /// The effects of a blow at it.
    virtual const HitTypeOptions& EffectsOf(const Hit& hit) const;
    /// Called when the object breaks.
    virtual void OnBroken() { }
    /// It breaks before everybody's eyes, and goes.
    virtual void ShowBroken();
    /// Called when the object has broken and its remains stay.
    virtual void OnRemains() { }
    void Play(const std::string& state);

    Ref<HitBoxesScript> hitBoxesScript;

private:
    /// Returns whether this blow breaks it.
    bool Wear(const Hit& hit);
    void Shake();
    Routine CheckDiedEnd();

    bool hasDied_ = false;
};

}
