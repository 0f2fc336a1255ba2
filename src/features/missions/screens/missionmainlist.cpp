#include "features/missions/screens/missionmainlist.h"

#include "core/above/teach.h"
#include "core/above/weaktip.h"
#include "data/base/dataport.h"
#include "data/dungeons/port.h"
#include "data/dungeons/rows.h"
#include "data/missions/dailyport.h"
#include "data/missions/dramaport.h"
#include "data/missions/missionopenvo.h"
#include "data/missions/port.h"
#include "data/missions/records.h"
#include "data/missions/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "data/tutorials/teachstepmanage.h"
#include "data/unlocks/btnfunccelltype.h"
#include "data/unlocks/openfunc.h"
#include "features/missions/screens/claims.h"
#include "features/missions/screens/missioncells.h"
#include "game/func.h"
#include "game/singleton.h"
#include "game/uiviewname.h"
#include "platform/ui/templates.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/world.h"
#include "town/scene/localrolecreater.h"
#include "ui/common/missions/missionjumps.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/beside.h"
#include "ui/common/widgets/countdown.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

#include <utility>

DESCRIBE(MissionMainListCell, txtName, txtInfo, tan, wen, objTipMain, award, txtTime, UpDataUI, OnClickMission, OnOver, OnOut)
DESCRIBE(MissionMainListController, UpdateList)

using M::Language;
using Type = MissionMainListData::Type;

namespace {

enum Text : int32_t {
    Progress = 4002,
    OpensAt = 78,
    LevelNeeded = 4032,
    Current = 4033,
    Side = 4034,
    Achievement = 4035,
    Daily = 4036,
    StageOpensAt = 4037
};
constexpr auto complete = "#81FF64FF", current = "#6ED3FFFF", inProgress = "#E7CA96FF";

std::string Coloured(std::string_view colour, std::string_view text) { return fmt::format("<color={}>{}</color>", colour, text); }

/// Returns the title of a mission. The whole title of a finished mission is coloured; otherwise only the type of the mission is.
std::string Title(int32_t text, const char* colour, const std::string& name, bool isComplete)
{
    return isComplete ? Coloured(complete, Language::DebugGet(text, { name }))
                      : fmt::format("<color={}>{}", colour, Language::DebugGet(text, { "</color>" + name }));
}

/// Returns the level that the player needs for the mission's stage, or 0.
int32_t StageLevel(const Base_mission& row)
{
    const json::value* cid = row.c_id == Base_mission::ClearStage ? row.idictProperty().if_contains("cid") : nullptr;
    const auto stage = cid ? DataPort::copy->GetBaseByID(values::ParsedInt(*cid)) : nullptr;
    return stage ? stage->openLv : 0;
}

/// Returns the progress as a text such as "3/5", or an empty text if the goal is 1.
std::string ProgressOf(int32_t progress, int32_t goal)
{
    return goal > 1 ? fmt::format("{}{}/{}", Language::DebugGet(Progress), progress, goal) : "";
}

void OpenMissions(const char* page, int32_t mid) { MainController::OpenUI("Mission", { .data = New<MissionOpenVO>(page, mid) }); }

/// Returns the sorting key of a row. Missions with an award to claim come first, and within both groups side missions, then others, then
/// achievements.
auto Turn(const Ptr<MissionMainListData>& row)
{
    const int32_t kind = row->type == Type::Side ? 0 : row->type == Type::Achievement ? 2 : 1;
    return std::tuple(row->status() != 1, kind, row->mid());
}

}

int32_t MissionMainListData::status() const
{
    return userMission ? userMission->status : userMissionDaily ? userMissionDaily->status : userMissionDrama->IsDone() ? 1 : 0;
}

int32_t MissionMainListData::mid() const
{
    return userMission ? userMission->mid : userMissionDaily ? userMissionDaily->mid : userMissionDrama->mid;
}

// ---- The list of missions ----

void MissionMainListController::OnCreate()
{
    DataPort::mission->onValueChanged.Add(*this, &MissionMainListController::OnChange);
    DataPort::missionDaily->onValueChanged.Add(*this, &MissionMainListController::OnChange);
    DataPort::missionDrama->onValueChanged.Add(*this, &MissionMainListController::OnChange);
    DataPort::user->onValueChanged.Add(*this, &MissionMainListController::OnChange);
    UpdateList();
}

/// Returns whether the player can scroll the list. That isn't possible during the tutorial, which points at the first row.
bool MissionMainListController::TakesDrag(glm::vec2 way) const { return !TeachStepManage::IsTeach() && List::TakesDrag(way); }

/// Draws the scroll bar, while the player scrolls and for a moment after.
void MissionMainListController::PaintOver(theme::Painter& painter)
{
    constexpr double shown = 0.8; // seconds after the last movement
    const double now = world.clock.RealNow();
    const bool isLonger = std::exchange(longest_, Longest()) != Longest(); // new rows move the list, too
    if (std::exchange(offset_, Offset()) != Offset() && !isLonger)
        movedAt_ = now;
    if (now - movedAt_ < shown)
        List::PaintOver(painter);
}

