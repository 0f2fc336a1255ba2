#pragma once

#include <cstdint>
#include <string_view>

/// Where somebody is short of pearls. A dialog lies above screens that would cover the shop for pearls, so those close with it.
enum class ShortIn : uint8_t { Screen, Dialog };

/// Returns whether the player has that much of a currency. If not, a notice says so, and whoever is short of pearls can go and get more:
///
///     if (!Afford("spar", price_))
///         return;
///
/// Currencies without an amount in the player's record can't be afforded.
bool Afford(std::string_view currency, double amount, ShortIn where = ShortIn::Screen);

/// Asks whether the player wants more pearls, and opens the shop for them.
void OfferPearls(ShortIn where = ShortIn::Screen);
