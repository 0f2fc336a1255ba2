#include "battle/actors/items/pickups.h"

#include "battle/buffs/buffcontroller.h"
#include "battle/actors/tagmanager.h"
#include "battle/actors/things/trap.h"
#include "battle/buffs/kinds/itembuffs.h"
#include "battle/fighter/player.h"
#include "battle/net/utility.h"
#include "platform/ui/templates.h"
#include "platform/world.h"
#include "presentation/effects/effectmanager.h"
#include "ui/framework/effects/effects.h"

DESCRIBE(M::Battle::Item::ItemSpawn)
DESCRIBE(M::Battle::Item::BaseItem, itemSpawns, randomSpawn, refreshTime, startIsValid)
DESCRIBE(M::Battle::Item::BuffItem, type, value, duration, effect, effectFollow, effectLifeTime)
DESCRIBE(M::Battle::Item::BunsItem)
DESCRIBE(M::Battle::Item::ShieldItem)
DESCRIBE(M::Battle::Item::WeaponItem)
DESCRIBE(M::Battle::Item::EffectArea, type, exitValueType, value, spacing, duration, exitValue, exitSpacing, exitDuration,
    triggerBuffOnEnter, enterEffect, updateEffect, exitEffect, hitEffect)
DESCRIBE(M::Battle::Item::BurningItem)
DESCRIBE(M::Battle::Item::GaugeItem)
DESCRIBE(M::Battle::Item::SceneMoveSpeedItem, effect, effectFollow, effectLifeTime)
DESCRIBE(M::Battle::Item::SkillItemTrigger, skillBuffItem, skillBuffItemLifeTime, followTrigger, useTriggerPosition, useTriggerRotation,
    triggerConditions, currentTrigger, targetType, ValuesStr)
DESCRIBE(M::Battle::Item::BaseSkillItem)
REMOTE(M::Battle::Item::BaseItem, RumqRPC_SetItemActive, Master, bool)

