#pragma once

#include "battle/modes/room/netingamemanager.h"
#include "platform/ui/widgets.h"
#include "ui/framework/effects/circleimage.h"

class CellItemList;
class HeroModel;
struct User_pet;

namespace M::Battle {

class FRContent_ExpCell;

/// The data of the screen with the rewards of a battle in a room.
struct SettlementUIAwardVO {
    std::string awards; // separated by commas
    bool isMvp = false, isLastKill = false;
    int32_t killNum = 0;
    std::string technology = "A"; // the grade for the player's skill
    int32_t hartPer = 0; // the player's share of the camp's damage, in percent
    int32_t lvAdd = 0; // extra levels for the last blow against the boss
    NetBattleType figthType = NetBattleType::None;
    Ptr<User_pet> pet; // the player's hero in this battle
    std::function<void()> EventShow, EventBack;
    int32_t lastExpSum = 0;
};

/// The columns of a scoreboard. In battles against a boss, only the grade is shown, as kills aren't counted per player.
class ResultColumns : public Component {
public:
    void ShowCounts(bool isShown) const;

    Ref<Label> killTimes, helpTimes, takeTimes, HurtScore, Grade;
};

/// The row of a player with all statistics.
class ResultInfo1 : public ResultColumns {
public:
    void Show(const NetInGameManager& battle, const NetPlayerInfo& info, bool isBest);

private:
    Ref<Widget> SelfFX; // highlights the player's own row
    Ref<CircleImage> icon;
    Ref<Label> userName, petName, mvpTitle;
};

/// One side of a duel: the player with all heroes and their statistics.
class ResultInfo2 : public Component {
public:
    void Show(const NetPlayerInfo& info);

private:
    Ref<Widget> SelfFX;
    Ref<Label> userName, killTimes, skilledTimes, score;
    std::vector<Ref<Widget>> infos; // one for each hero, with face and name
    std::vector<Ref<CircleImage>> icon;
    std::vector<Ref<Label>> petName;
};

/// The screen with the rewards that the player's hero has earned in a room battle.
class SettlementUIAward : public Component {
public:
    /// Opens the screen over `parent`, or shows it again.
    static void Show(const Ref<Widget>& parent, Ptr<SettlementUIAwardVO> data);

    void SetData(Ptr<SettlementUIAwardVO> data);
    void ClickNext();
    void ClickESC();

private:
    void OnDisable() override;
    void UpdataUI();

    Ref<HeroModel> heroModule;
    Ref<FRContent_ExpCell> cellTitle;
    Ref<Widget> contKill, contTechnology, contHart, contMvp, contLastKill;
    Ref<Widget> doubled; // shows that the best player of a team gets double rewards
    Ref<Image> imgCountry;
    Ref<Label> txtKill, txtTechnology, txtHart, txtLastKill;
    Ref<CellItemList> cellList;
    Ptr<SettlementUIAwardVO> vo;
};

/// The scoreboard after a battle in a room. SettlementButton opens it over the result panel.
class SettlementUIController : public Component {
public:
    /// Shows the results of both camps. `awards` must have been set before.
    void ShowResult(bool isWin);
    /// Opens the page with the player's rewards, and hides the scoreboard until the player returns.
    void OpenAwardUI();
    void OnClickClose() { object->Destroy(); }

    std::string awards; // the rewards of the battle, for SettlementUIAward

private:
    Ref<Widget> root, others, victoryFX, failureFx, teams, duel;
    Ref<ResultInfo2> leftResultInfo2, rightResultInfo2;
    std::vector<Ref<ResultColumns>> heads;
    std::vector<Ref<ResultInfo1>> leftResultInfo1, rightResultInfo1; // rows of the player's own camp, and of the other one
    const Ptr<SettlementUIAwardVO> _VO = New<SettlementUIAwardVO>();
};

/// The button on result panels of room battles that opens the scoreboard.
class SettlementButton : public Component {
public:
    void OnClickOpen();
};

}
