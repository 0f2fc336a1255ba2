#include "features/dungeons/screens/challenges/campaign.h"
#include "features/dungeons/screens/stageinfo.h"

#include "battle/flow/fightentry.h"
#include "battle/flow/gameinfo.h"
#include "core/above/weaktip.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/dungeons/campaignport.h"
#include "data/dungeons/fightsleftport.h"
#include "data/dungeons/records.h"
#include "data/fights/propertyport.h"
#include "data/fights/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/settings.h"
#include "data/texts/language.h"
#include "game/func.h"
#include "game/singleton.h"
#include "net/request.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/mainscreen/challengehub.h"

#include <fmt/format.h>

DESCRIBE(CampaignChapterCell, textName, loadBG, selectEff, lock)
DESCRIBE(CampaignPassCell, txtNum, txtLv, lockObj, hard, stars)
DESCRIBE(Campaign, loadBG, txtInfo, txtTicket, txtCoolTime, txtCopyName, txtNameEmy, txtTicketNeed, txtAction, text_Fight_number,
    missionTip, chapters, normal, hard, grid, readyFight, actionObj, iconEmy, hardObj, itemView, btnBuy, btnFight, OnClickChapter,
    OnClickNormal, OnClickHard, OnClickBuy, onClickFight, onClickBack, UpdateTime)

using M::Language;
using M::Battle::GameInfo;

namespace {

constexpr auto mode = "Campaign";

/// Returns the stages of a chapter: the normal ones if `type` is 0, the hard ones if it is 1.
std::vector<Ptr<CampaignPassCellVO>> Stages(int32_t chapter, int32_t type)
{
    std::vector<Ptr<CampaignPassCellVO>> stages;
    for (const auto& row : DataPort::copyCampaign->ListBase(fmt::format("chapter={} and type={}", chapter, type)))
        stages.push_back(New<CampaignPassCellVO>(row));
    return stages;
}

std::string TitleOf(const Base_copyactivity_campaign& stage) { return fmt::format("{} {}-{}", stage.name, stage.chapter, stage.pass); }
std::string HardMark(const Base_copyactivity_campaign& stage) { return stage.type == 0 ? "" : Language::DebugGet(7057); } // " (hard)"

}

// ---- Cells ----

/// Shows a chapter. If it is locked, the level that it needs stands in place of its name.
void CampaignChapterCell::UpdateUI()
{
    const Base_copyactivity_campaign& row = *Data()->vo;
    const bool isOpen = DataPort::user->Lv() >= row.openLv;
    selectEff->Shown(Data()->isSelect);
    textName->text = isOpen ? row.name : Language::DebugGet(78, { row.openLv }); // "Opens at level {0}."
    loadBG->src = fmt::format("campaign_BG_{}", row.chapter);
    lock->Shown(!isOpen);
    grey = !isOpen;
}

CampaignPassCellVO::CampaignPassCellVO(Ptr<Base_copyactivity_campaign> row)
    : dataBase(std::move(row))
    , dataUser(DataPort::copyCampaign->GetCopyBuyID(dataBase->id))
{
}

bool CampaignPassCellVO::IsOpen() const { return dataUser && DataPort::user->Lv() >= dataBase->openLv; }

/// Shows a stage with its stars. If it is locked, it is grey.
void CampaignPassCell::UpdateUI()
{
    const bool isOpen = Data()->IsOpen();
    txtNum->text = std::to_string(Data()->dataBase->pass);
    lockObj->Shown(!isOpen);
    const bool isOfLevel = DataPort::user->Lv() >= Data()->dataBase->openLv;
    txtLv->text = isOfLevel ? "" : Language::DebugGet(78, { Data()->dataBase->openLv }); // "Opens at level {0}."
    hard->Shown(Data()->dataBase->type != 0);
    for (size_t i = 0; i < stars.size(); ++i) {
        stars[i]->Shown(isOpen);
        stars[i]->src = StarPicture(isOpen && int32_t(i) < Data()->dataUser->starNum);
    }
    grey = !isOpen;
}

