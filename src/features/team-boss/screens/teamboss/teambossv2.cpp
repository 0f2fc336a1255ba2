#include "features/team-boss/screens/teamboss/teambossv2.h"

#include "core/above/teach.h"
#include "core/above/weaktip.h"
#include "core/log.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dungeons/challengerows.h"
#include "data/dungeons/fightsleftport.h"
#include "data/dungeons/rows.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/team-boss/autojoinpk.h"
#include "data/team-boss/records.h"
#include "data/team-boss/teambossport.h"
#include "data/texts/language.h"
#include "data/tutorials/teachstepmanage.h"
#include "features/team-boss/screens/teamboss/teambossroomview.h"
#include "game/singleton.h"
#include "net/request.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/mainscreen/challengehub.h"

DESCRIBE(TeamBossSelectCell, inRoomList, rawImgLoadBG, txtTitle, txtOpen, txtFigth, txtNum, selectObj, lockObj, itemList)
DESCRIBE(TeamBossSelectView, list, txtNum, txtInfo, btnBuy, careerImg, OnPick, OnClickBuy, onClickCareer)
DESCRIBE(TeamBossV2, viewSelect, viewRoom, onClickIn, OnClickHelp, OnBackKey, UpdatteTime)

using M::Language;

namespace {

constexpr auto mode = "TeamBoss";

bool IsOpen(const Base_teamboss& boss) { return boss.openlv > 0 && DataPort::user->Lv() >= boss.openlv; }

}

// ---- One difficulty ----

void TeamBossSelectCell::UpdateUI()
{
    const Base_teamboss& boss = *Data()->vo;
    const bool isOpen = IsOpen(boss), isComing = boss.openlv < 1;
    selectObj->Shown(Data()->isSelect && !inRoomList);
    rawImgLoadBG->src = "icon/pvp/TBoss_Select_" + boss.urlPic;
    rawImgLoadBG->grey = !isOpen;
    txtTitle->text = fmt::format("{}", boss.name);
    txtNum->text = isOpen && !inRoomList ? TeamBosses::FightsLeft(boss, boss.num) : "";
    // "Recommended power {0}"
    txtFigth->text = isOpen ? Language::DebugGet(14025, { fmt::format("<color=white>{}</color>", boss.fightAdvice) }) : "";
    txtOpen->text = isOpen ? TeamBosses::DifficultyName(boss.type)
        : isComing         ? Language::DebugGet(14024) // "Coming soon"
                           : Language::DebugGet(78, { boss.openlv }); // "Opens at level {0}."
    lockObj->Shown(!isOpen);
    itemList->Shown(!isComing);
    itemList->setData(boss.awardShow, /*isShowNum=*/false);
}

// ---- The choice of a difficulty ----

void TeamBossSelectView::OnCreate()
{
    DataPort::user->onValueChanged.Add(*this, &TeamBossSelectView::updateOther);
    DataPort::teamboss->onValueChanged.Add(*this, &TeamBossSelectView::updateOther);
}

void TeamBossSelectView::updataUI()
{
    const int32_t shown = DataPort::teambossShow ? DataPort::teambossShow->bossid : 0;
    const int32_t type = currObj ? currObj->vo->type : -1;
    dataList.clear();
    for (const auto& row : DBH().SelectDB<Base_teamboss>("base_teamboss", "bossid=?", "", { shown }))
        dataList.push_back(New<TeamBossSelectCellVO>(row));
    if (dataList.empty())
        return;
    const auto same = OfType(type);
    updateSelect(same ? same : dataList.front());
}

Ptr<TeamBossSelectCellVO> TeamBossSelectView::OfType(int32_t type) const
{
    const auto found = std::ranges::find_if(dataList, [type](const auto& choice) { return choice->vo->type == type; });
    return found == dataList.end() ? nullptr : *found;
}

void TeamBossSelectView::updateSelect(const Ptr<TeamBossSelectCellVO>& choice)
{
    for (const auto& each : dataList) {
        each->isSelect = each->vo->id == choice->vo->id;
        if (each->isSelect)
            currObj = each;
    }
    const auto careers = values::Split(currObj->vo->holdDown);
    for (size_t i = 0; i < careerImg.size(); ++i) {
        const auto career = i < careers.size() ? Base_career::getBaseBuyID(values::ParseInt(careers[i])) : nullptr;
        careerImg[i]->Shown(bool(career));
        if (career)
            careerImg[i]->src = "ui/" + career->weapon;
    }
    txtInfo->text = currObj->vo->info;
    updateOther();
}

/// Updates how many fights are left, and the button that sells more.
void TeamBossSelectView::updateOther()
{
    const auto rule = DataPort::copyLiLianNum->GetBaseByType(mode);
    list->Rows(dataList);
    if (!currObj || !rule)
        return;
    txtNum->text = TeamBosses::FightsLeft(*currObj->vo, rule->num);
    using Buy = TeamBossPort::Buy;
    const Buy status = DataPort::teamboss->GetBuyStatus(/*isTip=*/false, currObj->vo->id);
    btnBuy->Shown(status == Buy::Possible || status == Buy::NotForThisVip);
}

void TeamBossSelectView::OnPick(int32_t row)
{
    const Ptr<TeamBossSelectCellVO> choice = dataList.at(size_t(row)); // A copy, since updateSelect fills the list again.
    if (choice->vo->openlv < 1)
        return TipPort::ViewSys(Language::DebugGet(14024)); // "Coming soon"
    if (DataPort::user->Lv() < choice->vo->openlv)
        // The player may look at a closed difficulty, but not fight there.
        TipPort::ViewSys(Language::DebugGet(78, { choice->vo->openlv })); // "Opens at level {0}."
    if (choice->isSelect)
        return;
    WeakTip::onClickBtnNext(object, "TeamBossType");
    updateSelect(choice);
    Teach::StepNext("TeamBossType");
}

