#include "features/activities/model/planbetting.h"

#include "data/ports/loads.h"
#include "data/records/plan.h"

static const bool known = DataPort::planBetting.Register() && Loads("user_plan_betting", DataPort::planBetting, &Port_PlanBetting::Load);

void Port_PlanBetting::Load(const json::value& value)
{
    queue.Load(value);
    onValueChanged();
}
