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
    void setUserActivityAction();
    /// Asks the server again when a supper has begun or ended.
    void CheckTime();

    Ref<TableView> tbView;
    Ptr<Base_activity> baseAcitvity;
    int32_t nextChange_ = 0; // when the next supper begins or ends, on the server's clock
};
