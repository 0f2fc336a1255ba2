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

/// With what the celebration of a new hero opens.
struct CardCollectionEffVo {
    Ptr<Base_pet> base_Pet;
    int32_t index = 0; // 0: the hero joins; otherwise it was there already and has become cards
    int32_t intoType = 0; // 1: opened by a list of heroes
    int32_t seconds = 0; // after which it closes by itself; 0: the player closes it
};
