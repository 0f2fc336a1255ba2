#pragma once

#include "platform/any.h"

#include <cstdint>
#include <string>

struct Base_pet;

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

/// With what the celebration of a new hero opens: the hero, and where it comes from (1: the list of heroes).
struct CardCollectionEffVo {
    Ptr<Base_pet> base_Pet;
    int32_t index = 0, intoType = 0;
};
