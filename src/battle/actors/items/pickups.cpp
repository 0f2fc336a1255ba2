#include "battle/actors/items/pickups.h"

#include "battle/buffs/buffcontroller.h"
#include "battle/actors/tagmanager.h"
#include "battle/actors/things/trap.h"
#include "battle/buffs/kinds/itembuffs.h"
#include "battle/fighter/player.h"
#include "battle/net/templetpool.h"
#include "battle/net/utility.h"
#include "core/delayedactions.h"
#include "core/scene/extensions.h"
#include "presentation/effects/effectmanager.h"

DESCRIBE(M::Battle::Item::ItemSpawn)
DESCRIBE(M::Battle::Item::BaseItem, item, itemSpawns, randomSpawn, refreshTime, startIsValid)
DESCRIBE(M::Battle::Item::BuffItem, type, value, duration, effect, effectFollow, effectLifeTime)
DESCRIBE(M::Battle::Item::BunsItem)
DESCRIBE(M::Battle::Item::EnergyItem)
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
REMOTE(M::Battle::Item::BaseItem, RumqRPC_SetItemPlace, Master, glm::vec3, glm::quat)
REMOTE(M::Battle::Item::BaseItem, RumqRPC_RemoveItem, Master)
REMOTE(M::Battle::Item::SkillItemTrigger, RumqRPC_SetItemParent, Master, int32_t, int32_t)

