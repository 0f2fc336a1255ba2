#pragma once

#include "platform/any.h"

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

struct Base_pet;
struct LuckyGameTipCellVo;

/// The argument of the exchange screen: the tab to open ("silver", "ladder", "guild" or "ranking"), and whether closing it leads to the
/// main screen.
struct ExchangeOpenVO {
    std::string typeOpen;
    bool typeCloseToMain = true;
};

/// The argument of the VIP screen: the level that is shown first.
struct VipSelectType {
    int32_t selectVip = 0;
};

/// The argument of the screen that presents a drawn hero.
struct CardCollectionEffVo {
    Ptr<Base_pet> base_Pet;
    int32_t index = 0; // 0: a new hero; otherwise the player had the hero already and gets cards instead
    int32_t intoType = 0; // 1: the screen was opened from a list of heroes
    int32_t seconds = 0; // time after which the screen closes automatically; 0: the player closes it
};

/// The argument of the window with the prizes of the lucky wheel.
struct TipLuckyGameAwardsVo {
    int32_t type = 0; // 0: one spin, 1: ten
    std::vector<Ptr<LuckyGameTipCellVo>> awards;
    std::function<void(int32_t type)> OnClickAction; // called when the player wants to spin again
};
