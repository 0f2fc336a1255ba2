#include "teambossport.h"

#include "data/ports/loads.h"
#include "data/records/match.h"

static const bool known = DataPort::teamboss.Register()
    && Loads("user_teamboss", DataPort::teamboss, &TeamBossPort::Load);

void TeamBossPort::Load(const json::value& value)
{
    queue.Load(value);
    onValueChanged();
}
