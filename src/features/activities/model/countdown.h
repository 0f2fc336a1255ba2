#pragma once

#include "game/singleton.h"

/// Updates the seconds left in a record once a second. A running countdown with the same name is replaced, since its length may be
/// outdated.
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
