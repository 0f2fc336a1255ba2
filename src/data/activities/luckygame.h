#pragma once

#include <cstdint>
#include <string>

/// The prices of spins of the lucky wheel in pearls, as its panel has last received them.
struct LuckyGamePrices {
    static inline int32_t costOne = 0, costTen = 0;
    static inline int32_t freeCount = 0; // free spins that are left; 0 while the panel is closed
};

/// What a slot of the lucky wheel holds: one entry of an award text.
struct LuckyGameAwardVo {
    std::string awards;
};

/// A prize in the window that lists what the lucky wheel gave. The types 2 and 3 mark valuable prizes, which are highlighted.
struct LuckyGameTipCellVo {
    std::string award;
    int32_t type = 0;
};
