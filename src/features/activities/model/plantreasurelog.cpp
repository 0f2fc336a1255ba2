#include "features/activities/model/plantreasurelog.h"

#include "data/activities/planport.h"
#include "data/activities/planrecords.h"

static const bool registered = PlanPort<Port_PlanTreasureLog>::Register()
    && LoadsPlan("user_plan_treasure_log", &Port_ActivityYY::planTreasureLog, &Port_PlanTreasureLog::Load);

void Port_PlanTreasureLog::Load(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) {
        Ptr<User_planTreasureLog>& latest = latest_[values::Int(row.at("pid"))];
        Refresh(latest, row);
        onValueChanged(latest);
    });
}

Ptr<User_planTreasureLog> Port_PlanTreasureLog::GetLatest(int32_t pid) const
{
    const auto found = latest_.find(pid);
    return found == latest_.end() ? nullptr : found->second;
}
