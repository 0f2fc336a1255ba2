#include "features/missions/model/missiondramaport.h"

#include "data/ports/loads.h"
#include "data/records/mission.h"

static const bool known = DataPort::missionDrama.Register() && Loads("user_mission_drama", DataPort::missionDrama, &Port_missionDrama::Load)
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
    queueNpc.Load(value);
    onValueChangedNpc();
}
