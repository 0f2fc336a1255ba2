#pragma once

#include <cstdint>
#include <string>

/// What the lucky wheel asks for its spins, as its panel has read it last.
struct LuckyGamePrices {
    static inline int32_t costOne = 0, costTen = 0;
    static inline int32_t freeCount = 0; // free spins that are left; none while there is no panel
};

/// What a slot of the lucky wheel holds: one entry of an award text.
struct LuckyGameAwardVo {
    std::string awards;
};

/// A prize in the window that tells what the lucky wheel brought. Of the types, 2 and 3 are notable.
struct LuckyGameTipCellVo {
    std::string award;
    int32_t type = 0;
};
