#include "battle/actors/battlestageobject.h"

DESCRIBE(M::Battle::BattleStageObject)
REMOTE(M::Battle::BattleStageObject, RumqRPC_ShowFlashingEffect, Master, float, int32_t)

namespace M::Battle {

void BattleStageObject::OnCreate()
{
    StageObject::OnCreate();
    if (!buff)
        buff = std::make_shared<Buff::BuffController>(*this);
}

void BattleStageObject::OnEnable()
{
    Buff::BuffManager::CreateInstance()->AddBuffController(buff);
    battleGuid = fmt::format("{}_{}", world.clock.RealNow(), object->Id());
}

/// Dead objects lose their buffs when they are disabled; living ones keep them. The flashing is reset here because its coroutine stops with
/// the object.
void BattleStageObject::OnDisable()
{
    ClearFlashingEffect();
    if (IsDied() && Buff::BuffManager::IsValid())
        Buff::BuffManager::I()->RemoveBuffController(buff);
}

void BattleStageObject::LifePoints(float value)
{
    if (characterInfo)
        characterInfo->LifePoints(value);
}

void BattleStageObject::CurrentLifePoints(float value)
{
    if (isLocalControl())
        StoreLife(value);
}

void BattleStageObject::OwnLife(float value)
{
    if (!characterInfo || !isLocalControl())
        return;
    characterInfo->Life() = value;
    if (buff)
        buff->HPChangeUpdate(*this);
}

void BattleStageObject::StoreLife(float value)
{
    const float before = CurrentLifePoints();
    if (characterInfo)
        characterInfo->currentLifePoints(value);
    lifeLost += std::max(0.f, before - std::max(0.f, CurrentLifePoints()));
    if (buff)
        buff->HPChangeUpdate(*this);
}

void BattleStageObject::CurrentGaugePoints(float value)
{
    if (characterInfo)
        characterInfo->currentGaugePoints(value);
}

void BattleStageObject::CurrentRagePoint(float value)
{
    if (characterInfo)
        characterInfo->currentRagePoint = value;
}

void BattleStageObject::armored(bool value)
{
    if (characterInfo)
        characterInfo->armored = value;
}

void BattleStageObject::Owners::Take(const Clock& clock, const void* who, bool begins)
{
    Pass(clock);
    if (begins || now_ == who || before_ == who)
        now_ = who;
}

bool BattleStageObject::Owners::Bars(const Clock& clock, const void* who) const
{
    Pass(clock);
    return now_ && before_ && (now_ != who || before_ != who);
}

void BattleStageObject::Owners::Pass(const Clock& clock) const
{
    const double now = clock.StepNow();
    if (now == at_)
        return;
    before_ = now - at_ < 1.5 * clock.StepLength() ? now_ : nullptr;
    now_ = nullptr;
    at_ = now;
}

// An inactive object can't start routines. In a room, the call may arrive after the fighter has left.
void BattleStageObject::ShowFlashingEffect(float time, int32_t times)
{
    if (object->ActiveInScene())
        Start(Flash(time, times));
}

/// Makes the object flash `times` times within `time` seconds.
Routine BattleStageObject::Flash(float time, int32_t times)
{
    const float part = times > 0 ? time / float(2 * times) : 0;
    for (float passed = 0; passed <= time; passed += world.clock.StepLength()) {
        // The alpha value goes from 1 to 0.2, then alternates between 0.8 and 0.2, with linear interpolation.
        const float at = part > 0 ? passed / part : 0;
        const auto key = [](int index) { return index == 0 ? 1.f : index % 2 ? 0.2f : 0.8f; };
        const int before = std::min(int(at), 2 * times);
        const int after = std::min(before + 1, 2 * times);
        DoFlashingEffect(times > 0 ? glm::mix(key(before), key(after), at - std::floor(at)) : 1);
        co_await PhysicsStep();
    }
    ClearFlashingEffect();
}

}
