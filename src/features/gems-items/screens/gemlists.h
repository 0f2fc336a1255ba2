#pragma once

#include "ui/framework/cells/commoncell.h"
#include "ui/framework/lists/datalistcontroller.h"

struct User_gem;

/// A cell of the gem bag, with a mark if there are enough gems to compose a better one.
class EquipStoneBagCell : public Cell {
public:
    void Show(const Any& gem) override;
    const Ref<CommonCell>& CommomCell() const { return commonCell; }
    void SetRed(bool isShown) { dot = isShown; }

private:
    Ref<CommonCell> commonCell;
    Ref<Widget> upObj;
};

/// The player's loose gems beside the sockets of a piece of equipment.
class EquipStoneBagController : public TableViewList<User_gem> {
public:
    void SetData(std::vector<Ptr<User_gem>> list, bool reloadToTop);

    std::function<void(Ref<EquipStoneBagCell>)> OnCellUpdate;
    std::function<void(Ref<CommonCell>)> onClickCell;
    std::function<void()> OnClickGotoStone;

private:
    void OnUpdateCell(Ref<Cell> cell, int32_t index) override;
    void OnClickOpenStoneUI();

    Ref<Widget> TxtNonStone, btnNonStone, btnComp;
};

/// A gem that can be chosen, and how many of it there are.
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

/// One material of a cost, such as "i_1001:5".
struct EquipRiseStoneCellVo {
    std::string item;
};

/// Shows a material with "owned/needed", and other things without counts. A click tells where to find it, and the sweep screen learns what
/// the player needs.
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
