#pragma once

#include "features/activities/model/treasure.h"
#include "features/activities/screens/panels.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

/// The pearl basin: the player throws pearls in and gets more back, but each throw costs more than the last. The panel belongs to the
/// activity hall, and to plans of the type P11_Bank.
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

/// A window with the pearl basin of the running plan. The menu of the plans doesn't list that plan.
class ActivityPlanPanelTreasure : public UIViewController<> {
private:
    void OnBeforeShow() override;

    Ref<TreasurePanel> treasure;
};
