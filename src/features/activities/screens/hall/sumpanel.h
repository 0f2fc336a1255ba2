#pragma once

#include "features/activities/screens/panels.h"
#include "ui/framework/lists/tableview.h"
#include "ui/framework/views/uiviewcontroller.h"

class GoalRow;
struct Base_activitySum;

/// An amount of pearls that was bought or spent, and its prize.
class ActivCellSum : public UIDataController<Base_activitySum> {
private:
    void UpdateUI() override;
    void OnClickBtn();

    Ref<GoalRow> goal;
};

/// The prizes for pearls that the player buys, and for those that are spent.
class ActivityPanelSum : public ActivityPanel {
public:
    void OpenActivity(ActivityType type) override;

private:
    void OnCreate() override;
    void changData();
    void setData();
    void setTimerUI();
    void onClickRecharge();

    Ref<TableView> view;
    Ref<Image> img;
    Ref<Label> txt_title, txt_time, txt_num;
    Ref<Button> btnCharge;
    bool isRech = true;
};
