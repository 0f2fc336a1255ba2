#pragma once

#include <algorithm>
#include <compare>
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

/// A player who has asked for something that is done later.
struct Asking {
    int64_t day = 0, uid = 0; // the day on which the player came into the world
    auto operator<=>(const Asking&) const = default;
};

/// Somebody with hundreds of accounts may ask for so much that nothing is done for anybody else. So in a full list, whoever has asked for
/// the most makes room for the next one. All who came into the world on one day count together first, then each by itself. Returns the
/// first entry of that one, or the end of the list when the next one has asked for more than anybody in it. `askingOf` returns who has
/// asked for an entry.
template <class List, class AskingOf>
auto WhoMakesRoom(List& list, const Asking& next, const AskingOf& askingOf)
{
    std::map<int64_t, size_t> ofDay;
    std::map<Asking, size_t> ofOne;
    const auto count = [&](const Asking& who) {
        ++ofDay[who.day];
        ++ofOne[who];
    };
    count(next);
    for (const auto& each : list)
        count(askingOf(each));
    const auto asked = [&](const Asking& who) { return std::pair(ofDay[who.day], ofOne[who]); };
    const auto most = std::ranges::max_element(list, {}, [&](const auto& each) { return asked(askingOf(each)); });
    return most != list.end() && asked(askingOf(*most)) >= asked(next) ? most : list.end();
}

}
