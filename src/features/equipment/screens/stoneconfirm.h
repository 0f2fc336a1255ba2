#pragma once

#include "data/equipment/stoneconfirm.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/views/uiviewcontroller.h"

/// A window that shows a gem, with a button for each possible action. A button closes the window.
class TipEquipStoneConfirmController : public UIViewController<TipEquipStoneConfirmVo> {
public:
    void ActionByName(const std::string& name);
    void onClickClose();

    // Handlers for buttons in the template. They send a request to the server, whereas ActionByName() calls a function of the argument's
    // `dic`.
    void OnClickUpgrade();
    void OnClickMosaic();
    void OnClickCompose();
    void OnClickTakeOff();
    /// Returns the index of the slot that contains this gem, or -1.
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
    std::string pref = "StoneConfirmButton"; // the name of the template for buttons
    std::vector<Ref<Button>> listButton;
};

/// A cell in the bag of gems.
class GodStoneBagCell : public Box {
public:
    void setData(const Ptr<CommonCellData>& data);
    const Ref<CommonCell>& CommomCell() const { return commonCell; }

private:
    Ref<CommonCell> commonCell;
};
