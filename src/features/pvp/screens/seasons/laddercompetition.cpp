#include "features/pvp/screens/seasons/laddercompetition.h"

#include "battle/flow/gameinfo.h"
#include "data/base/dataport.h"
#include "data/dungeons/fightsleftport.h"
#include "data/dungeons/records.h"
#include "data/dungeons/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/pvp/highladderport.h"
#include "data/pvp/ladderport.h"
#include "data/pvp/records.h"
#include "data/pvp/rows.h"
#include "data/texts/language.h"
#include "features/pvp/model/rulestext.h"
#include "features/pvp/screens/seasons/laddermatching.h"
#include "game/eachday.h"
#include "game/func.h"
#include "game/singleton.h"
#include "net/request.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/heroes/formation.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/common/things/tippreviewlook.h"
#include "ui/common/widgets/ranklist.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/tabcontroller.h"
#include "ui/mainscreen/challengehub.h"

DESCRIBE(LadderCompetitionRewardCell, txt_lvname, rewards)
DESCRIBE(LadderCompetitionNoteCell, head, img_SuccessOrFailure, txt_lv, txt_name, txt_fight, txt_time, txt_integral)
DESCRIBE(LadderCompetitionH, txt_competition_lv, txt_integral, txt_fight_number, txt_my_score, txt_my_info, txt_schedule_number,
    txt_win_number, txt_win_number_info, txt_info_season, txt_time, txt_tip, txt_rule, txt_box_rule, txt_noNotes, img_level,
    img_number_item, img_number_coin, obj_reward_item, obj_reward_coin, eff_Box_show, eff_Box_open, obj_tip, obj_matching, obj_ranking,
    obj_main_info, obj_notes, obj_rule_info, btn_item, btn_coin, btn_Box, ranks, rewardList, notes, rankTabs, infoTabs, OnClickFight,
    OnClickCancel, OnClickDayRewardItem, OnClickDayRewardCoin, OnClickDayRewardInfo, OnClickAwardTip, OnClickSeasonReward, OnClickRanking,
    OnClickRankingTab, OnClickRankingInfo, OnClickMainInfo, OnClickInfoTab, OnClickNotes, OnClickClosePanels, OnClickCloseRules, updataTime,
    LoopShowTip, ShowTip, BoxOpenEffHandle)

using M::Language;
using M::Battle::GameInfo;

namespace {

/// Returns the name of a division, such as "Captain".
std::string NameOf(int32_t division)
{
    for (const auto& row : DataPort::ladderCompetitionPort->listActive())
        if (row->level == division)
            return row->title;
    return std::to_string(division);
}

/// Returns the points of a division, such as "2000 to 2999 points". The highest one has no upper limit.
std::string PointsOf(const Base_ladder_high& division)
{
    const auto range = values::Numbers(division.CRange);
    if (range.size() < 2)
        return "";
    const bool isTop = division.level == DataPort::ladderCompetitionPort->listActive().back()->level;
    const std::string top = isTop ? Language::DebugGet("pvp/toppoints", { range[0] }) : ""; // hosts with versions before 2027-01-02 lack it
    return top.empty() ? Language::DebugGet(13519, { range[0], range[1] }) : top; // "{0} to {1} points"
}

constexpr auto mode = "LadderCompetition";
constexpr auto received = "SeasonReceive";

int32_t Now() { return Singleton::Instance()->curServerTime(); }
const Ptr<User_ladder_high>& Season() { return DataPort::ladderCompetitionPort->UserLadderHigh(); }

}

// ---- Cells ----

void LadderCompetitionRewardCell::UpdateUI()
{
    txt_lvname->text = Data()->title;
    rewards->setData(Data()->SeasonReward);
}

