#pragma once

#include "data/base/fwdrecords.h"
#include "features/activities/screens/panels.h"
#include "ui/framework/lists/tableview.h"
#include "ui/framework/views/uiviewcontroller.h"

class GoalRow;

/// A row with one achievement. There are two templates with different pictures: one for the early achievements ("feats"), one for
/// recharges.
class ActivCellAchieve : public UIDataController<User_achieve> {
private:
    void UpdateUI() override;
    void OnClickBtn();

    Ref<GoalRow> goal;
};

/// The early achievements ("feats") of a player, each with its prize.
class ActivityPanelAchieve : public ActivityPanel {
private:
    void OnStart() override;
    void setData();

    Ref<TableView> view;
};