/// Updates the list in the next frame, since one reply may change many missions.
void MissionMainListController::OnChange()
{
    CancelLater("UpdateList");
    Later(0, "UpdateList");
}

void MissionMainListController::UpdateList()
{
    if (!DataPort::user->data)
        return;
    const int32_t lv = DataPort::user->Lv();
    std::vector<Ptr<MissionMainListData>> rows;
    for (const auto& mission : DataPort::mission->GetAllMissionBuyType(Base_mission::Side))
        if (mission->BaseMission()->lv <= lv)
            rows.push_back(New<MissionMainListData>(Type::Side, mission));
    if (OpenFunc::IsOpen(BtnFuncCellType::r日常任务))
        for (const auto& daily : DataPort::missionDaily->GetAllUserMission()) // `status` 2 means that its award is claimed
            if (const auto row = daily->BaseMissionDaily(); row && row->isShow == 1 && daily->status <= 1 && row->lv <= lv)
                rows.push_back(New<MissionMainListData>(Type::Daily, nullptr, daily));
    for (const auto& story : DataPort::missionDrama->GetUserMissionDramaList())
        rows.push_back(New<MissionMainListData>(Type::Drama, nullptr, nullptr, story));
    if (OpenFunc::IsOpen(BtnFuncCellType::c成就任务))
        for (const auto& mission : DataPort::mission->GetAllMissionBuyType(Base_mission::Achievement))
            rows.push_back(New<MissionMainListData>(Type::Achievement, mission));
    std::ranges::stable_sort(rows, {}, Turn);
    if (const auto mission = DataPort::mission->GetCurrDoMission(); mission && mission->status != 2)
        rows.insert(rows.begin(), New<MissionMainListData>(Type::Current, mission));
    // Three rows are visible; further ones can be scrolled to.
    constexpr std::array<float, 4> heights { 1, 75, 140, 207 };
    h = layout::Size(heights[std::min<size_t>(rows.size(), 3)]);
    Rows(rows);
}

void MissionMainListController::Filled(Cell& cell)
{
    const Ref<MissionMainListCell> row = cell.object->Find<MissionMainListCell>();
    row->onClickMission = [this](const MissionMainListData& clicked) { OnClickMission(clicked); };
    row->onTip = [this, beside = Ref<Widget>(cell)](const std::string& text) { SetTip(!text.empty(), text, beside); };
}

void MissionMainListController::SetTip(bool isShown, const std::string& text, const Ref<Widget>& row)
{
    if (tip_)
        tip_->object->Destroy();
    if (!isShown)
        return;
    tip_ = templates.Make<Label>("MissionTip", *Parent()->Parent());
    tip_->text = text;
    PutBeside(*tip_, row, /*isToTheRight=*/true);
}

/// Handles a click on a mission: continues a side story, opens the mission screen, or leads the player to the mission.
void MissionMainListController::OnClickMission(const MissionMainListData& row)
{
    if (row.userMissionDrama)
        return MissionJumps::ToDramaMission(row.userMissionDrama);
    if (!row.userMission)
        return;
    const int32_t line = row.userMission->BaseMission()->isMain; // The player may follow a mission that isn't part of the story.
    const bool hasScreen = OpenFunc::IsOpen(UIViewName::MISSION); // The mission screen is unlocked later than the first missions.
    if ((line == 0 || line == 2) && hasScreen) // a side mission or an achievement
        return OpenMissions(line == 0 ? "mission" : "missionAchieve", row.mid());
    Act(row.userMission);
}

/// Claims a finished mission, or leads the player to the place where it can be done.
void MissionMainListController::Act(const Ptr<User_mission>& mission)
{
    const Base_mission& row = *mission->BaseMission();
    if (DataPort::user->Lv() < row.lv)
        return TipPort::ViewSys(Language::DebugGet(LevelNeeded, { int64_t(row.lv) }));
    if (mission->status == 0 || mission->progress < row.C_Num())
        return missions::Go(mission);
    if (guard_.Takes())
        missions::Claim(*this, "Mission.GetMissionAward", mission->mid, row.info);
}

// ---- One mission ----

void MissionMainListCell::Show(const Any& given)
{
    data = given.Record<MissionMainListData>();
    UpDataUI();
}

void MissionMainListCell::UpDataUI()
{
    if (!data)
        return;
    noOpenInfo.clear();
    tip_.clear();
    grey = false;
    txtTime->Shown(false);
    award->Shown(false);
    objTipMain->Shown(data->type == Type::Current);
    switch (data->type) {
    case Type::Current: return ShowMission(Current, current);
    case Type::Side: return ShowMission(Side, inProgress);
    case Type::Achievement: return ShowMission(Achievement, inProgress);
    case Type::Daily: return ShowDaily();
    case Type::Drama: return ShowStory();
    }
}

