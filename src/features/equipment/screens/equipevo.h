#pragma once

#include "ui/common/equipment/equipworkpanel.h"

class CommonCell;
class EquipGrowRow;
class EquipStar;
struct Base_equip;

/// A piece before or after the evolution, with its attributes and the bonus for its level.
class EquipEvoPropertyCell : public Column {
public:
    /// Shows the piece as it is now.
    void currUI(const Ptr<User_equip>& data);
    /// Shows the piece after the evolution, at its highest level.
    void nextUI(const Ptr<Base_equip>& data);

private:
    void Draw(const Base_equip& row, Any shown, int32_t lv);

    Ref<CommonCell> cell;
    Ref<Label> txtName, txtLv, txtType, txtProBase, txtProUp;
    Ref<Widget> nextObj;
    Ref<EquipStar> equipStar;
};

struct EquipEvoMatCellVo {
    std::string cost; // one entry: "i_1220:2" or "e_30101:1"
    Ptr<User_equip> data; // the piece before the evolution
};

/// A material for the evolution, with the number that the player has and the number needed.
class EquipEvoMatCell : public UIDataController<EquipEvoMatCellVo> {
private:
    void UpdateUI() override;
    void ClickItem();

    Ref<CommonCell> cell;
    Ref<Label> txt_num;
    Ref<Widget> tipNo;
    int32_t num = 0, needCost = 0;
};

/// The panel for evolution. A piece with the highest level can evolve into a better one.
class EquipEvoController : public EquipWorkPanel {
public:
    /// Shows the growth of the piece, now and after the evolution.
    void SetCurrProperty();

private:
    void OnCreate() override;
    void OnDisable() override;
    void UpdateUI() override;
    void ShowCost();
    void ChangeValue();
    void DelayChangeValue();
    void OnClickBtnEvo();
    void toapiLvUp(const Ptr<Base_equip>& beBefore);

    Ref<EquipEvoPropertyCell> cellEquipL, cellEquipR;
    std::vector<Ref<EquipEvoMatCell>> cell_evo;
    Ref<Widget> obj_evoCell, obj_full, growth;
    Ref<Button> btnObj;
    Ref<Label> txt_gold;
    std::vector<Ref<Widget>> ofNext; // widgets that are hidden if no further evolution is possible
    // eight rows: the four additional attributes as they are, and the same with the limits after the evolution
    std::vector<Ref<EquipGrowRow>> obj_prop;
};
