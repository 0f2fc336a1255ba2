#pragma once

#include "data/records/fwd.h"
#include "features/activities/screens/panels.h"
#include "ui/framework/lists/tableview.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;

class ActivCellAchieve : public UIDataController<User_achieve> {
private:
    void UpdateUI() override;
    void OnClickBtn();

    Ref<Label> txt_title, txt_progress;
    Ref<CellItemList> viewAward;
    Ref<Bar> slide;
    Ref<Button> btnEnter;
    Ref<Widget> completeImg;
};

/// The first feats of a player, each with its prize.
class ActivityPanelAchieve : public ActivityPanel {
private:
    void OnStart() override;
    void setData();

    Ref<TableView> view;
};
