#pragma once

#include "data/fights/property.h"
#include "platform/data.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/uiviewcontroller.h"

struct User_equip;

/// The slots for the six pieces that a hero wears: `<EquipSlots id="edlc"/>`, then `edlc->Data(hero->Equips())`. They are numbered by the
/// type of equipment, from 1 for the weapon.
class EquipDataListController : public UIDataController<std::vector<Ptr<User_equip>>> {
public:
    /// Marks a slot as selected; -1 marks none.
    void SetCurPosition(int32_t index);
    Ptr<User_equip> CurUserEquip() const { return curEquip; }
    /// Plays an effect on the slot of a piece that was just put on.
    void SetEquipedEffect(int32_t type);

    /// Called when the player clicks a worn piece.
    std::function<void(Ptr<User_equip>)> onClickEquipCell;
    /// Called when the player clicks an empty slot.
    std::function<void(int32_t position)> OnClickBtnNull;
    bool isOpenCircle = true; // whether the selected slot is marked

private:
    void OnCreate() override;
    void OnDestroy() override { CancelLater(); }
    void UpdateUI() override { UpdateRoleEquipList(); }
    void UpdateUINull() override { UpdateRoleEquipList(); }
    void UpdateRoleEquipList();
    void OnClickSelectOtherEquip(CommonCell& cell);
    void OnClickEquipNull(int32_t position);
    Ptr<User_equip> PieceAt(int32_t type) const;
    void weakTipTo();

    std::vector<Ref<Widget>> equipsTrans;
    std::vector<Ref<CommonCell>> commonCells;
    Ref<Widget> fx_circle;
    Ptr<User_equip> curEquip;
};

struct EquipDataCellVo {
    Any equipData; // a record of the class User_equip
    Ptr<Property> p1, p2; // the attributes of the piece, and those to compare them with, or null
};

/// A piece of equipment with its attributes, and their differences from those of another piece.
class EquipDataCell : public UIDataController<EquipDataCellVo> {
private:
    void UpdateUI() override;
    void UpdateUINull() override;

    Ref<Label> txtName, txtProperty;
    Ref<CommonCell> cell;
};
