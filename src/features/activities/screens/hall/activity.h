#pragma once

#include "features/activities/model/activitytypes.h"
#include "ui/framework/views/uiviewcontroller.h"

class ActivityPanel;
struct Base_activity;

/// A tab of the activity hall.
struct ActivityControl {
    explicit ActivityControl(ActivityType kind);
    /// Returns whether the tab is hidden, because the activity isn't running or has nothing left for the player.
    bool isCloseOther() const;

    ActivityType voID;
    Ptr<Base_activity> data; // null if the server doesn't run this activity
};

class ActivityTab : public UIDataController<ActivityControl> {
private:
    void UpdateUI() override;

    Ref<Image> img;
    Ref<Label> txtName;
};

/// The hall with the activities for new players. Each activity has a tab and a panel (see panels.h). The screen's argument may be the index
/// of a tab, such as 3 for the sign-in of the first week.
class Activity : public UIViewController<> {
private:
    void OnBeforeShow() override;
    void OnAfterShow() override;
    void OnStart() override;
    Any LeftWith() const override { return shown_; }

    void SortTabs();
    void RefreshDots() { tabs->Refresh(); }
    void ShowFirst();
    void Select(ActivityType type);
    void ChooseRow(int32_t row);
    void OnTab(int32_t row);
    void onClickTopTab(ActivityType type);
    void RenewPanel();
    void destroyCurrPanel();
    void updataTime();

    Ref<List> tabs;
    Ref<Box> panelView;
    Ref<Label> txt_endTime;
    std::vector<Ptr<ActivityControl>> controls_;
    Ref<ActivityPanel> currPanel;
    int32_t tabIndex = -1; // the tab with which the hall was opened, or -1
    ActivityType shown_ {};
};
