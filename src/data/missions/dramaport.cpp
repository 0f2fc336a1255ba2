#include "data/missions/dramaport.h"

#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/missions/records.h"

static const bool registered = DataPort::missionDrama.Register()
    && Loads("user_mission_drama", DataPort::missionDrama, &Port_missionDrama::Load)
    && Loads("user_npc", DataPort::missionDrama, &Port_missionDrama::LoadNpc);

Port_missionDrama::Port_missionDrama()
    : queue(&User_mission_drama::mid)
    , queueNpc(&User_npc::nid)
{
}

void Port_missionDrama::Load(const json::value& value)
{
    queue.Load(value);
    onValueChanged();
}

void Port_missionDrama::LoadNpc(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) {
        queueNpc.Load(row);
        onValueChangedNpc();
    });
}

void Port_missionDrama::RemoveUserMissionDrama(int32_t mid)
{
    queue.Remove(mid);
    onValueChanged();
}

std::vector<Ptr<User_mission_drama>> Port_missionDrama::GetAllMissionBuyType() const
{
    return Where(queue, [](const User_mission_drama& mission) { return mission.isShow && mission.BaseMissionDrama(); });
}

bool Port_missionDrama::isHaveNew() const
{
    constexpr int32_t complete = 2;
    return AnyOf(queue, [](const User_mission_drama& mission) { return mission.isShow && mission.status == complete; });
}
