#include "data/gems-items/bagselect.h"

#include "data/base/baseidset.h"
#include "data/base/search.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/gems-items/bagpages.h"
#include "data/gems-items/port.h"
#include "data/gems-items/records.h"
#include "data/mounts/port.h"
#include "data/mounts/records.h"
#include "data/mounts/rows.h"

namespace {

template <class T>
void Append(std::vector<Any>& all, const std::vector<Ptr<T>>& more)
{
    all.insert(all.end(), more.begin(), more.end());
}

/// Returns the sorting key of a fragment. No two have the same one, since each kind of fragment belongs to another piece of equipment.
auto ChipOrder(const User_equip_chip& chip)
{
    const auto row = chip.BaseEquip();
    // Both come from texts such as "2/6", two of six, and the second number counts first.
    const auto &star = row->getStarBigSort(), &strength = row->getStarSmallSort();
    return std::tuple(-row->quality, row->type, row->career, -star[1], -star[0], -strength[1], -strength[0], chip.eid);
}

void SortEquipChip(std::vector<Ptr<User_equip_chip>>& chips)
{
    std::ranges::stable_sort(chips, {}, [](const Ptr<User_equip_chip>& chip) { return ChipOrder(*chip); });
}

/// Returns the props or the materials in the bag. Props that are opened, and tickets for cards, are left out.
ItemPort::Items ItemsOf(bagselect::Kind kind, bagselect::ItemOrder order)
{
    const bool isProps = kind == bagselect::Props;
    // the values of Base_item::type for props and for materials
    auto items = isProps ? DataPort::item->GetAllUserByType({ 0, 1, 10, 11 }) : DataPort::item->GetAllUserByType({ 2, 3, 4, 5, 6 });
    std::erase_if(items, [isProps](const Ptr<User_item>& item) {
        const bool isTicket = item->iid == BaseIDSet::ITEM_CardTicketA || item->iid == BaseIDSet::ITEM_CardTicketB;
        return isProps && (isTicket || bagpages::IsOpenable(*item->BaseItem()));
    });
    std::ranges::stable_sort(items, [order](const auto& a, const auto& b) { return bagselect::SortItem(*a, *b, order); });
    return items;
}

}

bool bagselect::SortItem(const User_item& a, const User_item& b, ItemOrder order)
{
    const int32_t qualityA = a.BaseItem()->quality, qualityB = b.BaseItem()->quality;
    return order == ItemOrder::ByQuality && qualityA != qualityB ? qualityA > qualityB : a.iid < b.iid;
}

std::vector<Ptr<User_equip_chip>> bagselect::GetEquipClipByType(int32_t part)
{
    auto chips = DataPort::equip->GetAllUserEquipChip();
    SortEquipChip(chips);
    std::vector types { 1, 3, 4, 6, 2, 5 }; // in the order of the screen's drop-down list
    if (part < 1 || part > std::ssize(types))
        return chips;
    std::rotate(types.begin(), types.begin() + part - 1, types.begin() + part); // the chosen type comes first
    std::vector<Ptr<User_equip_chip>> chosen;
    for (const int32_t type : types)
        std::ranges::copy_if(chips, std::back_inserter(chosen), [type](const auto& chip) { return chip->BaseEquip()->type == type; });
    return chosen;
}

std::vector<Ptr<User_ride_chip>> bagselect::GetRideClipByType(ItemOrder order)
{
    auto chips = Where(DataPort::ride->queueChip, [](const User_ride_chip& chip) { return chip.num > 0 && chip.BaseRide(); });
    if (order == ItemOrder::ByQuality)
        std::ranges::stable_sort(
            chips, std::greater(), [](const Ptr<User_ride_chip>& chip) { return std::pair(chip->BaseRide()->quality, chip->rfid); });
    return chips;
}

std::vector<Any> bagselect::RecordsOf(Kind kind, ItemOrder order, int32_t part)
{
    std::vector<Any> all;
    if (kind == Everything) {
        Append(all, DataPort::item->GetAllUserBag());
        Append(all, DataPort::equip->GetAllUserEquip());
    } else if (kind == Chips) {
        Append(all, GetEquipClipByType(part));
        Append(all, GetRideClipByType(order));
    } else {
        Append(all, ItemsOf(kind, order));
    }
    return all;
}
