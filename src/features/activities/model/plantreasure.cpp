#include "features/activities/model/plantreasure.h"

#include "data/activities/planport.h"
#include "data/activities/planrecords.h"
#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/player/port.h"
#include "features/activities/model/countdown.h"

#include <fmt/format.h>

static const bool registered
    = PlanPort<Port_planTreasure>::Register() && LoadsPlan("user_plan_treasure", &Port_ActivityYY::planTreasure, &Port_planTreasure::Load);

void Port_planTreasure::Load(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) {
        const auto plan = GetListData(values::ParsedInt(row.at("pid")));
        plan->queue.Load(row);
        onValueChanged();
        CountDown(fmt::format("activityTreasure#{}", plan->pid), plan->queue[0]);
    });
}

Ptr<PlanTreasureData> Port_planTreasure::GetListData(int32_t pid)
{
    auto& plan = listPlanTreasureData[pid];
    return plan ? plan : plan = New<PlanTreasureData>(pid);
}

Ptr<User_planTreasure> Port_planTreasure::GetUserOne(int32_t pid)
{
    auto& treasures = GetListData(pid)->queue;
    const int32_t uid = DataPort::user->Uid();
    const auto others = Where(treasures, [&](const User_planTreasure& treasure) { return treasure.uid != uid; });
    for (const auto& other : others)
        treasures.Remove(other->id);
    if (treasures.empty())
        return nullptr;
    if (!others.empty()) // until now, the countdown may have shown another player's treasure
        CountDown(fmt::format("activityTreasure#{}", pid), treasures[0]);
    return treasures[0];
}
