#include "features/equipment/screens/equipmainselect.h"

#include "data/equipment/records.h"
#include "features/equipment/model/equiphint.h"
#include "game/uiviewname.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(EquipMainSelectCell, img_Equip, img_Promote, img_Bore, img_Strengthen, img_Evolution)
DESCRIBE(EquipMainSelectController, OnClickFurnace)

/// Shows a piece, with a mark for the next improvement that is possible.
void EquipMainSelectCell::UpdateUI()
{
    EquipBagSelectCell::UpdateUI();
    img_canEquip->Shown(false);
    const EquipHint hint = HintOf(data->ue);
    img_Promote->Shown(hint == EquipHint::Inlay);
    img_Bore->Shown(hint == EquipHint::Punch);
    img_Strengthen->Shown(hint == EquipHint::Strengthen);
    img_Evolution->Shown(hint == EquipHint::Evolve);
    img_Equip->Shown(hint == EquipHint::Nothing);
}

EquipOrder::Pieces EquipMainSelectController::SetListData() const { return EquipOrder::Owned(curSelectType); }
EquipOrder::Infos EquipMainSelectController::SortEquips(const EquipOrder::Pieces& list) const { return EquipOrder::SortOwned(list); }

/// Selects the first piece if none is selected, or if the selected one no longer exists, because it was sold or used up.
void EquipMainSelectController::SetLIstInfo(std::span<const EquipsDisplayInfo> entries)
{
    const bool isThere = std::ranges::any_of(All(), [this](const EquipsDisplayInfo& info) { return info.ue->id == selectEquip; });
    if (isThere)
        return;
    selectEquip = entries.empty() ? -1 : entries.front().ue->id;
    if (OnUpdateInfo)
        OnUpdateInfo(entries.empty() ? nullptr : &entries.front());
}

void EquipMainSelectController::SetVo(EquipBagSelectCellVo& vo, const EquipsDisplayInfo& info) const
{
    EquipBagSelectController::SetVo(vo, info);
    vo.isSelect = info.ue->id == selectEquip;
}

/// Lists the pieces of a type, and turns to the page with the selected one. So the player finds it again when he comes back to the screen.
void EquipMainSelectController::OnClickSelectEquips(int32_t part)
{
    EquipBagSelectController::OnClickSelectEquips(part);
    ShowPageOf(selectEquip);
}

void EquipMainSelectController::OnClickBagEquipCell(Ptr<EquipBagSelectCellVo> vo)
{
    const auto piece = vo->ue;
    EquipBagSelectController::OnClickBagEquipCell(std::move(vo));
    if (!piece)
        return;
    selectEquip = piece->id;
    SetCurPageEquips();
}

void EquipMainSelectController::OnClickFurnace() { MainController::OpenUI(UIViewName::FURNACE); }
