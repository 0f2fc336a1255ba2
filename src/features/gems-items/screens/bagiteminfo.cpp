#include "features/gems-items/screens/bagiteminfo.h"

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

#include <fmt/format.h>

DESCRIBE(BagItemInfoCell, cell, iconBG, txt_name, txt_num, txt_info, btn_OneKeyUse, btn_Use, btn_Get, btn_Sell, ClickOneKeyUse, ClickUse,
    ClickGet, onClickSell)

namespace {

constexpr int32_t countText = 102, tooFewText = 151; // numbers of texts
constexpr int32_t withoutCount = 8; // the value of Base_item::type for items whose number isn't shown

}

void BagItemInfoCell::setData(Any record)
{
    objData = std::move(record);
    updataUI();
}

void BagItemInfoCell::setInteractable(const Ref<Button>& button, bool isOn)
{
    button->touch = isOn ? Touchable::On : Touchable::Off;
    Func::SetGrey(button->object, !isOn);
}

/// Empties the panel, and disables all buttons.
void BagItemInfoCell::init()
{
    for (const auto& button : { btn_OneKeyUse, btn_Use, btn_Get, btn_Sell })
        setInteractable(button, false);
    for (const auto& text : { txt_name, txt_num, txt_info })
        text->text = "";
    iconBG->Shown(false);
}

/// Shows the selected record, and enables the buttons that are possible for it.
void BagItemInfoCell::updataUI()
{
    init();
    if (!objData)
        return;
    const auto hero = objData.Record<User_pet>();
    const auto shown = New<CommonCellData>(hero ? Any(fmt::format("pf_{}:{}", hero->pid, hero->card)) : objData);
    const auto row = shown->originData.Record<Base_item>();
    shown->isHideStar = shown->hideLv = shown->hideNum = true;
    iconBG->Shown(true);
    cell->Data(shown);
    cell->onPointerClick = [](auto) { }; // a tap doesn't open the tip
    txt_name->text = Func::ColorQuality(shown->name, shown->quality);
    txt_info->text = shown->info;
    txt_num->text = row && row->type == withoutCount ? "" : M::Language::DebugGet(countText, { std::max(1, shown->num) });
    ShowUse();
    ShowGet();
    setInteractable(btn_Sell, !shown->sell.empty() && shown->sell != "0");
}

/// Enables the buttons for using the item, if that is possible.
void BagItemInfoCell::ShowUse()
{
    const auto item = objData.Record<User_item>();
    if (!item || item->BaseItem()->type != Base_item::Type_UseItem)
        return;
    const bool canUse = itemuse::CanUse(*item);
    setInteractable(btn_OneKeyUse, canUse);
    setInteractable(btn_Use, canUse || !itemuse::PlaceOf(*item).empty());
}

/// Enables the button that shows where to get more, if there are such places.
void BagItemInfoCell::ShowGet()
{
    const bool hasSources = objData.Is<User_item>() || objData.Is<User_equip>() || objData.Is<User_pet>() || objData.Is<Base_item>();
    setInteractable(
        btn_Get, hasSources && DataPort::getWay && DataPort::getWay->GetData(SourceKey(*cell->Data())) && MainController::instance());
}

/// Uses one or all of these items, or opens the screen where they are used.
void BagItemInfoCell::Use(bool isAll)
{
    const auto item = objData.Record<User_item>();
    if (!item)
        return;
    if (itemuse::CanUse(*item)) {
        if (!itemuse::HasEnough(*item, tooFewText))
            return;
        (isAll ? ItemPort::UseItemOneKey : ItemPort::UseItemOneBox)(item->id, *this, {});
    } else if (const std::string place = itemuse::PlaceOf(*item); !place.empty()) {
        itemuse::GoTo(place);
    }
}

/// Shows where the player can get more of this.
void BagItemInfoCell::ClickGet()
{
    for (const char* view : { UIViewName::HERO_UP_EXP, UIViewName::HEROPETFOSTER })
        if (UIViewManager::FindPanel(view))
            MainController::CloseUI(view);
    TipPort::ViewGetWayTo(SourceKey(*cell->Data()) + ":0");
}
