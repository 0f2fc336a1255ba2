#pragma once

#include "platform/any.h"

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

struct Base_pet;
struct LuckyGameTipCellVo;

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

/// With what the result of the lucky wheel opens.
struct TipLuckyGameAwardsVo {
    int32_t type = 0; // 0: one spin, 1: ten
    std::vector<Ptr<LuckyGameTipCellVo>> awards;
    std::function<void(int32_t type)> OnClickAction; // spins again
};
