#include "data/ports/activitytreasure.h"

#include "data/ports/countdown.h"
#include "data/records/activity.h"
#include "data/ports/loads.h"
#include "data/ports/search.h"
#include "data/ports/user.h"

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
