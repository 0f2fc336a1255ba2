#pragma once

#include "core/game/singleton.h"

/// Counts the seconds left of a record down, once a second. A countdown of that name that runs already begins anew: going on
/// it would keep the length that it was started with.
template <class Record>
void CountDown(const std::string& name, const Ptr<Record>& record)
{
    const Ref<GlobalTimer> timer = Singleton::Instance()->globalTimer();
    timer->CancelTimer(name);
    record->ETNow = std::max(record->ET - static_cast<int32_t>(Singleton::Instance()->curServerTime()), 0);
    timer->AddTimer(name, static_cast<float>(record->ETNow), [weak = record.Weak()](float left, const std::string&) {
        if (const auto counted = weak.lock())
            counted->ETNow = static_cast<int32_t>(left);
    });
}
