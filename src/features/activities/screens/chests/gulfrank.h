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
    int32_t lv = 0, oldIntegral = -1, integral = -1; // points in the last hunt and in this one; -1 if the server didn't send them
    std::string data; // the player's power
    std::string point = "0"; // the prize that the player got for the last hunt
    int32_t roleId = 0, dressId = 0; // the hero whose portrait is shown, and its costume
};

/// A label with the rules of the hunt, from the table of explanations.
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
