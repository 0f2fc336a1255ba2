#include "features/activities/model/activitysnatch.h"

#include "data/activities/records.h"
#include "data/base/loads.h"

static const bool registered
    = DataPort::activitySnatch.Register() && Loads("user_activity_snatch", DataPort::activitySnatch, &Port_ActivitySnatch::Load);

Port_ActivitySnatch::Port_ActivitySnatch()
    : queue(&User_activitySnatch::snid)
{
}

void Port_ActivitySnatch::Load(const json::value& value)
{
    queue.Load(value);
    onValueChanged();
}
