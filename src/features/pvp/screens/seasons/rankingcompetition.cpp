#include "features/pvp/screens/seasons/rankingcompetition.h"

#include "battle/flow/gameinfo.h"
#include "core/above/weaktip.h"
#include "core/prefs.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/base/rows.h"
#include "data/dungeons/challengerows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/pvp/rankedport.h"
#include "data/pvp/records.h"
#include "data/pvp/rows.h"
#include "data/shop/openshop.h"
#include "data/texts/language.h"
#include "data/texts/rows.h"
#include "features/pvp/model/rulestext.h"
#include "features/pvp/screens/seasons/matching.h"
#include "game/eachday.h"
#include "game/func.h"
#include "game/singleton.h"
#include "net/request.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "ui/common/heroes/formation.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/tippreviewlook.h"
#include "ui/common/widgets/ranklist.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/tabcontroller.h"
#include "ui/mainscreen/challengehub.h"

DESCRIBE(RankingCompetitionStage, txtName, img_stage, obj_gemstone, obj_eff_array)
DESCRIBE(RankingCompetition, txt_score, txt_score_win, txt_award_win, txt_season_time, txt_score_info, txt_win_info, txt_timesLeast,
    txtChange, txt_rule_info, btn_win_award, btn_season_award, btn_GoFight, obj_stage, obj_AdvancedStage, rankPanel, obj_matching, change,
    effChange, brokenShield, obj_info, ranks, tab, modes, OnClickGoFight, OnClickCancelFight, OnClickWinAward, OnClickSeasonAward,
    OnClickBox, OnClickInfo, OnClickRank, OnClickRule, OnClickCloseRule, OnClickPage, OnClickMode, OnClickShop, OnClickClosePanels,
    UpdateTime)

using M::Language;
using M::Battle::GameInfo;

namespace {

const Ptr<User_matching>& Mine() { return DataPort::rankingCompetitionPort->userMatching; }

Ptr<Base_matching> LevelOf(int32_t id)
{
    return Rows<Base_matching>().First([id](const Base_matching& row) { return row.lvId == id; });
}

/// Returns the name of a preference that this device stores for the player.
std::string PrefKey(std::string_view what) { return fmt::format("{}{}", DataPort::user->Uid(), what); }

/// Returns a progress such as "3/10", with the second number in another colour.
std::string Of(int32_t now, int32_t all, int32_t size = 24)
{
    return fmt::format("{}<size={}><color=#E7CA96>/{}</color></size>", now, size, all);
}

/// Returns the number of a level's title. Three successive levels have the same title.
int32_t GetRankingStage(int32_t level) { return (level + 2) / 3; }

/// Returns the name of a level with its step, or an empty text for null.
std::string NameOf(const Ptr<Base_matching>& level)
{
    return level ? Language::DebugGet(13541, { level->LvName + std::to_string(level->Lv) }) : ""; // "{0}"
}

/// Returns a standing such as "Captain 3   Points: 2".
std::string StandingOf(int32_t id, int32_t score)
{
    return fmt::format("{}   {}", NameOf(LevelOf(id)), Language::DebugGet(13533, { score })); // "Points: {0}"
}

}

void RankingCompetitionStage::SetData(const Base_matching& level, bool isRisen)
{
    const int32_t stage = GetRankingStage(level.lvId);
    for (size_t i = 0; i < obj_eff_array.size(); ++i)
        obj_eff_array[i]->Shown(isRisen && int32_t(i) + 1 == stage);
    txtName->text = level.LvName;
    img_stage->src = "icon/ranking/" + level.iconURL;
    for (size_t i = 0; i < obj_gemstone.size(); ++i)
        obj_gemstone[i]->Shown(int32_t(i) < level.Lv);
}

