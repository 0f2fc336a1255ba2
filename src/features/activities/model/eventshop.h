#pragma once

#include "platform/data.h"

#include <string>
#include <vector>

struct Base_activity;
struct Base_plan;

/// Something that the shop of an event sells.
struct EventGoods {
    int32_t id = 0;
    std::string content; // its title
    int32_t type = 0, max = 0;
    std::string awards;
    int32_t originalPrice = 0, curPrice = 0, vip = 0;
    int32_t bought = 0; // by everybody for the type 1, otherwise by the player

    bool IsForEverybody() const { return type == 1; }
    /// Returns the discount as it is told in China: 8 for 80 of 100.
    std::string Discount() const;
};

/// The shop for a limited time, in the activity hall or in a plan. Both have the same rules, but their own requests and records.
class EventShop {
public:
    /// A shop that is not there: it is over at once.
    EventShop() = default;
    explicit EventShop(const Ptr<Base_activity>& activity);
    explicit EventShop(const Ptr<Base_plan>& plan);

    bool IsPlan() const { return pid_ != 0; }
    /// By type, then by id.
    std::vector<Ptr<EventGoods>> Goods() const;
    /// Notes a purchase that the reply didn't tell.
    void Count(const EventGoods& goods) const;

    /// Seconds until it ends. Below 1 it is over.
    int32_t TimeLeft() const;
    /// Seconds until it has new goods, or 0 if it never has.
    int32_t UntilRefresh() const;

    const char* GoodsRequest() const { return IsPlan() ? "Plan.getShopData" : "Activity_shop.getData"; }
    const char* BuyRequest() const { return IsPlan() ? "Plan.buyShop" : "Activity_shop.buy"; }
    json::object Parameters() const;

private:
    int32_t pid_ = 0, reTime_ = 0;
    int64_t start_ = 0, end_ = 0;
};
