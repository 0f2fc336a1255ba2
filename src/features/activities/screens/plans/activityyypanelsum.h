#pragma once

#include "features/activities/screens/panels.h"
#include "ui/framework/lists/tableview.h"
#include "ui/framework/views/uiviewcontroller.h"

class Countdown;
class GoalRow;
struct User_plan;

/// A goal of a plan: a number to reach, and the prize for it.
struct ActivityYYSumData {
    std::string titleStr, prizeStr;
    int32_t needMomey = 0, getStatus = 0, curMomey = 0; // status 0: not reached, 1: can be claimed, 2: claimed
    int32_t pid = 0, index = 0, type = 0; // index: the number of the line in the plan's settings, from 1
};

class ActivityYYPanelSumCell : public UIDataController<ActivityYYSumData> {
private:
    void UpdateUI() override;
    void OnClickGetPrize();

    Ref<GoalRow> goal;
};

/// The panel for all plans that count something, such as pearls bought or days played. It becomes visible when the player's progress has
/// been received.
class ActivityYYPanelSum : public ActivityPanel {
public:
    void OpenPlan(const Ptr<Base_plan>& plan) override;

private:
    void OnCreate() override;
    void OnEnable() override;
    void OnDisable() override;

    void SetContent();
    void SetData();
    void onValueChangedUserPlan();
    void ShowLines(const User_plan& record, int32_t startIndex);
    void OnClickRecharge();

    Ref<TableView> tbView;
    Ref<Image> img;
    Ref<Label> txt_name, txt_Info, txt_unit, txt_Cnum;
    Ref<Countdown> timer;
    Ref<Button> btnCharge;
    Ptr<Base_plan> basePlan;
};
