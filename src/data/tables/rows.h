#pragma once

#include "data/ports/cachedtable.h"
#include "core/theworld.h"
#include "table.h"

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

template <class Row>
struct Shared {
    explicit Shared(World&) { }

    CachedTable<Row> rows { NameOf(typeid(Row)) };
    std::string_view language = DB::GetLanguageStr();
};

}

/// A whole table, read once for all who ask: `Rows<Base_item>().Find(id)`. Nobody changes these rows.
template <class Row>
CachedTable<Row>& Rows()
{
    tables::Shared<Row>& shared = TheWorld().Get<tables::Shared<Row>>();
    if (const std::string_view language = DB::GetLanguageStr(); language != shared.language) {
        shared.language = language; // names are in the language they were read in
        shared.rows.Clear();
    }
    return shared.rows;
}
