#include "features/equipment/screens/equipselect.h"

#include "core/above/teach.h"
#include "core/above/weaktip.h"
#include "data/base/dataport.h"
#include "data/equipment/port.h"
#include "data/equipment/records.h"
#include "data/gems-items/records.h"
#include "data/texts/language.h"
#include "data/tutorials/teachstepmanage.h"
#include "ui/framework/lists/tableview.h"

#include <fmt/format.h>

DESCRIBE(EquipMaterialCell, cCell, obj_select, obj_bgSelect, txt_num, OnCommonCellClick, OnClearNumButtonClick)
DESCRIBE(EquipsSelectController, tbView, txt_cost, txt_exp, OnClickConfirm, OnClickClose)

using M::Language;

namespace {

Ref<EquipsSelectController> running;

}

// ---- A material in the list ----

void EquipMaterialCell::UpdateUI()
{
    cCell->Data(New<CommonCellData>(data->data));
    SetSelectNumber(data->num);
}

void EquipMaterialCell::SetSelectNumber(int32_t num)
{
    obj_select->Shown(num > 0);
    obj_bgSelect->Shown(num > 0);
    txt_num->text = std::to_string(num);
}

/// Chooses another unit of the material.
void EquipMaterialCell::OnCommonCellClick()
{
    if (!onAddNum || !data)
        return;
    Teach::StepNext(-1); // continues a waiting tutorial
    WeakTip::onClickBtnNext(object, "equipMaterial"); // an event that tutorials may wait for
    onAddNum(*this);
    SetSelectNumber(data->num);
}

/// Takes a unit of the material back.
void EquipMaterialCell::OnClearNumButtonClick()
{
    if (!onClearNum || !data)
        return;
    onClearNum(*this);
    SetSelectNumber(data->num);
}

// ---- The list ----

Ref<EquipsSelectController> EquipsSelectController::instance() { return running; }

void EquipsSelectController::OnCreate()
{
    running = *this;
    tbView->newCell.Add(*this, &EquipsSelectController::OnNewCell);
    tbView->movable = !TeachStepManage::IsTeach();
}

void EquipsSelectController::OnNewCell(Ref<Cell> cell, int32_t)
{
    const Ref<EquipsSelectController> self(*this);
    const auto material = cell->object->Find<EquipMaterialCell>();
    material->onAddNum = [self](EquipMaterialCell& tc) { self->OnAddMaterialNum(tc); };
    material->onClearNum = [self](EquipMaterialCell& tc) { self->OnClearMaterialNum(tc); };
}

void EquipsSelectController::UpdateUI2(const Ptr<User_equip>& userE, const Materials& listSelect, int32_t type)
{
    Shown(true);
    curEquip = userE;
    curEquipType = type;
    DataList = Strengthening::Offers(*userE);
    listSelectCommonCellData.clear();
    std::map<std::string, int32_t> chosen;
    for (const auto& each : listSelect)
        chosen[each->mid] += each->num;
    for (const auto& offer : DataList) {
        if (const auto found = chosen.find(offer->mid); found != chosen.end() && found->second > 0) {
            offer->num = found->second;
            listSelectCommonCellData.push_back(offer);
        }
    }
    tbView->Rows(DataList);
    tbView->ReloadData(TeachStepManage::IsTeach() ? -2 : -1); // in the tutorial, the list doesn't slide in
    UpdateAddExp();
    UpdateCost();
}

/// Returns whether another unit of the material can be chosen.
bool EquipsSelectController::MayAdd(EquipMaterialCell& tc) const
{
    const bool isFull = listSelectCommonCellData.size() >= Strengthening::maxSelectNum;
    if (BeforeAddEquipList) {
        const Addition kind = BeforeAddEquipList(listSelectCommonCellData, *tc.Data());
        return kind == Addition::More || (kind == Addition::New && !isFull);
    }
    if (isFull && OnClickMaxMaterial)
        OnClickMaxMaterial(tc);
    return !isFull;
}

/// Chooses another unit of the material, if that is allowed.
void EquipsSelectController::OnAddMaterialNum(EquipMaterialCell& tc)
{
    if (!MayAdd(tc))
        return;
    ++tc.Data()->num;
    if (OnClickAddMaterial)
        OnClickAddMaterial(tc);
    if (std::ranges::find(listSelectCommonCellData, tc.Data()) == listSelectCommonCellData.end())
        listSelectCommonCellData.push_back(tc.Data());
    UpdateAddExp();
    UpdateCost();
}

/// Removes one unit of a chosen material.
void EquipsSelectController::OnClearMaterialNum(EquipMaterialCell& tc)
{
    const auto found = std::ranges::find(listSelectCommonCellData, tc.Data());
    if (found == listSelectCommonCellData.end())
        return;
    if (--tc.Data()->num < 1) {
        tc.Data()->num = 0;
        listSelectCommonCellData.erase(found);
        if (OnClickClearMaterial)
            OnClickClearMaterial(*tc.Data());
    }
    UpdateAddExp();
    UpdateCost();
}

void EquipsSelectController::UpdateAddExp()
{
    const int32_t exp = Strengthening::Experience(*curEquip, listSelectCommonCellData);
    txt_exp->text = Language::DebugGet(2020, { fmt::format("<color=#FFEA00>{}</color>", exp) }); // "Experience: {0}"
}

void EquipsSelectController::UpdateCost()
{
    const int32_t exp = Strengthening::Experience(*curEquip, listSelectCommonCellData);
    txt_cost->text = std::to_string(exp > 0 ? DataPort::equip->GetInfoAddExp(*curEquip, exp).gold : 0);
}

void EquipsSelectController::OnClickConfirm()
{
    if (!beforeExit || beforeExit(listSelectCommonCellData))
        Shown(false);
    Teach::StepNext("MatSelectEnter");
}