std::optional<LadderCompetitionNoteCellVo> LadderCompetitionNoteCellVo::Read(const std::string& text)
{
    const auto fields = values::SplitAll(text);
    constexpr size_t before = 2, after = 4;
    if (fields.size() <= before + after)
        return std::nullopt;
    const size_t tail = fields.size() - after;
    for (const size_t number : { size_t(0), tail, tail + 1, tail + 2, tail + 3 })
        if (fields[number].empty() || fields[number].find_first_not_of("-0123456789") != std::string::npos)
            return std::nullopt;
    LadderCompetitionNoteCellVo note;
    note.lv = values::ParseInt(fields[0]);
    note.head = fields[1];
    note.name = fmt::format("{}", fmt::join(fields.begin() + before, fields.begin() + std::ptrdiff_t(tail), ","));
    note.fight = values::ParseInt(fields[tail]);
    note.time = values::ParseLong(fields[tail + 1]);
    note.integral = values::ParseInt(fields[tail + 2]);
    note.result = values::ParseInt(fields[tail + 3]);
    return note;
}

void LadderCompetitionNoteCell::UpdateUI()
{
    const LadderCompetitionNoteCellVo& note = *Data();
    head->src = note.head.empty() ? "head/face" : "icon/head/" + note.head;
    txt_lv->text = std::to_string(note.lv);
    txt_name->text = Escaped(note.name);
    txt_fight->text = Language::DebugGet(16504, { note.fight }); // "Power {0}"
    txt_time->text = Func::dateFormat("about", std::max<int64_t>(0, Now() - note.time), /*onlyShowDay=*/true, /*showBefor=*/true);
    constexpr std::array signs { "", "+", "-" }; // for a `result` of 0 (lost, but no points), 1 (won) and 2 (lost)
    if (note.result >= 0 && size_t(note.result) < signs.size())
        txt_integral->text = Language::DebugGet(13533, { signs[size_t(note.result)] + std::to_string(note.integral) }); // "Points: {0}"
    img_SuccessOrFailure->src = note.result == 1 ? "pvp/duelwon" : "pvp/duellost";
}

// ---- The season ----

void LadderCompetitionH::OnCreate()
{
    UIViewController::OnCreate();
    DataPort::ladderCompetitionPort->onValueChanged.Add(*this, &LadderCompetitionH::changeValue);
    DataPort::ladderCompetitionPort->OnRankingsChanged.Add(*this, &LadderCompetitionH::ReloadRankings);
    eff_Box_open->Shown(false);
    txt_win_number_info->text = "";
    OnClickClosePanels();
    if (const Ref<GameObject> top = MainController::ContainerFrontTop())
        obj_matching->transform->Parent(top, Placement::KeepLocal);
    obj_matching->onFailed.Add(*this, &LadderCompetitionH::StopMatching);
    Repeat(0, 1, "updataTime");
}

/// The panel that searches for a match isn't a child of this screen, so it has to be destroyed separately.
void LadderCompetitionH::OnDestroy()
{
    if (obj_matching)
        obj_matching->object->Destroy();
}

void LadderCompetitionH::OnStart()
{
    ChallengeHub::Enter(*this);
    changeValue(Season());
    Init();
    EachDay::Call(*this, [screen = Ref<LadderCompetitionH>(*this)] { screen->Init(); });
}

/// Requests the state of the season. The screen is updated when the port has loaded the reply.
void LadderCompetitionH::Init()
{
    const User& user = *DataPort::user->data;
    Request("LadderHigh.open",
        { { "lv", user.lv }, { "vip", user.vip }, { "name", user.name }, { "icon", DataPort::pet->getMainRoleHeadIconName() } })
        .Send(*this);
}

