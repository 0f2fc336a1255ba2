#include "features/gems-items/model/itemport.h"

#include "core/awards.h"
#include "data/ports/equip.h"
#include "data/ports/loads.h"
#include "data/ports/search.h"
#include "data/ports/user.h"
#include "data/records/equip.h"
#include "data/records/item.h"
#include "data/records/pet.h"
#include "data/records/user.h"
#include "data/tables/baseidset.h"
#include "data/tables/language.h"
#include "features/heroes/model/petport.h"
#include "platform/describe.h"
#include "platform/values/lists.h"
#include "ui/common/notices/tipport.h"

static const bool known = DataPort::item.Register() && Loads("user_item", DataPort::item, &ItemPort::Load);

ItemPort::ItemPort()
    : queue(&User_item::iid)
{
}

void ItemPort::Load(const json::value& value)
{
    newItems.Begin();
    ForEachRow(value, [this](const json::object& row) {
        if (!ListBaseItem.Find(queue.IdOf(row)))
            return;
        const auto known = queue.Find(queue.IdOf(row));
        const int32_t before = known ? known->num : 0;
        const auto item = queue.Load(row).record;
        if (item->num < 1) {
            queue.Remove(item->iid);
        } else if (item->num > before && item->BaseItem()->use == 1) {
            const auto gained = New<User_item>(*item);
            gained->num -= before;
            newItems.Add(gained);
        }
    });
    OnValueChange();
    newItems.End(TipType::item);
}

void ItemPort::Destroy()
{
    queue.Clear();
    ListBaseItem.Clear();
}

std::vector<Ptr<User_item>> ItemPort::GetAllEquipBalls() const
{
    constexpr int32_t EquipBall = 6;
    return Where(queue, [](const User_item& item) { return item.BaseItem() && item.BaseItem()->type == EquipBall; });
}

std::vector<Ptr<User_item>> ItemPort::GetAllExpBottle() const
{
    std::vector<Ptr<User_item>> held;
    for (const int32_t iid : BaseIDSet::ITEM_EXP_BOTTLE) {
        if (const auto item = queue.Find(iid))
            held.push_back(item);
    }
    return held;
}

Ptr<User_item> ItemPort::GetUserBag(int32_t iid) const
{
    // Rows of items stand for the player's currencies, too.
    static const std::map<int32_t, std::string_view> currencies { { 1, "gold" }, { 2, "spar" }, { 4, "action" }, { 5, "badge" },
        { 6, "consCoin" }, { 7, "consDis" }, { 18, "chip" }, { -1, "cristal" } };
    const auto item = queue.Find(iid);
    const auto currency = currencies.find(iid);
    if (item || currency == currencies.end())
        return item;
    return New<User_item>(iid, values::ToWhole(static_cast<double>(DataPort::user->Has(currency->second))));
}

int64_t ItemPort::GetUserHasNum(std::string_view thing) const
{
    const auto wanted = ReadAwards(thing, "a thing to count");
    if (wanted.empty())
        return 0;
    if (wanted[0].isCurrency)
        return DataPort::user->Has(wanted[0].code);
    const auto& [code, id] = std::tie(wanted[0].code, wanted[0].id);
    if (code == "e")
        return std::ranges::count_if(DataPort::equip->GetAllUserEquip(), [id](const auto& piece) { return piece->eid == id; });
    if (code == "pf" || code == "wh") {
        const auto hero = DataPort::pet->GetUserPetPID(id);
        return !hero ? 0 : code == "pf" ? hero->card : hero->wh;
    }
    const auto item = code == "i" ? GetUserBag(id) : nullptr;
    return item ? item->num : 0;
}

bool ItemPort::GetUserIsHasNum(std::string_view costs, bool isTip) const
{
    for (const Award& cost : ReadAwards(costs, "a cost")) {
        if (GetUserHasNum(cost.Head()) >= cost.count)
            continue;
        if (isTip) {
            const auto item = ListBaseItem.Find(cost.id);
            TipPort::ViewSys(M::Language::DebugGet(395, { item ? item->name : cost.code }));
        }
        return false;
    }
    return true;
}

void ItemPort::TipAwardCard(const std::string& awards)
{
    std::vector<std::string> things = values::Split(awards);
    std::erase_if(things, [](const std::string& thing) {
        const bool isMonthly = thing.find("mcard") != thing.npos, isCard = isMonthly || thing.find("ecard") != thing.npos;
        if (isCard)
            TipPort::ViewSys(M::Language::DebugGet(isMonthly ? 10012 : 10013));
        return isCard;
    });
    if (!things.empty())
        TipPort::ViewAwardList(fmt::format("{}", fmt::join(things, ",")));
}
