/*
 * Keeps the player's pieces, fragments and handbook in step with the rows that arrive, and answers
 * questions about them. Each loader passes its rows one by one to a function that checks them
 * against the base table, then stores or removes the record and notes what is new. Signals for
 * changed lists follow once the whole batch is in. The queries scan these lists on each call and
 * keep no results, so they reflect the latest load.
 */
#include "data/equipment/port.h"

#include "core/log.h"
#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/dots/redmessagev2.h"
#include "data/dress/port.h"
#include "data/dress/rows.h"
#include "data/equipment/records.h"
#include "data/gems-items/gemport.h"
#include "data/gems-items/gemrecords.h"
#include "net/socketcontroller.h"

#include <fmt/format.h>

// The chain stops at the first step that returns false, so loaders are added only after the port
// itself is registered. Two of the names lead to the same loader.
static const bool registered = DataPort::equip.Register() && Loads("updateEquips", DataPort::equip, &EquipPort::Load)
    && Loads("user_equip", DataPort::equip, &EquipPort::Load) && Loads("user_equip_chip", DataPort::equip, &EquipPort::LoadChip)
    && Loads("user_equip_book", DataPort::equip, &EquipPort::LoadBook);

void EquipPort::Load(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) { AddUserEquip(row); });
    // Sent once per batch and after all rows, so that listeners see the finished list and not a
    // half-loaded one.
    OnValueChange();
    newEquips.End(TipType::equip);
}

/// Loads the record of a piece, or removes it if the row says so. Rows without a level or of unknown equipment are ignored.
void EquipPort::AddUserEquip(const json::object& row)
{
    if (values::ParsedInt(row.at("lv")) == 0 || !ListBaseEquip.Find(values::ParsedInt(row.at("eid"))))
        return;
    if (row.contains("remove"))
        return RemoveUserEquip(queue.IdOf(row));
    const auto [equip, isNew] = queue.Load(row);
    // A row for a piece that is already known only updates it; announcing it again would present
    // old equipment as new.
    if (isNew) {
        newEquips.Add(equip);
        onEquipNewGet(equip);
    }
}

void EquipPort::RemoveUserEquip(int32_t id)
{
    // The reminder node is removed only if the piece really existed and the reminder port is
    // present.
    if (queue.Remove(id) && DataPort::redV2)
        DataPort::redV2->RemoveRedNode(fmt::format("root/equip/ue_{}", id));
}

void EquipPort::LoadChip(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) { AddUserChip(row); });
    OnValueChangeChip();
    newChips.End(TipType::equip_chip);
}

/// Loads the record of the fragments of one kind, or removes it if the row says so.
void EquipPort::AddUserChip(const json::object& row)
{
    const auto equip = ListBaseEquip.Find(values::ParsedInt(row.at("eid")));
    if (!equip)
        return;
    if (row.contains("remove")) {
        queueChip.Remove(queueChip.IdOf(row));
        return;
    }
    // The old number must be read before Load brings in the new one. With a need of 30, going from
    // 28 to 30 is announced, and so is 30 to 31, but a repeated 30 is not.
    const auto known = queueChip.Find(queueChip.IdOf(row));
    const int32_t before = known ? known->num : 0;
    // Announces that the player has enough fragments to make a piece of equipment, but only when their number has changed: after a
    // reconnection, the server sends unchanged records again.
    if (const auto chip = queueChip.Load(row).record; chip->num != before && chip->num >= equip->need)
        newChips.Add(chip);
}

void EquipPort::LoadBook(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) { AddEquipBook(row); });
}

void EquipPort::AddEquipBook(const json::object& row)
{
    const int32_t eid = values::ParsedInt(row.at("eid"));
    // A handbook entry without a base row is logged and skipped; the remaining rows are still
    // loaded.
    if (!ListBaseEquip.Find(eid)) {
        spdlog::error(
            "看看base_equip的表中是否缺少了id={}的数据，user_equip_book那边少了对应的base数据！！！！请清除对应的user_equip_book中的eid为{}的数据"
            " (base_equip lacks a row to which the handbook refers)",
            eid, eid);
        return;
    }
    if (const auto [book, isNew] = user_Equip_Books.Load(row); isNew)
        OnEquipBookNewGet(book);
}

void EquipPort::CleanQueue()
{
    // Only the pieces go; fragments and handbook entries stay. The signal follows the clearing, so
    // listeners find the list empty.
    queue.Clear();
    OnClearAllEquip();
}

void EquipPort::CleanBookQueue()
{
    user_Equip_Books.Clear();
    OnClearBooksAll();
}

void EquipPort::Destroy()
{
    // Unlike the two functions above, this sends no signals, and it drops the cached tables along
    // with the records.
    queue.Clear();
    queueChip.Clear();
    user_Equip_Books.Clear();
    ListBaseEquip.Clear();
    ListBaseEquipLv.Clear();
    ListBaseEquipExp.Clear();
    ListBaseEquipRefine.Clear();
    ListBaseEquipEvo.Clear();
}

std::vector<Ptr<User_equip>> EquipPort::GetUserEquipList(int32_t position) const
{
    return Where(queue, [&](const User_equip& equip) { return equip.position == position; });
}

namespace {

bool IsOf(const User_equip& equip, int32_t career, int32_t type)
{
    const auto row = equip.BaseEquip();
    // A piece without a base row matches nothing, which lets callers use the row freely after this
    // test.
    return row && row->career == career && row->type == type;
}

}

