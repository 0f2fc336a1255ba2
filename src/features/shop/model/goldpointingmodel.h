#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

/// The rules of the exchange of pearls for gold, which client and server share. Each exchange of a day costs more and brings more than the
/// one before; `done` says how many there were today.
namespace GoldPointingModel {

constexpr int32_t initSpar = 5, initGold = 20'000, mostAtOnce = 5;

inline int32_t getNeedSpar(int32_t done) { return initSpar + 5 * int32_t(std::floor(float(done + 1) * 0.5f + 0.5f)); }

inline int32_t getNeedGold(int32_t done)
{
    constexpr double growth = 1.02;
    return int32_t(std::pow(growth, done) * initGold);
}

struct Offer {
    int32_t count = 0, spar = 0, gold = 0;
};

/// Returns what the next exchanges cost and bring together: at most five, and no more than the day and the player's pearls allow.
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
