#include "features/missions/screens/missioncontroller.h"

#include "core/above/weaktip.h"
#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/dots/redmessage.h"
#include "data/missions/dailyport.h"
#include "data/missions/dramaport.h"
#include "data/missions/port.h"
#include "data/missions/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "data/unlocks/btnfunccelltype.h"
#include "data/unlocks/openfunc.h"
#include "features/missions/model/buybackport.h"
#include "features/missions/screens/claims.h"
#include "features/missions/screens/daymissioncell.h"
#include "features/missions/screens/missioncells.h"
#include "features/missions/screens/missionlist.h"
#include "net/request.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/tabcontroller.h"

DESCRIBE(MissionDramaController, SetContent)
DESCRIBE(MissionController, tabCont, mlc, missionDramaController, dayMissionObj, ContMis, ContOther, onChange, OnTab, initGetBack)
DESCRIBE(MissionDayBtn, imgTan, imgWen, onClickBtn)

namespace {

constexpr std::array<const char*, 5> pages { "mission", "missionDaily", "missionAchieve", "missionDrama", "MissionGetBack" };

}

void MissionController::OnBeforeShow()
{
    WeakTip::onClickBtnNext(object, "MainMission");
    const Any data = GetPinelineData();
    const auto request = data.Record<MissionOpenVO>();
    const std::string* name = data.Value<std::string>();
    const std::string key = request ? request->openType : name ? *name : "";
    mid_ = request ? request->mid : 0;
    if (key == "missionDaily")
        WeakTip::onClickBtnNext(object, "MissionDaily");
    if (key.empty())
        type_curr = hasMission();
    else if (key == "mission" || key == "missionDaily" || key == "missionAchieve")
        type_curr = key;
    tabCont->OnSwitchTab(int32_t(std::ranges::find(pages, type_curr) - pages.begin()));
}

void MissionController::OnAfterShow() { DataPort::redV2->UpdateAllNode("root/mission"); }

void MissionController::OnAfterHide() { DataPort::redMessage->UpdateMessageByName("mission"); }

std::string MissionController::hasMission()
{
    const auto story = DataPort::mission->GetAllMissionBuyType(Base_mission::Story);
    const bool canGoOn = !story.empty() && story[0]->BaseMission()->lv <= DataPort::user->Lv();
    const bool hasDaily = AnyOf(
        DataPort::missionDaily->GetAllUserMission(), [](const User_mission_daily& daily) { return daily.status <= 1; }); // 2: claimed
    return OpenFunc::IsOpen(BtnFuncCellType::r日常任务) && !canGoOn && hasDaily ? "missionDaily" : "mission";
}

void MissionController::initGetBack() { Request("Activity_shop.buy").Send(*this); }

void MissionController::OnTab(int32_t index) { onChange(pages.at(size_t(index))); }

void MissionController::onChange(const std::string& paging)
{
    type_curr = paging;
    const bool isBuyBack = paging == "MissionGetBack", isStories = paging == "missionDrama", isDaily = paging == "missionDaily";
    ContMis->Shown(!isBuyBack && !isStories);
    missionDramaController->Shown(isStories);
    ContOther->Shown(isBuyBack);
    dayMissionObj->Shown(isDaily);
    if (isStories)
        return missionDramaController->SetContent();
    if (isBuyBack)
        return DataPort::bugBack->isBuyBackBtnShow() ? void() : TipPort::ViewSys(M::Language::DebugGet(4010)); // "You haven't missed…"
    mlc->Open(isDaily                    ? MissionPaging::Daily
            : paging == "missionAchieve" ? MissionPaging::Achievements
                                         : MissionPaging::Story,
        std::exchange(mid_, 0));
    if (paging == "missionAchieve")
        WeakTip::onClickBtnNext(object, "MissionAchieveSwitch");
}

// ---- The town's side stories ----

void MissionDramaController::OnCreate()
{
    DataPort::missionDrama->onValueChanged.Add(*this, &MissionDramaController::SetContent);
    DataPort::mission->onValueChanged.Add(*this, &MissionDramaController::SetContent);
}

void MissionDramaController::SetContent()
{
    std::vector<Ptr<MissionDramaListData>> rows;
    if (const auto mission = DataPort::mission->GetCurrDoMission())
        rows.push_back(New<MissionDramaListData>(mission, nullptr));
    for (const auto& story : DataPort::missionDrama->GetAllMissionBuyType())
        rows.push_back(New<MissionDramaListData>(nullptr, story));
    Rows(rows);
}

void MissionDramaController::Filled(Cell& cell)
{
    cell.object->Find<MissionDramaCell>()->delegateOnSelected = [this](const MissionDramaListData& row) { OnSelectedBagTbCell(row); };
}

/// Claims a finished mission, or leads the player to the place where it can be done.
void MissionDramaController::OnSelectedBagTbCell(const MissionDramaListData& row)
{
    const auto& mission = row.userMission;
    if (!mission)
        return;
    if (mission->status == 0 || mission->progress < mission->BaseMission()->C_Num())
        missions::Go(mission);
    else if (guard_.Takes())
        missions::Claim(*this, "Mission.GetMissionAward", mission->mid, mission->BaseMission()->info);
}

// ---- The button for the daily missions ----

void MissionDayBtn::OnCreate()
{
    DataPort::missionDaily->onValueChanged.Add(*this, &MissionDayBtn::updataUI);
    DataPort::user->onValueChanged.Add(*this, &MissionDayBtn::updataUI);
}

void MissionDayBtn::updataUI()
{
    const bool isWaiting = DataPort::missionDaily->isHaveNew();
    imgTan->Shown(isWaiting);
    imgWen->Shown(!isWaiting);
}

void MissionDayBtn::onClickBtn() { MainController::OpenUI("Mission", { .data = std::string("missionDaily") }); }
