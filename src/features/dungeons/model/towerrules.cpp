#include "features/dungeons/model/towerrules.h"

#include "data/dungeons/rows.h"

namespace {

using TowerRules::Floors;

/// Returns the floors for which `isMeant` is true, the lowest first.
Floors Sorted(const Floors& floors, const std::function<bool(const Base_copyActivityTower&)>& isMeant)
{
    Floors found;
    std::ranges::copy_if(floors, std::back_inserter(found), [&](const auto& floor) { return isMeant(*floor); });
    std::ranges::sort(found, {}, [](const auto& floor) { return floor->layer; });
    return found;
}

}

Floors TowerRules::Window(const Floors& floors, int32_t cleared)
{
    constexpr int32_t size = 5;
    const Floors all = Sorted(floors, [](const auto&) { return true; });
    if (all.empty())
        return {};
    if (cleared >= all.back()->layer)
        return Sorted(floors, [part = all.back()->part](const auto& floor) { return floor.part == part; });
    const int32_t below = cleared / size * size;
    return Sorted(floors, [below](const auto& floor) { return floor.layer > below && floor.layer <= below + size; });
}

int32_t TowerRules::SweepTarget(const Floors& floors, int32_t cleared)
{
    const auto last = std::ranges::find(floors, cleared, [](const auto& floor) { return floor->layer; });
    if (cleared < 1 || last == floors.end())
        return 0;
    const auto topOf = [&](int32_t part) {
        const Floors found = Sorted(floors, [part](const auto& floor) { return floor.part == part; });
        return found.empty() ? 0 : found.back()->layer;
    };
    const int32_t part = (*last)->part;
    // the current part if all its floors are won, otherwise the part below
    return topOf(part) <= cleared ? topOf(part) : part == 1 ? 0 : topOf(part - 1);
}
