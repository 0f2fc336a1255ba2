#include "features/gems-items/screens/gemlists.h"

#include "core/above/weaktip.h"
#include "data/base/dataport.h"
#include "data/dungeons/sweepneed.h"
#include "data/gems-items/gemrecords.h"
#include "data/gems-items/port.h"
#include "data/gems-items/rows.h"
#include "ui/common/notices/tipport.h"

#include <fmt/format.h>

DESCRIBE(EquipStoneBagCell, commonCell, upObj)
DESCRIBE(EquipStoneBagController, TxtNonStone, btnNonStone, btnComp, OnClickOpenStoneUI)
DESCRIBE(EquipStoneCell, cell)
DESCRIBE(EquipRiseStoneCell, commonCell, txtNum)
DESCRIBE(EquipRiseStoneListController)

void EquipStoneBagCell::Show(const Any& given)
{
    constexpr int32_t enough = 3; // with so many equal gems, the cell is marked
    const auto gem = given.Record<User_gem>();
    commonCell->Data(gem ? New<CommonCellData>(gem) : nullptr);
    upObj->Shown(gem && gem->num >= enough && gem->BaseGem()->nextStoneID != 0);
}

void EquipStoneBagController::SetData(std::vector<Ptr<User_gem>> list, bool reloadToTop)
{
    const bool isEmpty = list.empty();
    TxtNonStone->Shown(isEmpty);
    btnNonStone->Shown(isEmpty);
    tbView->Shown(!isEmpty);
    btnComp->Shown(!isEmpty);
    dataList = std::move(list);
    reloadToTop ? ReloadToTopWithAnimation() : Reload();
}

void EquipStoneBagController::OnUpdateCell(Ref<Cell> row, int32_t)
{
    const auto cell = row->object->Find<EquipStoneBagCell>();
    if (OnCellUpdate)
        OnCellUpdate(cell);
    cell->CommomCell()->onPointerClick = [self = Ref<EquipStoneBagController>(*this)](Ref<CommonCell> clicked) {
        if (clicked->Data() && self->onClickCell)
            self->onClickCell(clicked);
    };
}

void EquipStoneBagController::OnClickOpenStoneUI()
{
    if (OnClickGotoStone)
        OnClickGotoStone();
}

void EquipStoneCell::OnCreate()
{
    cell->onPointerClick = [self = Ref<EquipStoneCell>(*this)](auto) {
        if (self->OnClickCell && self->data)
            self->OnClickCell(self->data);
    };
}

void EquipStoneCell::UpdateUI() { cell->Data(New<CommonCellData>(fmt::format("g_{}:{}", data->gid, data->num))); }

// ---- Lists of materials ----

void EquipRiseStoneCell::OnCreate()
{
    commonCell->onPointerClick = [self = Ref<EquipRiseStoneCell>(*this)](auto) { self->onPointerClick(); };
}

void EquipRiseStoneCell::UpdateUI()
{
    const auto shown = New<CommonCellData>(data->item);
    const int64_t needNum = shown->num;
    shown->hideNum = true;
    commonCell->Data(shown);
    txtNum->text = shown->strType == "i" ? FormatTextData(DataPort::item->GetUserHasNum(data->item), needNum) : "";
}

std::string EquipRiseStoneCell::FormatTextData(int64_t owned, int64_t needNum)
{
    if (owned < needNum)
        return fmt::format("<color=#ff0000ff>{}</color>/{}", owned, needNum);
    return fmt::format("{}/{}", owned < 100 ? std::to_string(owned) : "99+", needNum);
}

void EquipRiseStoneCell::onPointerClick()
{
    if (!data)
        return;
    WeakTip::onClickBtnNext(object, "TipEquipMaterial"); // an event that tutorials may wait for
    TipPort::ViewData(commonCell->Data()->originData);
    SweepNeed::award = data->item; // the sweep screen will show how many are still needed
}
