#include "data/base/dataport.h"
#include "data/dots/redmessage.h"
#include "data/gems-items/bagpages.h"
#include "data/gems-items/port.h"
#include "data/gems-items/records.h"
#include "data/heroes/port.h"
#include "data/player/port.h"
#include "data/player/records.h"

// The conditions under which the bag has a red dot.

using namespace RedMessage;

namespace {

const bool keys = CheckKey("role/bag", { .isKept = false }, [] { return IsRedBelow("role/bag/"); })
    && CheckKey("role/bag/card", {}, [] { return DataPort::pet->IsHasCanCallHero(); })
    && CheckKey("role/bag/card/call", { .off = -1 }, [] { return DataPort::user->data->firstCall && DataPort::pet->IsHasCanCallHero(); })
    && CheckKey("role/bag/material", {},
        [] { return std::ranges::any_of(DataPort::item->queue, [](const auto& item) { return bagpages::CanCombine(*item); }); });

}
