#pragma once

#include "data/base/cachedtable.h"
#include "core/theworld.h"
#include "data/base/table.h"

namespace tables {

/// Holds the shared cache of one table in the world.
template <class Row, detail::FixedString Order>
struct Shared {
    explicit Shared(World&) { }

    CachedTable<Row> rows { NameOf(typeid(Row)), Order.characters };
};

}

/// Returns a whole table from a cache that everybody shares: `Rows<Base_item>().Find(id)`, or `Rows<Base_career, "sort">().All()` where the
/// order matters. Don't change these rows.
template <class Row, detail::FixedString Order = "">
CachedTable<Row>& Rows()
{
    return TheWorld().Get<tables::Shared<Row, Order>>().rows;
}
