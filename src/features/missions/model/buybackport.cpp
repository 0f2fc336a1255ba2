#include "features/missions/model/buybackport.h"

#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/missions/records.h"

static const bool registered = DataPort::bugBack.Register() && Loads("user_buyback", DataPort::bugBack, &BuyBackPort::Load);

void BuyBackPort::Load(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) { onValueChanged(queue.Load(row).record); });
}

bool BuyBackPort::HasBuyBack() const
{
    return AnyOf(queue, [](const User_buyback& offer) { return !offer.isGet && !offer.overdue(); });
}
