#include "features/dungeons/model/raidsport.h"

#include "data/ports/loads.h"
#include "data/records/copy.h"

static const bool known = DataPort::raids.Register() && Loads("user_raids", DataPort::raids, &RaidsPort::Load);

void RaidsPort::Load(const json::value& value)
{
    Refresh(userRaids, value);
    onValueChanged();
}
