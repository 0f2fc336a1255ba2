#include "ui/common/equipment/equipbag.h"

#include "core/above/weaktip.h"
#include "core/log.h"
#include "data/equipment/equipsystemvo.h"
#include "data/equipment/records.h"
#include "data/equipment/rows.h"
#include "data/heroes/records.h"
#include "data/texts/language.h"
#include "platform/ui/templates.h"
#include "ui/common/equipment/equipslots.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/cells/dropdown.h"
#include "ui/framework/views/tabcontroller.h"

#include <fmt/format.h>

DESCRIBE(EquipBagSelectCell, cell, obj_select, img_str, img_canEquip)
DESCRIBE(
    EquipBagSelectController, tabController, dropDown, trans_container, pages, pref_cell, OnClickSelectEquips, onChangDropDown, DrawPage)

using M::Language;

// ---- One cell ----

void EquipBagSelectCell::OnCreate()
{
    cell->onPointerClick = [self = Ref<EquipBagSelectCell>(*this)](auto) {
        if (self)
            self->OnClickBtn();
    };
}

void EquipBagSelectCell::UpdateUI()
{
    obj_select->Shown(data->ue && data->isSelect);
    cell->Data(data->ue ? New<CommonCellData>(data->ue) : nullptr);
    img_canEquip->Shown(data->ue && data->type == EquipMark::Better);
    img_str->Shown(false);
}

void EquipBagSelectCell::OnClickBtn()
{
    if (!data || !data->ue || !OnClickEquip)
        return;
    WeakTip::onClickBtnNext(object, fmt::format("SelectEquip{}", data->ue->eid));
    OnClickEquip(data);
}

// ---- The page ----

Signal<int32_t>& EquipBagSelectController::SelectEquipEvent()
{
    static Signal<int32_t> chosen;
    return chosen;
}

void EquipBagSelectController::OnCreate() { setType(isShowTabCtrl); }

void EquipBagSelectController::OnEnable() { SelectEquipEvent().Add(*this, &EquipBagSelectController::SelectEquipShowHandle); }
void EquipBagSelectController::OnDisable() { SelectEquipEvent().Remove(*this, &EquipBagSelectController::SelectEquipShowHandle); }

void EquipBagSelectController::setType(bool isTabs)
{
    tabController->Shown(isTabs);
    isShowTabCtrl = isTabs;
    dropDown->Shown(!isTabs);
    if (isTabs)
        return;
    dropDown->options.clear();
    for (int32_t id = 367; id <= 373; ++id) // the texts "All", "Weapon" and so on
        dropDown->options.emplace_back(Language::DebugGet(id));
    ShowChoice(0);
    dropDown->caption = dropDown->options.front();
    isInitSort = true;
}

/// Sets the drop-down list. `isSetting_` makes its handler ignore this change.
void EquipBagSelectController::ShowChoice(int32_t option)
{
    isSetting_ = true;
    dropDown->Value(option);
    isSetting_ = false;
    if (option >= 0 && option < std::ssize(dropDown->options))
        dropDown->caption = Language::DebugGet(1533, { std::string(dropDown->options[option]) }); // "{0} first"
}

void EquipBagSelectController::UpdateUI()
{
    if (data->equipList)
        data->equipList->onClickEquipCell = [self = Ref<EquipBagSelectController>(*this)](Ptr<User_equip> worn) {
            if (self)
                self->OnClickEquipCell(std::move(worn));
        };
    Refresh();
    const auto order = std::exchange(data->orderVO, nullptr);
    if (order && order->uEquip)
        Turn(*order->uEquip);
}

void EquipBagSelectController::ShowPageOf(int32_t piece)
{
    const EquipOrder::Infos all = All();
    const auto found = std::ranges::find(all, piece, [](const EquipsDisplayInfo& info) { return info.ue->id; });
    pages->Show(found == all.end() ? 0 : size_t(found - all.begin()));
}

/// Shows the page with that piece, and selects the piece as if the player had clicked it.
void EquipBagSelectController::Turn(const User_equip& piece)
{
    ShowPageOf(piece.id);
    for (const auto& cell : listCells)
        if (cell->Data()->ue && cell->Data()->ue->id == piece.id)
            return cell->OnClickBtn();
}

