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

/// What a level of the ladder earns at the end of the season.
class LadderCompetitionRewardCell : public UIDataController<Base_ladder_high> {
private:
    void UpdateUI() override;

    Ref<Label> txt_lvname;
    Ref<CellItemList> rewards;
};

/// A match of the season.
struct LadderCompetitionNoteCellVo {
    /// None when the text can't be read: "44,face,Wren,78000,1700000000,12,1". The name may hold commas.
    static std::optional<LadderCompetitionNoteCellVo> Read(const std::string& text);

    int32_t lv = 0, fight = 0, integral = 0, result = 0; // 0 even, 1 won, 2 lost
    int64_t time = 0;
    std::string head, name;
};

class LadderCompetitionNoteCell : public UIDataController<LadderCompetitionNoteCellVo> {
private:
    void UpdateUI() override;

    Ref<Image> head, img_SuccessOrFailure;
    Ref<Label> txt_lv, txt_name, txt_fight, txt_time, txt_integral;
};

/// The season of the high ladder: matches for points, prizes for a day's fights and wins, and one for the whole season.
class LadderCompetitionH : public UIViewController<> {
public:
    void OnClickFight();
    void OnClickCancel();
    void OnClickDayRewardItem() { GetReward(0); }
    void OnClickDayRewardCoin() { GetReward(1); }
    void OnClickSeasonReward();
    /// The rules of the two daily rewards.
    void OnClickDayRewardInfo() { ShowRules(18); }
    /// Shows what is in a daily reward: 0 that for fights, 1 that for wins.
    void OnClickAwardTip(int32_t index);
    void OnClickRanking();
    void OnClickRankingTab(int32_t tab);
    void OnClickRankingInfo();
    void OnClickCloseRules() { obj_rule_info->Shown(false); }
    void OnClickMainInfo();
    void OnClickInfoTab(int32_t tab);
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
    /// Shows and hides the speech bubble in turns. The player's level on the ladder says for how long.
    void LoopShowTip();
    void ShowTip();
    void ShowRules(int32_t eid);
    void ReloadRankings();
    void BoxOpenEffHandle();
    void GetReward(int32_t type);
    /// Does nothing once a match begins.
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
    int32_t showtime = -1; // when the season ends
    int32_t serverTime = 0, currTime_btn = 0; // when a prize and a match were last asked for
};
