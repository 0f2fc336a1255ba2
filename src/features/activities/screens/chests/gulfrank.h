#pragma once

#include "platform/data.h"
#include "platform/ui/widgets.h"
#include "ui/framework/views/uiviewcontroller.h"

class RankList;
class TabController;
struct RankOfList;

/// A player in the ranking of the chest hunt.
struct GulfTreasureRankVo {
    explicit GulfTreasureRankVo(const json::object& player);

    int32_t uid = 0;
    std::string name;
    int32_t lv = 0, oldIntegral = -1, integral = -1; // points of the last hunt and of this one; -1: not told
    std::string data; // power
    std::string point = "0"; // what the player won by it
    int32_t roleId = 0, dressId = 0; // whose face it is, and the costume on its head
};

/// The rules of the hunt, as the table of explanations has them.
class GulfTreasureTip : public Label {
private:
    void OnStart() override;
};

/// The rankings of this chest hunt and of the last one.
class GulfTreasureRank : public UIViewController<> {
private:
    void OnBeforeShow() override;
    void OnRecordsChanged() override;
    void OnSwitch(int32_t tab);
    void Take(const json::object& reply);
    void OnPick(Ptr<RankOfList> row);
    void OnClickClose() { OnBackKey(); }

    Ref<RankList> ranks;
    Ref<TabController> tabController;
    Ref<Label> txtRank, txtLv, txtName, txtFight;
    int32_t curSelectTab = 0;
    int32_t myRank = 0;
};
