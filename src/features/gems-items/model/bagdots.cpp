#include "data/ports/dataport.h"
#include "data/ports/user.h"
#include "data/records/item.h"
#include "data/records/user.h"
#include "data/tables/items.h"
#include "features/gems-items/model/itemport.h"
#include "features/heroes/model/petport.h"
#include "features/red-dots/model/redmessage.h"

// When the red dots of the bag show.

using namespace RedMessage;

namespace {

/// Fragments that have become enough for the whole thing.
bool IsComplete(const User_item& item)
{
    const auto row = item.BaseItem();
    const json::value* need = row && row->type == Base_item::Type_EquipClip ? row->propertyData().if_contains("num") : nullptr;
    return need && item.num >= values::ParsedInt(*need);
}

const bool keys = CheckKey("role/bag", { .isKept = false }, [] { return IsRedBelow("role/bag/"); })
    && CheckKey("role/bag/card", {}, [] { return DataPort::pet->IsHasCanCallHero(); })
    && CheckKey("role/bag/card/call", { .off = -1 }, [] { return DataPort::user->data->firstCall && DataPort::pet->IsHasCanCallHero(); })
    && CheckKey("role/bag/material", {},
        [] { return std::ranges::any_of(DataPort::item->queue, [](const auto& item) { return IsComplete(*item); }); });

}
