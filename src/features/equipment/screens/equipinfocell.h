#pragma once

#include "features/equipment/screens/equipinfo.h"

/// A piece at a glance: its attributes with what refining adds, and its gems. A dot marks one that the bag has a finer piece for.
class EquipInfoCell : public UIDataController<User_equip> {
public:
    void UpdateReadMessage();
    void OnClickChangeEquip();

    std::function<void(Ptr<User_equip>)> changeEquip;

private:
    void UpdateUI() override;
    void UpdateUINull() override;

    Ref<Label> txtEquipName, txtEquipProperty;
    Ref<Button> btnEquipChange;
    Ref<CommonCell> cCell;
    std::vector<Ref<EquipTipGemCell>> equipStoneSlotCell;
};
