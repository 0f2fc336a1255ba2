#pragma once

#include "servers/game.h"

namespace server {

/// A price in real money: in yuan for players who read Chinese, in dollars for all others.
struct Price {
    double dollars, yuan;

    /// Writes the price into a row for the client. The language of the current request decides about the currency.
    void Write(json::object& row, const char* member = "price") const
    {
        const bool isChinese = Say({ "en", "zh" }) == "zh";
        row[member] = isChinese ? yuan : dollars;
        row["symbol"] = isChinese ? "¥" : "$";
    }
};

/// The gift for a player's first purchase with real money.
constexpr const char* firstGift = "p_1012:1,i_1219:5,i_1304:1,spar:100";

/// To be called for each purchase with real money. The player's purse pays for it; if it holds too little, the purchase is refused. The
/// pearls count for the first gift, the VIP level and the events.
void CountPurchase(Player& player, const Price& price, int64_t spar);

}
