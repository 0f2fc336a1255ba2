#include "features/equipment/model/strengthening.h"

#include "core/gameconfig.h"
#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/gems-items/port.h"
#include "data/gems-items/records.h"
#include "data/gems-items/rows.h"

#include <fmt/format.h>

using Materials = Strengthening::Materials;

Ptr<IEquipStrengthenable> EquipStrengthenMatCellVo::strengthenData() const
{
    if (const auto piece = data.Record<User_equip>())
        return piece;
    return data.Record<User_item>();
}

Ptr<EquipStrengthenMatCellVo> Strengthening::Material(const Ptr<User_item>& chip, int32_t num)
{
    return New<EquipStrengthenMatCellVo>(fmt::format("item_{}", chip->iid), chip, num);
}

Ptr<EquipStrengthenMatCellVo> Strengthening::Material(const Ptr<User_equip>& piece)
{
    return New<EquipStrengthenMatCellVo>(fmt::format("equip_{}", piece->id), piece, /*num=*/1);
}

int32_t Strengthening::Experience(const User_equip& piece, const Materials& materials)
{
    int64_t sum = 0;
    for (const auto& material : materials)
        if (const auto data = material->num > 0 ? material->strengthenData() : nullptr)
            sum += int64_t(material->num) * DataPort::equip->GetStrengthenExpByUserEquip(piece, *data);
    return static_cast<int32_t>(std::min<int64_t>(sum, INT32_MAX));
}

std::vector<Ptr<User_item>> Strengthening::ChipsFor(const User_equip& piece)
{
    const int32_t own = piece.EquipStrengthenPartType();
    const auto group = [own](const Ptr<User_item>& chip) {
        const int32_t type = chip->EquipStrengthenPartType();
        return type == own ? 0 : type == 0 ? 1 : 2;
    };
    auto chips = Where(DataPort::item->GetAllEquipBalls(), [](const User_item& chip) { return chip.num > 0; });
    std::ranges::stable_sort(chips, {}, [&](const Ptr<User_item>& chip) { return std::pair(group(chip), chip->BaseItem()->quality); });
    return chips;
}

Materials Strengthening::Choose(const User_equip& piece, const std::vector<Ptr<User_item>>& chips)
{
    const auto row = piece.BaseEquip();
    int64_t need = -int64_t(piece.exp);
    for (const auto& level : DataPort::equip->ListBaseEquipExp.All())
        if (level->lv > piece.lv && level->lv <= row->maxlv && level->star == row->star && level->strength == row->strength)
            need += level->exp;
    Materials chosen;
    for (const auto& chip : chips) {
        const int64_t unit = DataPort::equip->GetStrengthenExpByUserEquip(piece, *chip);
        if (need < 1 || chosen.size() == maxSelectNum)
            break;
        if (unit < 1)
            continue;
        const int64_t count = std::min<int64_t>(chip->num, (need + unit - 1) / unit);
        chosen.push_back(Material(chip, static_cast<int32_t>(count)));
        need -= count * unit;
    }
    return chosen;
}

namespace {

using PieceKey = std::array<int32_t, 8>;

/// Returns the key by which pieces are sorted, the least valuable first.
PieceKey KeyOf(const User_equip& piece)
{
    const auto row = piece.BaseEquip();
    // Both come from texts such as "2/6", two of six, and the second number counts first.
    const auto& star = row->getStarBigSort();
    const auto& strength = row->getStarSmallSort();
    return { row->quality, row->type, row->career, star[1], star[0], strength[1], strength[0], piece.eid };
}

/// Returns the chips that can be used, the lowest quality first. Among those of one quality, chips for the piece's own type come first.
Materials ChipOffers(int32_t own)
{
    std::vector<int32_t> types(std::begin(GameConfig::SORT_EQUIP_ITEM), std::end(GameConfig::SORT_EQUIP_ITEM));
    if (const auto found = std::ranges::find(types, own); found != types.end())
        std::swap(types.front(), *found);
    const auto placeOf
        = [&types](const Ptr<User_item>& chip) { return std::ranges::find(types, chip->EquipStrengthenPartType()) - types.begin(); };
    auto chips = DataPort::item->GetAllEquipBalls();
    std::erase_if(chips, [&](const auto& chip) { return chip->num < 1 || placeOf(chip) == std::ssize(types); });
    std::ranges::stable_sort(
        chips, {}, [&](const Ptr<User_item>& chip) { return std::pair<int32_t, int64_t>(chip->BaseItem()->quality, placeOf(chip)); });
    Materials offers;
    for (const auto& chip : chips)
        offers.push_back(Strengthening::Material(chip->Copy(), 0));
    return offers;
}

}

Materials Strengthening::Offers(const User_equip& piece)
{
    Materials offers = ChipOffers(piece.EquipStrengthenPartType());
    std::vector<std::pair<PieceKey, Ptr<User_equip>>> pieces;
    for (const auto& each : DataPort::equip->GetAllUserEquip())
        if (each->position == 0 && each->id != piece.id)
            pieces.emplace_back(KeyOf(*each), each);
    std::ranges::stable_sort(pieces, {}, [](const auto& each) -> const PieceKey& { return each.first; });
    for (const auto& [key, each] : pieces) {
        offers.push_back(Material(each));
        offers.back()->num = 0;
    }
    return offers;
}
