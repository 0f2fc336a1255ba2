#pragma once

#include "ui/framework/views/uiviewcontroller.h"

class PlayerRow;
class RankMark;
struct Base_towerRanking;
struct User_tower;

/// A place in the tower's ranking. Values are -1 if nobody has this place.
struct TowerRankListCellVo {
    TowerRankListCellVo() = default;
    explicit TowerRankListCellVo(const json::object& row);
    explicit TowerRankListCellVo(const User_tower& mine);

    int32_t rank = -1, lv = -1, fight = -1, layer = -1, roleId = 0;
    std::string name;
};

class TowerRankListCell : public UIDataController<TowerRankListCellVo> {
public:
    /// Shows the content of the chests for this place.
    void OnClickAward();

private:
    void UpdateUI() override;

    Ref<RankMark> mark;
    Ref<PlayerRow> player;
    Ref<Label> txt_nobody, txt_layer, txt_award;
    Ref<Image> img_award;
    Ptr<Base_towerRanking> btr;
};

/// The ranking of the tower, with the awards for the places and the time when they are given.
class TowerRankListController : public UIViewController<> {
public:
    /// Opens the rules of the ranking.
    void OnClickOpenQuestion();
    /// Claims the chests for the player's place, and opens the window with them.
    void OnClickGetBox();

private:
    void OnStart() override;
    void OnAfterShow() override;
    void OnBeforeHide() override { isClosing = true; }
    void Ask();
    void UpdateUIFromJson(const json::object& reply);
    void OnRecordsChanged() override { ShowMine(); }
    void ShowMine();
    void UpdateTime();
    void UpdateTextTime();

    Ref<List> tableView;
    Ref<TowerRankListCell> cell_mine;
    Ref<Label> txt_time, txt_boxNum;
    Ref<Button> btn_getBox;
    bool _isToJava = false, isClosing = false; // _isToJava: whether a request has no reply yet
    int32_t _toJavaTime = -1; // server time of the last request by UpdateTime()
};
