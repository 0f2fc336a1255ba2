#pragma once

#include "ui/framework/views/uiviewcontroller.h"

class CommonCell;
class FormationIcons;
class HeroModel;
class HeroPetCardInfo;
class LadderFightRecordController;
class LadderPlayerChallengeVo;
class TabController;
struct User_ladder;
struct User_pet;

class LadderHeroIcon : public UIDataController<User_pet> {
private:
    void UpdateUI() override;

    Ref<CommonCell> cell;
};

/// A card with an opponent in the arena and the heroes of the opponent's team.
class LadderPlayerChallenge : public UIDataController<LadderPlayerChallengeVo> {
public:
    void OnClickCard();
    void OnClickSweep();

private:
    void UpdateUI() override;

    Ref<Label> playerName, rankingData, battleData;
    Ref<Widget> selectBG;
    Ref<Button> buttonSweep;
    Ref<HeroPetCardInfo> playerIcon;
    Ref<List> itemList;
};

/// The arena's screen. Each player's team holds a place in one list. A player who beats a team takes its place.
class LadderController : public UIViewController<> {
public:
    void OnClickSelect(int32_t row);
    void OnClickFight();
    void OnClickSweep();
    /// Requests other opponents, at most every three seconds.
    void OnClickChangeChallenge();
    /// Offers to buy another fight.
    void OnClickBtnAddChangeChallenge();
    void OnClickBtnShop();
    void OnClickBtnRule();
    void OnClickBtnRankList();
    /// Shows the opponents (tab 0) or the player's earlier fights (tab 1).
    void OnClickTab(int32_t tab);
    /// Opens the card of an opponent, at most once a second.
    void OnClickCell(const LadderPlayerChallengeVo& opponent);
    /// Wins against a weak opponent without a fight.
    void ToSweep(const std::string& uid);

private:
    void OnCreate() override;
    void OnStart() override;
    void OnBeforeHide() override;
    void Init();
    void CallBackInit();
    void UIUpdateBaseInfo();
    void OnRecordsChanged() override { UIUpdateBaseInfo(); }
    void UpdateUIChangllePlayers();
    void CallToUpdateFight();
    void ToFight(const LadderPlayerChallengeVo& opponent);
    void StartFight(const json::object& reply);
    void StopWaitRefresh() { _isWaiting = false; }
    void BuyCount(int32_t cost);
    static bool IsTeamEmpty();

    Ref<Label> myRanking, myLastChallengeTimes, txtCareer, txtName, txtLv;
    Ref<TabController> tabCtrl;
    Ref<List> challengeGroup;
    Ref<Widget> btnsCont, contListFight, canFight, buyButton;
    Ref<Button> btnFight, btnSweep;
    Ref<LadderFightRecordController> contListHistory;
    Ref<HeroModel> heroModel;
    Ref<FormationIcons> formationConts;
    bool _isWaiting = false;
    // When a card was opened last, and when a fight or the records were requested last, in seconds of the server's clock.
    int32_t cardOpenedAt = -1, lastRequest = -1;
    int32_t enemyFight_ = 0; // the power of the opponent whom the player has challenged
    Ptr<LadderPlayerChallengeVo> currSelectVo;
};