void RankingCompetition::OnCreate()
{
    UIViewController::OnCreate();
    for (const Ref<Widget>& panel : { rankPanel, change, obj_info })
        panel->Shown(false);
    obj_stage->alpha = 0; // without a level, it would show the effects of all levels at once
    if (const Ref<GameObject> top = MainController::ContainerFrontTop())
        obj_matching->transform->Parent(top, Placement::KeepLocal);
    obj_matching->onFailed.Add(*this, &RankingCompetition::ExitView);
    modes->Chosen(DataPort::rankingCompetitionPort->mode);
    DataPort::rankingCompetitionPort->onValueChanged.Add(*this, &RankingCompetition::OnChangeValue);
    Repeat(0, 1, "UpdateTime");
}

/// The panel that searches for a match isn't a child of this screen, so it has to be destroyed separately.
void RankingCompetition::OnDestroy()
{
    if (obj_matching)
        obj_matching->object->Destroy();
}

void RankingCompetition::OnStart()
{
    ChallengeHub::Enter(*this);
    OnChangeValue();
    const auto ask = [screen = Ref<RankingCompetition>(*this)] { Request("Matching.open").Send(*screen); };
    ask();
    EachDay::Call(*this, ask);
}

/// Shows the player's level and points, and the rewards that he can claim.
void RankingCompetition::OnChangeValue()
{
    const auto level = Mine() ? LevelOf(Mine()->matchLv) : nullptr;
    btn_GoFight->grey = !level;
    if (!level)
        return;
    const User_matching& mine = *Mine();
    const auto rules = DBH().SelectFirstDB<Base_matching_add>("base_matching_add");
    obj_stage->SetData(*level);
    obj_stage->alpha = 1;
    ShowProtection(*level);
    ShowLevelChange();
    txt_score->text = LevelOf(mine.matchLv + 1) ? Of(mine.showScore, level->showCount) : std::to_string(mine.showScore);
    txt_score_win->text = Of(mine.consVictory, mine.history_victory);
    txt_award_win->text = Of(mine.victoryTimes, rules ? rules->winCount : 0, 22);
    const auto bonuses = DBH().SelectDB<Base_matching_consVitory>("base_matching_consvitory", "cons > ?", "cons", { mine.consVictory });
    // "Win {0} more in a row. Extra points: {1}"
    txt_win_info->text
        = bonuses.empty() ? "" : Language::DebugGet(15513, { bonuses.front()->cons - mine.consVictory, bonuses.front()->addCount });
    btn_win_award->Shown(!mine.seasonWinReward.empty());
    txt_award_win->Shown(mine.seasonWinReward.empty());
    btn_season_award->Shown(!mine.seasonReward.empty());
    txt_timesLeast->text = Language::DebugGet(269, { mine.numL }); // "Matches left today: {0}"
    showtime = mine.seasonReset;
    if (txt_season_time->text.empty())
        UpdateTime();
}

/// Shows a pop-up if the player's level has changed since the screen was last opened on this device, unless a new season has begun.
void RankingCompetition::ShowLevelChange()
{
    const int32_t before = Prefs().Get(PrefKey("oldLv"), 1), season = Prefs().Get(PrefKey("seasontime"), 1);
    const int32_t now = Mine()->matchLv;
    Prefs().Set(PrefKey("oldLv"), json::value(now));
    Prefs().Set(PrefKey("seasontime"), json::value(Mine()->seasontime));
    if (before == now || season != Mine()->seasontime)
        return;
    ShowChange(before < now ? "pvp/levelup" : "pvp/leveldown", LevelOf(now), before < now);
}

void RankingCompetition::ShowChange(const char* text, const Ptr<Base_matching>& level, bool isRisen)
{
    obj_AdvancedStage->Shown(bool(level));
    brokenShield->Shown(!level);
    effChange->Shown(isRisen);
    if (level)
        obj_AdvancedStage->SetData(*level, isRisen);
    txtChange->text = Language::DebugGet(text);
    change->Shown(true);
}

