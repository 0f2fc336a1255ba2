#pragma once

#include "platform/ref.h"

#include <algorithm>
#include <ranges>
#include <vector>

// Searches in ordered lists of records or table rows, which are Ptrs of one class.

template <class List>
using Listed = std::ranges::range_value_t<List>;

/// Returns the first entry that passes the test, or null.
template <class List, class Test>
Listed<List> First(const List& list, Test test)
{
    const auto found = std::ranges::find_if(list, [&](const auto& each) { return test(*each); });
    return found == std::ranges::end(list) ? Listed<List>() : *found;
}

/// Returns all entries that pass the test, in their order.
template <class List, class Test>
std::vector<Listed<List>> Where(const List& list, Test test)
{
    std::vector<Listed<List>> found;
    std::ranges::copy_if(list, std::back_inserter(found), [&](const auto& each) { return test(*each); });
    return found;
}

/// Returns whether an entry passes the test.
template <class List, class Test>
bool AnyOf(const List& list, Test test)
{
    return std::ranges::any_of(list, [&](const auto& each) { return test(*each); });
}

/// Returns the entry with the greatest value, the first one among equals; null for an empty list.
template <class List, class Value>
Listed<List> Greatest(const List& list, Value value)
{
    Listed<List> best;
    for (const auto& each : list) {
        if (!best || value(*best) < value(*each))
            best = each;
    }
    return best;
}
