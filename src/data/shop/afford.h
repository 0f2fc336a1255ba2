#pragma once

#include <string_view>

/// Returns whether the player has that much of a currency. If not, a notice says so; if pearls are missing, the player is asked whether he
/// wants more:
///
///     if (!Afford("spar", price_))
///         return;
///
/// Currencies without an amount in the player's record can't be afforded.
bool Afford(std::string_view currency, double amount);

/// Asks the player whether he wants more pearls, and opens the shop for them.
void OfferPearls();
