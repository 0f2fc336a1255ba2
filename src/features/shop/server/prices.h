#pragma once

#include "servers/game.h"

namespace server {

/// A price in real money. Players who read Chinese pay in yuan, all others in dollars.
struct Price {
    double dollars, yuan;

    /// Writes it into a row for clients, in the language of the request that is being answered.
    void Write(json::object& row, const char* member = "price") const
    {
        const bool isChinese = Say({ "en", "zh" }) == "zh";
        row[member] = isChinese ? yuan : dollars;
        row["symbol"] = isChinese ? "¥" : "$";
    }
};

/// What comes on top of a player's first purchase.
constexpr const char* firstGift = "p_1012:1,i_1219:5,i_1304:1,spar:100";

/// Counts pearls that were paid for in money: for the first gift, the VIP level and the events.
void CountPurchase(Player& player, const Price& price, int64_t spar);

}
