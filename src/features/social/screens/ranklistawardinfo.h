#pragma once

#include "platform/ui/list.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class RankMark;

/// The prize for one place of a ranking.
struct RankListAwardInfoAwardCellVo {
    int32_t index = 0;
    std::string awards, title, picture; // `title` and `picture` are set only in the first row of a ranking
};

class RankListAwardInfoAwardCell : public UIDataController<RankListAwardInfoAwardCellVo> {
private:
    void UpdateUI() override;

    Ref<Label> txt_title;
    Ref<Image> img_title;
    Ref<Widget> header, place;
    Ref<RankMark> img_icon;
    Ref<CellItemList> listCells;
};

/// A window with the prizes for the first places of the daily rankings, and the time at which the rankings are evaluated.
class RankListAwardInfoController : public UIViewController<> {
private:
    void OnBeforeShow() override;

    Ref<List> tableView;
    Ref<Label> txt_time;
};
