#include "features/activities/model/activitytreasurelog.h"

#include "data/activities/records.h"
#include "data/base/loads.h"
#include "data/base/recordlist.h"

static const bool registered = DataPort::activityTreasureLog.Register()
    && Loads("user_activity_treasure_log", DataPort::activityTreasureLog, &Port_ActivityTreasureLog::Load)
    && Loads("activity_treasure_log", DataPort::activityTreasureLog, &Port_ActivityTreasureLog::Load);

void Port_ActivityTreasureLog::Load(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) {
        if (queue.empty())
            queue.push_back(NewRecord<User_activityTreasureLog>(row));
        else
            queue[0]->SetData(row);
        onValueChanged(queue[0]);
    });
}
