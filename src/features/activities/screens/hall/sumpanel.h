#pragma once

#include "features/activities/screens/panels.h"
#include "ui/framework/lists/tableview.h"
#include "ui/framework/views/uiviewcontroller.h"

class GoalRow;
struct Base_activitySum;

/// A row with a number of pearls to buy or to spend, and the prize for it.
class ActivCellSum : public UIDataController<Base_activitySum> {
private:
    void UpdateUI() override;
    void OnClickBtn();

    Ref<GoalRow> goal;
};

/// Prizes for the total number of pearls that the player has bought, or has spent.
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
