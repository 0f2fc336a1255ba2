#include "battle/actors/items/pickups.h"

#include "battle/buffs/buffcontroller.h"
#include "battle/buffs/kinds/itembuffs.h"
#include "battle/fighter/player.h"
#include "platform/world.h"
#include "presentation/effects/effectmanager.h"

DESCRIBE(M::Battle::Item::ItemSpawn)
DESCRIBE(M::Battle::Item::BaseItem, itemSpawns, randomSpawn, refreshTime, startIsValid, type, value, duration, effect)
DESCRIBE(M::Battle::Item::BunsItem)
DESCRIBE(M::Battle::Item::ShieldItem)
DESCRIBE(M::Battle::Item::WeaponItem)
DESCRIBE(M::Battle::Item::EffectArea, type, exitValueType, value, spacing, duration, exitValue, exitSpacing, exitDuration,
    triggerBuffOnEnter, enterEffect, updateEffect, exitEffect, hitEffect)
DESCRIBE(M::Battle::Item::BurningItem)
DESCRIBE(M::Battle::Item::GaugeItem)
DESCRIBE(M::Battle::Item::SceneMoveSpeedItem)

namespace M::Battle::Item {

namespace {

Player* LivingHero(BaseClass::StageObject& who)
{
    auto* hero = dynamic_cast<Player*>(&who);
    return hero && hero->Tag() == BaseClass::StageObjectTag::Player && hero->buff && !hero->IsDied() ? hero : nullptr;
}

}

// What lies there

void BaseItem::OnStart()
{
    lastTime_ = world.clock.Now();
    if (startIsValid)
        Appear();
    else
        Shown(false);
}

void BaseItem::OnFrame()
{
    if (!isShown_ && world.clock.Now() - lastTime_ >= refreshTime)
        Appear();
}

void BaseItem::Appear()
{
    std::vector<Ref<ItemSpawn>> free;
    std::ranges::copy_if(itemSpawns, std::back_inserter(free), [](const Ref<ItemSpawn>& place) { return place && place->IsEmpty(); });
    if (!free.empty()) {
        currentSpawn_ = free[randomSpawn ? world.random.Below(free.size()) : 0];
        currentSpawn_->item = object;
        transform->WorldPosition(currentSpawn_->transform->WorldPosition());
        transform->rotation = currentSpawn_->transform->rotation;
    }
    Shown(true);
}

/// The object itself stays, or it would never come back.
void BaseItem::Shown(bool isShown)
{
    isShown_ = isShown;
    for (size_t i = 0; i < transform->ChildCount(); ++i)
        transform->Child(i)->Active(isShown);
}

void BaseItem::OnEnter(BaseClass::StageObject& who)
{
    Player* hero = isShown_ ? LivingHero(who) : nullptr;
    if (!hero)
        return;
    lastTime_ = world.clock.Now();
    const Ptr<Buff::BaseBuff> buff = MakeBuff();
    buff->value = float(value);
    buff->valueType = type;
    buff->duration = duration;
    buff->sourceType = Source();
    hero->buff->AddBuff(buff, -1);
    if (!effect.empty() && Effect::EffectManager::IsValid())
        Effect::EffectManager::I()->Create(effect, { .at = hero->transform->WorldPosition() });
    if (currentSpawn_)
        currentSpawn_->item = nullptr;
    currentSpawn_ = nullptr;
    if (refreshTime < 1)
        object->Destroy();
    else
        Shown(false);
}

Ptr<Buff::BaseBuff> BunsItem::MakeBuff() const { return New<Buff::HPBuff>(); }
Ptr<Buff::BaseBuff> ShieldItem::MakeBuff() const { return New<Buff::DefBuff>(); }
Ptr<Buff::BaseBuff> WeaponItem::MakeBuff() const { return New<Buff::AtkBuff>(); }

// What they stand on

void EffectArea::OnEnter(BaseClass::StageObject& who)
{
    Player* hero = LivingHero(who);
    if (!hero)
        return;
    const Ptr<Buff::BaseBuff> held = FindBuff(*hero);
    const Ptr<Buff::BaseBuff> buff = held ? held : MakeBuff();
    buff->value = value;
    buff->valueType = type;
    buff->spacing = spacing;
    ++buff->refTimes;
    if (held)
        return held->SetDuration(duration, false);
    buff->duration = duration;
    buff->sourceType = Source();
    buff->isTriggerBuffOnEnter = triggerBuffOnEnter;
    buff->enterEffect = enterEffect;
    buff->updateEffect = updateEffect;
    buff->exitEffect = exitEffect;
    buff->hitEffect = hitEffect;
    hero->buff->AddBuff(buff, BuffId());
}

void EffectArea::OnLeave(BaseClass::StageObject& who)
{
    auto* hero = dynamic_cast<Player*>(&who);
    const Ptr<Buff::BaseBuff> buff = hero && hero->buff ? FindBuff(*hero) : nullptr;
    if (buff && --buff->refTimes <= 0)
        Fade(*buff);
}

void EffectArea::Fade(Buff::BaseBuff& buff) const
{
    buff.SetDuration(exitDuration, true);
    buff.value = exitValue;
    buff.valueType = exitValueType;
    buff.spacing = exitSpacing;
}

Ptr<Buff::BaseBuff> BurningItem::FindBuff(const Player& hero) const { return hero.buff->FindBuff<Buff::HPAdvancedBuff>(BuffId()); }
Ptr<Buff::BaseBuff> BurningItem::MakeBuff() const { return New<Buff::HPAdvancedBuff>(); }
Ptr<Buff::BaseBuff> GaugeItem::FindBuff(const Player& hero) const { return hero.buff->FindBuff<Buff::GaugeAdvancedBuff>(BuffId()); }
Ptr<Buff::BaseBuff> GaugeItem::MakeBuff() const { return New<Buff::GaugeAdvancedBuff>(); }
Ptr<Buff::BaseBuff> SceneMoveSpeedItem::FindBuff(const Player& hero) const { return hero.buff->FindBuff<Buff::SceneMoveSpeedBuff>(); }
Ptr<Buff::BaseBuff> SceneMoveSpeedItem::MakeBuff() const { return New<Buff::SceneMoveSpeedBuff>(); }

}