/// Shows the player's level on the ladder, his fights, and the rewards that he can claim.
void LadderCompetitionH::changeValue(Ptr<User_ladder_high> season)
{
    const auto level = DataPort::ladderCompetitionPort->BaseLadderHigh();
    const auto rule = DataPort::copyLiLianNum->GetBaseByType(mode);
    if (!season || !level)
        return;
    img_level->src = "icon/ladder/" + level->ScenePic;
    obj_reward_item->src = "icon/ladder/" + level->GameRewardPic;
    obj_reward_coin->src = "icon/ladder/" + level->WinRewardPic;
    txt_competition_lv->text = level->title;
    txt_integral->text = PointsOf(*level);
    txt_my_score->text = std::to_string(season->highCount);
    const int32_t all = rule ? rule->num : 0;
    // "Fights left: {0}"
    txt_fight_number->text = Language::DebugGet(13520, { fmt::format("{}/{}", std::max(0, all - season->challengesNumber), all) });
    const int32_t rate = season->gametimes == 0 ? 0 : int32_t(100 * (float(season->allWins) / float(season->gametimes)));
    // "Matches this season: {0}, won: {1}%"
    txt_my_info->text = Language::DebugGet(
        13521, { fmt::format("<color=#FFEA00>{}</color>", season->gametimes), fmt::format("<color=#FFEA00>{}</color>", rate) });
    ShowDay(*season, *level);
    const auto& rules = DataPort::ladderCompetitionPort->BaseLadderHighAdd();
    txt_tip->text = Language::DebugGet(rules->BubbleTxt);
    showtime = rules->SeasonReset;
    if (showtime > Now()) // A new season has begun.
        bSeasonEnd = false;
    if (txt_info_season->text.empty())
        updataTime();
    const bool hasSeasonReward = DataPort::ladderCompetitionPort->GetSeasonReward();
    eff_Box_show->Shown(hasSeasonReward);
    btn_Box->text = Language::DebugGet(hasSeasonReward ? "pvp/claim" : "pvp/look");
    btn_Box->frame = hasSeasonReward ? "gold" : "quiet";
    LoopShowTip();
}

void LadderCompetitionH::LoopShowTip()
{
    CancelLater("ShowTip");
    CancelLater("LoopShowTip");
    obj_tip->Shown(false);
    const auto level = DataPort::ladderCompetitionPort->BaseLadderHigh();
    const auto times = level ? values::Numbers(level->messagetime) : std::vector<int32_t>();
    if (times.size() < 2 || times[0] == 0)
        return;
    Later(times[0], "ShowTip");
    Later(times[0] + times[1], "LoopShowTip");
}

void LadderCompetitionH::ShowTip() { obj_tip->Shown(true); }

/// Shows the progress of the two daily rewards: one for fighting, one for winning.
void LadderCompetitionH::ShowDay(const User_ladder_high& season, const Base_ladder_high& level)
{
    const auto show
        = [](Bar& bar, Label& text, Widget& box, Button& button, int32_t done, int32_t term, const std::string& reward, int32_t taken) {
              const bool waits = !reward.empty();
              bar.value = waits ? 1 : term > 0 ? std::min(1.f, float(done) / float(term)) : 0;
              text.text = !waits && taken == 1 ? Language::DebugGet(15) : fmt::format("{}/{}", waits ? term : done, term); // "Claimed"
              box.grey = !waits;
              button.grey = !waits;
          };
    const int32_t term = std::max(1, level.GameRewardTerm);
    txt_win_number_info->text = Language::DebugGet(13522, { level.WinRewardTerm }); // "Win {0} times today"
    show(*img_number_item, *txt_schedule_number, *obj_reward_item, *btn_item, std::max(0, season.challengesNumber) % term, term,
        season.gameReward, season.gameReward_num);
    show(*img_number_coin, *txt_win_number, *obj_reward_coin, *btn_coin, season.wintimes, level.WinRewardTerm, season.winReward,
        season.winReward_num);
}

/// Runs each second: shows how long the season lasts, and loads the page again after its end.
void LadderCompetitionH::updataTime()
{
    if (bSeasonEnd || showtime < 1)
        return;
    const int32_t left = showtime - Now();
    if (left >= 0) {
        txt_info_season->text = Language::DebugGet(13523, { Func::dateFormatDay(left) }); // "Season ends in {0}"
        // "Countdown: {0}"
        txt_time->text = Language::DebugGet(13524, { Func::dateFormat("xx:xx:xx", left, /*onlyShowDay=*/false, /*showBefor=*/false) });
    } else if (left <= -2) { // a moment later, so that the server has begun the new season
        bSeasonEnd = true;
        txt_time->text = Language::DebugGet(13524, { "00:00:00" }); // "Countdown: {0}"
        Init();
    }
}

// ---- Prizes ----

