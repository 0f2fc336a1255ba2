#include "features/dress/screens/dressupcontroller.h"

#include "core/above/weaktip.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/base/search.h"
#include "data/dress/dresstable.h"
#include "data/dress/port.h"
#include "data/dress/rows.h"
#include "data/dress/wardrobe.h"
#include "data/fights/property.h"
#include "data/heroes/records.h"
#include "data/heroes/rows.h"
#include "data/missions/rows.h"
#include "data/mounts/port.h"
#include "data/mounts/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/tipbuyvo.h"
#include "data/texts/language.h"
#include "game/func.h"
#include "net/request.h"
#include "platform/values/lists.h"
#include "ui/common/notices/tipbrief.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/persons/ridemodel.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"

#include <boost/algorithm/string/replace.hpp>
#include <fmt/format.h>

DESCRIBE(DressComCell)
DESCRIBE(DressSuitListCell, txtName, txtPrice, txtState, price, cell, btn, OnClickTry, OnClickOneKeyEquip)
DESCRIBE(DressSingleListCell, txtName, txtCount, conDressCells, btn, OnClickSuit)
DESCRIBE(RideActiveCell, rideModel, active)
DESCRIBE(WingController, tbView)
DESCRIBE(DressDetailController, txtName, txtProp, txtInfo, txtReminder, txtSpar, txtProcess, dressComCell, conShop, btnEquipped, btnBuy,
    OnClickBuyDress, OnClickEquipDress)

// This file contains the cells and windows for costumes and mounts in the fitting room.

/// Returns the text with this number in the player's language.
static std::string Say(int32_t text, M::Language::Arguments arguments = {}) { return M::Language::DebugGet(text, arguments); }

/// Returns the attributes that a costume gives. A line may end between two of them, but not before a value.
static std::string Given(const Base_dress& row)
{
    std::vector<std::string> lines = DressRules::LinesOf(row);
    for (std::string& line : lines)
        boost::replace_all(line, " ", "\u00A0");
    return values::Join(lines, "  ");
}

/// Returns whether the figure in the fitting room has this costume on.
static bool IsTriedOn(int32_t did) { return DressUpController::Instance && DressUpController::Instance->IsDressEquiped(did); }

void DressComCell::UpdateUI()
{
    const bool isFirst = !comCell;
    DressUpComCell::UpdateUI();
    if (!isFirst)
        return;
    comCell->hold.Add(*this, &DressComCell::ActiveLongPress);
    comCell->onPointerUp = comCell->onPointerExit = [](const Ref<CommonCell>&) { TipPort::ViewBriefHide(); };
}

void DressComCell::OnClickCommonCell(Ref<CommonCell>) { MainController::OpenUI("DressDetail", { .data = data }); }

/// Called after a long press on the icon: shows what the costume gives, until the icon is released.
void DressComCell::ActiveLongPress()
{
    const layout::Rect place = comCell->OnScreen();
    const std::string given = Say(1535) + Given(*data); // "For all your heroes while worn: "
    // "  (yours)"
    TipPort::ViewBriefShow(New<TipBriefVO>(
        data->name, given + (DataPort::dress->IsContainDressId(data->id) ? Say(1536) : ""), glm::vec2(place.Middle().x, place.y)));
}

DressSuitListCell::State DressSuitListCell::GetSuitActive(const Base_dress& row)
{
    const bool isOwned = DataPort::dress->IsContainDressId(row.id);
    const State owned = IsTriedOn(row.id) ? State::Worn : State::Owned;
    if (row.isPokedex == 1)
        return isOwned ? owned : State::CardDraw;
    return isOwned ? owned : DressPort::IsDressCanBuy(row) ? State::ForSale : State::Vip;
}

