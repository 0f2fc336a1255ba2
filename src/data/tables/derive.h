#pragma once

// What the rows' own .cpp files share to derive values from columns.

#include "data/base/property.h"
#include "data/tables/dbhandle.h"

namespace tables {

/// The rows with these ids, in their order. An id without a row is left out.
template <class T>
std::vector<Ptr<T>> RowsOf(const std::vector<int32_t>& ids)
{
    std::vector<Ptr<T>> rows;
    for (const int32_t id : ids) {
        if (Ptr<T> row = DBH().GetBaseData<T>(id))
            rows.push_back(std::move(row));
    }
    return rows;
}

/// The names of their models.
template <class T>
std::vector<std::string> ModelsOf(const std::vector<int32_t>& ids)
{
    std::vector<std::string> names;
    for (const Ptr<T>& row : RowsOf<T>(ids))
        names.push_back(row->urlSwf);
    return names;
}

/// A column that holds an object, read as JSON. An empty text, or "NULL", is an object without members.
json::object ObjectOf(std::string_view text);
/// Attributes by their keys; those that the text doesn't name are 0.
Property PropertyOf(std::string_view text);
/// "0.5,1.5"
std::vector<float> Decimals(std::string_view text);
/// Every occurrence.
std::string Replaced(std::string text, std::string_view what, std::string_view by);
/// A name for a sign that stands upright: one word a line where words are parted by blanks, elsewhere one character.
std::string Vertical(std::string_view name);

}
