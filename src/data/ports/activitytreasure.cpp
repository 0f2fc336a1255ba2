#include "activitytreasure.h"

#include "countdown.h"
#include "data/records/activity.h"
#include "loads.h"
#include "search.h"
#include "user.h"

static const bool known = DataPort::activityTreasure.Register()
    && Loads("user_activity_treasure", DataPort::activityTreasure, &Port_ActivityTreasure::Load);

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
    for (const auto& other : Where(queue, [&](const User_activityTreasure& treasure) { return treasure.uid != uid; }))
        queue.Remove(other->id);
    return queue.empty() ? nullptr : queue[0];
}