/// Shows a costume with its price or its state, and the button for what the player can do with it.
void DressSuitListCell::UpdateUI()
{
    const State state = GetSuitActive(*data);
    const int32_t cost = DressRules::Price(*data);
    const bool isOwned = state == State::Owned || state == State::Worn;
    cell->Data(data);
    txtName->text = data->name;
    price->Shown(state == State::ForSale && cost > 0);
    txtPrice->text = std::to_string(cost);
    txtState->Shown(!price->Shown());
    // "From VIP {0}", "Owned", "Not owned"
    txtState->text = state == State::Vip ? Say(1543, { std::to_string(data->vip) }) : Say(isOwned ? 116 : 117);
    // "Take off", "Wear", "Buy", "View"
    btn->text = Say(state == State::Worn ? 1537 : isOwned ? 415 : state == State::ForSale && cost > 0 ? 1542 : 19026);
    btn->grey = price->Shown() && DataPort::dress->IsOwnedForGood(*data); // the player has the same costume under another id
    object->Find<Widget>()->frame = IsTriedOn(data->id) ? "cardon" : "card";
}

/// Tries the costume on, or takes it off again.
void DressSuitListCell::OnClickTry()
{
    if (const auto screen = DressUpController::Instance)
        IsTriedOn(data->id) ? screen->OnClickOneKeyUndressSuit({ data }) : screen->OnClickOneKeyDressSuit({ data });
}

/// Tries the costume on. If the player doesn't have it, a window opens that shows how to get it.
void DressSuitListCell::OnClickOneKeyEquip()
{
    WeakTip::onClickBtnNext(btn->object, "XXOOa"); // an event for which the guide may wait
    if (DataPort::dress->IsContainDressId(data->id))
        return OnClickTry();
    MainController::OpenUI("DressDetail", { .data = data });
}

DressRules::Look DressSingleListCell::Dresses(const Base_dress_suit& suit)
{
    return Where(DataPort::dress->ListBaseDress.All(), [&](const Base_dress& row) {
        return row.suitId == suit.id && row.isopen == 1 && row.IsForGood() && row.sex == DataPort::user->Sex();
    });
}

bool DressSingleListCell::IsOn() const
{
    return std::ranges::all_of(Dresses(*data), [](const auto& row) { return IsTriedOn(row->id); });
}

/// Shows a suit with the icons of its costumes. Those that the player doesn't have are grey.
void DressSingleListCell::UpdateUI()
{
    const auto dresses = Dresses(*data);
    const auto owned = std::ranges::count_if(dresses, [](const auto& row) { return DataPort::dress->IsContainDressId(row->id); });
    txtName->text = data->name;
    txtCount->text = fmt::format("{}/{}", owned, dresses.size());
    btn->text = Say(IsOn() ? 1537 : 1544); // "Take off", "Try on"
    for (size_t i = 0; i < conDressCells.size(); ++i) {
        const auto row = DressRules::OfPart(dresses, static_cast<int32_t>(i) + 1);
        conDressCells[i]->Shown(bool(row));
        if (!row)
            continue;
        conDressCells[i]->Data(row);
        conDressCells[i]->SetGrey(!DataPort::dress->IsContainDressId(row->id));
    }
}

/// Tries on all costumes of the suit, or takes them off if they are on.
void DressSingleListCell::OnClickSuit()
{
    if (const auto screen = DressUpController::Instance)
        IsOn() ? screen->OnClickOneKeyUndressSuit(Dresses(*data)) : screen->OnClickOneKeyDressSuit(Dresses(*data));
}

void RideActiveCell::UpdateUI()
{
    canClick_ = DataPort::ride->IsContainRideId(data->id);
    active->Shown(!canClick_); // visible if the player doesn't have the mount
    if (rideModel->Data() != data)
        rideModel->Data(data);
}

void RideActiveCell::UpdateUINull() { rideModel->Data(nullptr); }

void RideActiveCell::OnClick(const Touch&)
{
    if (OnClickRide && canClick_)
        OnClickRide(data);
}

void WingController::OnBeforeShow()
{
    const auto hero = GetPinelineData().Record<User_pet>();
    Data(hero ? hero : DataPort::user->Role());
}

