#pragma once

#include "features/activities/screens/panels.h"
#include "ui/framework/lists/tableview.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class CommonCell;
struct Base_sign;

/// A day of the first week: its awards, and more for VIP levels.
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

/// The sign-in of the first week in the activity hall: seven days in order, one a day.
class ActivityPanelSign : public ActivityPanel {
public:
    void OpenActivity(ActivityType type) override;

private:
    void OnCreate() override;
    void callback();

    Ref<TableView> view;
    Ref<Widget> weekImg, daysImg; // the heads of the two kinds
    std::vector<Ptr<Base_sign>> listData;
    bool isWeek = true; // false: the days of the week, which have the screen SignDayPanel, too
};
