#include "features/shop/model/renewaction.h"

#include "core/above/screens.h"
#include "data/activities/records.h"
#include "data/base/dataport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/settings.h"
#include "features/shop/model/actionget.h"
#include "game/arrival.h"
#include "game/singleton.h"
#include "net/request.h"
#include "platform/values/convert.h"

DESCRIBE(RenewAction, UpdateTime)
DESCRIBE(ReNewBuyAction, UpdateTime)

namespace {

constexpr int32_t leastPause = 60; // seconds between two requests

/// Adds the component T to the game's global object, unless it is there already.
template <class T>
void Begin()
{
    const auto everything = Singleton::Instance()->object;
    if (!everything->Find<T>())
        everything->template Add<T>();
}

/// Removes the component T from the game's global object.
template <class T>
void End()
{
    if (Singleton::isValue())
        if (const auto running = Singleton::Instance()->object->Find<T>())
            running->Destroy();
}

const bool registered = DataPort::AtReset(&End<RenewAction>) && DataPort::AtReset(&End<ReNewBuyAction>)
    && OnArrival("RenewAction", &Begin<RenewAction>) && OnArrival("ReNewBuyAction", &Begin<ReNewBuyAction>);

}

void RenewAction::OnStart() { Repeat(0, 5, "UpdateTime"); }

/// Requests the player's stamina when some has probably grown back.
void RenewAction::UpdateTime()
{
    constexpr int32_t late = 10; // in seconds; the request is sent late, in case this clock is ahead of the server's
    const auto& user = DataPort::user->data;
    const auto& rules = DataPort::BaseInit;
    if (!user || !rules || user->action >= rules->actionMax || rules->renewActionTime == -1)
        return;
    const int32_t now = Singleton::Instance()->curServerTime();
    if (now - int32_t(user->actionTime) < rules->renewActionTime + late || now - lastRequest < leastPause)
        return;
    lastRequest = now;
    Request("Action.Renew").Quietly().Send(*this);
}

Signal<>& ReNewBuyAction::OnServerCallBack()
{
    static Signal<> answered;
    return answered;
}

/// Reads the times at which free stamina is available: {"0":{"timeS":43200,"timeE":50400}}. Five seconds are added to each time, in case
/// this clock is ahead of the server's.
void ReNewBuyAction::OnCreate()
{
    constexpr int32_t late = 5, day = 86'400;
    const auto& free = DataPort::actionGet->userActivityAction;
    if (!free || !DataPort::BaseInit)
        return;
    boost::system::error_code error;
    const json::value hours = json::parse(DataPort::BaseInit->actionPro, error);
    if (error || !hours.is_object())
        return;
    listTimerRefresh = { late };
    for (size_t i = 0; i < free->status.size(); ++i)
        if (const json::value* hour = hours.get_object().if_contains(std::to_string(i)); hour && hour->is_object())
            for (const char* key : { "timeS", "timeE" })
                if (const json::value* moment = hour->get_object().if_contains(key))
                    listTimerRefresh.push_back(values::ParsedInt(*moment) + late);
    if (listTimerRefresh.size() > 1)
        listTimerRefresh.push_back(day);
}

void ReNewBuyAction::OnStart() { Repeat(0, 1, "UpdateTime"); }

int32_t ReNewBuyAction::IntervalAt(const std::vector<int32_t>& moments, int32_t secondOfDay)
{
    for (size_t i = 0; i + 1 < moments.size(); ++i)
        if (moments[i] < secondOfDay && secondOfDay <= moments[i + 1])
            return int32_t(i);
    return -1;
}

/// Requests the data about free stamina when the next interval of the day has begun.
void ReNewBuyAction::UpdateTime()
{
    const int32_t now = Singleton::Instance()->curServerTime();
    const int32_t interval = IntervalAt(listTimerRefresh, now - Singleton::Instance()->dayZero);
    if (!above::screens->HasMain() || interval == -1 || interval == currentTimerIndex)
        return;
    if (currentTimerIndex == -1) {
        currentTimerIndex = interval;
        return;
    }
    if (now - lastRequest < leastPause)
        return;
    lastRequest = now;
    currentTimerIndex = interval;
    Request("ActionGet.getActionData").Quietly().Send(*this, [](ReNewBuyAction&) { OnServerCallBack()(); });
}
