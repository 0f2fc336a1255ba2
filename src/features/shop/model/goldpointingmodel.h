#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

/// The rules for exchanging pearls for gold, which the client and the server use. Each exchange on a day has a higher price and gives more
/// gold than the last. `done` is the number of exchanges today.
namespace GoldPointingModel {

constexpr int32_t initSpar = 5, initGold = 20'000, mostAtOnce = 5;

/// Returns the price of the next exchange in pearls.
inline int32_t getNeedSpar(int32_t done) { return initSpar + 5 * int32_t(std::floor(float(done + 1) * 0.5f + 0.5f)); }

/// Returns how much gold the next exchange gives.
inline int32_t getNeedGold(int32_t done)
{
    constexpr double growth = 1.02;
    return int32_t(std::pow(growth, done) * initGold);
}

struct Offer {
    int32_t count = 0, spar = 0, gold = 0;
};

/// Returns the total price and gold of the next exchanges: at most five, and as many as the daily limit and the player's pearls allow.
inline Offer getSparGold(int32_t done, int32_t allowed, int32_t pearls)
{
    Offer offer;
    while (offer.count < std::min(allowed - done, mostAtOnce) && offer.spar + getNeedSpar(done + offer.count) <= pearls) {
        offer.spar += getNeedSpar(done + offer.count);
        offer.gold += getNeedGold(done + offer.count);
        ++offer.count;
    }
    return offer;
}

}
