#pragma once

#include "data/base/baseidset.h"
#include "data/gems-items/rows.h"

#include <algorithm>

/// Returns whether the furnace can break down an item. Only whetstones and rivets can be broken down.
inline bool Melts(const Base_item& row) { return std::ranges::count(BaseIDSet::ITEM_EQUIP_BALL, row.id) > 0; }
