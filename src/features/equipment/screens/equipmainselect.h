#pragma once

#include "ui/common/equipment/equipbag.h"

/// A piece of the equipment screen, with a mark for what could be done with it next.
class EquipMainSelectCell : public EquipBagSelectCell {
private:
    void UpdateUI() override;

    Ref<Widget> img_Equip, img_Promote, img_Bore, img_Strengthen, img_Evolution;
};

/// All of the player's equipment, worn pieces first. One piece is always chosen.
class EquipMainSelectController : public EquipBagSelectController {
public:
    void OnClickSelectEquips(int32_t part) override;

    /// Called when the list has chosen a piece by itself, with null if there is none.
    std::function<void(const EquipsDisplayInfo*)> OnUpdateInfo;

private:
    EquipOrder::Pieces SetListData() const override;
    EquipOrder::Infos SortEquips(const EquipOrder::Pieces& list) const override;
    void SetLIstInfo(std::span<const EquipsDisplayInfo> entries) override;
    void SetVo(EquipBagSelectCellVo& vo, const EquipsDisplayInfo& info) const override;
    void OnClickBagEquipCell(Ptr<EquipBagSelectCellVo> vo) override;
    void OnClickFurnace();

    int32_t selectEquip = -1;
    bool firstEnter = false; // a choice has been reported
};
