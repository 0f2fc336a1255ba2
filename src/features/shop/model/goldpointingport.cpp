#include "features/shop/model/goldpointingport.h"

#include "data/activities/gamerecords.h"
#include "data/base/loads.h"

static const bool registered
    = DataPort::goldPointting.Register() && Loads("user_gold_pointing", DataPort::goldPointting, &GoldPointingPort::Load);

void GoldPointingPort::Load(const json::value& value)
{
    queue.Load(value);
    onValueChanged();
}
