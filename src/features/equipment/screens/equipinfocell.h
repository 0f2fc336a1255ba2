#pragma once

#include "features/equipment/screens/equipinfo.h"

/// A short description of a worn piece, with its attributes and gems. A red dot means that the bag contains a better piece.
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
