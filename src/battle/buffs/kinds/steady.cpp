#include "battle/buffs/kinds/kind.h"
#include "data/fights/fightrolevo.h"

// Kinds of buffs that change a fighter or a whole side for as long as the buff lasts.

namespace M::Buff {

namespace {

using V = BuffValues;

/// Runs an action only while the fighter has more than "hpM" percent of its life.
Kind::Do WhenHealthy(Kind::Do action)
{
    return [action = std::move(action)](NumberedBuff& buff) {
        if (LifeShare(*buff.owner()) > buff.Amount("hpM"))
            action(buff);
    };
}

/// Whether the buff applies to the fighter's career. Without the parameter "career", it applies to all.
bool IsCareer(const NumberedBuff& buff)
{
    const Ptr<FightRoleVo> role = buff.owner()->fightRoleVo();
    return !buff.Has("career") || (role && role->career == buff.GetValue<int32_t>("career"));
}

/// Adds the bonus for the first of three limits that the fighter's life is below. `part` converts the parameters to a share of the maximum
/// life.
void Tiers(NumberedBuff& buff, const std::string& bonus, float part, float BuffValues::* total)
{
    const BaseBuff::Object& owner = *buff.owner();
    for (const char* tier : { "1M", "2M", "3M" }) {
        if (owner.CurrentLifePoints() < owner.LifePoints() * buff.GetValue<float>(std::string("hp") + tier) * part) {
            buff.buffValue->*total += buff.Amount(bonus + tier);
            return;
        }
    }
}

/// Returns the bonus for the first of three limits that the number of hits in a row exceeds.
float ComboBonus(const NumberedBuff& buff)
{
    const int32_t combo = buff.owner()->comboAttack();
    for (const char* tier : { "1", "2", "3" }) {
        if (buff.Has(std::string("combo") + tier) && buff.GetValue<float>(std::string("combo") + tier) < float(combo))
            return buff.Amount(std::string("hurt") + tier + "M");
    }
    return 0;
}

/// Runs an action only while the fighter has landed more than "combo" hits in a row.
Kind::Do InCombo(Kind::Do action)
{
    return [action = std::move(action)](NumberedBuff& buff) {
        if (buff.GetValue<float>("combo") < float(buff.owner()->comboAttack()))
            action(buff);
    };
}

/// Stores the bonus for the life that the fighter has lost so far.
void TakeWounds(NumberedBuff& buff) { buff.lastValue = buff.Amount("atkM") * float(LostSteps(buff)); }
/// Lets the buff act in each frame.
void EveryFrame(NumberedBuff& buff) { buff.spacing = 0; }

/// Raises the critical rate of everybody on the side for each of its dead.
void Avenge(NumberedBuff& buff)
{
    for (const Ref<BaseBuff::Object>& dead : SideOf(buff, /*areDead=*/true))
        buff.fallen.insert(dead->Id());
    for (const Ref<BaseBuff::Object>& alive : SideOf(buff))
        buff.fallen.erase(alive->Id());
    const int32_t before = std::exchange(buff.count, int32_t(buff.fallen.size()));
    for (const Ref<BaseBuff::Object>& friendly : SideOf(buff)) {
        if (buff.count > 0 && buff.count != before)
            buff.CreateTriggerEff(friendly->transform);
        friendly->buff->critRate += float(buff.count) * buff.Amount("critR");
    }
}

/// Adds a bonus to the attack in each frame. The buff's `tick` raises this bonus again and again.
bool Grow(NumberedBuff& buff)
{
    const bool goesOn = buff.BaseBuff::Update();
    buff.buffValue->atkPhyMul += buff.lastValue;
    buff.buffValue->atkMagMul += buff.lastValue;
    return goesOn;
}

/// Each time that the fighter has lost another fifth of its life, it becomes stronger and faster for "duration" seconds. The buff itself
/// never ends.
bool GoBerserk(NumberedBuff& buff)
{
    const float left = LifeShare(*buff.owner());
    if (left > 0 && buff.count < 4 && left < 0.8f - 0.2f * float(buff.count)) {
        buff.Once([](BaseBuff& own) {
            auto& raging = static_cast<NumberedBuff&>(own);
            ++raging.count;
            raging.Trigger();
        });
    }
    if (buff.SinceTrigger() < buff.GetValue<float>("duration")) {
        buff.lastValue = 1;
        buff.buffValue->isSuperArmor = true;
        Add(buff, *buff.buffValue, { { "atkM", &V::atkPhyMul }, { "atkM", &V::atkMagMul }, { "speedM", &V::moveSpeedMultiply } });
    } else if (std::exchange(buff.lastValue, 0) > 0) {
        buff.CreateExitEff();
    }
    return true;
}

/// Stops the fighter completely, and raises its defence meanwhile.
void Freeze(NumberedBuff& buff)
{
    Stun(buff);
    buff.buffValue->isFreeze = buff.buffValue->isSuperArmor = true;
    Add(buff, *buff.buffValue, { { "def", &V::defPhy }, { "defM", &V::defPhyMul } });
}

/// The tables refer to these kinds by their ids (see base_skill_bufftype).
const bool registered = Describe({
    // Attributes of the buff's own fighter
    { .id = 10015, .tick = Own({ { "critR", &V::critRate } }) },
    { .id = 10019, .tick = Own({ { "atkM", &V::atkPhyMul } }) },
    { .id = 10020, .tick = Own({ { "atkM", &V::atkMagMul } }) },
    { .id = 10021, .tick = Own({ { "value", &V::penPhyMul } }) },
    { .id = 10022, .tick = Own({ { "value", &V::penMagMul } }) },
    { .id = 10023, .tick = Own({ { "value", &V::tenacity } }) },
    { .id = 10029, .tick = Own({ { "defM", &V::defPhyMul } }) },
    { .id = 10030, .tick = Own({ { "defM", &V::defMagMul } }) },
    { .id = 10041, .tick = Own({ { "gaugeUsageM", &V::gaugeUsageMultiple, -1 } }) },
    { .id = 10043, .tick = Own({ { "gaugeM", &V::maxMpM } }) },
    { .id = 90201, .tick = Own({ { "speed", &V::moveSpeedAdd, -1 }, { "speedM", &V::moveSpeedMultiply, -1 } }) },
    { .id = 90604, .tick = Own({ { "value", &V::suckingBlood } }) },
    { .id = 91102, .tick = Own({ { "cdM", &V::cdMultiple, -1 } }) },
    { .id = 91103, .tick = Own({ { "moveTimes", &V::moveTimes } }) },
    { .id = 91104, .tick = Own({ { "moveTimesCD", &V::moveTimesCD, -1 }, { "moveTimesCDM", &V::moveTimesCDMultiple, -1 } }) },
    { .id = 91301, .type2 = 0, .tick = Own({ { "atk", &V::atkPhy }, { "atkM", &V::atkPhyMul } }) },
    { .id = 91307, .tick = Own({ { "critHurtM", &V::crit }, { "critR", &V::critRate } }) },
    { .id = 91318, .tick = Own({ { "hurt", &V::hurt }, { "hurtM", &V::hurtMultiply } }) },
    { .id = 91401,
        .tick =
            [](NumberedBuff& buff) {
                OwnFirst({ { "atk", &V::atkPhy, -1 }, { "atkM", &V::atkPhyMul, -1 } })(buff);
                Add(buff, *buff.buffValue, { { "magM", &V::atkMagMul, -1 } });
            },
        .enter = EveryFrame },
    { .id = 91402, .type2 = 0, .tick = OwnFirst({ { "def", &V::defPhy, -1 }, { "defM", &V::defPhyMul, -1 } }), .enter = EveryFrame },
    { .id = 91403, .type2 = 0, .tick = OwnFirst({ { "hurt", &V::bearHurt }, { "hurtM", &V::bearHurtMultiply } }) },
    { .id = 91404, .type2 = 0, .tick = Own({ { "valueM", &V::totalPropertyM } }), .enter = EveryFrame },
    { .id = 91410, .type2 = 0, .tick = Own({ { "hurtM", &V::bearHurtMultiply } }) },
    { .id = 91412, .type2 = 0, .tick = Own({ { "tenM", &V::tenacityMultiple, -1 } }) },
    { .id = 91413, .type2 = 0, .tick = OwnFirst({ { "hurt", &V::hurt, -1 }, { "hurtM", &V::hurtMultiply, -1 } }), .enter = EveryFrame },
    { .id = 91801, .tick = Own({ { "atk", &V::atkPhy }, { "atkM", &V::atkPhyMul } }) },
    { .id = 91802, .type2 = 0, .tick = Own({ { "def", &V::defPhy }, { "defM", &V::defPhyMul } }) },
    { .id = 91901, .tick = Own({ { "gaugeKill", &V::gaugeKill } }) },
    { .id = 92003, .tick = Own({ { "atk", &V::atkPhy }, { "atk", &V::atkMag }, { "atkM", &V::atkPhyMul }, { "atkM", &V::atkMagMul } }) },
    { .id = 92004, .tick = Own({ { "def", &V::defPhy }, { "def", &V::defMag }, { "defM", &V::defPhyMul }, { "defM", &V::defMagMul } }) },
    { .id = 92006, .tick = Own({ { "speed", &V::moveSpeedAdd }, { "speedM", &V::moveSpeedMultiply } }) },

    // Attributes of the whole side
    { .id = 10025, .tick = Avenge },
    { .id = 10027, .tick = Side({ { "defM", &V::defPhyMul } }) },
    { .id = 10028, .tick = Side({ { "defM", &V::defMagMul } }) },
    { .id = 10040, .tick = Side({ { "gauge", &V::maxMp } }) },
    { .id = 91300,
        .type2 = 0,
        .tick = Side({ { "atk", &V::atkPhy }, { "atkM", &V::atkPhyMul }, { "magM", &V::atkMagMul } }, Friends::OnField) },
    { .id = 91309, .tick = Side({ { "def", &V::defPhy }, { "defM", &V::defPhyMul } }, Friends::OnField) },

    // What the fighter can do: move, use skills, resist blows
    { .id = 90101, .tick = Stun },
    { .id = 90102, .tick = Freeze },
    { .id = 90103,
        .tick =
            [](NumberedBuff& buff) {
                Stun(buff);
                Add(buff, *buff.buffValue, { { "def", &V::defPhy }, { "defM", &V::defPhyMul } });
            } },
    { .id = 90104, .tick = Stun, .enter = [](NumberedBuff& buff) { Harm(buff, *buff.owner()); } },
    { .id = 90105,
        .hears = UpdateType::BeforeHitUpdate,
        .blow = [](NumberedBuff& buff, const Blow& blow) { buff.Spread(blow.hurt, Freeze); },
        .spreads = true },
    { .id = 90202, .tick = Turn({ &V::canMovement }, false) },
    { .id = 90402,
        .type2 = 0,
        .hears = UpdateType::HPChange,
        .tick = Stun,
        .lifeChanged =
            [](NumberedBuff& buff) {
                buff.onUpdateBuffAction = {};
                buff.EndTime();
            } },
    { .id = 90701, .tick = Turn({ &V::canUseSkill }, false) },
    { .id = 90801, .tick = Turn({ &V::isInvincible }, true) },
    { .id = 90802, .tick = Turn({ &V::isSuperArmor }, true) },
    { .id = 90807, .tick = Turn({ &V::physicalArmor, &V::physicalImmunity }, true) },
    { .id = 90808, .tick = Turn({ &V::magicArmor, &V::magicImmunity }, true) },
    { .id = 91201, .type2 = 0, .tick = Turn({ &V::canMovement }, false) },
    { .id = 91202, .type2 = 0, .tick = Stun },
    { .id = 91803, .tick = Turn({ &V::isSuperArmor }, true) },

    // Without effect of their own; other buffs test whether a fighter has them
    { .id = 91001 },
    { .id = 91101 },
    { .id = 91501 },

    // Depending on life, career or the number of hits in a row
    { .id = 10013,
        .hears = UpdateType::HPChange,
        .tick = [](NumberedBuff& buff) { buff.buffValue->critRate += buff.lastValue; },
        .lifeChanged = [](NumberedBuff& buff) { buff.lastValue = buff.Amount("critR") * float(LostSteps(buff)); } },
    { .id = 10014,
        .hears = UpdateType::HPChange,
        .tick =
            [](NumberedBuff& buff) {
                buff.buffValue->atkPhyMul += buff.lastValue;
                buff.buffValue->atkMagMul += buff.lastValue;
            },
        .enter = TakeWounds, // counts the life that is already lost
        .lifeChanged = TakeWounds },
    { .id = 91302,
        .type2 = 0,
        .tick =
            [](NumberedBuff& buff) {
                if (IsCareer(buff))
                    Add(buff, *buff.buffValue, { { "def", &V::defPhy }, { "defM", &V::defPhyMul } });
            } },
    { .id = 91303,
        .type2 = 0,
        .hears = UpdateType::HPChange,
        .tick = [](NumberedBuff& buff) { buff.buffValue->atkPhyMul += buff.lastValue; },
        .lifeChanged = [](NumberedBuff& buff) { buff.lastValue = buff.Amount("atkM") * float(LostSteps(buff)); } },
    { .id = 91304,
        .type2 = 0,
        .hears = UpdateType::HPChange,
        .tick = [](NumberedBuff& buff) { buff.buffValue->defPhyMul += buff.lastValue; },
        // Here "defM" is a factor, not a percentage.
        .lifeChanged = [](NumberedBuff& buff) { buff.lastValue = buff.GetValue<float>("defM") * float(LostSteps(buff)); } },
    { .id = 91305, .type2 = 0, .tick = [](NumberedBuff& buff) { Tiers(buff, "hurt", 0.01f, &V::hurtMultiply); } },
    // Here the limits are shares of 1, not percentages.
    { .id = 91306, .type2 = 0, .tick = [](NumberedBuff& buff) { Tiers(buff, "def", 1, &V::defPhyMul); } },
    { .id = 91311, .tick = WhenHealthy([](NumberedBuff& buff) {
         buff.buffValue->hurt += buff.GetValue<float>("hurt");
         buff.buffValue->hurtMultiply += buff.Amount("hurtM");
     }) },
    { .id = 91312, .tick = WhenHealthy(Own({ { "speed", &V::moveSpeedAdd }, { "speedM", &V::moveSpeedMultiply } })) },
    { .id = 91313, .tick = WhenHealthy(Own({ { "gaugeUsage", &V::gaugeUsage }, { "gaugeUsageM", &V::gaugeUsageMultiple } })) },
    { .id = 91325,
        .hears = UpdateType::BeforeHitUpdate,
        .blow =
            [](NumberedBuff& buff, const Blow&) {
                if (IsCareer(buff))
                    buff.Once([&](BaseBuff&) { Add(buff, *buff.buffValue, { { "critHurtM", &V::hurtMultiplyTemp } }); });
            } },
    { .id = 91328, .tick = [](NumberedBuff& buff) { buff.lastValue += buff.Amount("atkM"); }, .update = Grow },
    { .id = 91329, .update = GoBerserk },
    { .id = 91601,
        .hears = UpdateType::ComboUpdate,
        .combo =
            [](NumberedBuff& buff) {
                const float bonus = ComboBonus(buff);
                buff.buffValue->hurtMultiply += bonus - std::exchange(buff.lastValue, bonus);
            },
        .update =
            [](NumberedBuff& buff) {
                buff.lastValue = buff.currentTime() < buff.duration ? ComboBonus(buff) : 0;
                buff.buffValue->hurtMultiply += buff.lastValue;
                return buff.currentTime() < buff.duration;
            } },
    { .id = 91602, .tick = InCombo(Own({ { "critR", &V::critRate } })) },
    { .id = 91603, .tick = InCombo(Own({ { "critHurtM", &V::hurtMultiply } })) },
});

}

}