// ---- Chapters ----

void Campaign::OnCreate()
{
    UIViewController::OnCreate();
    txtCoolTime->text = "";
    DataPort::user->onValueChanged.Add(*this, &Campaign::onChangeUser);
    Repeat(0, 1, "UpdateTime");
}

void Campaign::OnStart() { ChallengeHub::Enter(*this); }

/// Lists the chapters. It selects the chapter of the stage in the screen's argument, or else the first one.
void Campaign::Open()
{
    rows_.clear();
    currObj = nullptr;
    const auto before = Data() ? Data()->baseData() : nullptr;
    for (const auto& row : DataPort::copyCampaign->ListBase("pass=1 and type=0")) {
        rows_.push_back(New<CampaignChapterCellVO>(CampaignChapterCellVO { false, row })); // not selected yet
        if (before && before->chapter == row->chapter)
            currObj = rows_.back();
    }
    if (!currObj && !rows_.empty())
        currObj = rows_.front();
    if (currObj)
        updateSelect(currObj);
}

/// Shows the normal and the hard stages of a chapter.
void Campaign::updateSelect(const Ptr<CampaignChapterCellVO>& chapter)
{
    currObj = chapter;
    for (const auto& each : rows_)
        each->isSelect = each == chapter;
    chapters->Rows(rows_);
    const auto hardStages = Stages(chapter->vo->chapter, 1);
    normal->Rows(Stages(chapter->vo->chapter, 0));
    hard->Rows(hardStages);
    hardObj->Shown(!hardStages.empty());
    onClickBack();
    updateInfo();
}

void Campaign::OnClickChapter(int32_t row)
{
    const auto chapter = rows_.at(size_t(row));
    if (DataPort::user->Lv() < chapter->vo->openLv)
        return TipPort::ViewSys(Language::DebugGet(78, { chapter->vo->openLv })); // "Opens at level {0}."
    if (chapter == currObj)
        return;
    WeakTip::onClickBtnNext(object, fmt::format("ClickCampaignChapter{}", chapter->vo->chapter)); // an event that tutorials may wait for
    updateSelect(chapter);
}

/// Updates the chapter's description, the number of tickets, and the button that sells tickets.
void Campaign::updateInfo()
{
    if (!currObj)
        return;
    constexpr int32_t plenty = 3; // with so many tickets, the player isn't offered more
    const auto rule = DataPort::copyLiLianNum->GetBaseByType(mode);
    const auto bought = DataPort::copyLiLianNum->GetUserByType(mode);
    const int32_t tickets = DataPort::user->data->ticket;
    txtInfo->text = currObj->vo->info;
    loadBG->src = fmt::format("campaign_BG_{}", currObj->vo->chapter);
    txtTicket->text = std::to_string(tickets);
    btnBuy->Shown(tickets < plenty && rule && rule->buynum > 0 && (bought ? bought->buynum : 0) < rule->buynum);
}

/// Updates the countdown to the daily new tickets, and requests them once when the time has come.
void Campaign::UpdateTime()
{
    if (isToApi)
        return;
    constexpr int32_t window = 5; // seconds after the reset in which the request is sent
    const int32_t resetAt = DataPort::BaseInit ? DataPort::BaseInit->cmpntime : 0; // seconds after midnight
    const DateTime now = Func::GetTime(Singleton::Instance()->curServerTime());
    const int32_t second = now.hour * 3600 + now.minute * 60 + now.second;
    txtCoolTime->text = Language::DebugGet(19079, { fmt::format("{:02}:{:02}", resetAt / 3600, resetAt / 60 % 60) }); // "New tickets at…"
    if (second <= resetAt || second > resetAt + window) // the server's clock may be a moment behind
        return;
    isToApi = true;
    Request("CopyActivityCombat.resetTicket").Quietly().Send(*this, &Campaign::updateInfo);
}

