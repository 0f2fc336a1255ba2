#pragma once

#include "data/tables/items.h"
#include "platform/ref.h"

#include <vector>

/// Rules of gems that the client and the local server share. They know only the rows that they are given.
namespace gemrules {

using Rows = std::vector<Ptr<Base_gem>>;
using Kinds = std::vector<Ptr<Base_gem_compose>>;

/// Returns the gem that equal gems become, or null if they have the highest level.
Ptr<Base_gem> NextOf(const Rows& rows, int32_t gid);
Ptr<Base_gem> FindGem(const Rows& rows, int32_t type, int32_t lv);
/// Returns the rule for gems of a kind, or null.
Ptr<Base_gem_compose> KindOf(const Kinds& kinds, int32_t type);

struct Fusion {
    Ptr<Base_gem> result; // null if these two can't be fused
    int32_t lv = 0; // the level that determines the cost
};
/// Two gems of different kinds become one of the next level: of the kind with the lower grade, or of the kind that the first one's
/// rule names if their grades are equal.
Fusion Fuse(const Rows& rows, const Kinds& kinds, const Base_gem& first, const Base_gem& second);

}
