#pragma once

#include "platform/ui/list.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class RankMark;

/// The prize of one place of a ranking.
struct RankListAwardInfoAwardCellVo {
    int32_t index = 0;
    std::string awards, title, picture; // a title with its picture begins another ranking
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

/// What the first places of the daily rankings get, and when they are made.
class RankListAwardInfoController : public UIViewController<> {
private:
    void OnBeforeShow() override;

    Ref<List> tableView;
    Ref<Label> txt_time;
};
