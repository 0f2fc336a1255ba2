#pragma once

#include "platform/values/convert.h"

#include <algorithm>

/// Functions that read members of JSON objects, such as replies, in which they may be missing. Numbers may be written as text, as for
/// ParsedInt.
namespace values {

/// Returns a member as text, or `otherwise`.
inline std::string TextIn(const json::object& from, std::string_view name, std::string_view otherwise = "")
{
    const json::value* value = from.if_contains(name);
    return value ? TextForm(*value) : std::string(otherwise);
}

/// Returns a member as a number, or `otherwise`.
inline int32_t IntIn(const json::object& from, std::string_view name, int32_t otherwise = 0)
{
    const json::value* value = from.if_contains(name);
    return value ? ParsedInt(*value) : otherwise;
}

inline int64_t LongIn(const json::object& from, std::string_view name)
{
    const json::value* value = from.if_contains(name);
    return value ? ParsedLong(*value) : 0;
}

/// Reads a member into a variable, which isn't changed if the member is missing.
inline void Read(const json::object& from, std::string_view name, int32_t& to) { to = IntIn(from, name, to); }
inline void Read(const json::object& from, std::string_view name, std::string& to)
{
    if (const json::value* value = from.if_contains(name))
        to = TextForm(*value);
}

/// Returns a list, or null if there is none.
inline const json::array* ListIn(const json::object& from, std::string_view name)
{
    const json::value* value = from.if_contains(name);
    return value ? value->if_array() : nullptr;
}

/// Returns a list, which is empty if there is none.
inline const json::array& RowsIn(const json::object& from, std::string_view name)
{
    static const json::array none;
    const json::array* list = ListIn(from, name);
    return list ? *list : none;
}

/// Removes the entries for which `isGone` returns true, and returns how many these were.
template <class IsGone>
ptrdiff_t EraseIf(json::array& list, IsGone isGone)
{
    const auto first = std::remove_if(list.begin(), list.end(), isGone);
    const ptrdiff_t count = list.end() - first;
    list.erase(first, list.end());
    return count;
}

/// Returns the list that a value holds. If it holds anything else, it becomes an empty list.
inline json::array& AsList(json::value& value) { return value.is_array() ? value.get_array() : value.emplace_array(); }
/// Returns the object that a value holds. If it holds anything else, it becomes an empty object.
inline json::object& AsObject(json::value& value) { return value.is_object() ? value.get_object() : value.emplace_object(); }

}
