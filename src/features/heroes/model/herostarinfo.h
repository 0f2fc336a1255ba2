#pragma once

#include "data/records/item.h"

struct Base_pet_star_item;

/// The star part that the screen "TipHeroStarInfo" tells of.
struct TipHeroStarInfoVO {
    enum Type : int32_t { Inlaid, InBag, Row };

    int32_t type = Row;
    Ptr<Base_pet_star_item> data;
    Ptr<User_pet_star_item> dataUser; // none of a row
};
