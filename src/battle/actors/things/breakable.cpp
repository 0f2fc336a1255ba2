/*
 * Wears a thing down blow by blow until it breaks. GetHit passes each accepted blow to Wear, whose
 * result becomes the died state, and then either shakes the thing or calls OnBroken and
 * ShowBroken. ShowBroken starts the routine that waits for the end of the breaking and destroys
 * the object or calls OnRemains. Derived classes change the effects, the breaking and the remains
 * through the virtual methods.
 */
#include "battle/actors/things/breakable.h"

#include "battle/actors/hits/hitboxesscript.h"
#include "battle/actors/hits/hiteffects.h"
#include "battle/actors/hits/hitrecords.h"
#include "battle/fighter/character.h"
#include "battle/fighter/ostrel.h"
#include "platform/motion/animator.h"
#include "platform/stage/prop.h"
#include "platform/world.h"
#include "presentation/effects/effectmanager.h"

DESCRIBE(M::Battle::Breakable, damageType, lifePoints, damagePercentage, damagePoints, times, canBreak, hitRadius, hitHeight, diedEffect,
    autoDestroy, stateIdle, stateHit, stateDied, stateInactive)

namespace M::Battle {

/// Creates a hit box if the template has none, and restores the object's full life.
void Breakable::OnStart()
{
    BattleStageObject::OnStart();
    hitBoxesScript = object->Find<HitBoxesScript>();
    // hitRadius, hitHeight and canBreak are read only for the box made here. Hit boxes from the
    // template keep their own settings.
    if (!hitBoxesScript) {
        hitBoxesScript = object->Add<HitBoxesScript>();
        HitBox& box = hitBoxesScript->hitBoxes.emplace_back();
        box.bodyPart = Enums::BodyPart::root;
        box.radius = hitRadius;
        box.offSet = { 0, hitHeight, 0 };
        if (!canBreak)
            box.collisionType = Enums::CollisionType::noCollider; // attacks don't find a part without a collider
    }
    hitBoxesScript->CreateHitBox(*this);
    Restore();
    if (!isActivated())
        Play(stateInactive);
}

glm::vec3 Breakable::GetPosition(Enums::BodyPart part) const
{
    return hitBoxesScript ? hitBoxesScript->GetPosition(part) : BattleStageObject::GetPosition(part);
}

// Refills both the life points and the count of blows, as damageType decides which of them is
// used. The died state isn't cleared, so callers have to test it themselves.
void Breakable::Restore()
{
    currentLifePoints = lifePoints;
    currentTimes = times;
    if (isActivated())
        Play(stateIdle);
}

bool Breakable::Wear(const Hit& hit)
{
    // The least damage of a blow, so that very small settings still wear the object down. It
    // doesn't apply to Times, which counts blows: with times = 3 the counter goes 2, 1, 0 and the
    // third blow breaks the object.
    const float least = Ostrel::config->comboOptions.minDamage;
    switch (damageType) {
    case ThingDamage::Times: return --currentTimes <= 0;
    case ThingDamage::Points:
        damagePoints = std::max(damagePoints, least);
        currentLifePoints -= damagePoints;
        break;
    // The percentage refers to the full life, not to what is left: 0.3 of 100 points takes 0.3
    // points per blow, unless the minimum is higher.
    case ThingDamage::Percentage: currentLifePoints -= std::max(lifePoints * damagePercentage / 100, least); break;
    case ThingDamage::FromAttack: currentLifePoints -= std::max(hit.currentDamageOnHit, least); break;
    }
    return currentLifePoints <= 0;
}

/// Takes a blow: subtracts its damage, shows its effects, and breaks the object if no life is left.
void Breakable::GetHit(Ref<StageObject> from, const HitData& data)
{
    const Ref<Character> attacker = dynamic_cast<Character*>(from.Get());
    if (IsDied() || !attacker || !data.hit)
        return;
    IsDied(Wear(*data.hit));
    const HitTypeOptions& effects = EffectsOf(*data.hit);
    BattleUtility::CreateHitEffect(*attacker, *this, *data.hit, data.points, effects, /*isOwnPlace=*/true);
    BattleUtility::PlayHitEffectSound(*this, effects);
    if (!IsDied())
        return Shake();
    // hasDied_ is never reset, so an object breaks visibly only once, even if its died state is
    // cleared later.
    if (std::exchange(hasDied_, true))
        return;
    OnBroken();
    ShowBroken();
}

void Breakable::ShowBroken()
{
    Play(stateDied);
    Start(CheckDiedEnd());
}

const HitTypeOptions& Breakable::EffectsOf(const Hit& hit) const
{
    return hit.overrideHitEffects ? hit.hitEffects : Ostrel::config->hitOptions.mediumHit;
}

void Breakable::Play(const std::string& state)
{
    if (const Ref<motion::Animator> animator = object->Find<motion::Animator>(); animator && animator->Has(state))
        animator->Play(state);
}

/// Shows that the object was struck but hasn't broken.
void Breakable::Shake()
{
    Play(stateHit);
    const Ref<stage::Prop> prop = object->Find<stage::Prop>();
    if (!prop)
        return;
    prop->flash = 0.7f;
    world.tweens.To(*prop, &stage::Prop::flash, 0, 0.2);
}

/// Waits until the breaking animation is over or the thing has faded out, and then removes it or leaves its remains.
Routine Breakable::CheckDiedEnd()
{
    co_await NextFrame();
    // An animator with a died state takes precedence. A prop fades only if it will be destroyed,
    // because remains must stay visible. With neither, the routine goes on after one frame.
    if (const Ref<motion::Animator> animator = object->Find<motion::Animator>(); animator && animator->Has(stateDied))
        co_await animator->Over();
    else if (const Ref<stage::Prop> prop = object->Find<stage::Prop>(); prop && autoDestroy)
        co_await world.tweens.To(*prop, &stage::Prop::solid, 0, 0.25);
    if (!diedEffect.empty() && Effect::EffectManager::IsValid())
        Effect::EffectManager::I()->Create(diedEffect, { .at = transform->WorldPosition() });
    if (autoDestroy)
        object->Destroy();
    else
        OnRemains();
}

}
