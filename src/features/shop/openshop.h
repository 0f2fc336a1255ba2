#pragma once

#include <cstdint>
#include <string>

/// With what the exchange shops open: on which tab ("silver", "ladder", "guild", "ranking"), and whether closing leads
/// back to the main screen.
struct ExchangeOpenVO {
    std::string typeOpen;
    bool typeCloseToMain = true;
};

/// The VIP level that the VIP screen shows first.
struct VipSelectType {
    int32_t selectVip = 0;
};
