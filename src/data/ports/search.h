#pragma once

#include "platform/ref.h"

#include <algorithm>
#include <ranges>
#include <vector>

// For lists of records and rows: Ptrs of one class in an order that matters.

template <class List>
using Listed = std::ranges::range_value_t<List>;

/// Returns the first that passes the test, or null.
template <class List, class Test>
Listed<List> First(const List& list, Test test)
{
    const auto found = std::ranges::find_if(list, [&](const auto& each) { return test(*each); });
    return found == std::ranges::end(list) ? Listed<List>() : *found;
}

/// All that pass it, in their order.
template <class List, class Test>
std::vector<Listed<List>> Where(const List& list, Test test)
{
    std::vector<Listed<List>> found;
    std::ranges::copy_if(list, std::back_inserter(found), [&](const auto& each) { return test(*each); });
    return found;
}

template <class List, class Test>
bool AnyOf(const List& list, Test test)
{
    return std::ranges::any_of(list, [&](const auto& each) { return test(*each); });
}

/// The one with the greatest value, the first of equals; null for an empty list.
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
