#include "ui/common/dialogs/tipuseget.h"

#include "data/base/dataport.h"
#include "data/equipment/records.h"
#include "data/gems-items/port.h"
#include "data/gems-items/records.h"
#include "data/gems-items/rows.h"
#include "data/heroes/records.h"
#include "data/texts/language.h"
#include "data/things/getwayport.h"
#include "game/func.h"
#include "game/uiviewname.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/itemuse.h"
#include "ui/common/things/thingfacts.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(TipUseGet, cell, txt_name, txt_num, txt_info, btn_OneKeyUse, btn_Use, btn_Get, ClickOneKeyUse, ClickUse, ClickGet, ClickClose)

namespace {

constexpr int32_t count = 102, tooFew = 151; // numbers of texts

bool IsUsable(const Ptr<User_item>& item)
{
    const auto row = item ? item->BaseItem() : nullptr;
    return row && row->IsUsable();
}

/// Returns whether the button that leads to the thing's sources makes sense.
bool HasSources(const Any& data, const CommonCellData& cell)
{
    const bool isKnown
        = data.Is<User_equip>() || data.Is<User_item>() || data.Is<User_pet>() || data.Is<Base_item>() || cell.strType == "pf";
    return isKnown && DataPort::getWay && DataPort::getWay->IsHaveWay(SourceKey(cell)) && MainController::instance()
        && !UIViewManager::HasPanelActiv(UIViewName::RAIDS);
}

}

void TipUseGet::OnBeforeShow()
{
    objData = GetPinelineData();
    // the record of a new item contains only the number that was gained, so look for the one in the bag
    if (const auto offered = objData.Record<User_item>())
        if (const auto held = DataPort::item->GetUserBag(offered->iid))
            objData = held;
    OnRecordsChanged();
}

/// Shows the thing, its number, and the buttons for what can be done with it now.
void TipUseGet::OnRecordsChanged()
{
    const auto shown = New<CommonCellData>(objData);
    cell->Data(shown);
    cell->onPointerClick = [](auto) { };
    const auto row = shown->originData.Record<Base_item>();
    txt_name->text = Func::ColorQuality(shown->name, shown->quality);
    txt_info->text = shown->info;
    txt_num->text
        = row && row->type == 8 ? "" : M::Language::DebugGet(count, { shown->num }); // no number for type 8, which no item has now
    const Ptr<User_item> item = objData.Record<User_item>();
    const bool canUse = IsUsable(item) && itemuse::CanUse(*item);
    btn_OneKeyUse->Shown(canUse);
    btn_Use->Shown(canUse || (IsUsable(item) && !itemuse::PlaceOf(*item).empty()));
    btn_Get->Shown(HasSources(objData, *shown));
}

/// Uses the item, or opens the screen in which it can be used.
void TipUseGet::Use(bool all)
{
    const Ptr<User_item> item = objData.Record<User_item>();
    if (!item)
        return;
    if (!itemuse::CanUse(*item))
        Jump(itemuse::PlaceOf(*item));
    else if (itemuse::HasEnough(*item, tooFew))
        itemuse::Use(*item, all, *this);
}

/// Opens the screen in which the item can be used.
void TipUseGet::Jump(const std::string& place)
{
    if (place.empty())
        return;
    ClickClose();
    if (place == "exp" && UIViewManager::HasPanelActiv(UIViewName::BAG))
        MainController::CloseUI(UIViewName::BAG);
    itemuse::GoTo(place);
}

void TipUseGet::ClickGet()
{
    for (const char* view : { UIViewName::HERO_UP_EXP, UIViewName::HEROPETFOSTER })
        if (UIViewManager::FindPanel(view))
            MainController::CloseUI(view);
    ClickClose();
    TipPort::ViewGetWayTo(SourceKey(*cell->Data()) + ":0");
}

void TipUseGet::ClickClose() { UIViewSwitcher::SetState(object->name, ViewState::Hide); }
