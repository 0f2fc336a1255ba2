#include "features/shop/model/renewaction.h"

#include "core/above/screens.h"
#include "data/activities/records.h"
#include "data/player/settings.h"
#include "features/shop/model/actionget.h"
#include "game/townservice.h"
#include "net/request.h"
#include "platform/values/convert.h"

DESCRIBE(ReNewBuyAction, UpdateTime)

static const bool registered = TownService<ReNewBuyAction>("ReNewBuyAction");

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
    constexpr int32_t leastPause = 60; // seconds between two requests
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