void TeamBossSelectView::OnClickBuy()
{
    if (currObj)
        DataPort::teamboss->OnClickBuyTimes(currObj->vo->id, {});
}

void TeamBossSelectView::onClickCareer()
{
    std::vector<std::string> names;
    for (const std::string& id : values::Split(currObj ? currObj->vo->holdDown : ""))
        if (const auto career = Base_career::getBaseBuyID(values::ParseInt(id)))
            names.push_back(career->name);
    if (!names.empty())
        TipPort::ViewSys(Language::DebugGet(14002, { values::Join(names, " / ") })); // "It fears: {0}"
}

bool TeamBossSelectView::MayEnter()
{
    if (!currObj)
        return false;
    if (!IsOpen(*currObj->vo)) {
        TipPort::ViewSys(Language::DebugGet(14023, { currObj->vo->openlv })); // "This difficulty opens at level {0}."
        return false;
    }
    using Buy = TeamBossPort::Buy;
    const Buy status = DataPort::teamboss->GetBuyStatus(/*isTip=*/true, currObj->vo->id);
    if (status == Buy::Possible || status == Buy::NotForThisVip)
        OnClickBuy();
    return status == Buy::NotNeeded;
}

// ---- The screen ----

void TeamBossV2::OnCreate()
{
    UIViewController::OnCreate();
    autoJoinPk::invited().Add(*this, &TeamBossV2::AutoJoinRoom);
}

void TeamBossV2::OnStart()
{
    ChallengeHub::Enter(*this);
    OutRoom();
    Repeat(0, 1, "UpdatteTime");
    const Any given = GetPinelineData();
    if (const int32_t* type = given.Value<int32_t>()) {
        spdlog::debug("自动加入"); // "joining automatically"
        AutoJoinRoom(autoJoinPk::TagetRoomName, *type);
    }
}

void TeamBossV2::EnterRoom(Ptr<TeamBossSelectCellVO> vo)
{
    viewRoom->setData(std::move(vo));
    viewRoom->object->Active(true);
    viewSelect->object->Active(false);
}

void TeamBossV2::OutRoom()
{
    viewSelect->object->Active(true);
    if (viewRoom->object->Active())
        viewRoom->Closs(/*staysConnected=*/false);
    viewRoom->object->Active(false);
}

void TeamBossV2::AutoJoinRoom(const std::string& tagerRoomName, int32_t type)
{
    if (viewRoom->IsInside())
        return TipPort::ViewSys(Language::DebugGet(14032)); // "Leave your room first."
    viewSelect->updataUI();
    const auto choice = viewSelect->OfType(type);
    if (!choice)
        return;
    viewSelect->updateSelect(choice);
    if (viewRoom->object->Active() && world.Get<Rooms>().IsInLobby())
        return viewRoom->AutoJoinRoom(tagerRoomName, choice);
    viewRoom->object->Active(false);
    viewRoom->AutoJoin(true);
    EnterRoom(choice);
}

void TeamBossV2::onClickIn()
{
    if (!viewSelect->MayEnter())
        return;
    EnterRoom(viewSelect->CurrObjVO());
    if (TeachStepManage::IsTeach())
        viewRoom->ShowLesson();
    WeakTip::onClickBtnNext(object, "InTeamBossBtn");
    Teach::StepNext("InTeamBossBtn");
}

void TeamBossV2::OnClickHelp() { TipPort::ViewExplain(43); } // 43 is the explanation of team bosses

/// Leaves the room first; pressed again, it leads back to the choice of a difficulty.
void TeamBossV2::OnBackKey()
{
    if (viewRoom->doBattleStart)
        return;
    if (viewRoom->object->Active() && viewRoom->HasLesson())
        return viewRoom->CloseLesson();
    if (viewRoom->object->Active() && viewRoom->IsInside())
        viewRoom->ClossRoomInfoView();
    else if (viewRoom->object->Active())
        OutRoom();
    else
        UIViewController::OnBackKey();
}

/// Shows how long the current boss can still be fought. When that time is over, asks the server for the next one.
void TeamBossV2::UpdatteTime()
{
    constexpr int32_t day = 86'400;
    ShowBoss();
    if (toApiTime >= 1) {
        --toApiTime;
        return;
    }
    if (!DataPort::teambossShow || Singleton::Instance()->curServerTime() - DataPort::teambossShow->et > day)
        ToRefReshAPI();
}

/// Asks the server which boss is there now.
void TeamBossV2::ToRefReshAPI()
{
    constexpr int32_t pause = 50;
    toApiTime = pause;
    Request("TeamBoss.GetShowTime").Quietly().Send(*this, [](TeamBossV2& screen) { screen.ShowBoss(); });
}

/// Shows the current boss if another one is still on the screen. A player in a room stays with the old one until leaving it.
void TeamBossV2::ShowBoss()
{
    const Ptr<TeamBossSelectCellVO> shown = viewSelect->CurrObjVO();
    if (viewRoom->IsInside() || !DataPort::teambossShow || (shown && shown->vo->bossid == DataPort::teambossShow->bossid))
        return;
    viewSelect->updataUI();
    if (viewRoom->object->Active())
        viewRoom->setData(viewSelect->CurrObjVO());
}
