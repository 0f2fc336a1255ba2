#pragma once

#include "features/equipment/model/strengthening.h"
#include "platform/data.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/uiviewcontroller.h"

struct User_equip;

using EquipMaterialCellVo = EquipStrengthenMatCellVo;

/// A material in the list, with the chosen number.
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

/// The list in which the player chooses materials for strengthening. The panel that owns it sets callbacks to check each choice.
class EquipsSelectController : public Box {
public:
    using Materials = Strengthening::Materials;

    static Ref<EquipsSelectController> instance();

    /// Opens the list for a piece, with the materials that are chosen already.
    void UpdateUI2(const Ptr<User_equip>& userE, const Materials& listSelect, int32_t curEquipType);
    const Materials& ListSelectCommonCellData() const { return listSelectCommonCellData; }

    enum class Addition : int32_t { Refused = -1, More = 0, New = 1 };
    /// Returns whether another unit of a material may be chosen, and whether the material is new among the chosen ones. If this is empty,
    /// the only limit is six different materials.
    std::function<Addition(const Materials& chosen, const EquipMaterialCellVo& added)> BeforeAddEquipList;
    /// Called with the final choice. If it returns false, the list stays open.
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
