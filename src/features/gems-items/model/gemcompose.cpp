#include "features/gems-items/model/gemcompose.h"

#include "platform/values/lists.h"
#include "platform/values/numbers.h"

#include <fmt/format.h>

#include <utility>

GemSource GemSource::Read(std::string_view text)
{
    const std::string_view place = values::Entry(text, 0, ':'), gem = values::Entry(text, 1, ':');
    if (gem.empty())
        return {};
    GemSource source { .from = place.starts_with("e_") ? Equip : place.starts_with("p_") ? Hero : Bag, .gid = values::ParseInt(gem) };
    if (source.from == Bag)
        return source;
    source.owner = values::ParseInt(values::Entry(place, 0, '#').substr(2));
    if (source.from == Hero) {
        source.godIndex = values::ParseInt(values::Entry(place, 1, '#'));
        source.index = values::ParseInt(values::Entry(place, 2, '#'));
    }
    return source;
}

std::string GemSource::Write() const
{
    switch (from) {
    case Bag: return fmt::format("b:{}", gid);
    case Equip: return fmt::format("e_{}:{}", owner, gid);
    case Hero: return fmt::format("p_{}#{}#{}:{}", owner, godIndex, index, gid);
    default: return "-1";
    }
}

EquipStonesComposeVo EquipStonesComposeListVo::GetCurrentData()
{
    if (listData.empty())
        return {};
    const EquipStonesComposeVo first = std::move(listData.front());
    listData.erase(listData.begin());
    return first;
}
