#include "ui/common/awards/tipgetnewitem.h"

#include "data/base/dataport.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "data/gems-items/port.h"
#include "data/gems-items/records.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/mounts/port.h"
#include "data/mounts/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "data/tutorials/teachstepmanage.h"
#include "net/playernews.h"
#include "net/request.h"
#include "platform/values/convert.h"
#include "platform/world.h"
#include "ui/common/awards/geteffect.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/cells/commoncell.h"

DESCRIBE(TipGetNewItem, cell, txt_name, btn, OnClickBtn, OnClickCloseUI, CheckAgain)

namespace {

enum Text : int32_t { Wear = 58, Use = 113, Combine = 377 };

Ref<TipGetNewItem> instance;

/// Returns the equipment that the main role wears.
std::vector<Ptr<User_equip>> Worn()
{
    const Ptr<User> user = DataPort::user->data;
    return user ? DataPort::equip->GetUserEquipList(user->roleId) : std::vector<Ptr<User_equip>>();
}

}

std::vector<Ptr<User_equip>> WorthWearing(const std::vector<Ptr<User_equip>>& gained, const std::vector<Ptr<User_equip>>& worn)
{
    std::map<int32_t, Ptr<User_equip>> best; // by the type of equipment
    for (const auto& piece : gained) {
        const int32_t type = piece->BaseEquip()->type;
        const auto now = std::ranges::find(worn, type, [](const auto& each) { return each->BaseEquip()->type; });
        auto& known = best[type];
        if ((now == worn.end() || piece->IsBetterThan(**now)) && (!known || piece->IsBetterThan(*known)))
            known = piece;
    }
    std::vector<Ptr<User_equip>> list;
    for (const auto& [type, piece] : best)
        if (piece)
            list.push_back(piece);
    return list;
}

void TipGetNewItem::OnCreate()
{
    instance = *this;
    Shown(false);
    Listen(DataPort::equip->newEquips);
    Listen(DataPort::equip->newChips);
    Listen(DataPort::item->newItems);
    Listen(DataPort::ride->newChips);
    DataPort::user->onValueChanged.Add(*this, &TipGetNewItem::OnUserChanged);
    world.Get<PlayerNews>().changed.Add(*this, &TipGetNewItem::OnRecordsChanged);
}

template <class Record>
void TipGetNewItem::Listen(NewThings<Record>& things)
{
    things.ListenTo(*this, [self = Ref<TipGetNewItem>(*this)](const std::vector<Ptr<Record>>& gained, TipType type) {
        self->Take(std::vector<Any>(gained.begin(), gained.end()), type);
    });
}

void TipGetNewItem::ClearData()
{
    if (!instance)
        return;
    instance->queue_.clear();
    instance->nowData = {};
    instance->Shown(false);
}

Ref<TipGetNewItem> TipGetNewItem::Visible() { return instance && instance->Shown() ? instance : nullptr; }

/// Adds things to the queue, and shows the first one if the tip isn't open. It counts as open even while the bar of the town that contains
/// it is hidden.
void TipGetNewItem::Take(const std::vector<Any>& things, TipType type)
{
    if (things.empty())
        return;
    auto kind = std::ranges::find(queue_, type, &std::pair<TipType, std::vector<Any>>::first);
    if (kind == queue_.end())
        kind = queue_.insert(queue_.end(), { type, {} });
    for (const Any& thing : things)
        if (const auto item = thing.Record<User_item>(); !item || !Merge(item))
            kind->second.push_back(thing);
    if (!object->Active())
        CheckHandle();
}

bool TipGetNewItem::Merge(const Ptr<User_item>& item)
{
    const auto isSame = [&](const Any& thing) {
        const auto known = thing.Record<User_item>();
        return known && known != item && known->iid == item->iid;
    };
    if (object->Active() && isSame(nowData)) {
        nowData.Record<User_item>()->num += item->num;
        ShowHandle(nowData);
        return true;
    }
    for (auto& [type, things] : queue_)
        if (const auto known = std::ranges::find_if(things, isSame); known != things.end()) {
            known->Record<User_item>()->num += item->num;
            return true;
        }
    return false;
}

