#pragma once

#include "features/activities/screens/panels.h"
#include "ui/framework/lists/tableview.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class CommonCell;
struct Base_sign;

/// A day of the sign-in with its awards, some of which need a VIP level.
class ActivCellSign : public UIDataController<Base_sign> {
private:
    void OnCreate() override;
    void UpdateUI() override;
    void ShowState(int32_t status);
    void ShowVip(int32_t index, CommonCell& cell) const;
    void OnClickBtn();

    Ref<Label> txt_day;
    Ref<CellItemList> viewAward;
    Ref<Button> btnEnter;
    Ref<Widget> imgComplete;
};

/// A sign-in of seven days in the activity hall. The player signs in once a day, from the first to the last.
class ActivityPanelSign : public ActivityPanel {
public:
    void OpenActivity(ActivityType type) override;

private:
    void OnCreate() override;
    void callback();

    Ref<TableView> view;
    Ref<Widget> weekImg, daysImg; // the headings of the first week's sign-in and of the one for the days of the week; only one is visible
    std::vector<Ptr<Base_sign>> listData;
    bool isWeek = true; // true: the first week; false: the days of the week, for which there is also SignDayPanel
};