namespace M::Battle::Item {

namespace {

/// Returns `who` as a living hero, or null. Heroes of all sides count, but no enemies.
Player* LivingHero(BaseClass::StageObject& who)
{
    auto* hero = dynamic_cast<Player*>(&who);
    return hero && hero->buff && !hero->IsDied() ? hero : nullptr;
}

}

// BaseItem: items that lie in the stage. In a room, the master decides when they appear.

/// Prepares the item. Only the machine that decides about it also lets it appear.
void BaseItem::OnStart()
{
    for (size_t i = 0; i < transform->ChildCount(); ++i)
        parts_.push_back(transform->Child(i));
    if (!M_Utility::isNotNetGameOrIsServer() || !ComesAndGoes())
        return;
    for (const Ref<ItemSpawn>& place : itemSpawns) {
        if (place) // the places are child objects of the item in templates, but must not move with it
            place->transform->Parent(transform->Parent(), Placement::KeepWorld);
    }
    lastTime_ = world.clock.RealNow();
    if (startIsValid)
        Appear();
    else
        Shown(false);
}

/// Lets the item appear again after its time, or removes it if it appears only once.
void BaseItem::OnFrame()
{
    if (isShown_ || !M_Utility::isNotNetGameOrIsServer())
        return;
    if (isOver_ && !IsNeeded())
        room::Everywhere(View(), room::To(room::To::All).Buffered(), *this, &BaseItem::RumqRPC_RemoveItem);
    else if (!isOver_ && world.clock.RealNow() - lastTime_ >= refreshTime)
        Appear();
}

RoomView* BaseItem::View() const { return M_Utility::isNetGame ? object->Find<RoomView>().Get() : nullptr; }

/// Shows the item, at one of its free places if there is one.
void BaseItem::Appear()
{
    LeaveAll(); // the next step then reports whoever stands at the new place
    std::vector<Ref<ItemSpawn>> free;
    std::ranges::copy_if(itemSpawns, std::back_inserter(free), [](const Ref<ItemSpawn>& place) { return place && place->IsEmpty(); });
    if (!free.empty()) {
        currentSpawn_ = free[randomSpawn ? world.random.Below(free.size()) : 0];
        currentSpawn_->item = object;
        room::Everywhere(View(), room::To(room::To::All).Buffered(), *this, &BaseItem::RumqRPC_SetItemPlace,
            currentSpawn_->transform->WorldPosition(), TransformExtensions::Rotation(*currentSpawn_->object));
    }
    Shown(true);
}

void BaseItem::SendStateTo(const Ptr<room::Player>& late)
{
    RoomView* view = View();
    if (!view || view->Id() <= 0)
        return;
    view->Call(late, "RumqRPC_SetItemPlace", transform->WorldPosition(), TransformExtensions::Rotation(*object));
    view->Call(late, "RumqRPC_SetItemActive", isShown_);
}

void BaseItem::RumqRPC_SetItemPlace(glm::vec3 place, glm::quat rotation)
{
    transform->WorldPosition(place);
    TransformExtensions::Rotation(*object, rotation);
}

/// Shows or hides the item on all machines of the room.
void BaseItem::Shown(bool isShown)
{
    room::Everywhere(View(), room::To(room::To::All).Buffered(), *this, &BaseItem::RumqRPC_SetItemActive, isShown);
}

// The item's own object stays active, as its OnFrame lets the item appear again.
void BaseItem::RumqRPC_SetItemActive(bool value)
{
    isShown_ = value;
    if (item)
        return item->Active(value);
    for (const Ref<GameObject>& part : parts_) {
        if (part)
            part->Active(value);
    }
}

/// Gives the item to the fighter who touches it. In a network game, only the server decides this.
void BaseItem::OnEnter(BaseClass::StageObject& who)
{
    auto* taker = dynamic_cast<BattleStageObject*>(&who);
    if (!isShown_ || !taker || !M_Utility::isNotNetGameOrIsServer() || !IsFor(who))
        return;
    Give(*taker);
    if (!ComesAndGoes())
        return;
    lastTime_ = world.clock.RealNow();
    if (currentSpawn_)
        currentSpawn_->item = nullptr;
    currentSpawn_ = nullptr;
    isOver_ = refreshTime < 1;
    Shown(false);
}

void ItemEffect::Show(const Transform& item, const Transform& taker, bool isForAll) const
{
    if (effect.empty() || !Effect::EffectManager::IsValid())
        return;
    const Transform& place = effectFollow ? taker : item;
    Effect::EffectManager::I()->Create(effect,
        { .at = place.WorldPosition(),
            .rotation = place.rotation,
            .parent = place.object->transform,
            .lifeTime = effectLifeTime > 0 ? effectLifeTime : -1,
            .isForAll = isForAll });
}

bool BuffItem::IsFor(BaseClass::StageObject& who) const { return LivingHero(who); }

/// Gives the item's buff to the hero, and shows the item's effect.
void BuffItem::Give(BattleStageObject& to)
{
    const Ptr<Buff::BaseBuff> buff = MakeBuff();
    buff->value = float(value);
    to.buff->PickedItemsUpdate(to, buff->value); // buffs of the hero can change what the item gives
    buff->valueType = type;
    buff->duration = duration;
    buff->sourceType = Source();
    to.buff->AddBuff(buff, -1); // -1: the buff has no row in the tables
    ItemEffect { effect, effectFollow, effectLifeTime }.Show(*transform, *to.transform);
}

Ptr<Buff::BaseBuff> BunsItem::MakeBuff() const { return New<Buff::HPBuff>(); }
Ptr<Buff::BaseBuff> EnergyItem::MakeBuff() const { return New<Buff::GaugeBuff>(); }
Ptr<Buff::BaseBuff> ShieldItem::MakeBuff() const { return New<Buff::DefBuff>(); }
Ptr<Buff::BaseBuff> WeaponItem::MakeBuff() const { return New<Buff::AtkBuff>(); }

// EffectArea: an area that gives a buff to heroes who stand on it

bool EffectArea::IsFor(BaseClass::StageObject& who) const { return LivingHero(who); }

/// Gives the hero the area's buff, or renews the one that the hero already has.
void EffectArea::Give(BattleStageObject& to)
{
    Player* hero = LivingHero(to);
    standing_.insert(hero->Id());
    const Ptr<Buff::BaseBuff> held = FindBuff(*hero);
    const Ptr<Buff::BaseBuff> buff = held ? held : MakeBuff();
    buff->value = value;
    buff->valueType = type;
    buff->spacing = spacing;
    ++buff->refTimes; // number of such areas on which the hero stands
    Entered(*hero);
    if (held)
        return held->SetDuration(duration, /*updateEnterTime=*/false);
    buff->duration = duration;
    buff->sourceType = Source();
    buff->isTriggerBuffOnEnter = triggerBuffOnEnter;
    buff->enterEffect = enterEffect;
    buff->updateEffect = updateEffect;
    buff->exitEffect = exitEffect;
    buff->hitEffect = hitEffect;
    hero->buff->AddBuff(buff, BuffId());
}

/// Lets the buff of a hero who leaves the area end soon, unless the hero still stands on another such area.
void EffectArea::OnLeave(BaseClass::StageObject& who)
{
    auto* hero = standing_.erase(who.Id()) > 0 ? dynamic_cast<Player*>(&who) : nullptr;
    const Ptr<Buff::BaseBuff> buff = hero && hero->buff ? FindBuff(*hero) : nullptr;
    if (buff && --buff->refTimes <= 0)
        Fade(*buff);
}

void EffectArea::Fade(Buff::BaseBuff& buff) const
{
    buff.SetDuration(exitDuration, /*updateEnterTime=*/true);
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

// SkillItemTrigger and BaseSkillItem: items that give buffs or create traps

namespace {

/// Whether the side of `who` contains targets of this type, as seen from the side `of`.
bool IsTarget(const BaseClass::StageObject& who, BaseClass::StageObjectTag of, BaseClass::GetTargetType type)
{
    const BaseClass::TagManager::Marks targets = BaseClass::TagManager::I()->GetTargets(of, type);
    return std::ranges::any_of(
        targets, [&who](const Ref<BaseClass::TagMark>& mark) { return mark->owner && mark->owner->Tag() == who.Tag(); });
}

/// Reads a buff from JSON, as SkillItemTrigger::ValuesStr contains it.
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
    take("sId", data.sId);
    take("trigger", data.trigger);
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

/// Whether this object may take the buff or, if the item creates another object, may trigger that.
bool SkillItemTrigger::IsFor(BaseClass::StageObject& who) const
{
    return skillBuffItem.empty() ? IsTarget(who, currentTrigger, targetType)
                                 : std::ranges::find(triggerConditions, who.Tag()) != triggerConditions.end();
}

/// Creates the item's object, such as a trap, or gives the item's buff to whoever has touched it.
void SkillItemTrigger::Give(BattleStageObject& to)
{
    currentTrigger = to.Tag();
    if (!skillBuffItem.empty())
        Make(to);
    else if (to.buff)
        to.buff->AddBuff(to.buff->CreateBuff(Buff::SourceType::Item, Values()), Values().id);
}

/// Places the skill's object, such as a trap, in the scene, and removes it after its lifetime.
void SkillItemTrigger::Make(BattleStageObject& by)
{
    using NetWork::RoomnetTempletPool;
    const Ref<GameObject> made = RoomnetTempletPool::MakeThing(world, skillBuffItem,
        (useTriggerPosition ? *by.transform : *transform).WorldPosition(), (useTriggerRotation ? *by.transform : *transform).rotation);
    if (!made)
        return;
    const Ref<GameObject> parent = followTrigger ? by.object : object;
    const Ref<RoomView> view = made->Find<RoomView>();
    if (M_Utility::isNetGame && view)
        room::Everywhere(View(), room::To(room::To::All).Buffered(), *this, &SkillItemTrigger::RumqRPC_SetItemParent, view->Id(),
            M_Utility::GetRoomnetViewID(parent->transform));
    else
        made->transform->Parent(parent, Placement::KeepWorld);
    if (skillBuffItemLifeTime > 0) {
        const Action<> remove([made] {
            if (made)
                RoomnetTempletPool::Remove(*made);
        });
        M::Common::DelayActionManager::I()->DelayAction(remove, skillBuffItemLifeTime);
    }
    if (const Ref<BaseSkillItem> ground = made->Find<BaseSkillItem>())
        ground->Init(currentTrigger, targetType, Values());
    if (const Ref<BaseTrap> trap = made->Find<BaseTrap>()) { // the trap hits the opponents of that side, but is an obstacle, not a fighter
        using Tag = BaseClass::StageObjectTag;
        const bool isOurs = currentTrigger == Tag::Player || currentTrigger == Tag::Friend;
        trap->executeAttack = true;
        trap->stageObjectTag = isOurs ? Tag::FriendlyObstacles : Tag::OpponentObstacles;
        trap->SetTag(trap->stageObjectTag);
    }
}

void SkillItemTrigger::RumqRPC_SetItemParent(int32_t viewId, int32_t parentViewId)
{
    if (const Ref<RoomView> view = M_Utility::FindRoomnetView(viewId))
        M_Utility::NetSetParent(view->transform, parentViewId, /*worldPositionStays=*/true);
}

void BaseSkillItem::Init(BaseClass::StageObjectTag trigger, BaseClass::GetTargetType type, Buff::BuffData values)
{
    currentTrigger = trigger;
    targetType = type;
    values_ = std::move(values);
}

/// Gives the buff to whoever enters the area, if the buff is meant for that side.
void BaseSkillItem::OnEnter(BaseClass::StageObject& who)
{
    auto* taker = dynamic_cast<BattleStageObject*>(&who);
    if (values_ && taker && taker->buff && M_Utility::isNotNetGameOrIsServer() && IsTarget(who, currentTrigger, targetType))
        taker->buff->AddBuff(taker->buff->CreateBuff(Buff::SourceType::Item, *values_), values_->id);
}

}
