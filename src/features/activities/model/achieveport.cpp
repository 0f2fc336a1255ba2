#include "features/activities/model/achieveport.h"

#include "data/ports/loads.h"
#include "data/records/mission.h"

static const bool known = DataPort::achieve.Register() && Loads("user_achieve", DataPort::achieve, &AchievePort::Load);

void AchievePort::Load(const json::value& value)
{
    queue.Load(value);
    onValueChanged();
}