std::vector<Ptr<User_equip>> EquipPort::GetUserEquipList(int32_t career, int32_t type, bool includeEquiped) const
{
    return Where(queue, [&](const User_equip& equip) { return (includeEquiped || equip.position == 0) && IsOf(equip, career, type); });
}

Ptr<User_equip> EquipPort::GetUserEquipList(int32_t position, int32_t career, int32_t type) const
{
    return First(queue, [&](const User_equip& equip) { return equip.position == position && IsOf(equip, career, type); });
}

Ptr<User_equip> EquipPort::GeUserEquipByEid(int32_t eid) const
{
    return First(queue, [&](const User_equip& equip) { return equip.eid == eid; });
}

std::vector<Ptr<User_equip>> EquipPort::GetUserEqlipListOrderByFightPower(int32_t career, int32_t type, bool includeEquiped) const
{
    auto list = GetUserEquipList(career, type, includeEquiped);
    // Sorts from high to low; being stable, it leaves pieces of equal SortOrder in the order of
    // the queue.
    std::ranges::stable_sort(list, std::greater(), [](const auto& equip) { return equip->SortOrder(); });
    return list;
}

Ptr<User_equip> EquipPort::GetMostPowerfulEquip(int32_t career, int32_t type, bool includeEquiped) const
{
    return Greatest(GetUserEquipList(career, type, includeEquiped), [](const User_equip& equip) { return equip.SortOrder(); });
}

Ptr<User_equip> EquipPort::GetLowLevelEquip(const std::vector<Ptr<User_equip>>& list, int32_t type)
{
    // The value is negated so that the search for the greatest finds the lowest: levels 12, 7 and
    // 30 become -12, -7 and -30, and -7 wins.
    return Greatest(list, [type](const User_equip& equip) { return -(type == 0 ? equip.lv : equip.rank); });
}

bool EquipPort::IsHasMostPowerEquipCanDress(const User_equip& worn) const
{
    const auto row = worn.BaseEquip();
    return row && AnyOf(queue, [&](const User_equip& equip) {
        // Only quality counts, and it must be strictly higher; a spare piece of equal quality but
        // higher level doesn't qualify.
        return equip.position == 0 && IsOf(equip, row->career, row->type) && equip.BaseEquip()->quality > row->quality;
    });
}

std::vector<Ptr<User_equip_chip>> EquipPort::GetAllUserEquipChip() const
{
    return Where(queueChip, [](const User_equip_chip& chip) { return chip.num > 0; });
}

int32_t EquipPort::GetEquipChipNum(int32_t eid) const
{
    const auto chip = First(queueChip, [&](const User_equip_chip& each) { return each.eid == eid; });
    return chip ? chip->num : 0;
}

bool EquipPort::IsEquipHasSlotEmpty(const User_equip& piece) const { return piece.HasEmptySlot(); }

int32_t EquipPort::FindIndex(const User_equip& piece, int32_t gemid) const
{
    const auto& slots = piece.GemData();
    // Slots hold gem ids as text, so the number is converted first. If several slots hold the same
    // gem, the first one is returned: slots 0, 15, 15 give index 1 for gem 15.
    const auto found = std::ranges::find(slots, std::to_string(gemid));
    return found == slots.end() ? -1 : static_cast<int32_t>(found - slots.begin());
}

int32_t EquipPort::FindIndex(const User_equip& piece, const User_gem& gem) const { return FindIndex(piece, gem.gid); }

int32_t EquipPort::FindIndex(int32_t id, int32_t gemid) const
{
    const auto piece = GeUserEquipByID(id);
    return piece ? FindIndex(*piece, gemid) : -1;
}

bool EquipPort::IsEquipSlotCanUpgradeHighest(const User_gem& gem) const
{
    const auto row = gem.BaseGem();
    // A nextStoneID of 0 marks a gem that can't be upgraded, so the player's other gems aren't
    // even searched.
    return row && row->nextStoneID != 0 && AnyOf(DataPort::gem->GetAllUserGem(), [&](const User_gem& other) {
        return other.num > 0 && other.BaseGem() && other.BaseGem()->type == row->type && other.BaseGem()->lv > row->lv;
    });
}

bool EquipPort::IsEquipSlotCanUpgradeCompose(const User_gem& gem) const
{
    const auto row = gem.BaseGem();
    const auto same = First(DataPort::gem->GetAllUserGem(), [&](const User_gem& other) {
        // Without a base row for the gem nothing matches, and the result is false. Unlike the
        // function above, this one doesn't look at nextStoneID; IsEquipSlotCanUpgrade does so
        // before calling it.
        return row && other.BaseGem() && other.BaseGem()->type == row->type && other.BaseGem()->lv == row->lv;
    });
    return same && same->num > 0;
}

bool EquipPort::IsEquipSlotCanUpgrade(const Ptr<User_equip>& piece, const Ptr<User_gem>& gem) const
{
    // A missing piece or gem leaves the row null and the answer false. Beyond that, the piece has
    // no influence on the result.
    const auto row = piece && gem ? gem->BaseGem() : nullptr;
    return row && row->nextStoneID != 0 && (IsEquipSlotCanUpgradeHighest(*gem) || IsEquipSlotCanUpgradeCompose(*gem));
}

Ptr<Base_dress> EquipPort::GetUrlSwfByBaseEquip(const Base_equip& row) const { return DataPort::dress->ListBaseDress.Find(row.urlswf); }

void EquipPort::ToHeCheng(int32_t eid, std::function<void(const json::object&)> answer)
{
    // Only sends the request and hands over the callback; the lists of pieces and fragments are
    // not touched here.
    SocketController::api("Composite.SynthesisEquip", { { "eid", eid } }, std::move(answer));
}
