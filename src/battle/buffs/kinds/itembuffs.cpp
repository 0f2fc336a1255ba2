#include "battle/buffs/kinds/itembuffs.h"

#include "battle/buffs/kinds/kind.h"

namespace M::Buff {

namespace {

/// Returns how much the buff adds to a value with the maximum `all`: at each trigger, or in each simulation step if `spacing`, the seconds
/// between triggers, is 0.
float Step(const BaseBuff& buff, float all)
{
    const float amount = buff.valueType == ValeType::Percentage ? all * buff.value / 100 : buff.value;
    return buff.spacing > 0 ? amount : amount * float(TheWorld().clock.StepLength());
}

/// Changes the life for one trigger, and kills the fighter if none is left.
void StepLife(BaseBuff& buff)
{
    BaseBuff::Object& owner = *buff.owner();
    if (owner.IsDied())
        return;
    ChangeLife(owner, Step(buff, owner.LifePoints()));
    if (owner.CurrentLifePoints() <= 0)
        owner.DoKill({});
}

/// Changes the energy for one trigger.
void StepGauge(BaseBuff& buff)
{
    BaseBuff::Object& owner = *buff.owner();
    if (!owner.isLocalControl())
        return;
    const float all = owner.GaugePoints(), now = owner.CurrentGaugePoints(), step = Step(buff, all);
    const float next = std::trunc(std::clamp(now + step, 0.f, all));
    if (step < 0 || next > now) // don't reduce a value above the maximum, as another buff may still raise the maximum in this step
        owner.CurrentGaugePoints(next);
}

}

/// Raises the physical attack by an amount. Percentages have no effect.
bool AtkBuff::Enter()
{
    onUpdateBuffAction = [](BaseBuff& buff) {
        if (buff.valueType == ValeType::Point)
            buff.buffValue->atkPhy += int32_t(buff.value);
    };
    return BaseBuff::Enter();
}

/// Raises the physical defence by an amount. Percentages have no effect.
bool DefBuff::Enter()
{
    onUpdateBuffAction = [](BaseBuff& buff) {
        if (buff.valueType == ValeType::Point)
            buff.buffValue->defPhy += int32_t(buff.value);
    };
    return BaseBuff::Enter();
}

/// Restores life once.
bool HPBuff::Enter()
{
    onEnterBuffAction = [](BaseBuff& buff) {
        Object& owner = *buff.owner();
        ChangeLife(owner, buff.valueType == ValeType::Percentage ? owner.LifePoints() * buff.value / 100 : buff.value);
    };
    return BaseBuff::Enter();
}

/// Restores energy once.
bool GaugeBuff::Enter()
{
    onEnterBuffAction = [](BaseBuff& buff) {
        Object& owner = *buff.owner();
        const float all = owner.GaugePoints(), gain = buff.valueType == ValeType::Percentage ? all * buff.value / 100 : buff.value;
        owner.CurrentGaugePoints(std::trunc(std::min(all, owner.CurrentGaugePoints() + gain)));
    };
    return BaseBuff::Enter();
}

/// Changes the life at the beginning and at each trigger.
bool HPAdvancedBuff::Enter()
{
    onEnterBuffAction = onUpdateBuffAction = StepLife;
    return BaseBuff::Enter();
}

/// Changes the energy at the beginning and at each trigger.
bool GaugeAdvancedBuff::Enter()
{
    onEnterBuffAction = onUpdateBuffAction = StepGauge;
    return BaseBuff::Enter();
}

/// Updates the buff, and skips a trigger that was missed since the last update.
bool GaugeAdvancedBuff::Update()
{
    const bool goesOn = BaseBuff::Update();
    if (currentTime() >= nextTriggerTime)
        nextTriggerTime += spacing;
    return goesOn;
}

/// Changes the speed until the area that gave the buff ends it.
bool SceneMoveSpeedBuff::Enter()
{
    duration = 99999; // until the area ends the buff
    onUpdateBuffAction = [](BaseBuff& buff) {
        (buff.valueType == ValeType::Point ? buff.buffValue->moveSpeedAdd : buff.buffValue->moveSpeedMultiply) += buff.value;
    };
    return BaseBuff::Enter();
}

}
