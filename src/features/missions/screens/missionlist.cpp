#include "features/missions/screens/missionlist.h"

#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/missions/dailyport.h"
#include "data/missions/port.h"
#include "data/missions/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "features/missions/screens/claims.h"
#include "features/missions/screens/missioncells.h"
#include "ui/common/missions/missionjumps.h"

#include <tuple>

DESCRIBE(MissionListController, reset)

namespace {

/// Returns the position of a state in the list's order: missions with an award to claim come first, finished ones last.
int32_t Turn(int32_t status) { return status == 1 ? 0 : status == 0 ? 1 : 2; }

/// Returns whether the row is a finished mission whose award can be claimed.
bool WaitsForClaim(const Any& row)
{
    if (const auto mission = row.Record<User_mission>())
        return mission->status != 0 && mission->progress >= mission->BaseMission()->C_Num();
    const auto daily = row.Record<User_mission_daily>();
    return daily->IsDone() && daily->progress >= daily->BaseMissionDaily()->num;
}

int32_t MidOf(const Any& row)
{
    const auto mission = row.Record<User_mission>();
    return mission ? mission->mid : row.Record<User_mission_daily>()->mid;
}

/// Returns whether the row is the story's mission, which always comes first.
bool IsStory(const Any& row)
{
    const auto mission = row.Record<User_mission>();
    return mission && mission->BaseMission()->isMain == Base_mission::Story;
}

}

void MissionListController::OnCreate()
{
    DataPort::user->onValueChanged.Add(*this, &MissionListController::OnChange);
    DataPort::mission->onValueChanged.Add(*this, &MissionListController::OnChange);
    DataPort::missionDaily->onValueChanged.Add(*this, &MissionListController::OnChange);
}

/// Updates the list in the next frame, since one reply may change many missions.
void MissionListController::OnChange()
{
    CancelLater("reset");
    Later(0, "reset");
}

void MissionListController::Open(MissionPaging paging, int32_t mid)
{
    curPaging = paging;
    reset();
    const auto found = std::ranges::find_if(Rows(), [mid](const Any& row) { return MidOf(row) == mid; });
    // On the page with the story's mission, the chosen one is in the second visible row, where reset() shows the next award to claim.
    const bool isSecond = found != Rows().begin() && IsStory(Rows().front());
    BeginAt(found == Rows().end() ? 0 : int32_t(found - Rows().begin()) - int32_t(isSecond));
}

void MissionListController::reset()
{
    std::vector<int32_t> before, now;
    std::ranges::transform(Rows(), std::back_inserter(before), MidOf);
    FillRows();
    std::ranges::transform(Rows(), std::back_inserter(now), MidOf);
    if (const auto waiting = std::ranges::find_if(Rows(), WaitsForClaim); now != before && waiting != Rows().end())
        // The first award to claim is in the second visible row, so that the player finds each one at the same place.
        BeginAt(std::max(0, int32_t(waiting - Rows().begin()) - 1));
}

/// Fills the list with the missions of the open page. Missions of the story come first.
void MissionListController::FillRows()
{
    if (curPaging == MissionPaging::Daily) {
        auto missions = GetMissionDaily();
        sortMissionDailyFunc(missions);
        return Rows(missions);
    }
    // 2 stands for achievements, and -1 for the story and side missions.
    auto missions = GetMissions(curPaging == MissionPaging::Achievements ? 2 : -1);
    sortMissionFunc(missions);
    std::ranges::stable_partition(missions, [](const auto& mission) { return mission->BaseMission()->isMain == Base_mission::Story; });
    Rows(missions);
}

std::vector<Ptr<User_mission>> MissionListController::GetMissions(int32_t type) { return DataPort::mission->GetAllUserMission(type); }

/// Returns the daily missions that the player's level has unlocked.
std::vector<Ptr<User_mission_daily>> MissionListController::GetMissionDaily()
{
    return Where(DataPort::missionDaily->GetAllUserMission(), [lv = DataPort::user->Lv()](const User_mission_daily& mission) {
        const auto row = mission.BaseMissionDaily();
        return row && row->lv <= lv && row->isShow == 1;
    });
}

void MissionListController::sortMissionFunc(std::vector<Ptr<User_mission>>& missions)
{
    const auto place = [lv = DataPort::user->Lv()](const Ptr<User_mission>& mission) {
        const auto row = mission->BaseMission();
        const bool isFinished = mission->IsDone();
        return std::tuple(lv < row->lv, !isFinished, isFinished && mission->progress < row->C_Num(), row->id);
    };
    std::ranges::stable_sort(missions, {}, place);
}

void MissionListController::sortMissionDailyFunc(std::vector<Ptr<User_mission_daily>>& missions)
{
    std::ranges::stable_sort(
        missions, {}, [](const auto& mission) { return std::pair(Turn(mission->status), mission->BaseMissionDaily()->sort); });
}

void MissionListController::Filled(Cell& cell)
{
    cell.object->Find<MissionCellViewPresenter>()->delegateOnSelected
        = [this](const MissionCellViewPresenter& selected) { OnSelectedBagTbCell(selected); };
}

/// Claims a finished mission, or leads the player to the place where it can be done.
void MissionListController::OnSelectedBagTbCell(const MissionCellViewPresenter& cell)
{
    if (const auto& mission = cell.UserMission()) {
        const auto row = mission->BaseMission();
        if (mission->status != 0 && mission->progress >= row->C_Num()) {
            if (guard_.Takes())
                missions::Claim(*this, "Mission.GetMissionAward", mission->mid, row->info);
            return;
        }
        missions::Go(mission);
    } else if (const auto& daily = cell.UserMissionDaily()) {
        const auto row = daily->BaseMissionDaily();
        if (daily->status == 0 || daily->progress < row->num)
            MissionJumps::jumpToStr(row->jump, "");
        else if (guard_.Takes())
            missions::Claim(*this, "Mission.GetMissionDailyAward", daily->mid, row->info);
    }
}
