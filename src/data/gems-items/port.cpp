#include "data/gems-items/port.h"

#include "core/above/notices.h"
#include "core/awards.h"
#include "core/log.h"
#include "data/base/baseidset.h"
#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/gems-items/gemport.h"
#include "data/gems-items/gemrecords.h"
#include "data/gems-items/records.h"
#include "data/gems-items/runeport.h"
#include "data/gems-items/runerecords.h"
#include "data/heroes/port.h"
#include "data/heroes/records.h"
#include "data/mounts/port.h"
#include "data/mounts/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "data/things/commoncelldata.h"
#include "net/request.h"
#include "platform/describe.h"
#include "platform/ui/widget.h"

static const bool registered = DataPort::item.Register() && Loads("user_item", DataPort::item, &ItemPort::Load);

namespace {

constexpr int32_t currencyType = 0, letterType = 5, ballType = 6; // values of Base_item::type

/// The currencies: the id of the item that represents each one (-1 for none), and the key of its amount in the player's record.
constexpr std::pair<int32_t, std::string_view> currencies[] { { 1, "gold" }, { 2, "spar" }, { 3, "exp" }, { 4, "action" }, { 5, "badge" },
    { 6, "consCoin" }, { 7, "consDis" }, { 9, "lively" }, { 10, "flower" }, { 11, "social" }, { 13, "strength" }, { 14, "food" },
    { 16, "flock" }, { 17, "soul" }, { 18, "chip" }, { 19, "ticket" }, { 20, "rankingIcon" }, { -1, "cristal" }, { -1, "honor" },
    { -1, "gift" }, { -1, "love" }, { -1, "point" }, { -1, "pumpScore" }, { -1, "reiki" } };

template <class Field>
const std::pair<int32_t, std::string_view>* FindCurrency(const Field& value, Field std::pair<int32_t, std::string_view>::* field)
{
    const auto* found = std::ranges::find(currencies, value, field);
    return found == std::end(currencies) ? nullptr : found;
}

/// Logs that a currency must be added to the list above, and returns -1.
int64_t Unknown(const auto& currency)
{
    spdlog::debug("<color=red>\n{}\n请告知程序添加货币类型拥有数量判断\n</color>", currency);
    return -1;
}

/// Returns the number in the record whose member `id` has this value, or 0.
template <class Records>
int64_t NumOf(const Records& records, auto id, int32_t wanted)
{
    const auto found = First(records, [&](const auto& record) { return record.*id == wanted; });
    return found ? found->num : 0;
}

/// Returns the hero for an award code of cards, such as "pf_1002". Without an id or with 0, that is the main hero.
Ptr<User_pet> HeroOf(int32_t pid) { return pid == 0 ? DataPort::user->Role() : DataPort::pet->GetUserPetPID(pid); }

/// Functions that return how much the player has of something, by the prefix of its award code.
const std::map<std::string_view, int64_t (*)(int32_t id)> counts {
    { "i",
        [](int32_t id) -> int64_t {
            const auto item = DataPort::item->queue.Find(id);
            return item ? item->num : FindCurrency(id, &std::pair<int32_t, std::string_view>::first) ? ItemPort::getCoinByID(id) : 0;
        } },
    { "e",
        [](int32_t id) -> int64_t { return std::ranges::count_if(DataPort::equip->queue, [id](const auto& e) { return e->eid == id; }); } },
    { "ef", [](int32_t id) { return NumOf(DataPort::equip->queueChip, &User_equip_chip::eid, id); } },
    { "g", [](int32_t id) { return NumOf(DataPort::gem->GetAllUserGem(), &User_gem::gid, id); } },
    { "f", [](int32_t id) { return NumOf(DataPort::rune->queue, &User_rune::runeId, id); } },
    { "rf", [](int32_t id) { return NumOf(DataPort::ride->queueChip, &User_ride_chip::rfid, id); } },
    { "pf",
        [](int32_t id) -> int64_t {
            const auto hero = HeroOf(id);
            return hero ? hero->card : 0;
        } },
    { "wh",
        [](int32_t id) -> int64_t {
            const auto hero = HeroOf(id);
            return hero ? hero->wh : 0;
        } },
};

}

ItemPort::ItemPort()
    : queue(&User_item::iid)
{
}

// ---- Loading ----

void ItemPort::Load(const json::value& value)
{
    std::vector<int32_t> changed;
    ForEachRow(value, [&](const json::object& row) {
        const int32_t iid = queue.IdOf(row);
        if (!ListBaseItem.Find(iid))
            return;
        AddUserBag(row);
        changed.push_back(iid);
        onValueChanged_iid(iid);
    });
    OnItemValueChange(changed);
    newItems.End(TipType::item);
}

/// Adds or updates a stack from a reply. Gained items are collected, so that the player can be told about them.
void ItemPort::AddUserBag(const json::object& row)
{
    const auto known = queue.Find(queue.IdOf(row));
    const int32_t before = known ? known->num : 0;
    const auto item = queue.Load(row).record;
    if (item->num < 1) {
        queue.Remove(item->iid);
    } else if (item->num > before && item->BaseItem()->use == 1) {
        const auto gained = item->Copy();
        gained->num -= before;
        newItems.Add(gained);
    }
    onValueChanged(known && item->num > 0 ? item : nullptr);
}

void ItemPort::Destroy()
{
    queue.Clear();
    ListBaseItem.Clear();
}

void ItemPort::RemoveUserBag(int32_t iid) { queue.Remove(iid); }
void ItemPort::RemoveUserBag(const User_item& item) { queue.Remove(item.iid); }

void ItemPort::RemoveUserBag(int32_t iid, int32_t count)
{
    const auto item = queue.Find(iid);
    if (item && (item->num -= count) < 1)
        queue.Remove(iid);
}

