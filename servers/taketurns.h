#pragma once

#include <algorithm>
#include <cstdint>
#include <map>
#include <type_traits>
#include <utility>
#include <vector>

namespace server {

/// Puts the first of each group before any second one, the second ones before any third, and so on. Otherwise the order stays. So nobody
/// waits behind all that belongs to somebody with hundreds of accounts or wishes.
template <class T, class GroupOf>
void TakeTurns(std::vector<T>& all, const GroupOf& groupOf)
{
    std::map<std::decay_t<std::invoke_result_t<GroupOf, const T&>>, size_t> before;
    std::vector<std::pair<size_t, T>> inTurn;
    for (const T& each : all)
        inTurn.emplace_back(before[groupOf(each)]++, each);
    std::ranges::stable_sort(inTurn, {}, &std::pair<size_t, T>::first);
    std::ranges::transform(inTurn, all.begin(), &std::pair<size_t, T>::second);
}

/// Somebody with hundreds of accounts may ask for so much that nothing is done for anybody else. Returns what makes room in a full list for
/// what the next one asks for: the first thing of those who have asked for the most. These are first all who came into the world on one
/// day, then one of them. If that is the next one alone, it is the end of the list. `askingOf` returns the day, and who it is.
template <class List, class AskingOf>
auto WhoMakesRoom(List& list, const std::pair<int64_t, int64_t>& next, const AskingOf& askingOf)
{
    std::map<int64_t, size_t> ofDay;
    std::map<std::pair<int64_t, int64_t>, size_t> ofOne;
    const auto count = [&](const std::pair<int64_t, int64_t>& who) {
        ++ofDay[who.first];
        ++ofOne[who];
    };
    count(next);
    for (const auto& each : list)
        count(askingOf(each));
    const auto asked = [&](const std::pair<int64_t, int64_t>& who) { return std::pair(ofDay[who.first], ofOne[who]); };
    const auto most = std::ranges::max_element(list, {}, [&](const auto& each) { return asked(askingOf(each)); });
    return most != list.end() && asked(askingOf(*most)) >= asked(next) ? most : list.end();
}

}
