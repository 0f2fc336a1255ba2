#pragma once

#include "data/base/property.h"
#include "platform/data.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/uiviewcontroller.h"

struct User_equip;

/// The six pieces that a hero wears, each in its place: `<EquipSlots id="edlc"/>`, then `edlc->Data(hero->Equips())`.
/// Places go by the type of equipment, from 1, the weapon.
class EquipDataListController : public UIDataController<std::vector<Ptr<User_equip>>> {
public:
    /// Marks a place; -1 marks none.
    void SetCurPosition(int32_t index);
    Ptr<User_equip> CurUserEquip() const { return curEquip; }
    /// Celebrates a piece that was just put on.
    void SetEquipedEffect(int32_t type);

    /// A worn piece was clicked.
    std::function<void(Ptr<User_equip>)> onClickEquipCell;
    /// An empty place was clicked.
    std::function<void(int32_t position)> OnClickBtnNull;
    bool isOpenCircle = true; // whether the chosen place is marked at all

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
    int32_t curPosition = -1;
};

struct EquipDataCellVo {
    Any equipData; // a User_equip
    Ptr<Property> p1, p2; // attributes now, and those to compare them with or null
};

/// One piece with its attributes, and how they differ from others.
class EquipDataCell : public UIDataController<EquipDataCellVo> {
private:
    void UpdateUI() override;
    void UpdateUINull() override;

    Ref<Label> txtName, txtProperty;
    Ref<CommonCell> cell;
};
