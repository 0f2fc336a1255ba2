#include "data/ports/dataport.h"
#include "data/ports/search.h"
#include "data/records/mission.h"
#include "data/tables/btnfunccelltype.h"
#include "data/tables/missions.h"
#include "features/missions/model/buybackport.h"
#include "features/missions/model/missiondailyport.h"
#include "features/missions/model/missiondramaport.h"
#include "features/missions/model/missionport.h"
#include "features/red-dots/model/redmessage.h"

// Where missions show a red dot.

using RedMessage::CheckKey;
using RedMessage::CheckNode;

namespace {

bool IsDailyWaiting() { return DataPort::missionDaily->isHaveNew() || DataPort::missionDaily->HasGetBox(); }

/// An achievement's award waits.
bool HasAchieved(const RedMessage::Node_Red&)
{
    return AnyOf(DataPort::mission->GetAllUserMission(2), [](const User_mission& mission) { return mission.status == 1; });
}

/// A mission of the story or a side mission can be handed in.
bool IsMissionDone()
{
    return AnyOf(DataPort::mission->GetAllUserMission(-1), [](const User_mission& mission) {
        return mission.isReceive && mission.status == 1 && mission.progress >= mission.BaseMission()->C_Num();
    });
}

const bool nodes = CheckNode("Node_MissionMain", { r任务, [](auto&) { return DataPort::missionDrama->isHaveNew(); } })
    && CheckNode("Node_MissionDaily", { r日常任务, [](auto&) { return IsDailyWaiting(); } })
    && CheckNode("Node_MissionAchieve", { c成就任务, HasAchieved });

/// What was missed shows once a day, until the player looks.
const bool keys = CheckKey("mission", { .isKept = false }, [] { return RedMessage::IsRedBelow("mission/"); })
    && CheckKey("mission/normal", {}, IsMissionDone) && CheckKey("mission/today", { r日常任务 }, IsDailyWaiting)
    && CheckKey(
        "mission/buyBack", {}, [] { return DataPort::redMessage->ReadToday("mission/buyBack") == 1 && DataPort::bugBack->HasBuyBack(); });

}