void Campaign::OnClickBuy()
{
    const auto bought = DataPort::copyLiLianNum->GetUserByType(mode);
    if (const auto rule = DataPort::copyLiLianNum->GetBaseByType(mode))
        DataPort::copyLiLianNum->tipBuy(mode, rule, {}, bought ? bought->buynum : 0);
}

// ---- The preparation of a stage ----

/// Opens the preparation of a stage's fight. If the stage is locked, a notice tells why.
void Campaign::OnClickStage(const List& list, int32_t row)
{
    const auto stage = list.Rows().at(size_t(row)).Record<CampaignPassCellVO>();
    const Base_copyactivity_campaign& base = *stage->dataBase;
    if (stage->IsOpen()) {
        WeakTip::onClickBtnNext(object, "CampaignReadyFight");
        stage_ = stage;
        return ShowStage();
    }
    if (DataPort::user->Lv() < base.openLv)
        return TipPort::ViewSys(Language::DebugGet(23)); // "Your level is too low."
    const auto before = DataPort::copyCampaign->BaseFirst(fmt::format("nextPass={}", base.id));
    if (before)
        TipPort::ViewSys(Language::DebugGet(before->type == 0 ? 7044 : 7045, { TitleOf(*before) })); // "Clear {0} first.", "Clear {0}…"
}

/// Shows the preparation of the chosen stage's fight instead of the list of stages.
void Campaign::ShowStage()
{
    const Base_copyactivity_campaign& row = *stage_->dataBase;
    grid->Shown(false);
    readyFight->Shown(true);
    btnFight->grey = false;
    txtCopyName->text = TitleOf(row) + HardMark(row);
    txtTicketNeed->text = std::to_string(row.need);
    txtAction->text = std::to_string(row.action);
    actionObj->Shown(row.action > 0);
    text_Fight_number->text = std::to_string(row.fightAdvice);
    missionTip->text = StarMissions(row.listStarMission(), stage_->dataUser->starMissionStatus);
    itemView->setData(row.awardShow, /*isShowNum=*/false);
    ShowFirstEnemy(row.eid, *txtNameEmy, *iconEmy, cellEmy);
    btnFight->Shown(DataPort::user->Lv() >= row.openLv);
}

void Campaign::onClickBack()
{
    stage_ = nullptr;
    readyFight->Shown(false);
    grid->Shown(true);
}

void Campaign::onClickFight()
{
    constexpr int32_t pause = 2; // seconds until the next click counts
    const int32_t now = Singleton::Instance()->curServerTime();
    if (!stage_ || !Port_copyCampaign::isCanFight(stage_->dataBase->id, /*isTip=*/true, /*isTipOpen=*/true) || now - currTime < pause)
        return;
    currTime = now;
    FightEntry::Open(
        FormationType::NORMAL, *this, [screen = Ref<Campaign>(*this)] { screen->GoFight(); },
        fmt::format("ticket:{}", stage_->dataBase->need));
}

/// Asks the server for the fight on the chosen stage, then starts it.
void Campaign::GoFight()
{
    if (!stage_)
        return;
    Request("CopyActivityCombat.start", { { "cid", stage_->dataBase->id }, { "type", 2 } }) // type 2 is the campaign
        .Send(*this, [cid = stage_->dataBase->id](Campaign&, const json::object& reply) {
            const json::value* ok = reply.if_contains("ok");
            const auto record = DataPort::copyCampaign->GetCopyBuyID(cid);
            if ((ok && *ok != json::value(1)) || !record)
                return;
            // "plv" contains the levels of the player's research, which make his heroes stronger.
            DataPort::fightProperty->Add("Role", FightStartTypeEnum::Common,
                New<FightCommonPropertyData>(FightCommonPropertyData { { { "plv", DataPort::user->data->plv } } }));
            record->BuffDic.clear();
            GameInfo::LoadBattleScene(record, FightEntry::Ticket(reply));
        });
}
