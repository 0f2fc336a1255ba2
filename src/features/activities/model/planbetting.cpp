#include "features/activities/model/planbetting.h"

#include "data/activities/planrecords.h"
#include "data/activities/planrows.h"
#include "data/base/loads.h"

static const bool registered
    = DataPort::planBetting.Register() && Loads("user_plan_betting", DataPort::planBetting, &Port_PlanBetting::Load);

void Port_PlanBetting::Load(const json::value& value)
{
    queue.Load(value);
    OnValueChange();
}

void Port_PlanBetting::LoadBase(const json::value& rows)
{
    listBase.clear();
    ForEachRow(rows, [this](const json::object& row) { listBase.push_back(NewRecord<Base_plan_betting>(row)); });
}

Ptr<User_planBetting> Port_PlanBetting::GetUser() const { return queue.empty() ? nullptr : queue[0]; }