/// Shows a mission of the story, a side mission or an achievement. `title` is the text with the type of mission.
void MissionMainListCell::ShowMission(int32_t title, const char* colour)
{
    const User_mission& mission = *data->userMission;
    const Base_mission& row = *mission.BaseMission();
    const int32_t lv = DataPort::user->Lv(), stageLv = StageLevel(row);
    const bool isComplete = GetStatus(mission.isReceive, mission.status != 0 && row.c_id != Base_mission::Talk, row.lv);
    txtName->text = Title(title, colour, row.name, isComplete);
    tip_ = ProgressOf(mission.progress, isComplete || mission.Partner() ? 0 : row.C_Num());
    constexpr size_t afterExperienceAndGold = 2; // The tables list experience and gold first, and then the most valuable award.
    const std::vector<std::string> awards = Func::GetAwardSubEquipList(row.award);
    award->Shown(isComplete && !awards.empty());
    if (award->Shown())
        award->init(awards[std::min(afterExperienceAndGold, awards.size() - 1)]);
    if (lv < row.lv)
        noOpenInfo = Language::DebugGet(OpensAt, { int64_t(row.lv) });
    else if (lv < stageLv)
        noOpenInfo = Language::DebugGet(StageOpensAt, { int64_t(stageLv) });
    txtInfo->text = !noOpenInfo.empty() ? noOpenInfo : isComplete ? Coloured(complete, mission.Info()) : mission.Info();
}

void MissionMainListCell::ShowDaily()
{
    constexpr size_t longest = 6;
    const User_mission_daily& daily = *data->userMissionDaily;
    const Base_mission_daily& row = *daily.BaseMissionDaily();
    const bool isComplete = GetStatus(daily.progress >= row.num, daily.status != 0, row.lv);
    const bool isLong = values::Utf16Length(row.name) > longest;
    const std::string name = isLong ? std::string(values::Utf16Prefix(row.name, longest)) + "..." : row.name;
    tip_ = ProgressOf(daily.progress, isComplete ? 0 : row.num);
    txtName->text = Title(Daily, inProgress, name, isComplete);
    txtInfo->text = isComplete ? Coloured(complete, row.info) : row.info;
}

/// Returns whether the player must still wait until the story is offered, which is at the time `ET`.
static bool Waits(const User_mission_drama& story) { return story.ET > Singleton::Instance()->curServerTime(); }

/// Shows a side story or, while the player must wait for the next one, the time that is left.
void MissionMainListCell::ShowStory()
{
    const User_mission_drama& story = *data->userMissionDrama;
    const bool waits = Waits(story);
    GetStatus(/*isTaken=*/story.status != 0, /*isDone=*/story.status == 2, /*lv=*/0);
    txtName->text = waits ? "" : Language::DebugGet(Side, { story.BaseMissionDrama()->name });
    txtInfo->text = waits ? "" : story.BaseMissionDrama()->info;
    grey = waits;
    txtTime->Shown(waits);
    const auto timer = txtTime->object->Find<Countdown>();
    timer->pattern = Language::DebugGet(4038); // "Another story in {0}"
    waits ? timer->Until(story.ET) : timer->Stop();
}

bool MissionMainListCell::GetStatus(bool isTaken, bool isDone, int32_t lv)
{
    const bool isComplete = isTaken && isDone;
    tan->Shown(!isComplete);
    wen->Shown(isComplete);
    tan->grey = !isTaken && DataPort::user->Lv() < lv;
    return isComplete;
}

/// Shows the mission's progress while the pointer is over the row.
void MissionMainListCell::OnOver()
{
    if (onTip && !tip_.empty())
        onTip(tip_);
}

void MissionMainListCell::OnOut()
{
    if (onTip)
        onTip("");
}

/// Leads the player to the mission, or tells from which level on it is open.
void MissionMainListCell::OnClickMission()
{
    if (data->userMissionDrama && Waits(*data->userMissionDrama))
        return;
    if (!noOpenInfo.empty()) {
        TipPort::ViewSys(noOpenInfo);
        // The player needs a higher level, and the daily missions bring experience.
        if (data->type == Type::Current && OpenFunc::IsOpen(BtnFuncCellType::r日常任务))
            OpenMissions("missionDaily", /*mid=*/0);
        return;
    }
    Teach::StepNext("MissionGoTo");
    WeakTip::onClickBtnNext(object, "MissionGoTo");
    if (data->userMission)
        ClickMission();
    else if (data->userMissionDaily)
        OpenMissions("missionDaily", data->mid());
    else if (onClickMission)
        onClickMission(*data);
}

/// Continues the guide that belongs to the mission, if there is one. Otherwise reports the finished mission, or passes it to
/// `onClickMission`.
void MissionMainListCell::ClickMission()
{
    const auto& mission = data->userMission;
    if (mission->status == 0 && mission->isReceive && WeakTip::hasVOToMissionStep(mission)) {
        Quorl2::Walk::LocalRoleCreater::stopUserRole();
        return WeakTip::onClickBtnNext(nullptr, "Main");
    }
    const Base_mission& row = *mission->BaseMission();
    if (mission->IsDone() && row.npcEnd != 0 && (data->type != Type::Current || row.isMain == Base_mission::Story))
        missions::HandIn(mission);
    else if (onClickMission)
        onClickMission(*data);
}
