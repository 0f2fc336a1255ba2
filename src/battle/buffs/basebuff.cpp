#include "battle/buffs/basebuff.h"

#include "battle/actors/battlestageobject.h"
#include "battle/buffs/buffcontroller.h"

#include <set>

namespace M::Buff {

namespace {

double Now() { return TheWorld().clock.StepNow(); }

std::set<std::string> reported;
const bool isForgotten = OnFreshStart([] { reported.clear(); });

}

float BaseBuff::currentTime() const { return float(Now() - enterTime); }
BaseBuff::Object* BaseBuff::owner() const { return buffValue ? buffValue->owner.Get() : nullptr; }

const json::value* BaseBuff::Find(const std::string& key) const { return valueDict ? valueDict->Find(key) : nullptr; }

/// Logs that a parameter can't be read, but only once for each buff and parameter.
void BaseBuff::ReportUnreadable(const std::string& key) const
{
    if (reported.insert(fmt::format("{}.{}", id, key)).second)
        spdlog::error("the parameter {} of buff {} can't be read", key, id);
}

bool BaseBuff::GetRandomResult()
{
    // `<=`, so that a probability of 1 never fails.
    return randomResult = TheWorld().random.Share() <= probability;
}

bool BaseBuff::Enter()
{
    enterTime = Now();
    if (!randomResult || !isValid)
        return false;
    CreateEnterEff();
    if (onEnterBuffAction)
        onEnterBuffAction(*this);
    if (!isTriggerBuffOnEnter) {
        if (duration > 0)
            return true;
        isTriggerBuffOnEnter = true;
    }
    CreateHitEff();
    if (onUpdateBuffAction)
        onUpdateBuffAction(*this);
    return true;
}

bool BaseBuff::Update()
{
    if (currentTime() >= duration)
        return false;
    CreateUpdateEff();
    if (currentTime() < nextTriggerTime)
        return true;
    nextTriggerTime += spacing;
    if (isValid && randomResult) {
        if (onUpdateBuffAction)
            onUpdateBuffAction(*this);
        CreateHitEff();
    }
    return true;
}

void BaseBuff::SetDuration(float seconds, bool updateEnterTime)
{
    if (updateEnterTime) {
        enterTime = Now();
        nextTriggerTime = 0;
    }
    duration = seconds;
}

}
