#pragma once

#include "data/activities/rows.h"
#include "data/base/cachedtable.h"
#include "data/base/port.h"
#include "data/base/recordlist.h"

struct User_buyback;

/// The awards that the player has missed on the last days, and can still buy.
class BuyBackPort : public Port {
public:
    void Load(const json::value& value);

    /// Returns all offers in the order in which the server sent them, including those that have expired.
    const RecordList<User_buyback>& UserBuyback() const { return queue; }
    /// Returns whether the player can buy any missed award now.
    bool HasBuyBack() const;
    bool isBuyBackBtnShow() const { return !queue.empty(); }
    void Destroy() override { onValueChanged.RemoveAll(); }

    Signal<Ptr<User_buyback>> onValueChanged; // emitted for each record that a reply has changed
    RecordList<User_buyback> queue;

    CachedTable<Base_buyback> ListBase { "base_buyback" };
};