/// Claims a reward: 0 for fights, 1 for victories, 2 for the whole season.
void LadderCompetitionH::GetReward(int32_t type)
{
    constexpr int32_t pause = 3;
    if (!Season() || Now() - serverTime < pause)
        return;
    const std::string& waiting = type == 0 ? Season()->gameReward : type == 1 ? Season()->winReward : Season()->seasonReward;
    if (waiting.empty())
        return;
    serverTime = Now();
    Request("LadderHigh.getReward", { { "type", type } }).Send(*this, [type](LadderCompetitionH& screen, const json::object& reply) {
        const json::value* awards = reply.if_contains("addWards");
        if (!awards)
            return;
        if (type == 2) {
            screen.eff_Box_open->Shown(true);
            screen.Later(1, "BoxOpenEffHandle");
            MainController::OpenUI("TipAwardNew", { .data = values::Text(*awards) });
        } else {
            TipPort::ViewAwardList(values::Text(*awards));
        }
        screen.Init();
    });
}

/// Hides the effects of the box for the season's prize after it was opened.
void LadderCompetitionH::BoxOpenEffHandle()
{
    eff_Box_show->Shown(false);
    eff_Box_open->Shown(false);
}

void LadderCompetitionH::OnClickAwardTip(int32_t index)
{
    const auto& level = DataPort::ladderCompetitionPort->BaseLadderHigh();
    if (!level)
        return;
    const auto preview = New<RankingCompetitionTipVo>();
    preview->sprite = (index == 0 ? obj_reward_item : obj_reward_coin)->src;
    // The reward at the level on which the player has earned it.
    const std::string earned = !Season() ? "" : index == 0 ? Season()->gameReward : Season()->winReward;
    preview->award = !earned.empty() ? earned : index == 0 ? level->GameReward : level->WinReward;
    TipPort::ShowPreviewLook(preview);
}

void LadderCompetitionH::OnClickSeasonReward()
{
    if (DataPort::ladderCompetitionPort->GetSeasonReward())
        return GetReward(2); // 2 is the prize of the season
    OnClickMainInfo();
    // "You have claimed this season's reward.", "The reward comes when the season ends."
    TipPort::ViewSys(Language::DebugGet(Season() && Season()->seasonReward == received ? 13529 : 13530));
}

// ---- Panels ----

void LadderCompetitionH::OnClickClosePanels()
{
    for (const Ref<Widget>& panel : { obj_ranking, obj_main_info, obj_notes, obj_rule_info })
        panel->Shown(false);
}

/// Opens the panel with the rules that have this id in base_explain.
void LadderCompetitionH::ShowRules(int32_t eid)
{
    constexpr int32_t width = 46, dashes = 23;
    txt_box_rule->text = RulesText::Of(eid, width, dashes);
    obj_rule_info->Shown(true);
}

/// Closes an open panel first, and the screen only when none is open.
void LadderCompetitionH::OnBackKey()
{
    const auto isOpen = [](const Ref<Widget>& panel) { return panel->object->Active(); };
    if (isOpen(obj_rule_info)) // The rules may cover the ranking, so they are closed first.
        return OnClickCloseRules();
    if (std::ranges::any_of(std::array { obj_ranking, obj_main_info, obj_notes }, isOpen))
        return OnClickClosePanels();
    UIViewController::OnBackKey();
}

void LadderCompetitionH::OnClickRanking()
{
    obj_ranking->Shown(true);
    rankTabs->Chosen(0);
    OnClickRankingTab(0);
}

/// Called when the server has sent the rankings, which arrive after the season.
void LadderCompetitionH::ReloadRankings()
{
    if (obj_ranking->object->Active())
        OnClickRankingTab(rankTabs->Chosen());
}

void LadderCompetitionH::OnClickRankingInfo() { ShowRules(rankTabs->Chosen() == 0 ? 19 : 20); }

