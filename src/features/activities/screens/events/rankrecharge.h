#pragma once

#include "platform/ui/list.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class RankMark;

/// What some places of a ranking get.
struct ActivRankRecAward_VO {
    int32_t minrank = 0, maxrank = 0;
    std::string award;
};

/// A player in a ranking.
struct ActivRankRecUser_VO {
    int32_t rank = 0;
    std::string name, value;
};

/// Who has bought the most pearls, or spent the most, until a certain day. It opens with true for the first, false for the second.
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
