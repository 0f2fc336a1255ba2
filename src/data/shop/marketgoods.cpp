#include "data/shop/marketgoods.h"

#include "core/awards.h"
#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/dress/port.h"
#include "data/dress/records.h"
#include "data/mounts/port.h"
#include "data/mounts/records.h"
#include "data/shop/rows.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

namespace {

/// Returns whether the player already has a costume or mount, since these can be bought only once.
bool IsOwned(const Base_shop& row)
{
    constexpr int32_t Costume = 2, Mount = 3;
    const auto awards = ReadAwards(row.award, "a shop row");
    if (awards.empty())
        return false;
    if (row.type == Costume)
        return AnyOf(DataPort::dress->GetUserDresses(), [&](const User_dress& dress) { return dress.did == awards[0].id; });
    return row.type == Mount
        && AnyOf(DataPort::ride->GetUserRides(/*includeSpecial=*/true), [&](const User_ride& ride) { return ride.rid == awards[0].id; });
}

}

void ExchangeItemData::SetCommon(const Base_shop& row)
{
    id = row.id;
    award = row.award + ":1";
    priceType = row.payType;
    price = row.price;
    hot = row.hot;
    type = row.type;
    isBuy = IsOwned(row);
    shopType = ExchangeCellType::Common;
}

void ExchangeItemData::SetRanking(const Base_shop& row)
{
    SetCommon(row);
    isBuy = 0; // this shop doesn't mark articles as bought
    shopType = ExchangeCellType::Ranking;
}

void ExchangeItemData::SetFetched(ExchangeCellType shop, std::string_view entry)
{
    const std::vector<std::string> fields = values::Split(entry);
    id = values::ParseInt(fields.at(0));
    award = fields.at(1);
    priceType = fields.at(2);
    price = values::ParseInt(fields.at(3));
    isBuy = values::ParseInt(fields.at(4));
    shopType = shop;
    if (shop == ExchangeCellType::Silver)
        discount = fields.size() > 5 ? values::ParseFloat(fields[5]) : 0;
    else
        needGroup = values::ParseInt(fields.at(5));
}
