#pragma once

#include "platform/ui/list.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class RankMark;

/// The award for a range of places in the ranking.
struct ActivRankRecAward_VO {
    int32_t minrank = 0, maxrank = 0;
    std::string award;
};

/// A player in a ranking.
struct ActivRankRecUser_VO {
    int32_t rank = 0;
    std::string name, value;
};

/// A ranking of the players who have bought the most pearls, or spent the most, in a limited time. The screen's argument is true for
/// bought, false for spent pearls.
class ActivityRankRecharge : public UIViewController<> {
private:
    void OnCreate() override;
    void OnBeforeShow() override;
    void Init(const json::object& reply);
    void UpdataUI(const std::string& own);
    void timeUpdate();
    void OnClickGoTo();

    Ref<Image> imgType;
    Ref<Label> txtTime, txtTitle, txtType, txtMyValue;
    Ref<List> viewBase, viewUser;
    Ref<Widget> cont;
    bool IsRecharge_ = true;
    int32_t timeStart_ = 0;
    std::optional<int32_t> timeEnd_;
};

class ActivRankRecAward_Cell : public UIDataController<ActivRankRecAward_VO> {
private:
    void UpdateUI() override;

    Ref<RankMark> imgRank;
    Ref<Label> txtRank;
    Ref<CellItemList> awardCell;
};

class ActivRankRecUser_Cell : public UIDataController<ActivRankRecUser_VO> {
private:
    void UpdateUI() override;

    Ref<RankMark> imgRank;
    Ref<Label> txtName, txtValue;
};
