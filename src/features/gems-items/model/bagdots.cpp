#include "data/ports/dataport.h"
#include "data/ports/user.h"
#include "data/records/item.h"
#include "data/records/user.h"
#include "features/gems-items/model/bagpages.h"
#include "features/gems-items/model/itemport.h"
#include "features/heroes/model/petport.h"
#include "features/red-dots/model/redmessage.h"

// The conditions under which the bag has a red dot.

using namespace RedMessage;

namespace {

const bool keys = CheckKey("role/bag", { .isKept = false }, [] { return IsRedBelow("role/bag/"); })
    && CheckKey("role/bag/card", {}, [] { return DataPort::pet->IsHasCanCallHero(); })
    && CheckKey("role/bag/card/call", { .off = -1 }, [] { return DataPort::user->data->firstCall && DataPort::pet->IsHasCanCallHero(); })
    && CheckKey("role/bag/material", {},
        [] { return std::ranges::any_of(DataPort::item->queue, [](const auto& item) { return bagpages::CanCombine(*item); }); });

}