// ---- Groups of items ----

ItemPort::Items ItemPort::GetAllUserByType(std::span<const int32_t> types) const
{
    return Where(queue, [types](const User_item& item) {
        const auto row = item.BaseItem();
        return row && std::ranges::find(types, row->type) != types.end();
    });
}

ItemPort::Items ItemPort::GetAllItemsInSet(std::span<const int32_t> iids) const
{
    Items held;
    for (const int32_t iid : iids) {
        if (const auto item = queue.Find(iid))
            held.push_back(item);
    }
    return held;
}

ItemPort::Items ItemPort::GetAllExpBottle() const { return GetAllItemsInSet(BaseIDSet::ITEM_EXP_BOTTLE); }
ItemPort::Items ItemPort::GetAllEquipRefineDust() const { return GetAllItemsInSet(BaseIDSet::ITEM_EQUIP_REFINE_DUST); }
ItemPort::Items ItemPort::GetAllLuckyPaper() const { return GetAllItemsInSet(BaseIDSet::ITEM_LUCKY_PAPER); }
ItemPort::Items ItemPort::GetAllEquipBalls() const { return GetAllUserByType({ ballType }); }

void ItemPort::ItemSort(Items& items)
{
    std::ranges::stable_sort(items, {}, [](const Ptr<User_item>& item) { return std::pair(-item->BaseItem()->type, item->iid); });
}

Ptr<User_item> ItemPort::GetUserItemByUID(int32_t uid) const
{
    return First(queue, [uid](const User_item& item) { return item.uid == uid && item.BaseItem()->type == letterType; });
}

Ptr<User_item> ItemPort::GetUserBag(int32_t iid) const
{
    const auto item = queue.Find(iid);
    if (item || !FindCurrency(iid, &std::pair<int32_t, std::string_view>::first))
        return item;
    return New<User_item>(iid, values::ToWhole(static_cast<double>(getCoinByID(iid))));
}

int32_t ItemPort::CountInBag(int32_t iid) const
{
    const auto item = GetUserBag(iid);
    return item ? item->num : 0;
}

// ---- The player's amounts ----

int64_t ItemPort::getCoinByID(int32_t id)
{
    const auto* currency = FindCurrency(id, &std::pair<int32_t, std::string_view>::first);
    return currency ? DataPort::user->Has(currency->second) : Unknown(id);
}

int64_t ItemPort::getCoinByID(std::string_view key)
{
    return FindCurrency(key, &std::pair<int32_t, std::string_view>::second) ? DataPort::user->Has(key) : Unknown(key);
}

int64_t ItemPort::GetUserHasNum(std::string_view thing) const
{
    const auto wanted = ReadAwards(thing, "a thing to count");
    if (wanted.empty())
        return 0;
    const auto count = counts.find(wanted[0].code);
    if (count != counts.end())
        return count->second(wanted[0].id);
    return wanted[0].isCurrency ? std::max<int64_t>(0, getCoinByID(wanted[0].code)) : 0;
}

int64_t ItemPort::GetUserHasNum(const Base_item& row) const { return counts.at("i")(row.id); }

int64_t ItemPort::GetUserHasNum(const User_item& item) const
{
    const auto row = item.BaseItem();
    return row && row->type == currencyType ? getCoinByID(item.iid) : item.num;
}

int64_t ItemPort::GetUserHasNum(const Base_rune& row) const { return counts.at("f")(row.id); }

/// Returns how much the player has of the thing that a value stands for. 0 for types that can't be counted.
int64_t ItemPort::CountOf(const Any& thing) const
{
    if (const auto* text = thing.Value<std::string>())
        return GetUserHasNum(std::string_view(*text));
    if (const auto row = thing.Record<Base_item>())
        return GetUserHasNum(*row);
    if (const auto item = thing.Record<User_item>())
        return GetUserHasNum(*item);
    const auto rune = thing.Record<Base_rune>();
    return rune ? GetUserHasNum(*rune) : 0;
}

bool ItemPort::GetUserIsHasNum(std::string_view costs, bool isTip) const
{
    for (const Award& cost : ReadAwards(costs, "a cost")) {
        if (GetUserHasNum(cost.Head()) >= cost.count)
            continue;
        if (isTip)
            above::notices->Say(M::Language::DebugGet(395, { CommonCellData(cost.Write()).name })); // "Not enough: {0}"
        return false;
    }
    return true;
}

// ---- Using items ----

namespace {

/// Sends a request to use items, and shows what the player has got for them.
void Use(const char* request, int32_t id, Component& owner, std::function<void()> done)
{
    Request(request, { { "id", id } }).Finishes().Send(owner, [done = std::move(done)](Component&, const json::object& reply) {
        if (const json::value* awards = reply.if_contains("addWards"))
            ItemPort::TipAwardCard(values::TextForm(*awards));
        if (done)
            done();
    });
}

}

void ItemPort::UseItemOneBox(int32_t id, Component& owner, std::function<void()> done) { Use("Item.UseOne", id, owner, std::move(done)); }

void ItemPort::UseItemOneKey(int32_t id, Component& owner, std::function<void()> done) { Use("Item.UseMax", id, owner, std::move(done)); }

void ItemPort::TipAwardCard(const std::string& awards)
{
    std::vector<std::string> things = values::Split(awards);
    std::erase_if(things, [](const std::string& thing) {
        const bool isMonthly = thing.find("mcard") != thing.npos, isCard = isMonthly || thing.find("ecard") != thing.npos;
        if (isCard)
            above::notices->Say(M::Language::DebugGet(isMonthly ? 10012 : 10013)); // "Your monthly card is…", "Your permanent card is…"
        return isCard;
    });
    if (!things.empty())
        above::notices->ShowAwards(values::Join(things));
}
