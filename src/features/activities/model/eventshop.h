#pragma once

#include "platform/data.h"

#include <string>
#include <vector>

struct Base_activity;
struct Base_plan;

/// Something that the shop of an event sells.
struct EventGoods {
    int32_t id = 0;
    std::string content; // the title shown to players
    int32_t type = 0, max = 0;
    std::string awards;
    int32_t originalPrice = 0, curPrice = 0, vip = 0;
    int32_t bought = 0; // the number sold: to all players if IsForEverybody(), otherwise to this player

    bool IsForEverybody() const { return type == 1; }
    /// Returns the discount in the Chinese way, as tenths of the original price: "8" if 100 was reduced to 80.
    std::string Discount() const;
};

/// A shop that is open for a limited time. It belongs to the activity hall or to a plan; the rules are the same, but requests and records
/// differ.
class EventShop {
public:
    /// Creates a closed shop.
    EventShop() = default;
    /// Reads the shop of the activity hall. Without a start and an end time, it counts as closed.
    explicit EventShop(const Ptr<Base_activity>& activity);
    explicit EventShop(const Ptr<Base_plan>& plan);

    bool IsPlan() const { return pid_ != 0; }
    /// Returns the goods, sorted by type, then by id.
    std::vector<Ptr<EventGoods>> Goods() const;
    /// Adds a purchase to the player's record, for replies that don't contain the changed record. Only the hall's articles with a limit
    /// for each player are counted here.
    void Count(const EventGoods& goods) const;

    /// Returns the seconds until the shop closes. It is closed if the result is below 1.
    int32_t TimeLeft() const;
    /// Returns the seconds until the goods are renewed, or 0 if they never are.
    int32_t UntilRefresh() const;
    /// Returns the number of the present goods, which grows each time that they are renewed, or 0 if they never are.
    int32_t Delivery() const;

    const char* GoodsRequest() const { return IsPlan() ? "Plan.getShopData" : "Activity_shop.getData"; }
    const char* BuyRequest() const { return IsPlan() ? "Plan.buyShop" : "Activity_shop.buy"; }
    json::object Parameters() const;

private:
    int32_t pid_ = 0, reTime_ = 0;
    int64_t start_ = 0, end_ = 0;
};
