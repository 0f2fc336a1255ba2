#pragma once

#include "data/base/cachedtable.h"
#include "core/theworld.h"
#include "data/base/table.h"

#include <stdexcept>

namespace tables {

/// The first table whose rows are of that class.
inline const char* NameOf(const std::type_info& rows)
{
    for (const Known& known : All()) {
        if (*known.rows == rows)
            return known.table.data();
    }
    throw std::logic_error(fmt::format("no table has rows of {}", TypeName(rows)));
}

template <class Row, detail::FixedString Order>
struct Shared {
    explicit Shared(World&) { }

    CachedTable<Row> rows { NameOf(typeid(Row)), Order.characters };
};

}

/// A whole table, read once for all who ask: `Rows<Base_item>().Find(id)`, or `Rows<Base_career, "sort">().All()` where
/// the order matters. Nobody changes these rows.
template <class Row, detail::FixedString Order = "">
CachedTable<Row>& Rows()
{
    return TheWorld().Get<tables::Shared<Row, Order>>().rows;
}
