#pragma once

#include "features/activities/model/treasure.h"
#include "features/activities/screens/panels.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

/// The pearl basin: whoever throws pearls in gets more back, but each throw costs more than the last. It is a panel of the activity
/// hall, and of plans of the type P11_Bank.
class TreasurePanel : public ActivityPanel {
public:
    void OpenActivity(ActivityType) override { Open(Treasure()); }
    void OpenPlan(const Ptr<Base_plan>& plan) override { Open(Treasure(plan)); }

private:
    void OnCreate() override;
    void OnStart() override { Repeat(0, 1, "setTimerUI"); }
    void Open(Treasure treasure);
    void setInfo();
    void setTimerUI();
    void updataLog();
    void onClickThrow();

    Ref<Widget> content, obj_get;
    Ref<Label> txt_day, txt_num, txt_in, txt_get, txt_getInfo;
    Ref<Button> btnEnter;
    Treasure treasure_;
};

/// The basin of the running plan as a window of its own, because the menu of the plans leaves that one out.
class ActivityPlanPanelTreasure : public UIViewController<> {
private:
    void OnBeforeShow() override;

    Ref<TreasurePanel> treasure;
};
