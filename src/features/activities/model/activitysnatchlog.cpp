#include "features/activities/model/activitysnatchlog.h"

#include "data/activities/records.h"
#include "data/base/loads.h"

static const bool registered = DataPort::activitySnatchLog.Register()
    && Loads("user_activity_snatch_log", DataPort::activitySnatchLog, &Port_ActivitySnatchLog::Load)
    && Loads("my_activity_snatch_log", DataPort::activitySnatchLog, &Port_ActivitySnatchLog::LoadMy);

/// Loads rows into one of the two logs, which keep the ten newest wins.
void Port_ActivitySnatchLog::LoadInto(Log& log, const json::value& value)
{
    ForEachRow(value, [&](const json::object& row) {
        log.Load(row);
        log.Sort([](const auto& a, const auto& b) { return a->id > b->id; });
        while (log.size() > 10)
            log.Remove(log.All().back()->id);
    });
    onValueChanged();
}
