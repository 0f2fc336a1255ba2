#include "features/activities/model/eventshop.h"

#include "data/activities/planport.h"
#include "data/activities/planrecords.h"
#include "data/activities/planrows.h"
#include "data/activities/planshopport.h"
#include "data/activities/port.h"
#include "data/activities/records.h"
#include "data/activities/rows.h"
#include "data/base/dataport.h"
#include "game/singleton.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"

#include <cmath>

namespace {

/// Returns the seconds between two renewals of the goods, or 0 if the settings have none.
int32_t ReadReTime(const json::value& settings)
{
    const json::object* object = settings.if_object();
    return object ? values::IntIn(*object, "reTime") : 0;
}

/// Converts an article of either shop. Their rows are different types with the same fields.
template <class Row>
Ptr<EventGoods> GoodsOf(const Row& row, int32_t boughtByPlayer)
{
    const auto goods = New<EventGoods>();
    goods->id = row.id;
    goods->content = row.content;
    goods->type = row.type;
    goods->max = row.max;
    goods->awards = row.awards;
    goods->originalPrice = row.originalPrice;
    goods->curPrice = row.curPrice;
    goods->vip = row.vip;
    goods->bought = goods->IsForEverybody() ? row.cur : boughtByPlayer; // a shared stock counts what all players have bought
    return goods;
}

}

std::string EventGoods::Discount() const
{
    const float discount = originalPrice > 0 ? float(curPrice) * 10 / float(originalPrice) : 10;
    return values::Fixed(discount, discount == std::floor(discount) ? 0 : 1);
}

EventShop::EventShop(const Ptr<Base_activity>& activity)
    : reTime_(ReadReTime(activity->propertyDataSeven()))
    , start_(activity->time_s.empty() ? 0 : Base_activity::changeTimer(activity->time_s))
    , end_(activity->time_e.empty() ? 0 : Base_activity::changeTimer(activity->time_e))
{
}

EventShop::EventShop(const Ptr<Base_plan>& plan)
    : pid_(plan->id)
    , reTime_(plan->property.empty() ? 0 : ReadReTime(json::parse(plan->property)))
    , start_(values::ParseInt(plan->time_s))
    , end_(values::ParseInt(plan->time_e))
{
}

std::vector<Ptr<EventGoods>> EventShop::Goods() const
{
    std::vector<Ptr<EventGoods>> goods;
    if (IsPlan()) {
        const auto& port = DataPort::activityYY->planShop;
        for (const auto& row : port->listData()) {
            const auto record = port->GetUserShop(pid_, row->id);
            goods.push_back(GoodsOf(*row, record ? std::min(record->cur, row->max) : 0));
        }
    } else {
        for (const auto& row : DataPort::activity->baseActShop) {
            const auto record = DataPort::activity->GetUserShop(row->id);
            goods.push_back(GoodsOf(*row, record ? record->cur : 0));
        }
    }
    return goods;
}

void EventShop::Count(const EventGoods& goods) const
{
    constexpr int32_t ofPlayer = 2;
    const auto record = IsPlan() || goods.type != ofPlayer ? nullptr : DataPort::activity->GetUserShop(goods.id);
    if (record)
        ++record->cur;
}

int32_t EventShop::TimeLeft() const { return values::ToWhole(double(end_ - Singleton::Instance()->curServerTime())); }

int32_t EventShop::UntilRefresh() const
{
    return reTime_ > 0 ? reTime_ - int32_t((Singleton::Instance()->curServerTime() - start_) % reTime_) : 0;
}

int32_t EventShop::Delivery() const { return reTime_ > 0 ? int32_t((Singleton::Instance()->curServerTime() - start_) / reTime_) : 0; }

json::object EventShop::Parameters() const { return IsPlan() ? json::object { { "pid", pid_ } } : json::object(); }