/// On some levels, a protection keeps the player from losing the level once. When the protection has been used up, a pop-up says so once.
void RankingCompetition::ShowProtection(const Base_matching& level)
{
    const int32_t now = Mine()->IsProtect;
    txt_score_info->text = level.IsProtect == 1 && now == 1 ? Language::DebugGet(15512) : ""; // "The next defeat can't drop you a…"
    if (level.IsProtect != 1)
        return;
    const bool isLost = Prefs().Get(PrefKey("IsProtect"), now) == 1 && now == 0;
    Prefs().Set(PrefKey("IsProtect"), json::value(now));
    if (isLost)
        ShowChange("pvp/unprotected", nullptr, /*isRisen=*/false);
}

void RankingCompetition::UpdateTime()
{
    if (showtime < 1)
        return;
    const int32_t left = showtime - Singleton::Instance()->curServerTime();
    // "The season has ended.", "Season ends in {0}"
    txt_season_time->text = left < 1 ? Language::DebugGet(13526) : Language::DebugGet(15514, { Func::dateFormatDay(left) });
    constexpr int32_t pause = 5;
    if (left < 1 && left % pause == 0) // repeated every five seconds until the server has begun the new season
        Request("Matching.open").Quietly().Send(*this);
}

// ---- Prizes ----

/// Claims the reward for victories if `type` is 0, otherwise the one for the season.
void RankingCompetition::OnClickGetAward(int32_t type)
{
    Request("Matching.getReward", { { "type", type } }).Send(*this, [type](RankingCompetition& screen, const json::object& reply) {
        const json::value* awards = reply.if_contains("addWards");
        if (!awards)
            return;
        TipPort::ViewAwardList(values::Text(*awards));
        (type == 0 ? screen.btn_win_award : screen.btn_season_award)->Shown(false);
        if (type == 0)
            screen.txt_award_win->Shown(true);
    });
}

void RankingCompetition::OnClickBox(int32_t index)
{
    const auto level = Mine() ? LevelOf(Mine()->matchLv) : nullptr;
    if (!level)
        return;
    const auto preview = New<RankingCompetitionTipVo>();
    preview->sprite = index == 0 ? "func/chest" : "func/crown";
    preview->award = index == 0 ? level->winTimesReward : level->seasonReward;
    TipPort::ShowPreviewLook(preview);
}

void RankingCompetition::OnClickInfo()
{
    constexpr int32_t rules = 44, dashes = 39;
    const auto row = DBH().SelectFirstDB<Base_explain>("base_explain", "eid=?", "", { rules });
    const auto titles = values::Split(row ? row->name : "", '|'), paragraphs = values::Split(row ? row->content : "", '|');
    std::string text;
    for (size_t i = 0; i < titles.size(); ++i)
        text += fmt::format(
            "{:31}<size=24>{}</size>\n{:_<{}}\n{}\n\n", "", titles[i], "", dashes, i < paragraphs.size() ? paragraphs[i] : "");
    txt_rule_info->text = text;
    obj_info->Shown(true);
}

void RankingCompetition::OnClickRule()
{
    constexpr int32_t rules = 42, width = 46;
    txt_rule_info->text = RulesText::Of(rules, width, /*dashes=*/0);
    obj_info->Shown(true);
}

void RankingCompetition::OnClickShop()
{
    MainController::OpenUI("Exchange", { .data = New<ExchangeOpenVO>(ExchangeOpenVO { "ranking", /*typeCloseToMain=*/false }) });
}

// ---- The ranking ----

