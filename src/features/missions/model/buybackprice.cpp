#include "features/missions/model/buybackprice.h"

#include "data/activities/rows.h"
#include "data/base/rows.h"
#include "data/player/rows.h"

int32_t BuyBackPrice(const Base_buyback& row, int32_t num, int32_t max)
{
    constexpr int32_t rising = 104; // the type whose price rises, as that of stamina does
    const auto step = row.type != rising ? nullptr : Rows<Base_cost_get>().First([&](const Base_cost_get& each) {
        return each.type == Base_cost_get::Stamina && each.num == max - num + 1;
    });
    return step ? step->cost : row.money();
}
