#pragma once

#include "battle/modes/room/netingamemanager.h"
#include "platform/ui/widgets.h"
#include "ui/framework/effects/circleimage.h"

class CellItemList;
class HeroModel;
struct User_pet;

namespace M::Battle {

class FRContent_ExpCell;

/// What the award screen shows of a battle in a room.
struct SettlementUIAwardVO {
    std::string awards; // entries joined by commas
    bool isMvp = false, isLastKill = false;
    int32_t killNum = 0;
    std::string technology = "A"; // the player's grade
    int32_t hartPer = 0; // the share of the camp's damage, in percent
    int32_t lvAdd = 0; // levels that the last blow has brought
    NetBattleType figthType = NetBattleType::None;
    Ptr<User_pet> pet; // who fought for the player
    std::function<void()> EventShow, EventBack;
    int32_t lastExpSum = 0;
};

/// The columns of a board. Against a boss nobody counts who killed whom: only the grade shows.
class ResultColumns : public Component {
public:
    void ShowCounts(bool isShown) const;

    Ref<Label> killTimes, helpTimes, takeTimes, HurtScore, Grade;
};

/// One player of a battle in a room, with all that was counted.
class ResultInfo1 : public ResultColumns {
public:
    void Show(const NetInGameManager& battle, const NetPlayerInfo& info, bool isBest);

private:
    Ref<Widget> SelfFX; // behind the player's own row
    Ref<CircleImage> icon;
    Ref<Label> userName, petName, mvpTitle;
};

/// One side of a duel: the player with all heroes, and how well they fought.
class ResultInfo2 : public Component {
public:
    void Show(const NetPlayerInfo& info);

private:
    Ref<Widget> SelfFX;
    Ref<Label> userName, killTimes, skilledTimes, score;
    std::vector<Ref<Widget>> infos; // each with a face and a name, one for each hero
    std::vector<Ref<CircleImage>> icon;
    std::vector<Ref<Label>> petName;
};

/// What the player's hero has earned in a battle of a room.
class SettlementUIAward : public Component {
public:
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
    Ref<Widget> doubled; // the mark that the best of a team gets twice as much
    Ref<Image> imgCountry;
    Ref<Label> txtKill, txtTechnology, txtHart, txtLastKill;
    Ref<CellItemList> cellList;
    Ptr<SettlementUIAwardVO> vo;
};

/// The scoreboard at the end of a battle in a room. It lies over the result, from which SettlementButton opens it.
class SettlementUIController : public Component {
public:
    void ShowResult(bool isWin);
    void OpenAwardUI();
    void OnClickClose() { object->Destroy(); }

    std::string awards; // of the battle, for the award screen

private:
    Ref<Widget> root, others, victoryFX, failureFx, teams, duel;
    Ref<ResultInfo2> leftResultInfo2, rightResultInfo2;
    std::vector<Ref<ResultColumns>> heads;
    std::vector<Ref<ResultInfo1>> leftResultInfo1, rightResultInfo1; // the player's own camp, and the others
    const Ptr<SettlementUIAwardVO> _VO = New<SettlementUIAwardVO>();
};

/// Stands on results of battles in rooms.
class SettlementButton : public Component {
public:
    void OnClickOpen();
};

}
