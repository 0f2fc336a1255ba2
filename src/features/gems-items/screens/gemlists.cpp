#include "features/gems-items/screens/gemlists.h"

#include "data/records/gem.h"
#include "data/tables/items.h"

DESCRIBE(EquipStoneBagCell, commonCell, upObj)
DESCRIBE(EquipStoneBagController, TxtNonStone, btnNonStone, btnComp, OnClickOpenStoneUI)
DESCRIBE(EquipStoneCell, cell)

void EquipStoneBagCell::Show(const Any& given)
{
    constexpr int32_t enough = 3;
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
