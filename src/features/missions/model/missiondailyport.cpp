#include "features/missions/model/missiondailyport.h"

#include "data/ports/loads.h"
#include "data/records/mission.h"

static const bool known = DataPort::missionDaily.Register() && Loads("user_mission_daily", DataPort::missionDaily, &Port_missionDaily::Load)
    && Loads("updateMissionDaily", DataPort::missionDaily, &Port_missionDaily::Load)
    && Loads("user_mission_box", DataPort::missionDaily, &Port_missionDaily::LoadBox);

Port_missionDaily::Port_missionDaily()
    : queue(&User_mission_daily::mid)
    , queueBox(&User_mission_box::uid)
{
}

void Port_missionDaily::Load(const json::value& value)
{
    queue.Load(value);
    onValueChanged();
}

void Port_missionDaily::LoadBox(const json::value& value)
{
    queueBox.Load(value);
    onValueChangedBox();
}
