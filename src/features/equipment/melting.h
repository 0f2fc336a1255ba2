#pragma once

#include "data/tables/baseidset.h"
#include "data/tables/items.h"

#include <algorithm>

/// Whether the furnace takes an item apart: whetstones and rivets. Chips, which come each day, are too useful for it.
inline bool Melts(const Base_item& row) { return std::ranges::count(BaseIDSet::ITEM_EQUIP_BALL, row.id) > 0; }
