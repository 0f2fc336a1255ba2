#include "data/base/dataport.h"
#include "data/dots/redmessage.h"
#include "data/missions/dailyport.h"
#include "data/missions/dramaport.h"
#include "data/missions/port.h"
#include "data/missions/records.h"
#include "data/missions/rows.h"
#include "data/unlocks/btnfunccelltype.h"
#include "features/missions/model/buybackport.h"

// The conditions under which missions have a red dot.

using namespace RedMessage;

namespace {

/// Returns whether the player can claim the award of a daily mission or open a box for activity points.
bool IsDayNews()
{
    constexpr int32_t done = 1;
    const auto& missions = DataPort::missionDaily->GetAllUserMission();
    return std::ranges::any_of(missions, [](const auto& mission) { return mission->status == done; })
        || DataPort::missionDaily->HasGetBox();
}

bool IsAchieved()
{
    constexpr int32_t achievements = 2, done = 1;
    return std::ranges::any_of(
        DataPort::mission->GetAllUserMission(achievements), [](const auto& mission) { return mission->status == done; });
}

const bool nodes = CheckNode("Node_MissionMain", { r任务, [](auto&) { return DataPort::missionDrama->isHaveNew(); } })
    && CheckNode("Node_MissionDaily", { r日常任务, [](auto&) { return IsDayNews(); } })
    && CheckNode("Node_MissionAchieve", { c成就任务, [](auto&) { return IsAchieved(); } });

/// Returns whether the player can hand in a mission of the story or a side mission.
bool IsStoryNews()
{
    constexpr int32_t allButAchievements = -1, done = 1;
    return std::ranges::any_of(DataPort::mission->GetAllUserMission(allButAchievements), [](const auto& mission) {
        const auto row = mission->BaseMission();
        return row && mission->isReceive && mission->status == done && mission->progress >= row->C_Num();
    });
}

/// Returns whether the player can buy missed awards. This red dot appears only once a day.
bool IsMissedNews() { return DataPort::redMessage->ReadToday("mission/buyBack") == 1 && DataPort::bugBack->HasBuyBack(); }

const bool keys = CheckKey("mission", { .isKept = false }, [] { return IsRedBelow("mission/"); })
    && CheckKey("mission/normal", {}, IsStoryNews) && CheckKey("mission/today", { r日常任务 }, IsDayNews)
    && CheckKey("mission/buyBack", {}, IsMissedNews);

}
