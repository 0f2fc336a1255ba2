#include "data/equipment/order.h"

#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/heroes/records.h"
#include "data/player/port.h"
#include "data/player/records.h"

namespace {

using Infos = EquipOrder::Infos;
using Pieces = EquipOrder::Pieces;

/// Sorts a list by keys. Each key is calculated only once, as that is slow.
template <class MakeKey>
void SortBy(Infos& list, MakeKey makeKey)
{
    using Key = decltype(makeKey(*list.front().ue));
    std::vector<std::pair<Key, size_t>> keys;
    keys.reserve(list.size());
    for (const EquipsDisplayInfo& info : list)
        keys.emplace_back(makeKey(*info.ue), keys.size());
    std::ranges::sort(keys); // the index in each pair keeps equal pieces in their order
    Infos sorted;
    sorted.reserve(list.size());
    for (const auto& [key, index] : keys)
        sorted.push_back(std::move(list[index]));
    list = std::move(sorted);
}

/// Returns the usual sorting key: the best quality first, then type, career, stars, strength and level.
std::array<int32_t, 9> General(const User_equip& piece)
{
    const auto row = piece.BaseEquip();
    // Both come from texts such as "2/6", two of six, and the second number counts first.
    const auto& star = row->getStarBigSort();
    const auto& strength = row->getStarSmallSort();
    return { -row->quality, row->type, row->career, -star[1], -star[0], -strength[1], -strength[0], -piece.lv, piece.eid };
}

/// Returns the sorting key within a type: the best quality first, then the highest level.
std::array<int32_t, 3> OfPlace(const User_equip& piece)
{
    const auto row = piece.BaseEquip();
    return { row->type, -row->quality, -piece.lv };
}

/// Returns the pieces of one type. Those that are better than what the hero wears come first.
Infos GetTypeSortEquipsInfo(const Pieces& list, const User_pet& hero, int32_t type)
{
    const auto worn = First(hero.Equips(), [type](const User_equip& piece) { return piece.BaseEquip()->type == type; });
    Infos better, others;
    for (const auto& piece : list) {
        if (piece->BaseEquip()->type != type)
            continue;
        if (!worn || piece->IsBetterThan(*worn))
            better.push_back({ EquipMark::Better, piece });
        else
            others.push_back({ EquipMark::NotBetter, piece });
    }
    SortBy(better, OfPlace);
    SortBy(others, OfPlace);
    better.insert(better.end(), others.begin(), others.end());
    return better;
}

}

Pieces EquipOrder::Owned(int32_t type)
{
    return Where(
        DataPort::equip->GetAllUserEquip(), [&](const User_equip& piece) { return type == -1 || piece.BaseEquip()->type == type; });
}

Pieces EquipOrder::SpareFor(const User_pet& hero, int32_t type)
{
    const bool isRole = hero.IsRole();
    const int32_t career = hero.curCareer();
    return Where(DataPort::equip->GetAllUserEquip(), [&](const User_equip& piece) {
        const auto row = piece.BaseEquip();
        return piece.position == 0 && (type == -1 || row->type == type) && (isRole || !row->IsWeapon() || row->career == career);
    });
}

Infos EquipOrder::SortOwned(const Pieces& list)
{
    Infos worn, spare;
    for (const auto& piece : list)
        (piece->position > 0 ? worn : spare).push_back({ EquipMark::None, piece });
    const int32_t role = DataPort::user->data->roleId; // the equipment of the main role in use comes before that of other main roles
    SortBy(worn, [role](const User_equip& piece) { return std::pair(piece.position != role, piece.BaseEquip()->type); });
    SortBy(spare, General);
    worn.insert(worn.end(), spare.begin(), spare.end());
    return worn;
}

Infos EquipOrder::SortSpare(const Pieces& list, const User_pet& hero, const Spare& by)
{
    if (by.type != -1) // only one type of equipment is wanted
        return GetTypeSortEquipsInfo(list, hero, by.type);
    std::vector<int32_t> order(types.begin(), types.end());
    const auto first = std::ranges::find(order, by.firstType);
    if (first != order.end())
        std::rotate(order.begin(), first, first + 1); // this type comes first
    Infos all;
    for (const int32_t type : order) {
        Infos group = GetTypeSortEquipsInfo(list, hero, type);
        SortBy(group, General);
        all.insert(all.end(), group.begin(), group.end());
    }
    if (by.isByQuality)
        SortBy(all, General);
    return all;
}
