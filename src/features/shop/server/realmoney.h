#pragma once

#include "servers/game.h"

namespace server {

/// The gift for a player's first purchase with real money.
constexpr const char* firstGift = "p_1012:1,i_1219:5,i_1304:1,spar:100";

/// Pays for a purchase with real money from the player's purse. If it holds too little, the purchase is refused. The pearls count for the
/// first gift, the VIP level and the events.
void PayWithMoney(Player& player, double dollars, int64_t spar);

}