void WingController::UpdateUI()
{
    const auto hero = data->BasePet();
    tbView->Rows(Where(DataPort::dress->ListBaseDress.All(), [&](const Base_dress& row) {
        return row.part == DressTable::Body && row.isopen == 1 && row.sex == hero->sex && (row.career == 0 || row.career == hero->career);
    }));
    tbView->ReloadData(0);
}

bool DressDetailController::isEquiped() const { return IsTriedOn(data->id); }

void DressDetailController::OnRecordsChanged()
{
    if (data)
        UpdateUI();
}

/// Shows what the costume gives, and whether the player can buy it, put it on or take it off.
void DressDetailController::UpdateUI()
{
    const bool isOwned = DataPort::dress->IsContainDressId(data->id);
    const int32_t cost = DressRules::Price(*data);
    const auto shown = New<CommonCellData>(data);
    shown->hideNum = true;
    dressComCell->Data(shown);
    txtName->text = Func::ColorQuality(data->name, data->quality);
    txtProcess->text = Say(isOwned ? 116 : 117); // "Owned", "Not owned"
    txtProp->text = Say(1545, { Given(*data) });
    txtInfo->text = data->info;
    btnEquipped->text = Say(isEquiped() ? 1537 : isOwned ? 415 : 1544); // "Take off", "Wear", "Try on"
    const bool isForSale = !isOwned && DressPort::IsDressCanBuy(*data) && cost > 0;
    conShop->Shown(isForSale);
    txtSpar->text = std::to_string(cost);
    btnBuy->Shown(isForSale || (!isOwned && data->vip >= 0));
    btnBuy->grey = isForSale && DataPort::dress->IsOwnedForGood(*data); // the player has the same costume under another id
    btnBuy->text = isForSale ? Say(1542) : Say(1543, { std::to_string(data->vip) }); // "Buy", "From VIP {0}"
    if (isOwned)
        txtReminder->text = Say(isEquiped() ? 1538 : 1539); // "Your main character is wearing it.", "Your main character can put it on."
    else if (data->shopId == 0 && data->achvId != 0)
        // "For the feat {0}."
        txtReminder->text = Say(1540, { Rows<Base_achieve>().Find(data->achvId) ? Rows<Base_achieve>().Find(data->achvId)->name : "" });
    else if (data->shopId == 0 && data->activityId != 0)
        txtReminder->text = Say(1541); // "Given at festivals."
    else
        txtReminder->text = isForSale ? "" : data->info3;
    txtReminder->Shown(!txtReminder->text.empty());
}

/// Opens the dialog in which the player buys the costume. If his VIP level is too low, the page about VIP levels opens instead.
void DressDetailController::OnClickBuyDress()
{
    if (!DressPort::IsDressCanBuy(*data)) {
        MainController::OpenUI("VIP");
        return;
    }
    if (DataPort::dress->IsOwnedForGood(*data)) // the price for some days is hidden if the player has the costume permanently
        return TipPort::ViewSys(Say(1523)); // "You own this costume permanently."
    const auto vo = New<TipBuyVo>();
    vo->name = data->name;
    vo->info = data->info;
    vo->price = static_cast<float>(DressRules::Price(*data));
    vo->originData = data;
    vo->baseId = data->shopId;
    vo->isChangeNum = false;
    vo->onBuy = [me = Ref<DressDetailController>(*this)](const Ref<GameObject>& dialog) {
        if (!me)
            return;
        Request("Dress.buy", { { "did", me->data->id } }).Send(*me, [dialog](DressDetailController&) {
            if (dialog)
                dialog->Destroy();
            TipPort::ViewSys(Say(17)); // "Bought."
            MainController::CloseUI("DressDetail");
        });
    };
    TipPort::ViewBuy(vo);
}

/// Puts the costume on the figure in the fitting room or takes it off, and closes this window.
void DressDetailController::OnClickEquipDress()
{
    if (const auto screen = DressUpController::Instance)
        isEquiped() ? screen->OnClickOneKeyUndressSuit({ data }) : screen->OnClickOneKeyDressSuit({ data });
    MainController::CloseUI("DressDetail");
}