void LadderCompetitionH::OnClickRankingTab(int32_t tab)
{
    const auto& port = *DataPort::ladderCompetitionPort;
    const auto line = [](const User_ladder_high_rank& row, int32_t place) {
        const auto made = New<RankOfList>();
        made->rank = place;
        made->player = PlayerOfRow { .name = row.name, .lv = row.lv, .power = int64_t(row.fight), .roleId = row.roleId, .isWhole = true };
        // This text is only "{0}", but versions before 2026-12-31, which read it from the host, give it the number of the division.
        made->value = fmt::format("{}   {}", Language::DebugGet(13531, { NameOf(row.highLv) }), int64_t(row.highCount));
        return made;
    };
    const auto& rows = tab == 0 ? port.UserLadderHighRankArray() : port.OldUserLadderHighRankArray();
    User_ladder_high_rank own = tab == 0 ? *port.MyUserLadderHighRank() : *port.MyOldUserLadderHighRank();
    std::vector<Ptr<RankOfList>> shown;
    int32_t place = 0;
    for (const auto& row : rows) {
        shown.push_back(line(*row, int32_t(shown.size()) + 1));
        if (row->uid == DataPort::user->Uid() && place == 0)
            place = int32_t(shown.size());
    }
    if (own.name.empty()) { // The player isn't in the ranking, so the row is filled from the player's own data.
        own.name = DataPort::user->data->name;
        own.lv = DataPort::user->Lv();
        own.roleId = DataPort::user->data->roleId;
        own.fight = DataPort::user->data->fight;
        own.highLv = 1;
        own.highCount = 0;
    }
    ranks->Show(std::move(shown), line(own, place));
}

void LadderCompetitionH::OnClickMainInfo()
{
    obj_main_info->Shown(true);
    rewardList->Rows(DataPort::ladderCompetitionPort->listActive());
    rewardList->BeginAt(0);
    infoTabs->Chosen(0);
    OnClickInfoTab(0);
}

void LadderCompetitionH::OnClickInfoTab(int32_t tab)
{
    constexpr int32_t rules = 17, width = 42, dashes = 21;
    rewardList->Shown(tab == 0);
    txt_rule->Shown(tab != 0);
    txt_rule->text = RulesText::Of(rules, width, dashes);
}

void LadderCompetitionH::OnClickNotes()
{
    std::vector<Ptr<LadderCompetitionNoteCellVo>> rows;
    for (const std::string& fight : values::Split(Season() ? Season()->battlelog : "", '|')) {
        if (const auto note = LadderCompetitionNoteCellVo::Read(fight))
            rows.push_back(New<LadderCompetitionNoteCellVo>(*note));
    }
    std::ranges::reverse(rows);
    notes->Rows(rows);
    notes->BeginAt(0);
    txt_noNotes->Shown(rows.empty());
    obj_notes->Shown(true);
}

// ---- A match ----

void LadderCompetitionH::OnClickFight()
{
    const auto rule = DataPort::copyLiLianNum->GetBaseByType(mode);
    if (!Season() || !rule || Now() - currTime_btn < 1 || GameInfo::isLoadFight())
        return;
    currTime_btn = Now();
    if (bSeasonEnd)
        return TipPort::ViewSys(Language::DebugGet(13526)); // "The season has ended."
    if (Season()->challengesNumber >= rule->num) {
        const auto bought = DataPort::copyLiLianNum->GetUserByType(mode);
        const int32_t count = bought ? bought->buynum : 0;
        if (count >= rule->buynum)
            return TipPort::ViewSys(Language::DebugGet(13527)); // "No fights left today."
        return DataPort::copyLiLianNum->tipBuy(
            mode, rule,
            [screen = Ref<LadderCompetitionH>(*this)] {
                if (screen)
                    screen->StopMatching(), screen->Init();
            },
            count);
    }
    GameInfo::netUserPet.clear();
    Request("LadderHigh.randStart").Send(*this, [](LadderCompetitionH& screen, const json::object& reply) {
        if (const json::value* pets = reply.if_contains("pets"))
            DataPort::ladder->SetLadderFormation(*pets);
        screen.obj_matching->object->Active(true);
        screen.obj_matching->OnBeforeEnter();
    });
}

void LadderCompetitionH::StopMatching()
{
    if (!obj_matching || obj_matching->doBattleStart || !obj_matching->object->Active())
        return;
    obj_matching->Cancel();
    obj_matching->object->Active(false);
}

void LadderCompetitionH::OnClickCancel()
{
    if (obj_matching->doBattleStart)
        return;
    StopMatching();
    TipPort::ViewSys(Language::DebugGet(13528)); // "The search has ended."
}
