#include "features/activities/model/activitytreasure.h"

#include "data/activities/records.h"
#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/player/port.h"
#include "features/activities/model/countdown.h"

static const bool registered
    = DataPort::activityTreasure.Register() && Loads("user_activity_treasure", DataPort::activityTreasure, &Port_ActivityTreasure::Load);

void Port_ActivityTreasure::Load(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) {
        queue.Load(row);
        onValueChanged();
    });
    if (!queue.empty())
        CountDown("activityTreasure", queue[0]);
}

Ptr<User_activityTreasure> Port_ActivityTreasure::GetUserOne()
{
    const int32_t uid = DataPort::user->Uid();
    const auto others = Where(queue, [&](const User_activityTreasure& treasure) { return treasure.uid != uid; });
    for (const auto& other : others)
        queue.Remove(other->id);
    if (queue.empty())
        return nullptr;
    if (!others.empty()) // until now, the countdown may have shown another player's treasure
        CountDown("activityTreasure", queue[0]);
    return queue[0];
}
