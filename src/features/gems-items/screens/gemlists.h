#pragma once

#include "ui/framework/cells/commoncell.h"
#include "ui/framework/lists/datalistcontroller.h"

struct User_gem;

/// A cell in the list of the player's gems. It has a mark if there are enough gems to compose a better one.
class EquipStoneBagCell : public Cell {
public:
    void Show(const Any& gem) override;
    const Ref<CommonCell>& CommomCell() const { return commonCell; }
    void SetRed(bool isShown) { dot = isShown; }

private:
    Ref<CommonCell> commonCell;
    Ref<Widget> upObj;
};

/// The list of the player's gems next to the sockets of a piece of equipment.
class EquipStoneBagController : public TableViewList<User_gem> {
public:
    /// Shows these gems. If there are none, a button that leads to new ones is shown.
    void SetData(std::vector<Ptr<User_gem>> list, bool reloadToTop);

    std::function<void(Ref<EquipStoneBagCell>)> OnCellUpdate;
    std::function<void(Ref<CommonCell>)> onClickCell;
    std::function<void()> OnClickGotoStone;

private:
    void OnUpdateCell(Ref<Cell> cell, int32_t index) override;
    void OnClickOpenStoneUI();

    Ref<Widget> TxtNonStone, btnNonStone, btnComp;
};

/// A gem in a list from which the player chooses, and its number.
struct EquipStoneCellVo {
    int32_t gid = 0, num = 0;
};

class EquipStoneCell : public UIDataController<EquipStoneCellVo> {
public:
    std::function<void(const Ptr<EquipStoneCellVo>&)> OnClickCell;

private:
    void OnCreate() override;
    void UpdateUI() override;
    void UpdateUINull() override { cell->Data(nullptr); }

    Ref<CommonCell> cell;
};

/// A material in a price, such as "i_1001:5".
struct EquipRiseStoneCellVo {
    std::string item;
};

/// Shows a material as "owned/needed", and other things without numbers. A click shows where the player can find it, and tells the screen
/// for sweeps how many are needed.
class EquipRiseStoneCell : public UIDataController<EquipRiseStoneCellVo> {
public:
    static std::string FormatTextData(int64_t owned, int64_t needNum);

private:
    void OnCreate() override;
    void UpdateUI() override;
    void onPointerClick();

    Ref<CommonCell> commonCell;
    Ref<Label> txtNum;
};

/// A list of materials: `<Box class="EquipRiseStoneListController"><TableView id="tbView" cell="EquipRiseStoneCell"/></Box>`.
class EquipRiseStoneListController : public TableViewList<EquipRiseStoneCellVo> { };
