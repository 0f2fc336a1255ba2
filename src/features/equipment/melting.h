#pragma once

#include "data/tables/items.h"
#include "platform/values/convert.h"

/// Whether the furnace takes an item apart: whetstones and rivets. Chips, which strengthen everything, are too useful for it.
inline bool Melts(const Base_item& row)
{
    constexpr int32_t strengthens = 6; // the item's type
    const json::value* kind = row.type == strengthens ? row.propertyData().if_contains("type") : nullptr;
    return kind && values::ParsedInt(*kind) > 0;
}
