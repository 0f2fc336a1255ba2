#pragma once

#include "ui/common/equipment/equipbag.h"

/// A piece in the list of the equipment screen, with a mark for the next possible improvement.
class EquipMainSelectCell : public EquipBagSelectCell {
private:
    void UpdateUI() override;

    Ref<Widget> img_Equip, img_Promote, img_Bore, img_Strengthen, img_Evolution;
};

/// The list of all equipment of the player, worn pieces first. One piece is always selected.
class EquipMainSelectController : public EquipBagSelectController {
public:
    void OnClickSelectEquips(int32_t part) override;

    /// Called when the list has selected a piece automatically, with null if the list is empty.
    std::function<void(const EquipsDisplayInfo*)> OnUpdateInfo;

private:
    EquipOrder::Pieces SetListData() const override;
    EquipOrder::Infos SortEquips(const EquipOrder::Pieces& list) const override;
    void SetLIstInfo(std::span<const EquipsDisplayInfo> entries) override;
    void SetVo(EquipBagSelectCellVo& vo, const EquipsDisplayInfo& info) const override;
    void OnClickBagEquipCell(Ptr<EquipBagSelectCellVo> vo) override;
    void OnClickFurnace();

    int32_t selectEquip = -1; // the id of the selected piece, or -1
};
