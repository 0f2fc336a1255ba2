#pragma once

#include <cstdint>
#include <string>

/// What a slot of the lucky wheel holds: one entry of an award text.
struct LuckyGameAwardVo {
    std::string awards;
};

/// A prize in the window that tells what the lucky wheel brought. Of the types, 2 and 3 are notable.
struct LuckyGameTipCellVo {
    std::string award;
    int32_t type = 0;
};
