#pragma once

#include "features/equipment/model/strengthening.h"
#include "platform/data.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/uiviewcontroller.h"

struct User_equip;

using EquipMaterialCellVo = EquipStrengthenMatCellVo;

/// Something that a piece could be strengthened with, and how many of it are chosen.
class EquipMaterialCell : public UIDataController<EquipMaterialCellVo> {
public:
    void SetSelectNumber(int32_t num);

    std::function<void(EquipMaterialCell&)> onAddNum, onClearNum;

private:
    void UpdateUI() override;
    void OnCommonCellClick();
    void OnClearNumButtonClick();

    Ref<CommonCell> cCell;
    Ref<Widget> obj_select, obj_bgSelect;
    Ref<Label> txt_num;
};

/// The list in which the player chooses materials. Its owner has the last word on each of them.
class EquipsSelectController : public Box {
public:
    using Materials = Strengthening::Materials;

    static Ref<EquipsSelectController> instance();

    /// Opens it for a piece, with what is chosen already.
    void UpdateUI2(const Ptr<User_equip>& userE, const Materials& listSelect, int32_t curEquipType);
    const Materials& ListSelectCommonCellData() const { return listSelectCommonCellData; }

    enum class Addition : int32_t { Refused = -1, More = 0, New = 1 };
    /// Whether one more of it may be chosen, and what kind of addition that is. Without a rule six materials are the limit.
    std::function<Addition(const Materials& chosen, const EquipMaterialCellVo& added)> BeforeAddEquipList;
    /// Takes the choice over. The list stays open when it returns false.
    std::function<bool(const Materials& chosen)> beforeExit;
    std::function<void(EquipMaterialCell&)> OnClickAddMaterial, OnClickMaxMaterial;
    std::function<void(const EquipMaterialCellVo&)> OnClickClearMaterial;

private:
    void OnCreate() override;
    void OnNewCell(Ref<Cell> cell, int32_t row);
    void OnAddMaterialNum(EquipMaterialCell& tc);
    void OnClearMaterialNum(EquipMaterialCell& tc);
    bool MayAdd(EquipMaterialCell& tc) const;
    void UpdateAddExp();
    void UpdateCost();
    void OnClickConfirm();
    void OnClickClose() { Shown(false); }

    Ref<class TableView> tbView;
    Ref<Label> txt_cost, txt_exp;
    Materials listSelectCommonCellData, DataList;
    Ptr<User_equip> curEquip;
    int32_t curEquipType = -1;
};
