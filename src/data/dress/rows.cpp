#include "data/dress/rows.h"

#include "data/base/derive.h"
#include "data/base/table.h"

using namespace tables;

TABLE("base_dress", Base_dress, id, suitId, name, quality, part, career, sex, property, collectProperty, shopId, achvId, activityId, info,
    info2, urlpic, urlswf, vip, isopen, isPokedex, head, gain_buy, gain_exchange, gain_merge, expirydays, resolve_pieces, info3, skillid,
    skill_info)

const json::object& Base_dress::PropertyData() const
{
    return data_([this] { return ObjectOf(property); });
}

DESCRIBE(Base_dress_chip, id, name, urlPic, quality, info)

void Base_dress_chip::SetData(int32_t did)
{
    const Ptr<Base_dress> dress = DBH().GetBaseData<Base_dress>(did);
    if (!dress)
        return;
    id = dress->id;
    name = dress->name.substr(0, dress->name.find("\u00b7")); // without the part behind a middle dot
    urlPic = dress->urlpic;
    quality = dress->quality;
    info = dress->info2;
}

TABLE("base_dress_discount", Base_dress_discount, id, showpic, discount, showaward, award, price, info, openlv, passTime)

TABLE("base_dress_new", Base_dress_new, id, name, quality, sex, property, gain_buy, gain_exchange, gain_merge, expirydays, resolve_prices,
    info, info2, info3, urlpic, urlswf, vip, isopen)

TABLE("base_dress_suit", Base_dress_suit, id, name, career, upRate)

const std::vector<Ptr<Base_dress>>& Base_dress_suit::Dresses() const
{
    return dresses_([this] { return DBH().SelectDB<Base_dress>("base_dress", "suitId=?", {}, { id }); });
}