namespace M::Battle::Item {

namespace {

/// Heroes of all sides, but no enemies.
Player* LivingHero(BaseClass::StageObject& who)
{
    auto* hero = dynamic_cast<Player*>(&who);
    return hero && hero->buff && !hero->IsDied() ? hero : nullptr;
}

}

// What lies there. In a room its master decides.

void BaseItem::OnStart()
{
    if (!M_Utility::isNotNetGameOrIsServer())
        return;
    lastTime_ = world.clock.RealNow();
    if (startIsValid)
        Appear();
    else
        Shown(false);
}

void BaseItem::OnFrame()
{
    if (!isShown_ && world.clock.RealNow() - lastTime_ >= refreshTime && M_Utility::isNotNetGameOrIsServer())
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

void BaseItem::Shown(bool isShown)
{
    const Ref<RoomView> view = M_Utility::isNetGame ? object->Find<RoomView>() : nullptr;
    room::Everywhere(view.Get(), room::To(room::To::All).Buffered(), *this, &BaseItem::RumqRPC_SetItemActive, isShown);
}

/// The object itself stays, or it would never come back.
void BaseItem::RumqRPC_SetItemActive(bool value)
{
    isShown_ = value;
    for (size_t i = 0; i < transform->ChildCount(); ++i)
        transform->Child(i)->Active(value);
}

void BaseItem::OnEnter(BaseClass::StageObject& who)
{
    auto* taker = dynamic_cast<BattleStageObject*>(&who);
    if (!isShown_ || !taker || !M_Utility::isNotNetGameOrIsServer() || !IsFor(who))
        return;
    lastTime_ = world.clock.RealNow();
    Give(*taker);
    if (currentSpawn_)
        currentSpawn_->item = nullptr;
    currentSpawn_ = nullptr;
    if (refreshTime < 1)
        object->Destroy();
    else
        Shown(false);
}

void ItemEffect::Show(const Transform& item, const Transform& taker) const
{
    if (effect.empty() || !Effect::EffectManager::IsValid())
        return;
    const Transform& place = effectFollow ? taker : item;
    Effect::EffectManager::I()->Create(effect,
        { .at = place.WorldPosition(),
            .rotation = place.rotation,
            .parent = place.object->transform,
            .lifeTime = effectLifeTime > 0 ? effectLifeTime : -1,
            .isForAll = true });
}

bool BuffItem::IsFor(BaseClass::StageObject& who) const { return LivingHero(who); }

void BuffItem::Give(BattleStageObject& to)
{
    const Ptr<Buff::BaseBuff> buff = MakeBuff();
    buff->value = float(value);
    to.buff->PickedItemsUpdate(to, buff->value);
    buff->valueType = type;
    buff->duration = duration;
    buff->sourceType = Source();
    to.buff->AddBuff(buff, -1);
    ItemEffect { effect, effectFollow, effectLifeTime }.Show(*transform, *to.transform);
}

Ptr<Buff::BaseBuff> BunsItem::MakeBuff() const { return New<Buff::HPBuff>(); }
Ptr<Buff::BaseBuff> ShieldItem::MakeBuff() const { return New<Buff::DefBuff>(); }
Ptr<Buff::BaseBuff> WeaponItem::MakeBuff() const { return New<Buff::AtkBuff>(); }

// What they stand on

void EffectArea::OnEnter(BaseClass::StageObject& who)
{
    Player* hero = M_Utility::isNotNetGameOrIsServer() ? LivingHero(who) : nullptr;
    if (!hero)
        return;
    const Ptr<Buff::BaseBuff> held = FindBuff(*hero);
    const Ptr<Buff::BaseBuff> buff = held ? held : MakeBuff();
    buff->value = value;
    buff->valueType = type;
    buff->spacing = spacing;
    ++buff->refTimes;
    Entered(*hero);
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

void SceneMoveSpeedItem::Entered(Player& hero) const
{
    ItemEffect { effect, effectFollow, effectLifeTime }.Show(*transform, *hero.transform);
}

// Skills that lie there

namespace {

bool IsTarget(const BaseClass::StageObject& who, BaseClass::StageObjectTag of, BaseClass::GetTargetType type)
{
    const BaseClass::TagManager::Marks targets = BaseClass::TagManager::I()->GetTargets(of, type);
    return std::ranges::any_of(
        targets, [&who](const Ref<BaseClass::TagMark>& mark) { return mark->owner && mark->owner->Tag() == who.Tag(); });
}

Buff::BuffData ReadBuff(const std::string& text)
{
    Buff::BuffData data;
    if (text.empty())
        return data;
    const json::object read = json::parse(text).as_object();
    const auto take = [&read](const char* key, auto& to) {
        using Value = typename std::remove_reference_t<decltype(to)>::value_type;
        if (const json::value* value = read.if_contains(key))
            to = value->to_number<Value>();
    };
    if (const json::value* id = read.if_contains("id"))
        data.id = id->to_number<int32_t>();
    take("type2", data.type2);
    take("lv", data.lv);
    take("probability", data.probability);
    take("duration", data.duration);
    take("spacing", data.spacing);
    take("cd", data.cd);
    const auto parameters = New<Buff::Parameters>();
    if (const json::value* value = read.if_contains("value")) {
        for (const auto& [key, each] : value->as_object())
            (*parameters)[key] = each;
    }
    data.value = parameters;
    for (size_t i = 0; i < data.effects.size(); ++i) {
        if (const json::value* effect = read.if_contains(fmt::format("eff{}", i + 1)))
            data.effects[i] = effect->as_string();
    }
    return data;
}

}

const Buff::BuffData& SkillItemTrigger::Values()
{
    if (!values_)
        values_ = ReadBuff(ValuesStr);
    return *values_;
}

bool SkillItemTrigger::IsFor(BaseClass::StageObject& who) const
{
    return skillBuffItem.empty() ? IsTarget(who, currentTrigger, targetType)
                                 : std::ranges::find(triggerConditions, who.Tag()) != triggerConditions.end();
}

void SkillItemTrigger::Give(BattleStageObject& to)
{
    currentTrigger = to.Tag();
    if (skillBuffItem.empty()) {
        if (to.buff)
            to.buff->AddBuff(to.buff->CreateBuff(Buff::SourceType::Item, Values()), Values().id);
        return;
    }
    const Ref<GameObject> made = templates.Make(skillBuffItem, world);
    made->transform->WorldPosition((useTriggerPosition ? *to.transform : *transform).WorldPosition());
    made->transform->rotation = (useTriggerRotation ? *to.transform : *transform).rotation;
    made->transform->Parent(followTrigger ? to.object : object, Placement::KeepWorld);
    if (skillBuffItemLifeTime > 0)
        made->Add<DestroyScript>()->destroyTime = skillBuffItemLifeTime;
    if (const Ref<BaseSkillItem> item = made->Find<BaseSkillItem>())
        item->Init(currentTrigger, targetType, Values());
    if (const Ref<BaseTrap> trap = made->Find<BaseTrap>()) {
        trap->executeAttack = true;
        trap->stageObjectTag = currentTrigger;
    }
}

void BaseSkillItem::Init(BaseClass::StageObjectTag trigger, BaseClass::GetTargetType type, Buff::BuffData values)
{
    currentTrigger = trigger;
    targetType = type;
    values_ = std::move(values);
}

void BaseSkillItem::OnEnter(BaseClass::StageObject& who)
{
    auto* taker = dynamic_cast<BattleStageObject*>(&who);
    if (values_ && taker && taker->buff && M_Utility::isNotNetGameOrIsServer() && IsTarget(who, currentTrigger, targetType))
        taker->buff->AddBuff(taker->buff->CreateBuff(Buff::SourceType::Item, *values_), values_->id);
}

}
