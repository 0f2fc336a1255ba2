#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <type_traits>
#include <utility>
#include <vector>

namespace server {

/// Puts the first of each owner before any second one, the second ones before any third, and so on. Otherwise the order stays. So nobody
/// waits behind all that belongs to somebody with hundreds of wishes.
template <class T, class OwnerOf>
void TakeTurns(std::vector<T>& all, const OwnerOf& ownerOf)
{
    std::map<std::decay_t<std::invoke_result_t<OwnerOf, const T&>>, size_t> before;
    std::vector<std::pair<size_t, T>> inTurn;
    for (const T& each : all)
        inTurn.emplace_back(before[ownerOf(each)]++, each);
    std::ranges::stable_sort(inTurn, {}, &std::pair<size_t, T>::first);
    std::ranges::transform(inTurn, all.begin(), &std::pair<size_t, T>::second);
}

}
