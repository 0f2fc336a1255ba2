#pragma once

#include <string_view>

/// Returns whether the player has that much of a currency. If not, a notice says so, and whoever is short of pearls can go and get more:
///
///     if (!Afford("spar", price_))
///         return;
///
/// Currencies without an amount in the player's record can't be afforded.
bool Afford(std::string_view currency, double amount);

/// Asks the player whether he wants more pearls, and opens the shop for them.
void OfferPearls();