bool TipGetNewItem::IsWorthIt(const Any& thing)
{
    if (const auto piece = thing.Record<User_equip>())
        // position 0: nobody wears it; it may also have been sold or taken apart
        return piece->position == 0 && DataPort::equip->GeUserEquipByID(piece->id) && !WorthWearing({ piece }, Worn()).empty();
    if (const auto item = thing.Record<User_item>()) {
        const auto held = DataPort::item->GetUserBag(item->iid);
        return held && held->num >= item->num;
    }
    if (const auto pieces = thing.Record<User_equip_chip>())
        return pieces->num >= pieces->BaseEquip()->need;
    const auto pieces = thing.Record<User_ride_chip>();
    return !pieces || DataPort::ride->CanMake(*pieces);
}

/// Checks the offer again, as the player may have used the thing on another screen. That comes after the callbacks of the tip's own
/// requests, which show the next offer themselves.
void TipGetNewItem::OnRecordsChanged() { Later(0, "CheckAgain"); }

void TipGetNewItem::CheckAgain()
{
    if (nowData && !IsWorthIt(nowData))
        CheckHandle();
}

/// Shows the things that came during lessons as soon as the lessons are over.
void TipGetNewItem::OnUserChanged()
{
    if (!object->Active() && !queue_.empty())
        CheckHandle();
}

/// Shows the next thing that is still worth offering, or hides the tip if there is none.
void TipGetNewItem::CheckHandle()
{
    nowData = {};
    if (TeachStepManage::IsTeach())
        return Shown(false);
    for (auto& [type, things] : queue_) {
        std::erase_if(things, [](const Any& thing) { return !IsWorthIt(thing); });
        if (type == TipType::equip) {
            std::vector<Ptr<User_equip>> pieces;
            for (const Any& thing : things)
                pieces.push_back(thing.Record<User_equip>());
            const auto worthy = WorthWearing(pieces, Worn());
            things.assign(worthy.begin(), worthy.end());
        }
        if (things.empty())
            continue;
        const Any next = things.front();
        things.erase(things.begin());
        Shown(true);
        return ShowHandle(next);
    }
    queue_.clear();
    Shown(false);
}

/// Offers the player to wear, use or combine a thing.
void TipGetNewItem::ShowHandle(const Any& thing)
{
    // more of the same item doesn't slide in again
    const bool isNew = nowData.Record<User_item>() != thing.Record<User_item>() || !thing.Record<User_item>();
    nowData = thing;
    const auto shown = New<CommonCellData>(thing);
    const auto piece = thing.Record<User_equip>();
    const auto pieces = thing.Record<User_equip_chip>();
    if (pieces)
        shown->num = pieces->BaseEquip()->need;
    cell->onPointerClick = nullptr;
    if (piece)
        cell->onPointerClick = [row = piece->BaseEquip()](auto) { TipPort::ViewData(row); };
    cell->Data(shown);
    txt_name->text = shown->name;
    btn->text = M::Language::DebugGet(piece ? Wear : thing.Record<User_item>() ? Use : Combine);
    if (!isNew)
        return;
    shift.x = 260;
    world.tweens.To(*this, &Widget::shift, glm::vec2(0), 0.35).With(Ease::BackOut);
}

void TipGetNewItem::OnClickBtn()
{
    if (const auto piece = nowData.Record<User_equip>()) {
        const Ptr<User_pet> role = DataPort::user->Role();
        Request("Equip.equip", { { "pid", role->BasePet()->id }, { "eids", piece->id } }).Send(*this, &TipGetNewItem::CheckHandle);
    } else if (const auto item = nowData.Record<User_item>()) {
        Request("Item.oneClick", { { "iid", item->iid }, { "num", item->num } })
            .Send(*this, [](TipGetNewItem& tip, const json::object& reply) {
                if (const json::value* awards = reply.if_contains("addWards"))
                    ItemPort::TipAwardCard(values::TextForm(*awards));
                tip.CheckHandle();
            });
    } else if (const auto pieces = nowData.Record<User_equip_chip>()) {
        Compose("Composite.SynthesisEquip", "eid", pieces->eid);
    } else if (const auto pieces = nowData.Record<User_ride_chip>()) {
        Compose("Ride.rideSynthetic", "rid", pieces->rfid);
    }
}

/// Has the server make a whole thing from the offered pieces, and shows the result.
void TipGetNewItem::Compose(const std::string& request, const std::string& key, int32_t id)
{
    Request(request, { { key, id } }).Send(*this, [](TipGetNewItem& tip, const json::object& reply) {
        const json::value* awards = reply.if_contains("addWards");
        if (!awards)
            return;
        TipPort::ViewAwardList(values::TextForm(*awards));
        tip.CheckHandle();
        ShowGetEffect(values::TextForm(*awards));
    });
}
