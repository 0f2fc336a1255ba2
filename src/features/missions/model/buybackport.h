#pragma once

#include "data/base/cachedtable.h"
#include "data/base/recordlist.h"
#include "data/ports/port.h"
#include "data/tables/activities.h"

struct User_buyback;

/// Returns the price of a missed award, of which `num` of `max` are left. For some it rises with each purchase.
int32_t BuyBackPrice(const Base_buyback& row, int32_t num, int32_t max);

/// Awards of missed days that can be bought back.
class BuyBackPort : public Port {
public:
    void Load(const json::value& value);

    /// The offers in the order they came. Those that are over stay among them.
    const RecordList<User_buyback>& UserBuyback() const { return queue; }
    /// Returns whether anything can still be bought back.
    bool HasBuyBack() const;
    bool isBuyBackBtnShow() const { return !queue.empty(); }
    void Destroy() override { onValueChanged.RemoveAll(); }

    Signal<Ptr<User_buyback>> onValueChanged; // sent with each record that a reply has changed
    RecordList<User_buyback> queue;

    CachedTable<Base_buyback> ListBase { "base_buyback" };
};
