#pragma once

#include "data/records/town.h"
#include "data/tables/fwd.h"
#include "features/activities/screens/panels.h"
#include "ui/framework/lists/tableview.h"
#include "ui/framework/views/uiviewcontroller.h"

/// A supper: stamina that is handed out at some hours of the day, and later for pearls.
class ActivityCellAction : public UIDataController<UserActivityAction> {
private:
    enum Status : int32_t { Open, Missed, Claimed, Closed };

    void UpdateUI() override;
    void getAction();
    void getRepickAction();
    void Get(const char* request);

    Ref<Label> titleTxt, actionNum, repickSparTxt;
    Ref<Button> BtnGetPrize, BtnRepickPrizeSpar;
    Ref<Widget> getPrizeImg;
};

/// The suppers of the harbour: stamina for those who come in time, or for pearls.
class ActivityPanelAction : public ActivityPanel {
public:
    void OpenActivity(ActivityType type) override;

private:
    void OnCreate() override;
    void Ask();
    void setUserActivityAction();
    void AskAtNextHour(const json::object& settings);

    Ref<TableView> tbView;
    Ptr<Base_activity> baseAcitvity;
};
