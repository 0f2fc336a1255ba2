#include "battle/buffs/kinds/kind.h"

#include "battle/actors/tagmanager.h"
#include "battle/fighter/character.h"
#include "battle/flow/ingamemanager.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "data/fights/fightrolevo.h"
#include "data/skills/records.h"
#include "platform/room/rooms.h"
#include "presentation/effects/effectmanager.h"

namespace M::Buff {

namespace {

double Now() { return TheWorld().clock.StepNow(); }

/// Adapts a callback of a Kind to the type that BaseBuff calls.
BaseBuff::Action Wrapped(Kind::Do action)
{
    if (!action)
        return {};
    return [action = std::move(action)](BaseBuff& buff) {
        if (auto* own = dynamic_cast<NumberedBuff*>(&buff); own && own->owner())
            action(*own);
    };
}

}

bool Describe(std::vector<Kind> kinds)
{
    for (Kind& kind : kinds) {
        const auto shared = std::make_shared<const Kind>(std::move(kind));
        RegisterBuff(shared->id, [shared] { return New<NumberedBuff>(shared); });
    }
    return true;
}

NumberedBuff::NumberedBuff(std::shared_ptr<const Kind> kind)
    : kind_(std::move(kind))
{
    type2 = kind_->id > 90000 ? kind_->type2 : 0; // for lower ids, only the tables tell whether the buff is good
    updateType = kind_->hears;
    isTriggerBuffOnEnter = kind_->ticksOnEnter;
    strictDead = kind_->strictDead;
    removeOnEnterProbability = kind_->id > 10043; // kinds up to 10043 stay after a failed test, as they test again at each hit
    onEnterBuffAction = Wrapped(kind_->enter);
    onUpdateBuffAction = Wrapped(kind_->tick);
}

float NumberedBuff::SinceTrigger() const { return float(Now() - lastTriggerTime); }
void NumberedBuff::Trigger() { lastTriggerTime = Now(); }

void NumberedBuff::ShowShield()
{
    if (shieldLook.empty() || shield || !owner()->object->ActiveInScene() || !Effect::EffectManager::IsValid())
        return;
    const Ref<Transform> bearer = owner()->transform;
    shield = Effect::EffectManager::I()->Create(
        shieldLook, { .at = bearer->WorldPosition(), .rotation = bearer->rotation, .parent = bearer, .isForAll = true });
}

/// Updates the buff. The member `duration` is how long the buff lasts. The parameter "duration" is how long an effect lasts that the buff
/// has triggered.
bool NumberedBuff::Update()
{
    ShowShield();
    if (kind_->update)
        return kind_->update(*this);
    if (kind_->spreads && !Hears(UpdateType::Update))
        return currentTime() < duration;
    if (lastTriggerTime >= 0 && SinceTrigger() > GetValue<float>("duration")) {
        if (!kind_->tick)
            onUpdateBuffAction = {}; // what Open() has set; a tick of the kind itself goes on
        if (kind_->closed)
            kind_->closed(*this);
    }
    return BaseBuff::Update();
}

/// Ends the buff, and what its kind does for a limited time.
void NumberedBuff::Exit()
{
    if (kind_->closed)
        kind_->closed(*this);
    BaseBuff::Exit();
}

/// Passes a blow to the kind's callback, if this buff reacts to such events.
bool NumberedBuff::Hear(UpdateType what, const Blow& blow)
{
    if (!Hears(what) || !kind_->blow || !owner())
        return false;
    kind_->blow(*this, blow);
    return true;
}

/// Calls the kind's callback for an event, if this buff reacts to it.
bool NumberedBuff::Hear(UpdateType what, const Kind::Do& answer)
{
    if (!Hears(what) || !answer || !owner())
        return false;
    answer(*this);
    return true;
}

/// Lets the kind's callback change the value of an item that the fighter picks up.
bool NumberedBuff::PickedItemsUpdate(Object&, float& value)
{
    if (!Hears(UpdateType::PickedItems) || !kind_->picked)
        return false;
    kind_->picked(*this, value);
    return true;
}

/// Lets the kind's callback prevent the fighter's death, by setting `isDied` to false.
bool NumberedBuff::BeforeDiedUpdate(Object&, bool& isDied)
{
    if (!Hears(UpdateType::BeforeDied) || !kind_->dying)
        return false;
    kind_->dying(*this, isDied);
    return true;
}

void NumberedBuff::Once(Action action)
{
    const Action before = std::exchange(onUpdateBuffAction, std::move(action));
    const float due = nextTriggerTime;
    BaseBuff::Update();
    if (nextTriggerTime != due) // triggers that were missed are dropped
        nextTriggerTime = std::max(nextTriggerTime, currentTime() + std::max(0.f, spacing));
    onUpdateBuffAction = before;
}

void NumberedBuff::Open(Kind::Do window)
{
    Trigger();
    onUpdateBuffAction = Wrapped(std::move(window));
}

std::array<std::string, 5> NumberedBuff::GivenEffects() const
{
    std::array<std::string, 5> effects;
    for (size_t i = 0; i < effects.size(); ++i)
        effects[i] = GetValue<std::string>(fmt::format("eff{}", i + 1));
    return effects;
}

Ptr<BaseBuff> NumberedBuff::Give(Object& to, int32_t givenId, float seconds, Kind::Do tick)
{
    const Ptr<BaseBuff> given = to.buff->CreateBuff(
        SourceType::Skill | SourceType::Passive, BuffData { .id = givenId, .value = valueDict, .type2 = 0, .duration = seconds });
    if (tick) {
        given->updateType = UpdateType::Update;
        given->onUpdateBuffAction = Wrapped(std::move(tick));
    }
    to.buff->AddBuff(given, given->id);
    return given;
}

void NumberedBuff::Spread(Object& to, Kind::Do tick, Kind::Do enter, UpdateType hears)
{
    Once([&](BaseBuff&) {
        constexpr SourceType source = SourceType::Skill | SourceType::Passive;
        Ptr<BaseBuff> given;
        if (Has("buffSkillId")) {
            given = to.buff->CreateBuff(source, User_skill_buff(lv, GetValue<int32_t>("buffSkillId")));
        } else {
            BuffData data { .id = Has("buffId") ? GetValue<int32_t>("buffId") : id * 10 + 1, .value = valueDict, .type2 = 0 };
            const auto copy = [this](const char* key, std::optional<float>& value) {
                if (Has(key))
                    value = GetValue<float>(key);
            };
            copy("probability", data.probability);
            copy("duration", data.duration);
            copy("spacing", data.spacing);
            copy("cd", data.cd);
            data.effects = GivenEffects();
            given = to.buff->CreateBuff(source, data);
            given->updateType = hears;
        }
        // If a callback is empty, the buff keeps the one of its own kind.
        const auto wrapped = [](const Kind::Do& action, BaseBuff::Action& place) {
            if (action)
                place = Wrapped(action);
        };
        wrapped(tick, given->onUpdateBuffAction);
        wrapped(enter, given->onEnterBuffAction);
        to.buff->AddBuff(given, given->id);
    });
}

float NumberedBuff::Amount(const std::string& key) const
{
    const float amount = GetValue<float>(key);
    return key.ends_with('M') || key == "critR" || key == "value" ? amount / 100 : amount;
}

// Building blocks for the callbacks of a Kind

void Add(const NumberedBuff& buff, BuffValues& to, const Gains& gains)
{
    for (const Gain& gain : gains) {
        const float amount = buff.Amount(gain.key);
        std::visit(
            [&]<class T>(T BuffValues::* total) {
                // Damage that isn't a percentage is a whole number, like attack and defence.
                if (std::same_as<T, int32_t> || std::string_view(gain.key) == "hurt")
                    to.*total += T(gain.sign * std::trunc(amount));
                else
                    to.*total += T(gain.sign * amount);
            },
            gain.total);
    }
}

Kind::Do Own(Gains gains)
{
    return [gains = std::move(gains)](NumberedBuff& buff) { Add(buff, *buff.buffValue, gains); };
}

Kind::Do OwnFirst(Gains gains)
{
    return [gains = std::move(gains)](NumberedBuff& buff) {
        const auto first = std::ranges::find_if(gains, [&buff](const Gain& gain) { return buff.Has(gain.key); });
        if (first != gains.end())
            Add(buff, *buff.buffValue, { *first });
    };
}

Kind::Do Side(Gains gains, Friends whom)
{
    return [gains = std::move(gains), whom](NumberedBuff& buff) {
        for (const Ref<BaseBuff::Object>& friendly : SideOf(buff, /*areDead=*/false, whom))
            Add(buff, *friendly->buff, gains);
    };
}

Kind::Do Turn(std::vector<bool BuffValues::*> states, bool on)
{
    return [states = std::move(states), on](NumberedBuff& buff) {
        for (bool BuffValues::* state : states)
            buff.buffValue->*state = on;
    };
}

void Stun(NumberedBuff& buff) { buff.buffValue->canNormalAttack = buff.buffValue->canUseSkill = buff.buffValue->canMovement = false; }

/// Returns all who fight on the fighter's side, including the dead and the heroes who wait. Null in a room and outside of battles.
static const Battle::InGameManager::Fighters* TeamOf(const BaseBuff::Object& fighter)
{
    if (M_Utility::isNetGame || !Battle::InGameManager::IsValid())
        return nullptr;
    const Battle::InGameManager& battle = *Battle::InGameManager::I();
    if (fighter.Tag() != BaseClass::StageObjectTag::Opponent)
        return &battle.playerTeamList;
    const bool isHero = std::ranges::any_of(battle.opponentList, [&](const auto& each) { return each.Get() == &fighter; });
    return isHero ? &battle.opponentList : &battle.enemyList;
}

/// In a room, returns the camp of the player who owns this hero. Waiting heroes have no side of their own yet. Negative for all others.
static int32_t CampOf(const BaseBuff::Object& fighter)
{
    const int32_t owner = M_Utility::isNetGame ? fighter.netOwnerID() : 0;
    const Ptr<room::Player> player = owner > 0 ? TheWorld().Get<Rooms>().Find(owner) : nullptr;
    return player ? M_Utility::GetNetPlayerProperties(player, ConstUtility::NETPLAYERCAMP, 0) : -1;
}

std::vector<Ref<BaseBuff::Object>> SideOf(const NumberedBuff& buff, bool areDead, Friends whom)
{
    std::vector<Ref<BaseBuff::Object>> side;
    BaseBuff::Object& owner = *buff.owner();
    const auto add = [&side, areDead](BaseBuff::Object* member) {
        const bool isFitting = member && member->buff && member->IsDied() == areDead;
        if (isFitting && std::ranges::find(side, Ref<BaseBuff::Object>(*member)) == side.end())
            side.emplace_back(*member);
    };
    const int32_t camp = whom == Friends::Team && Battle::InGameManager::IsValid() ? CampOf(owner) : -1;
    const Battle::InGameManager::Fighters* team = whom == Friends::Team ? TeamOf(owner) : nullptr;
    if (camp >= 0) {
        for (const Ref<Battle::Character>& member : Battle::InGameManager::I()->allList) {
            if (member && CampOf(*member) == camp)
                add(member.Get());
        }
        return side;
    }
    if (team) {
        for (const Ref<Battle::Character>& member : *team)
            add(member.Get());
    }
    // The player's side also includes a companion, and fighters whom the player has to protect.
    const bool isPlayers = owner.Tag() != BaseClass::StageObjectTag::Opponent;
    if ((!team || isPlayers) && BaseClass::TagManager::IsValid()) {
        using BaseClass::GetTargetType;
        for (const auto& mark :
            BaseClass::TagManager::I()->GetTargets(owner.m_targetController->tags(), GetTargetType::Friend | GetTargetType::Self))
            add(mark ? dynamic_cast<BaseBuff::Object*>(mark->owner.Get()) : nullptr);
    }
    return side;
}

float LifeShare(const BaseBuff::Object& fighter)
{
    const float all = fighter.LifePoints();
    return all > 0 ? fighter.CurrentLifePoints() / all : 0;
}

int32_t LostSteps(const NumberedBuff& buff)
{
    const float step = buff.GetValue<float>("hpM");
    const float lost = std::max(0.f, 1 - LifeShare(*buff.owner())); // a shield can make the share greater than 1
    return step > 0 ? int32_t(lost * 100 / step) : 0;
}

void ChangeLife(BaseBuff::Object& fighter, float amount)
{
    const bool isSafe = Battle::InGameManager::IsDecided() || !fighter.object->Active();
    if (fighter.IsDied() || !fighter.isLocalControl() || (amount < 0 && isSafe))
        return;
    const float most = fighter.LifePoints() + fighter.buff->hp(); // the present life includes the shields
    fighter.CurrentLifePoints(std::min(most, fighter.CurrentLifePoints() + amount));
}

/// Returns the life of which "hpM" is a percentage. For a guild's boss, this is the life of one fight.
static float MeasuredLife(const BaseBuff::Object& fighter)
{
    const Ptr<FightRoleVo> data = fighter.fightRoleVo();
    return data && data->hasGuildLife && data->property ? data->property->hp : fighter.LifePoints();
}

void ChangeLife(const NumberedBuff& buff, BaseBuff::Object& fighter, float sign)
{
    if (buff.Has("hp"))
        ChangeLife(fighter, sign * buff.GetValue<float>("hp"));
    if (buff.Has("hpM"))
        ChangeLife(fighter, sign * MeasuredLife(fighter) * buff.Amount("hpM"));
}

void Harm(const NumberedBuff& buff, BaseBuff::Object& fighter)
{
    ChangeLife(buff, fighter, -1);
    if (!fighter.IsDied() && fighter.CurrentLifePoints() <= 0)
        fighter.DoKill({});
}

void Kill(BaseBuff::Object& fighter, Ref<BaseBuff::Object> killer)
{
    if (fighter.IsDied())
        return;
    fighter.CurrentLifePoints(0);
    fighter.DoKill(killer);
}

void HealSide(NumberedBuff& buff)
{
    for (const Ref<BaseBuff::Object>& friendly : SideOf(buff)) {
        buff.CreateTriggerEff(friendly->transform);
        // Round to whole numbers, so that life bars and displayed numbers agree.
        const float before = friendly->CurrentLifePoints();
        ChangeLife(buff, *friendly, 1);
        if (const float now = friendly->CurrentLifePoints(); now > before)
            friendly->CurrentLifePoints(std::max(before, std::trunc(now)));
        else if (now <= 0 && !friendly->IsDied()) // negative parameters take life instead
            friendly->DoKill({});
    }
}

bool IsExcluded(const NumberedBuff& buff, const Blow& blow)
{
    const auto types = buff.GetValue<std::vector<int32_t>>("excludeTypes");
    return std::ranges::find(types, blow.info.buffSkillType) != types.end();
}

bool CarriesListed(const NumberedBuff& buff, const BaseBuff::Object& fighter)
{
    return fighter.buff->ExistsBuff(buff.GetValue<std::vector<int32_t>>("existsBuffs"));
}

}
