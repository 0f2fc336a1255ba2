#pragma once

#include "data/gems-items/rows.h"
#include "platform/ref.h"

#include <vector>

/// The rules for gems that the client and the local server have in common. They use only the table rows that are passed as parameters.
namespace gemrules {

using Rows = std::vector<Ptr<Base_gem>>;
using Kinds = std::vector<Ptr<Base_gem_compose>>;

/// Returns the gem that is composed from gems with this id, or null for the highest level.
Ptr<Base_gem> NextOf(const Rows& rows, int32_t gid);
Ptr<Base_gem> FindGem(const Rows& rows, int32_t type, int32_t lv);
/// Returns the rule for gems of a type, or null.
Ptr<Base_gem_compose> KindOf(const Kinds& kinds, int32_t type);

struct Fusion {
    Ptr<Base_gem> result; // null if these two can't be fused
    int32_t lv = 0; // the level that determines the price
};
/// Returns the result of fusing two gems of different types: a gem of the next level. Its type is the one with the lower grade. If both
/// grades are equal, the first gem's rule determines the type.
Fusion Fuse(const Rows& rows, const Kinds& kinds, const Base_gem& first, const Base_gem& second);

}
