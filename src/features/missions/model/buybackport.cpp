#include "features/missions/model/buybackport.h"

#include "data/base/loads.h"
#include "data/base/rows.h"
#include "data/base/search.h"
#include "data/missions/records.h"
#include "data/player/rows.h"

static const bool registered = DataPort::bugBack.Register() && Loads("user_buyback", DataPort::bugBack, &BuyBackPort::Load);

int32_t BuyBackPrice(const Base_buyback& row, int32_t num, int32_t max)
{
    constexpr int32_t rising = 104; // the type whose price rises, as that of stamina does
    const auto step = row.type != rising ? nullptr : Rows<Base_cost_get>().First([&](const Base_cost_get& each) {
        return each.type == Base_cost_get::Stamina && each.num == max - num + 1;
    });
    return step ? step->cost : row.money();
}

void BuyBackPort::Load(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) { onValueChanged(queue.Load(row).record); });
}

bool BuyBackPort::HasBuyBack() const
{
    return AnyOf(queue, [](const User_buyback& offer) { return !offer.isGet && !offer.overdue(); });
}
