#include "battle/buffs/kinds/kind.h"

#include "battle/actors/hits/hit.h"
#include "battle/fighter/moves/moveinfo.h"
#include "data/fights/fightrolevo.h"

// Kinds of buffs that react to blows: for this one hit, for some seconds after it, or on the other fighter.

namespace M::Buff {

namespace {

using V = BuffValues;
using On = std::function<void(NumberedBuff&, const Blow&)>;
using Test = std::function<bool(NumberedBuff&, const Blow&)>;

/// Changes the totals of the current hit, if the test passes.
On IfThen(Test test, Gains gains)
{
    return [test = std::move(test), gains = std::move(gains)](NumberedBuff& buff, const Blow& blow) {
        if (!test || test(buff, blow))
            Add(buff, *buff.buffValue, gains);
    };
}

/// Like IfThen, but at most once per tick of the buff.
On IfOnce(Test test, Gains gains)
{
    return [test = std::move(test), gains = std::move(gains)](NumberedBuff& buff, const Blow& blow) {
        if (!test || test(buff, blow))
            buff.Once([&](BaseBuff&) { Add(buff, *buff.buffValue, gains); });
    };
}

/// Tests the buff's probability for each blow.
bool RollsEachTime(NumberedBuff& buff, const Blow&) { return buff.probability >= 1 || buff.GetRandomResult(); }

/// Changes the fighter's totals for some seconds after the blow, if the test passes.
On IfOpen(Test test, Gains gains)
{
    return [test = std::move(test), gains = std::move(gains)](NumberedBuff& buff, const Blow& blow) {
        if (test(buff, blow))
            buff.Open(Own(gains));
    };
}

/// Gives the target of the blow a buff that runs `tick`, if the test passes.
On IfSpread(Test test, Kind::Do tick)
{
    return [test = std::move(test), tick = std::move(tick)](NumberedBuff& buff, const Blow& blow) {
        if (!test || test(buff, blow))
            buff.Spread(blow.hurt, tick);
    };
}

/// Tests the buff's probability for this hit. If the test fails, the result of an earlier one stays valid for the buff's ticks.
bool Rolls(NumberedBuff& buff)
{
    const bool before = buff.randomResult;
    if (buff.GetRandomResult())
        return true;
    buff.randomResult = before;
    return false;
}

/// Whether the fighter is an enemy of the type in the parameter `key`.
bool IsOfType(const NumberedBuff& buff, const BaseBuff::Object& fighter, const char* key)
{
    const Ptr<FightRoleVo> role = fighter.fightRoleVo();
    return role && role->enemyType == buff.GetValue<int32_t>(key);
}

/// Whether the target is an enemy of the type "enemyType". Without that parameter, all types count.
bool IsFiltered(const NumberedBuff& buff, const Blow& blow)
{
    return blow.hurt.fightRoleVo() && (!buff.Has("enemyType") || IsOfType(buff, blow.hurt, "enemyType"));
}

/// Returns whether the target has less than "hpM" percent of its life.
bool IsWeak(const NumberedBuff& buff, const Blow& blow) { return LifeShare(blow.hurt) < buff.Amount("hpM"); }

/// Tests the probability, unless the blow belongs to a type of skill that the buff excludes.
bool IsAllowedAndRolls(NumberedBuff& buff, const Blow& blow) { return !IsExcluded(buff, blow) && buff.GetRandomResult(); }

/// Tests the cooldown and the probability. If both allow the effect, the cooldown starts again.
bool RollsWhenReady(NumberedBuff& buff, const Blow&)
{
    if (!buff.IsReady() || !buff.GetRandomResult())
        return false;
    buff.Trigger();
    return true;
}

/// If `applies` is true, raises the damage of this hit and shows the buff's trigger effect.
void Finish(NumberedBuff& buff, const Blow& blow, bool applies)
{
    if (!applies || !buff.Has("hurtM") || IsExcluded(buff, blow))
        return;
    Add(buff, *buff.buffValue, { { "hurtM", &V::hurtMultiplyTemp } });
    buff.CreateTriggerEff();
}

/// Gives the target of the blow a buff that takes life at each tick.
void Poison(NumberedBuff& buff, const Blow& blow)
{
    if (!buff.IsReady() || !IsAllowedAndRolls(buff, blow))
        return;
    buff.Trigger();
    if (buff.Has("hpM") && !buff.Has("hp")) { // "hpM" is a percentage of the attacker's life, not of the target's
        const auto changed = New<Parameters>(*buff.valueDict);
        (*changed)["hp"] = blow.hit.LifePoints() * buff.Amount("hpM");
        buff.valueDict = changed;
    }
    buff.Spread(blow.hurt, [killer = Ref<BaseBuff::Object>(blow.hit)](NumberedBuff& poison) {
        BaseBuff::Object& fighter = *poison.owner();
        if (fighter.IsDied())
            return;
        ChangeLife(fighter, -poison.GetValue<float>("hp"));
        if (fighter.CurrentLifePoints() <= 0)
            fighter.DoKill(killer);
    });
}

/// Deals the damage of the hit back to the attacker, and stuns the attacker, if it is closer than "dis".
void Retaliate(NumberedBuff& buff, const Blow& blow)
{
    const glm::vec3 between = blow.hit.transform->WorldPosition() - buff.owner()->transform->WorldPosition();
    if (glm::length(between) >= buff.GetValue<float>("dis"))
        return;
    buff.Once([&](BaseBuff&) {
        if (blow.hit.IsDied() || !blow.hit.isLocalControl())
            return;
        ChangeLife(blow.hit, -blow.damage);
        if (blow.hit.CurrentLifePoints() <= 0) {
            blow.hit.DoKill({});
            return;
        }
        buff.Give(blow.hit, 90104, buff.GetValue<float>("duration")); // a kind that stuns and harms
        blow.hit.KillCurrentMove();
    });
}

/// Increases the damage to a target that has a buff of the list "existsBuffs".
void HurtMarked(NumberedBuff& buff, const Blow& blow)
{
    if (CarriesListed(buff, blow.hurt))
        Add(buff, *blow.hurt.buff, { { "hurt", &V::bearHurtTemp }, { "hurtM", &V::bearHurtMultiplyTemp } });
}

/// Gives the target another buff, if it already has one of the list "existsBuffs".
On GiveMarked(int32_t id)
{
    return [id](NumberedBuff& buff, const Blow& blow) {
        if (CarriesListed(buff, blow.hurt))
            buff.Give(blow.hurt, id, buff.GetValue<float>("duration"));
    };
}

/// Lets a city gate (its object's name begins with ZC_ChengMen) take more damage from now on.
void BreakGate(NumberedBuff& buff, const Blow& blow)
{
    const int32_t id = buff.id * 10 + 1; // that of the buff which the gate gets
    if (!blow.hurt.object->name.starts_with("ZC_ChengMen") || blow.hurt.buff->ExistsBuff(id))
        return;
    const Ptr<BaseBuff> given
        = buff.Give(blow.hurt, id, buff.duration, Own({ { "hurt", &V::bearHurt }, { "hurtM", &V::bearHurtMultiply } }));
    given->Update(); // applies it to this blow, too
}

/// Kills the target, but at most one per tick of the buff.
void Execute(NumberedBuff& buff, const Blow& blow)
{
    buff.Once([&](BaseBuff&) { Kill(blow.hurt, blow.hit); });
}

/// If the cooldown is over, lets no blow interrupt the fighter for "duration" seconds.
void Armour(NumberedBuff& buff)
{
    if (buff.GetValue<float>("cd") >= buff.SinceTrigger())
        return;
    buff.Open(Turn({ &V::isSuperArmor }, true));
    buff.BaseBuff::Update();
}

/// At random ticks, reduces the energy that moves cost for "duration" seconds.
bool SaveEnergy(NumberedBuff& buff)
{
    if (buff.currentTime() >= buff.duration)
        return false;
    buff.CreateUpdateEff();
    if (buff.currentTime() >= buff.nextTriggerTime) {
        buff.nextTriggerTime += buff.spacing;
        if (buff.isValid && buff.GetRandomResult() && buff.IsReady()) {
            buff.Trigger();
            buff.CreateHitEff();
        }
    }
    if (buff.SinceTrigger() <= buff.GetValue<float>("duration"))
        Add(buff, *buff.buffValue, { { "gaugeUsageM", &V::gaugeUsageMultiple, -1 } });
    return true;
}

constexpr UpdateType BeforeHit = UpdateType::BeforeHitUpdate, AfterHit = UpdateType::AfterHitUpdate, Hurt = UpdateType::HurtUpdate,
                     BeforeHurt = UpdateType::BeforeHurtUpdate, Crit = UpdateType::CritUpdate;

/// The tables refer to these kinds by their ids (see base_skill_bufftype).
const bool registered = Describe({
    // Effects for one hit
    { .id = 10016, .hears = BeforeHit, .blow = IfThen(IsFiltered, { { "critR", &V::critRateTemp } }) },
    { .id = 10017,
        .hears = BeforeHit,
        .blow =
            [](NumberedBuff& buff, const Blow& blow) {
                const float own = blow.hit.CurrentLifePoints();
                Finish(buff, blow, buff.Has("hpM") && own > 0 && blow.hurt.CurrentLifePoints() / own - 1 > buff.Amount("hpM"));
            } },
    { .id = 10018,
        .hears = BeforeHit,
        .blow = IfThen([](NumberedBuff& buff, const Blow&) { return buff.GetRandomResult(); }, { { "critR", &V::critRateTemp } }) },
    { .id = 10024,
        .hears = BeforeHit,
        .blow = [](NumberedBuff& buff, const Blow& blow) { Finish(buff, blow, blow.hurt.CurrentLifePoints() > 0 && IsWeak(buff, blow)); } },
    { .id = 10026, .hears = BeforeHit, .blow = IfThen(IsFiltered, { { "hurtM", &V::hurtMultiplyTemp } }) },
    { .id = 10031,
        .hears = BeforeHurt,
        .blow =
            [](NumberedBuff& buff, const Blow& blow) {
                if (buff.Has("enemyType") && buff.Has("hurt1M") && IsOfType(buff, blow.hit, "enemyType"))
                    Add(buff, *buff.buffValue, { { "hurt1M", &V::bearHurtMultiplyTemp, -1 } });
                else if (buff.Has("enemyType2") && IsOfType(buff, blow.hit, "enemyType2"))
                    Add(buff, *buff.buffValue, { { "hurt2M", &V::bearHurtMultiplyTemp, -1 } });
            } },
    { .id = 10036,
        .hears = BeforeHit,
        .blow =
            [](NumberedBuff& buff, const Blow&) {
                if (!buff.GetRandomResult() || !buff.Has("value"))
                    return;
                Add(buff, *buff.buffValue, { { "value", &V::penPhyMulTemp }, { "value", &V::penMagMulTemp } });
                buff.CreateTriggerEff();
            } },
    { .id = 91314,
        .hears = BeforeHit,
        .blow = IfThen([](NumberedBuff& buff,
                           const Blow& blow) { return blow.hurt.CurrentLifePoints() < buff.GetValue<float>("hp") || IsWeak(buff, blow); },
            { { "hurtM", &V::hurtMultiplyTemp } }) },
    { .id = 91317,
        .hears = BeforeHit,
        .blow = IfThen([](NumberedBuff&, const Blow& blow) { return LifeShare(blow.hit) < LifeShare(blow.hurt); },
            { { "hurtM", &V::hurtMultiplyTemp } }) },
    { .id = 91321, .hears = BeforeHit, .blow = IfOnce(RollsEachTime, { { "hurt", &V::hurtTemp }, { "hurtM", &V::hurtMultiplyTemp } }) },
    { .id = 91322, .hears = BeforeHit, .blow = IfOnce(IsWeak, { { "hurt", &V::hurtTemp }, { "hurtM", &V::hurtMultiplyTemp } }) },
    { .id = 91323, .hears = Crit, .blow = IfOnce({}, { { "hurt", &V::hurtTemp }, { "hurtM", &V::hurtMultiplyTemp } }) },
    { .id = 91326, .hears = BeforeHurt, .blow = IfThen({}, { { "hurtM", &V::bearHurtMultiplyTemp, -1 } }) },
    { .id = 91327,
        .hears = BeforeHit,
        .blow = IfThen([](NumberedBuff&, const Blow& blow) { return std::abs(LifeShare(blow.hit) - 1) < 1e-5f; },
            { { "hurtM", &V::hurtMultiplyTemp } }) },
    { .id = 91405, .type2 = 0, .hears = BeforeHit, .blow = IfThen(IsWeak, { { "hurtM", &V::hurtMultiplyTemp } }) },
    { .id = 91406, .type2 = 0, .hears = BeforeHit, .blow = HurtMarked },
    { .id = 91407, .type2 = 0, .hears = BeforeHit, .blow = HurtMarked },
    { .id = 91411, .type2 = 0, .hears = BeforeHit, .blow = HurtMarked },
    { .id = 91804,
        .hears = BeforeHit,
        .blow =
            [](NumberedBuff& buff, const Blow& blow) {
                if (blow.hurt.object->tag == "Boss")
                    OwnFirst({ { "hurt", &V::hurtTemp }, { "hurtM", &V::hurtMultiplyTemp } })(buff);
            } },
    { .id = 91902,
        .hears = Hurt,
        .blow =
            [](NumberedBuff& buff, const Blow& blow) {
                if (blow.damage > 0 && !blow.isDied) // "gaugeHurtM" is a factor, not a percentage
                    buff.Once([&](BaseBuff&) { buff.buffValue->gaugeHurtMultipleTemp += float(buff.GetValue<int32_t>("gaugeHurtM")); });
            } },

    // Effects for some seconds
    { .id = 10012,
        .hears = Hurt,
        .blow =
            [](NumberedBuff& buff, const Blow& blow) {
                if (!blow.info.buffCrit || !buff.IsReady() || blow.isDied || !Rolls(buff))
                    return;
                buff.Open(Turn({ &V::isInvincible }, true));
                buff.CreateTriggerEff();
            } },
    { .id = 10032,
        .hears = Hurt,
        .blow =
            [](NumberedBuff& buff, const Blow& blow) {
                if (!blow.info.buffCrit || blow.isDied || !Rolls(buff))
                    return;
                buff.Open(Own({ { "defM", &V::defPhyMul }, { "defM", &V::defMagMul } }));
                buff.CreateTriggerEff();
            } },
    { .id = 10037,
        .hears = UpdateType::HPChange,
        .lifeChanged =
            [](NumberedBuff& buff) {
                if (!buff.IsReady() || !buff.Has("defM") || LifeShare(*buff.owner()) >= buff.Amount("hpM") || !Rolls(buff))
                    return;
                buff.Open(Own({ { "defM", &V::defPhyMul }, { "defM", &V::defMagMul } }));
                buff.CreateTriggerEff();
            } },
    { .id = 10042, .update = SaveEnergy },
    { .id = 90803,
        .hears = UpdateType::HPChange,
        .lifeChanged =
            [](NumberedBuff& buff) {
                if (LifeShare(*buff.owner()) < buff.Amount("hpM"))
                    Armour(buff);
            } },
    { .id = 90804, .hears = Crit, .blow = [](NumberedBuff& buff, const Blow&) { Armour(buff); } },
    { .id = 91310,
        .hears = AfterHit,
        .blow = IfOpen([](NumberedBuff&, const Blow& blow) { return blow.isDied; }, { { "def", &V::defPhy }, { "defM", &V::defPhyMul } }) },
    { .id = 91315,
        .hears = AfterHit,
        .blow = IfOpen([](NumberedBuff&, const Blow& blow) { return blow.damage <= 0 && !blow.isDied; }, { { "critR", &V::critRate } }) },
    { .id = 91316,
        .hears = Hurt,
        .blow = IfOpen([](NumberedBuff&, const Blow& blow) { return blow.damage <= 0 && !blow.isDied; }, { { "atkM", &V::atkPhyMul } }) },
    { .id = 91319,
        .hears = AfterHit,
        .blow = IfOpen([](NumberedBuff&, const Blow& blow) { return blow.damage > 0; }, { { "speedM", &V::moveSpeedMultiply } }) },
    { .id = 91320,
        .hears = Crit,
        .blow = IfOpen(
            [](NumberedBuff& buff, const Blow& blow) {
                if (!IsWeak(buff, blow))
                    return false;
                buff.probability = buff.GetValue<float>("probability") / 100;
                return Rolls(buff);
            },
            { { "critR", &V::critRate } }) },
    { .id = 91324,
        .hears = AfterHit,
        .blow = IfOpen([](NumberedBuff& buff, const Blow& blow) { return blow.damage > 0 && blow.isDied && buff.GetRandomResult(); },
            { { "critR", &V::critRate } }) },

    // Effects on the other fighter
    { .id = 10001,
        .hears = AfterHit,
        .blow = IfSpread(
            [](NumberedBuff& buff, const Blow& blow) { return !IsExcluded(buff, blow); }, Own({ { "speedM", &V::moveSpeedMultiply, -1 } })),
        .spreads = true },
    { .id = 10002,
        .hears = AfterHit,
        .blow = IfSpread(IsAllowedAndRolls, Own({ { "speedM", &V::moveSpeedMultiply, -1 } })),
        .spreads = true },
    { .id = 10003,
        .hears = BeforeHit,
        .blow = IfSpread(RollsWhenReady, Turn({ &V::canUseSkill, &V::canNormalAttack }, false)),
        .spreads = true },
    { .id = 10004, .hears = AfterHit, .blow = Poison, .spreads = true },
    { .id = 10033, .hears = AfterHit, .blow = IfSpread(IsAllowedAndRolls, Own({ { "defM", &V::defPhyMul, -1 } })), .spreads = true },
    { .id = 10034, .hears = AfterHit, .blow = IfSpread(IsAllowedAndRolls, Own({ { "defM", &V::defMagMul, -1 } })), .spreads = true },
    { .id = 10035,
        .hears = AfterHit,
        .blow = IfSpread([](NumberedBuff& buff, const Blow&) { return buff.GetRandomResult(); },
            Own({ { "defM", &V::defPhyMul, -1 }, { "defM", &V::defMagMul, -1 } })),
        .spreads = true },
    { .id = 10038,
        .hears = AfterHit,
        .blow = IfSpread(
            [](NumberedBuff& buff, const Blow&) {
                const bool isReady = buff.IsReady();
                if (isReady)
                    buff.Trigger();
                return isReady;
            },
            [](NumberedBuff& buff) { // "atkM" is the percentage that is left
                const float taken = buff.Has("atkM") ? 1 - buff.Amount("atkM") : 0;
                buff.buffValue->atkPhyMul -= taken;
                buff.buffValue->atkMagMul -= taken;
            }),
        .spreads = true },
    { .id = 90106,
        .hears = Crit,
        .blow = [](NumberedBuff& buff,
                    const Blow& blow) { buff.Spread(blow.hurt, Stun, [](NumberedBuff& given) { Harm(given, *given.owner()); }); },
        .spreads = true },
    { .id = 90203, .hears = BeforeHit, .blow = IfSpread({}, Own({ { "speedM", &V::moveSpeedMultiply, -1 } })), .spreads = true },
    { .id = 90204,
        .hears = BeforeHit,
        .blow =
            [](NumberedBuff& buff, const Blow& blow) {
                if (!CarriesListed(buff, blow.hurt))
                    return;
                buff.Once([&](BaseBuff&) {
                    buff.Give(
                        blow.hurt, buff.id * 10 + 1, buff.GetValue<float>("duration"), Own({ { "speedM", &V::moveSpeedMultiply, -1 } }));
                });
            },
        .spreads = true },
    { .id = 90901, .hears = Hurt, .blow = [](NumberedBuff& buff, const Blow& blow) { Harm(buff, blow.hit); } },
    { .id = 90902, .hears = Hurt, .blow = Retaliate },
    { .id = 91408, .type2 = 0, .hears = BeforeHit, .blow = GiveMarked(91404) }, // reduces all attributes
    { .id = 91409, .type2 = 0, .hears = BeforeHit, .blow = GiveMarked(91401) }, // reduces the attack
    { .id = 91414, .type2 = 0, .hears = BeforeHit, .blow = IfSpread({}, {}), .spreads = true },
    { .id = 91415,
        .type2 = 0,
        .hears = AfterHit,
        .blow =
            [](NumberedBuff& buff, const Blow& blow) {
                if (blow.damage > 0 && !blow.isDied) // the target's own blows then pass the buff on
                    buff.Spread(blow.hurt, {}, {}, UpdateType::Update | AfterHit);
            },
        .spreads = true },
    { .id = 91420, .type2 = 0, .hears = BeforeHit, .blow = BreakGate, .spreads = true },
    { .id = 91701,
        .hears = BeforeHit,
        .blow =
            [](NumberedBuff& buff, const Blow& blow) {
                buff.probability = buff.GetValue<float>("probability") / 100;
                if (LifeShare(blow.hurt) < buff.GetValue<float>("hp") / 100 && buff.GetRandomResult())
                    Execute(buff, blow);
            },
        .spreads = true },
    { .id = 91702,
        .hears = BeforeHit,
        .blow =
            [](NumberedBuff& buff, const Blow& blow) {
                if (CarriesListed(buff, blow.hurt))
                    Execute(buff, blow);
            } },
});

}

}
