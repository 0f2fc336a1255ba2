#pragma once

#include "features/equipment/model/stoneconfirm.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/uiviewcontroller.h"

/// One gem, and a button for each thing that can be done with it. A tap on a button does it and closes the tip.
class TipEquipStoneConfirmController : public UIViewController<TipEquipStoneConfirmVo> {
public:
    void ActionByName(const std::string& name);
    void onClickClose();

    // For buttons of the template, which work on one piece by themselves.
    void OnClickUpgrade();
    void OnClickMosaic();
    void OnClickCompose();
    void OnClickTakeOff();
    /// The slot of a piece that holds this gem, or -1.
    static int32_t FindIndex(const User_equip& ue, const User_gem& gem);

private:
    void UpdateUI() override;
    void OnDestroy() override;
    void RemoveButtons();
    void Ask(const char* request, json::object parameters);
    json::object SlotOf() const;

    Ref<CommonCell> cell;
    Ref<Label> txtName, txtNum, txtProperty;
    Ref<Widget> tf;
    std::string pref = "StoneConfirmButton"; // the template of a button
    std::vector<Ref<Button>> listButton;
};

/// A cell of the gem bag.
class GodStoneBagCell : public Box {
public:
    void setData(const Ptr<CommonCellData>& data);
    const Ref<CommonCell>& CommomCell() const { return commonCell; }

private:
    Ref<CommonCell> commonCell;
};
