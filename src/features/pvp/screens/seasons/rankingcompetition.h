#pragma once

#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class Formation1V1HeadCell;
class Matching;
class RankList;
class TabController;
struct Base_matching;
struct RankOfList;

/// The badge of a level of ranked matches: the name of its title, and a gem for each step within the title.
class RankingCompetitionStage : public Column {
public:
    /// Shows the badge of this level. `isRisen`: whether the badge shines. Only the pop-up about a lost level passes false.
    void SetData(const Base_matching& level, bool isRisen = true);

private:
    Ref<Label> txtName;
    Ref<Image> img_stage;
    std::vector<Ref<Widget>> obj_gemstone, obj_eff_array; // a gem for each step; a light effect for each title
};

/// The screen of ranked matches. Victories bring points and higher levels, and several in a row bring more points.
class RankingCompetition : public UIViewController<> {
public:
    /// Looks for an opponent.
    void OnClickGoFight();
    void OnClickCancelFight();
    void OnClickWinAward() { OnClickGetAward(0); }
    void OnClickSeasonAward() { OnClickGetAward(1); }
    /// Shows what the player can earn at his level: for victories if `index` is 0, otherwise for the season.
    void OnClickBox(int32_t index);
    /// Shows the rules of ranked matches.
    void OnClickInfo();
    void OnClickRank();
    /// Shows the rules of the season.
    void OnClickRule();
    void OnClickCloseRule() { obj_info->Shown(false); }
    void OnClickPage(int32_t page);
    /// Chooses the size of the teams for the next search: `mode` + 1 players.
    void OnClickMode(int32_t mode);
    void OnClickShop();
    void OnClickClosePanels();
    void OnBackKey() override;

private:
    void OnCreate() override;
    void OnStart() override;
    void OnBeforeHide() override { ExitView(); }
    void OnDestroy() override;
    void OnChangeValue();
    void ShowLevelChange();
    void ShowProtection(const Base_matching& level);
    /// Opens the pop-up about a change of the level. Without a level, it says that the protection has been used up.
    void ShowChange(const char* text, const Ptr<Base_matching>& level, bool isRisen);
    void UpdateTime();
    void OnClickGetAward(int32_t type);
    void CancelFightDelay();
    void ShowMatching(bool isShown);
    /// Called when the player leaves the screen. Ends the search for a match, unless one has been found.
    void ExitView();

    Ref<Label> txt_score, txt_score_win, txt_award_win, txt_season_time, txt_score_info, txt_win_info, txt_timesLeast, txtChange,
        txt_rule_info;
    Ref<Button> btn_win_award, btn_season_award, btn_GoFight;
    Ref<RankingCompetitionStage> obj_stage, obj_AdvancedStage;
    Ref<Widget> rankPanel, change, effChange, brokenShield, obj_info;
    Ref<Matching> obj_matching;
    Ref<RankList> ranks;
    Ref<TabController> tab, modes;
    std::array<std::vector<Ptr<RankOfList>>, 2> lists_;
    std::array<Ptr<RankOfList>, 2> own_;
    int32_t showtime = -1;
};