void RankingCompetition::OnClickRank()
{
    Request("Matching.getRank").Send(*this, [](RankingCompetition& screen, const json::object& reply) {
        constexpr std::array keys { "ranklist", "oldranklist" };
        const User& user = *DataPort::user->data;
        for (size_t page = 0; page < keys.size(); ++page) {
            auto& list = screen.lists_.at(page);
            list.clear();
            // The server's list ends after some places, but the player's own standing of this season is known.
            const bool isKnown = page == 0 && Mine();
            screen.own_.at(page) = New<RankOfList>(RankOfList { 0,
                PlayerOfRow { .name = user.name, .lv = user.lv, .power = user.fight, .roleId = user.roleId, .isWhole = true },
                StandingOf(isKnown ? Mine()->matchLv : 1, isKnown ? Mine()->showScore : 0), {} });
            const json::value* rows = reply.if_contains(keys.at(page));
            for (const json::value& each : rows ? rows->as_array() : json::array()) {
                const auto number = [&row = each.as_object()](std::string_view key) { return values::IntIn(row, key); };
                list.push_back(New<RankOfList>(RankOfList { int32_t(list.size()) + 1,
                    PlayerOfRow { .name = values::TextIn(each.as_object(), "name"),
                        .lv = number("lv"),
                        .power = number("fight"),
                        .roleId = number("roleId"),
                        .isWhole = true },
                    StandingOf(number("matchLv"), number("showScore")), {} }));
                if (number("uid") == user.uid)
                    screen.own_.at(page) = list.back();
            }
        }
        screen.rankPanel->Shown(true);
        screen.tab->Chosen(0);
        screen.OnClickPage(0);
    });
}

void RankingCompetition::OnClickPage(int32_t page) { ranks->Show(lists_.at(size_t(page)), own_.at(size_t(page))); }

void RankingCompetition::OnClickClosePanels()
{
    rankPanel->Shown(false);
    change->Shown(false);
}

void RankingCompetition::OnBackKey()
{
    if (obj_info->object->Active())
        return OnClickCloseRule();
    rankPanel->object->Active() || change->object->Active() ? OnClickClosePanels() : UIViewController::OnBackKey();
}

// ---- A match ----

void RankingCompetition::OnClickMode(int32_t mode)
{
    DataPort::rankingCompetitionPort->mode = mode;
    obj_matching->PVPType = fmt::format("{0}v{0}", mode + 1);
}

void RankingCompetition::OnClickGoFight()
{
    if (!Mine() || GameInfo::isLoadFight())
        return;
    constexpr int32_t mark = 7; // the number of ranked matches in the hall of challenges
    const auto& modes = Base_exercise::baseList();
    const auto mode = std::ranges::find(modes, mark, [](const auto& row) { return row->sign_red; });
    if (mode != modes.end() && !((*mode)->isOpen(/*isTip=*/false) && (*mode)->isOpenTime() && (*mode)->isOpenWeek()))
        return TipPort::ViewSys(Language::DebugGet(876)); // "The hall is closed right now."
    if (Mine()->numL <= 0)
        return TipPort::ViewSys(Language::DebugGet(875)); // "No matches left today."
    WeakTip::onClickBtnNext(object, "ClickPiPei");
    DataPort::pet->currFormation = FormationType::RANKING;
    ShowMatching(true);
    obj_matching->OnBeforeEnter();
    TipPort::ViewSys(Language::DebugGet(15515)); // "Looking for a match."
}

void RankingCompetition::ShowMatching(bool isShown)
{
    obj_matching->object->Active(isShown);
    btn_GoFight->Shown(!isShown);
}

/// Ends the search for a match, after the player has confirmed that.
void RankingCompetition::CancelFightDelay()
{
    if (obj_matching->doBattleStart)
        return;
    obj_matching->Cancel();
    ShowMatching(false);
    TipPort::ViewSys(Language::DebugGet(13534)); // "The search has ended."
}

void RankingCompetition::ExitView()
{
    if (!obj_matching || obj_matching->doBattleStart || !obj_matching->object->Active())
        return;
    obj_matching->Cancel();
    ShowMatching(false);
}

void RankingCompetition::OnClickCancelFight()
{
    TipDialogVo question;
    question.title = Language::DebugGet(35); // "Notice"
    question.content = Language::DebugGet(15516); // "Stop looking?"
    question.isAnswer = true;
    question.enterBtnName = Language::DebugGet(1); // "OK"
    question.cancelBtnName = Language::DebugGet(25); // "Not now"
    question.onEnter = [screen = Ref<RankingCompetition>(*this)] {
        if (screen)
            screen->CancelFightDelay();
    };
    TipPort::ViewAnswerVO(std::move(question));
}
