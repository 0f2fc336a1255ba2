#pragma once

#include "data/activities/offers.h"
#include "data/base/fwdrows.h"
#include "features/activities/screens/panels.h"
#include "ui/framework/lists/tableview.h"
#include "ui/framework/views/uiviewcontroller.h"

/// A supper: at certain hours of the day the player gets stamina free of charge, and afterwards for pearls.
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

/// The list of the day's suppers.
class ActivityPanelAction : public ActivityPanel {
public:
    void OpenActivity(ActivityType type) override;

private:
    void OnCreate() override;
    void setUserActivityAction();
    /// Requests the suppers again when one has begun or ended.
    void CheckTime();

    Ref<TableView> tbView;
    Ptr<Base_activity> baseAcitvity;
    int32_t nextChange_ = 0; // server time at which the next supper begins or ends
};
