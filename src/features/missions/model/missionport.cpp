#include "features/missions/model/missionport.h"

#include "data/ports/loads.h"
#include "data/ports/search.h"
#include "data/ports/user.h"
#include "data/records/mission.h"
#include "data/records/user.h"

static const bool known = DataPort::mission.Register() && Loads("user_mission", DataPort::mission, &Port_mission::Load)
    && Loads("updateMission", DataPort::mission, &Port_mission::Load)
    && OnReplyKey("delectMissions", [](const json::value& mid, auto&) { DataPort::mission->RemoveUserMission(values::Int(mid)); });

Port_mission::Port_mission()
    : queue(&User_mission::mid)
{
}

void Port_mission::Load(const json::value& value)
{
    queue.Load(value);
    onValueChanged();
}

void Port_mission::RemoveUserMission(int32_t mid)
{
    queue.Remove(mid);
    onValueChanged();
}

std::vector<Ptr<User_mission>> Port_mission::GetAllMissionBuyType(int32_t type) const
{
    return Where(queue,
        [&](const User_mission& mission) { return mission.status <= 1 && mission.BaseMission() && mission.BaseMission()->isMain == type; });
}

Ptr<User_mission> Port_mission::GetCurrDoMission() const
{
    const auto& user = DataPort::user->data;
    const int32_t followed = user ? user->setmid : 0;
    const auto first = [&](int32_t type, int32_t lv) {
        return First(queue, [&](const User_mission& mission) {
            const auto row = mission.BaseMission();
            return row && row->isMain == type && row->lv <= lv;
        });
    };
    const auto chosen = followed != 0 ? first(followed, user->lv) : nullptr;
    return chosen ? chosen : first(1, INT32_MAX);
}
