#pragma once

#include "data/gems-items/records.h"

struct Base_pet_star_item;

/// The argument of the screen "TipHeroStarInfo", which explains a star part.
struct TipHeroStarInfoVO {
    /// Whether the part is worn by the main role, lies in the bag, or is only a row of the table.
    enum Type : int32_t { Inlaid, InBag, Row };

    int32_t type = Row;
    Ptr<Base_pet_star_item> data;
    Ptr<User_pet_star_item> dataUser; // the player's part; null if only the row of the table is shown
};
