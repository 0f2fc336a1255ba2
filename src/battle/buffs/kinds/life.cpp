#include "battle/actors/items/drops.h"
#include "battle/buffs/kinds/kind.h"

#include "battle/actors/hits/hit.h"
#include "battle/fighter/character.h"
#include "battle/fighter/moves/moveinfo.h"
#include "battle/net/utility.h"
#include "platform/room/rooms.h"
#include "presentation/effects/effectmanager.h"

// Kinds of buffs that change life and energy, create shields, or revive a fighter.

namespace M::Buff {

namespace {

using V = BuffValues;

/// Subtracts life as the price of a skill. Does nothing if less than "keep" life points would be left.
void Hurt(NumberedBuff& buff)
{
    BaseBuff::Object& fighter = *buff.owner();
    if (buff.Has("keep") && fighter.CurrentLifePoints() - fighter.LifePoints() * buff.Amount("hpM") < buff.GetValue<float>("keep"))
        return;
    Harm(buff, fighter);
}
void Heal(NumberedBuff& buff) { ChangeLife(buff, *buff.owner(), 1); }

/// Subtracts "hpM" percent of the maximum life or, if that isn't set, "hp" life points.
void HurtOnce(NumberedBuff& buff)
{
    BaseBuff::Object& fighter = *buff.owner();
    if (fighter.IsDied())
        return;
    const float loss = buff.Has("hpM") ? fighter.LifePoints() * buff.Amount("hpM") : buff.GetValue<float>("hp");
    ChangeLife(fighter, -loss);
    if (fighter.CurrentLifePoints() <= 0)
        fighter.DoKill({});
}

/// Heals friends within 3 metres of the buff's lasting effect, up to the maximum life of the buff's own fighter. Without effects, as on a
/// battle server, the centre is the fighter.
void HealZone(NumberedBuff& buff)
{
    constexpr float radius = 3;
    const Transform& zone = buff.currentUpdateEffect ? *buff.currentUpdateEffect->transform : *buff.owner()->transform;
    const float most = buff.owner()->LifePoints();
    const float gain = buff.GetValue<float>("hp") + most * buff.Amount("hpM");
    for (const Ref<BaseBuff::Object>& friendly : SideOf(buff, /*areDead=*/false, Friends::OnField)) {
        const float far = glm::distance(friendly->transform->WorldPosition(), zone.WorldPosition());
        if (far <= radius)
            ChangeLife(*friendly, std::min(gain, std::max(0.f, most - friendly->OwnLife())));
    }
}

bool IsAttack(const Blow& blow) { return blow.damage > 0 && blow.info.currentMoveInfo && blow.info.currentMoveInfo->isAttack(); }

/// Heals the whole side at each tick, and raises its defence for "duration" seconds afterwards.
bool HealAndGuard(NumberedBuff& buff)
{
    if (buff.currentTime() >= buff.duration)
        return false;
    buff.CreateUpdateEff();
    const bool ticks = buff.currentTime() >= buff.nextTriggerTime;
    if (ticks) {
        buff.nextTriggerTime += buff.spacing;
        if (buff.isValid) {
            buff.Trigger();
            HealSide(buff);
        }
    }
    if (buff.SinceTrigger() > buff.GetValue<float>("duration"))
        return true;
    for (const Ref<BaseBuff::Object>& friendly : SideOf(buff)) {
        if (ticks)
            buff.CreateHitEff(friendly->transform);
        Add(buff, *friendly->buff, { { "def", &V::defPhy }, { "def", &V::defMag }, { "defM", &V::defPhyMul }, { "defM", &V::defMagMul } });
    }
    return true;
}

/// Gives the buff's fighter a shield, and shows its effect. `points` is the name of the parameter with the shield's life points; the
/// parameter with an additional "M" in its name contains them as a percentage of the fighter's maximum life.
void RaiseShield(NumberedBuff& buff, const char* effect, const std::string& points)
{
    BaseBuff::Object& owner = *buff.owner();
    buff.shieldLook = buff.GetValue<std::string>(effect);
    buff.ShowShield();
    const double now = TheWorld().clock.StepNow();
    const auto seconds = buff.GetValue<float>("duration");
    if (buff.Has(points + "M"))
        owner.buff->AddHPAdd(buff.id, owner.LifePoints() * buff.Amount(points + "M"), now, seconds, {});
    else if (buff.Has(points))
        owner.buff->AddHPAdd(buff.id, float(buff.GetValue<int32_t>(points)), now, seconds, {});
}

/// Removes the shield and its effect.
void LowerShield(NumberedBuff& buff)
{
    if (buff.buffValue)
        buff.buffValue->RemoveHpAdd(buff.id);
    buff.shieldLook.clear();
    if (const Ref<GameObject> shown = std::exchange(buff.shield, nullptr); shown && Effect::EffectManager::IsValid())
        Effect::EffectManager::I()->DestroyEffect(shown);
}

/// Lets the fighter drop an item each time that it has lost another "hpM" percent of its life.
void Drop(NumberedBuff& buff)
{
    if (!buff.Has("hpM") || !buff.Has("value") || !buff.Has("id"))
        return;
    if (M_Utility::isNetGame && !TheWorld().Get<Rooms>().IsOffline())
        return; // each player would pick up an item that the master has no record of
    const BaseBuff::Object& owner = *buff.owner();
    const float all = owner.LifePoints(), now = owner.CurrentLifePoints();
    if (buff.lastValue == 0)
        buff.lastValue = all;
    if (all <= 0 || (buff.lastValue - now) / all < buff.Amount("hpM"))
        return;
    buff.lastValue = now;
    if (!Battle::DropManager::IsValid())
        return;
    const std::string kind = buff.GetValue<std::string>("value");
    if (kind == "mode")
        Battle::DropManager::I()->DropProcess(owner);
    else if (kind == "item")
        Battle::DropManager::I()->DropCreateByItemId(owner, buff.GetValue<int32_t>("id"));
    else if (kind == "buff")
        Battle::DropManager::I()->DropCreateByBuffId(owner, buff.GetValue<int32_t>("id"));
}

/// Creates a shield if the damage in the last "t1" seconds was more than "hp1M" percent of the maximum life.
void CountLosses(NumberedBuff& buff, const Blow& blow)
{
    if (blow.isDied)
        return;
    const double now = TheWorld().clock.StepNow();
    const auto window = buff.GetValue<float>("t1");
    buff.losses.emplace_back(now, blow.damage);
    std::erase_if(buff.losses, [&](const auto& loss) { return float(now - loss.first) >= window; });
    float sum = 0;
    for (const auto& [when, loss] : buff.losses)
        sum += loss;
    if (sum <= buff.owner()->LifePoints() * buff.Amount("hp1M"))
        return;
    buff.losses.clear();
    buff.Trigger();
    buff.Once([&](BaseBuff&) { RaiseShield(buff, "eff2", "hp2"); });
}

/// Called at the end of each death. If the buff has prevented this one, restores the fighter's state and a part of its life.
void Revive(NumberedBuff& buff)
{
    auto* fighter = dynamic_cast<Battle::Character*>(buff.owner());
    if (!std::exchange(buff.count, 0) || !fighter)
        return;
    fighter->ResetData();
    if (buff.Has("hpM"))
        fighter->CurrentLifePoints(fighter->LifePoints() * std::min(1.f, buff.Amount("hpM")));
    else if (buff.Has("hp"))
        fighter->CurrentLifePoints(std::min(fighter->LifePoints(), buff.GetValue<float>("hp")));
}

constexpr UpdateType AfterHit = UpdateType::AfterHitUpdate;

/// The tables refer to these kinds by their ids (see base_skill_bufftype).
const bool registered = Describe({
    { .id = 10005,
        .hears = UpdateType::HurtUpdate,
        .blow =
            [](NumberedBuff& buff, const Blow& blow) {
                if (!buff.IsReady() || blow.isDied || !buff.GetRandomResult())
                    return;
                buff.Trigger();
                buff.Once([&](BaseBuff&) { RaiseShield(buff, "eff1", "hp"); });
            },
        .closed = LowerShield },
    { .id = 10006, .tick = Heal },
    { .id = 10007, .tick = HealSide },
    { .id = 10008, .update = HealAndGuard },
    { .id = 10009, .hears = UpdateType::AfterDied, .died = HealSide, .strictDead = true },
    { .id = 10010,
        .hears = AfterHit,
        .blow =
            [](NumberedBuff& buff, const Blow& blow) {
                if (blow.damage <= 0 || !buff.IsReady() || !buff.GetRandomResult())
                    return;
                buff.Trigger();
                if (!buff.Has("value"))
                    return;
                buff.Once([&](BaseBuff&) { ChangeLife(*buff.owner(), blow.damage * buff.Amount("value")); });
                buff.CreateTriggerEff();
            } },
    { .id = 10011,
        .hears = UpdateType::HurtUpdate,
        .blow =
            [](NumberedBuff& buff, const Blow& blow) {
                if (!buff.IsReady() || !buff.GetRandomResult() || blow.isDied)
                    return;
                buff.Trigger();
                buff.Once([&](BaseBuff&) { HealSide(buff); });
            } },
    { .id = 10039,
        .hears = AfterHit,
        .blow =
            [](NumberedBuff& buff, const Blow& blow) {
                if (blow.damage <= 0.01f || !blow.isDied || !buff.Has("gaugeM"))
                    return;
                buff.CreateTriggerEff();
                buff.owner()->AddGauge(buff.owner()->GaugePoints() * buff.Amount("gaugeM"));
            } },
    { .id = 90501, .type2 = 0, .tick = Hurt, .ticksOnEnter = true },
    { .id = 90502,
        .type2 = 0,
        .hears = AfterHit,
        .blow =
            [](NumberedBuff& buff, const Blow& blow) {
                if (IsAttack(blow) && buff.GetRandomResult())
                    buff.Spread(blow.hurt, HurtOnce);
            },
        .spreads = true,
        .ticksOnEnter = true },
    { .id = 90503, .type2 = 0, .tick = Hurt, .ticksOnEnter = true },
    { .id = 90504,
        .hears = AfterHit,
        .blow =
            [](NumberedBuff& buff, const Blow& blow) {
                if (blow.damage <= 0)
                    return;
                buff.Spread(blow.hurt, [](NumberedBuff& given) {
                    Heal(given);
                    if (!given.owner()->IsDied() && given.owner()->CurrentLifePoints() <= 0)
                        given.owner()->DoKill({});
                });
            },
        .spreads = true },
    { .id = 90505,
        .hears = AfterHit,
        .blow =
            [](NumberedBuff& buff, const Blow& blow) { // after a kill, the next attack has the effect
                if (blow.damage > 0 && blow.info.currentMoveInfo && blow.isDied)
                    buff.count = 1;
                else if (IsAttack(blow) && std::exchange(buff.count, 0))
                    buff.Spread(blow.hurt, HurtOnce);
            },
        .spreads = true },
    { .id = 90506, .hears = UpdateType::None, .tick = Hurt },
    { .id = 90601, .tick = Heal },
    { .id = 90602, .tick = Heal },
    { .id = 90603, .tick = HealZone },
    { .id = 90606,
        .hears = UpdateType::PickedItems,
        .picked =
            [](NumberedBuff& buff, float& value) {
                if (buff.Has("times"))
                    value *= buff.GetValue<float>("times");
            } },
    { .id = 90605,
        .hears = UpdateType::CritUpdate,
        .blow =
            [](NumberedBuff& buff, const Blow&) {
                Heal(buff);
                buff.CreateTriggerEff();
            } },
    { .id = 90607,
        .hears = AfterHit,
        .blow =
            [](NumberedBuff& buff, const Blow& blow) {
                if (!CarriesListed(buff, blow.hurt))
                    return;
                Heal(buff);
                buff.CreateTriggerEff();
            } },
    { .id = 90608,
        .hears = UpdateType::BeforeDied | UpdateType::AfterDied,
        .died = Revive,
        .dying =
            [](NumberedBuff& buff, bool& isDied) {
                buff.count = 0;
                buff.Once([&](BaseBuff&) { buff.count = 1; });
                if (buff.count) {
                    isDied = false;
                    buff.owner()->IsDied(false);
                }
            } },
    { .id = 90609, .hears = UpdateType::HurtUpdate, .blow = CountLosses, .closed = LowerShield },
    { .id = 92001,
        .enter =
            [](NumberedBuff& buff) {
                BaseBuff::Object& owner = *buff.owner();
                if (buff.Has("hp"))
                    owner.CurrentLifePoints(owner.CurrentLifePoints() + float(buff.GetValue<int32_t>("hp")));
                if (buff.Has("hpM"))
                    ChangeLife(owner, owner.LifePoints() * buff.Amount("hpM"));
            },
        .ticksOnEnter = true },
    { .id = 92002,
        .enter =
            [](NumberedBuff& buff) {
                BaseBuff::Object& owner = *buff.owner();
                if (buff.Has("gauge") && owner.characterInfo)
                    owner.characterInfo->GaugePointOrig(owner.characterInfo->GaugePointOrig() + float(buff.GetValue<int32_t>("gauge")));
                if (buff.Has("gaugeM")) {
                    const float all = owner.GaugePoints();
                    owner.CurrentGaugePoints(std::trunc(std::min(all, owner.CurrentGaugePoints() + all * buff.Amount("gaugeM"))));
                }
            },
        .ticksOnEnter = true },
    { .id = 92007,
        .type2 = 2,
        .hears = UpdateType::HPChange,
        .lifeChanged = [](NumberedBuff& buff) { buff.Once([&](BaseBuff&) { Drop(buff); }); } },
});

}

}
