#include "features/missions/model/buybackport.h"

#include "data/ports/loads.h"
#include "data/records/mission.h"

static const bool known = DataPort::bugBack.Register() && Loads("user_buyback", DataPort::bugBack, &BuyBackPort::Load);

void BuyBackPort::Load(const json::value& value)
{
    queue.Load(value);
    onValueChanged();
}
