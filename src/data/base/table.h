#pragma once

#include "platform/describe.h"

namespace tables {

/// A database table and the class of its rows.
struct Known {
    std::string_view table;
    const std::type_info* rows;
};

/// Returns all registered tables.
const std::vector<Known>& All();
bool Add(const Known& table);
/// Returns the name of the first table whose rows are of that class.
const char* NameOf(const std::type_info& rows);

/// Registers a table for a row class before main begins.
template <class Row, detail::FixedString Table>
struct Registration {
    static const bool done;
};
template <class Row, detail::FixedString Table>
const bool Registration<Row, Table>::done = Add({ Table, &typeid(Row) });

}

/// TABLE("base_item", Base_item, id, name, quality) describes a row class and says which table holds its rows.
#define TABLE(table, Type, ...)                                                                                                            \
    DESCRIBE(Type, __VA_ARGS__)                                                                                                            \
    ROWS(table, Type)

/// Registers one more table for a row class that TABLE describes elsewhere.
#define ROWS(table, Type) template struct tables::Registration<Type, table>;
