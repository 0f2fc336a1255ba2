#include "data/dots/redmessage.h"
#include "data/ports/dataport.h"
#include "data/ports/itemport.h"
#include "data/ports/petport.h"
#include "data/ports/user.h"
#include "data/records/item.h"
#include "data/records/user.h"
#include "data/rules/bagpages.h"

// The conditions under which the bag has a red dot.

using namespace RedMessage;

namespace {

const bool keys = CheckKey("role/bag", { .isKept = false }, [] { return IsRedBelow("role/bag/"); })
    && CheckKey("role/bag/card", {}, [] { return DataPort::pet->IsHasCanCallHero(); })
    && CheckKey("role/bag/card/call", { .off = -1 }, [] { return DataPort::user->data->firstCall && DataPort::pet->IsHasCanCallHero(); })
    && CheckKey("role/bag/material", {},
        [] { return std::ranges::any_of(DataPort::item->queue, [](const auto& item) { return bagpages::CanCombine(*item); }); });

}
