#pragma once

#include "ui/framework/views/uiviewcontroller.h"

class CellItemList;
class Countdown;
class FormationIcons;
class LadderMatching;
class RankList;
class TabController;
struct Base_ladder_high;
struct User_ladder_high;

/// A row with the prize that a level of the high ladder brings at the end of the season.
class LadderCompetitionRewardCell : public UIDataController<Base_ladder_high> {
private:
    void UpdateUI() override;

    Ref<Label> txt_lvname;
    Ref<CellItemList> rewards;
};

/// A match of the season, for the list of the player's last matches.
struct LadderCompetitionNoteCellVo {
    /// Reads a text such as "44,face,Wren,78000,1700000000,12,1", in which the name may contain commas. Returns nothing if the text is
    /// invalid.
    static std::optional<LadderCompetitionNoteCellVo> Read(const std::string& text);

    int32_t lv = 0, fight = 0, integral = 0, result = 0; // `result`: 0 lost without losing points, 1 won, 2 lost
    int64_t time = 0;
    std::string head, name;
};

class LadderCompetitionNoteCell : public UIDataController<LadderCompetitionNoteCellVo> {
private:
    void UpdateUI() override;

    Ref<Image> head, img_SuccessOrFailure;
    Ref<Label> txt_lv, txt_name, txt_fight, txt_time, txt_integral;
};

/// The screen of the high ladder. Matches bring points for a season; there are prizes for a day's fights, for a day's victories, and at the
/// end of the season.
class LadderCompetitionH : public UIViewController<> {
public:
    /// Looks for an opponent.
    void OnClickFight();
    void OnClickCancel();
    void OnClickDayRewardItem() { GetReward(0); }
    void OnClickDayRewardCoin() { GetReward(1); }
    /// Claims the season's prize. If there is none, shows what each level earns.
    void OnClickSeasonReward();
    /// Shows the rules of the two daily rewards.
    void OnClickDayRewardInfo() { ShowRules(18); }
    /// Shows the content of a daily reward: 0 for fights, 1 for victories.
    void OnClickAwardTip(int32_t index);
    void OnClickRanking();
    /// Shows the ranking of this season (tab 0) or of the last one.
    void OnClickRankingTab(int32_t tab);
    /// Shows the rules that belong to the open tab of the ranking.
    void OnClickRankingInfo();
    void OnClickCloseRules() { obj_rule_info->Shown(false); }
    void OnClickMainInfo();
    void OnClickInfoTab(int32_t tab);
    /// Shows the player's earlier matches.
    void OnClickNotes();
    void OnClickClosePanels();
    void OnBackKey() override;

private:
    void OnCreate() override;
    void OnStart() override;
    void OnBeforeHide() override { StopMatching(); }
    void OnDestroy() override;
    void Init();
    void changeValue(Ptr<User_ladder_high> season);
    void ShowDay(const User_ladder_high& season, const Base_ladder_high& level);
    void updataTime();
    /// Shows and hides the speech bubble alternately. The times depend on the player's level on the ladder.
    void LoopShowTip();
    void ShowTip();
    void ShowRules(int32_t eid);
    void ReloadRankings();
    void BoxOpenEffHandle();
    void GetReward(int32_t type);
    /// Ends the search for a match. Does nothing once a match has been found.
    void StopMatching();

    Ref<Label> txt_competition_lv, txt_integral, txt_fight_number, txt_my_score, txt_my_info, txt_schedule_number, txt_win_number,
        txt_win_number_info, txt_info_season, txt_time, txt_tip, txt_rule, txt_box_rule, txt_noNotes;
    Ref<Image> img_level, obj_reward_item, obj_reward_coin;
    Ref<Bar> img_number_item, img_number_coin;
    Ref<Widget> eff_Box_show, eff_Box_open, obj_tip, obj_ranking, obj_main_info, obj_notes, obj_rule_info;
    Ref<LadderMatching> obj_matching;
    Ref<Button> btn_item, btn_coin, btn_Box;
    Ref<RankList> ranks;
    Ref<List> rewardList, notes;
    Ref<TabController> rankTabs, infoTabs;
    bool bSeasonEnd = false;
    int32_t showtime = -1; // when the season ends, in seconds of the server's clock; -1 before that is known
    int32_t serverTime = 0, currTime_btn = 0; // when a prize and a match were requested last, in seconds of the server's clock
};