void EquipBagSelectController::InitPage() { Refresh(/*isFirstPage=*/true); }
void EquipBagSelectController::UpdateCurStatus() { Refresh(); }

void EquipBagSelectController::Refresh(bool isFirstPage)
{
    if (isShowTabCtrl)
        tabController->OnSwitchTab(std::max(0, curSelectType)); // only marks the tab; what is listed is selected by the button's click
    pages->setData(SortEquips(SetListData()), isFirstPage);
}

/// Returns the pieces to list: the hero's spare equipment of the selected type.
EquipOrder::Pieces EquipBagSelectController::SetListData() const
{
    return data && data->up ? EquipOrder::SpareFor(*data->up, curSelectType) : EquipOrder::Pieces();
}

/// Returns the pieces in the order in which the list shows them. The drop-down list determines which type comes first.
EquipOrder::Infos EquipBagSelectController::SortEquips(const EquipOrder::Pieces& list) const
{
    if (!data || !data->up)
        return {};
    const int32_t first = isShowTabCtrl || isInitSort ? 0 : EquipOrder::types[size_t(std::clamp(currSortType, 0, 5))];
    return EquipOrder::SortSpare(list, *data->up, { curSelectType, first, isInitSort });
}

/// Fills the cells with the entries of the present page. The cells behind the last entry stay empty.
void EquipBagSelectController::DrawPage()
{
    const EquipOrder::Infos entries = pages->Page<EquipsDisplayInfo>();
    SetLIstInfo(entries);
    for (size_t i = 0; i < size_t(pages->num); ++i) {
        if (i == listCells.size()) {
            listCells.push_back(templates.Make<EquipBagSelectCell>(pref_cell, *trans_container));
            listCells[i]->OnClickEquip = [self = Ref<EquipBagSelectController>(*this)](Ptr<EquipBagSelectCellVo> vo) {
                if (self)
                    self->OnClickBagEquipCell(std::move(vo));
            };
        }
        const auto vo = New<EquipBagSelectCellVo>();
        if (i < entries.size())
            SetVo(*vo, entries[i]);
        listCells[i]->Data(vo);
    }
}

void EquipBagSelectController::SetVo(EquipBagSelectCellVo& vo, const EquipsDisplayInfo& info) const
{
    vo.ue = info.ue;
    vo.type = data->up && !data->up->IsRole() ? EquipMark::None : info.type; // only pieces for the main role are marked
}

// ---- Handlers for tabs, the drop-down list and cells ----

void EquipBagSelectController::OnClickSelectEquips(int32_t part)
{
    curSelectType = isShowTabCtrl ? part : -1; // -1: all types, as the drop-down list only changes their order
    Refresh(/*isFirstPage=*/true);
}

void EquipBagSelectController::onChangDropDown(int32_t option)
{
    if (isSetting_ || isShowTabCtrl)
        return;
    spdlog::debug("equipment list: option {}", option);
    isInitSort = option == 0;
    if (isInitSort) {
        curSelectType = -1; // all types
        dropDown->caption = dropDown->options.front();
    } else {
        currSortType = option - 1;
        ShowChoice(option);
    }
    Refresh(/*isFirstPage=*/true);
}

/// When a slot is selected on the hero's equipment page, lists the pieces for that slot first.
void EquipBagSelectController::SelectEquipShowHandle(int32_t part)
{
    if (!dropDown->Shown())
        return;
    isInitSort = false;
    currSortType = part;
    ShowChoice(part + 1);
    Refresh(/*isFirstPage=*/true);
}

void EquipBagSelectController::OnClickEquipCell(Ptr<User_equip> worn)
{
    if (worn)
        TipPort::ViewTipEquipCompare(0, std::move(worn), data->up, OnEquipNewWeapon);
}

void EquipBagSelectController::OnClickBagEquipCell(Ptr<EquipBagSelectCellVo> vo)
{
    if (OnClickBageEquipCell)
        OnClickBageEquipCell(std::move(vo));
}
