#pragma once

// Functions with which row classes compute values from their columns.

#include "data/base/dbhandle.h"

namespace tables {

/// Returns the rows with these ids, in the same order. Ids without a row are skipped.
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

/// Returns the names of the models in the rows with these ids.
template <class T>
std::vector<std::string> ModelsOf(const std::vector<int32_t>& ids)
{
    std::vector<std::string> names;
    for (const Ptr<T>& row : RowsOf<T>(ids))
        names.push_back(row->urlSwf);
    return names;
}

/// Parses a column that contains a JSON object. An empty text and "NULL" give an empty object.
json::object ObjectOf(std::string_view text);
/// Reads numbers from a text such as "0.5,1.5".
std::vector<float> Decimals(std::string_view text);
/// Replaces every occurrence of `what`.
std::string Replaced(std::string text, std::string_view what, std::string_view by);
/// Breaks a name into lines for a vertical sign: after each word in English and Vietnamese, otherwise after each character.
std::string Vertical(std::string_view name);

}
