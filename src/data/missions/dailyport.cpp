/*
 * Stores the daily missions and the state of the activity boxes, and tells whether an award waits.
 * Each row is stored before its signal goes out, so listeners already find it. Missions are found
 * by `mid` and boxes by player id, which lets box() pick the player's own record.
 */
#include "data/missions/dailyport.h"

#include "data/base/loads.h"
#include "data/base/search.h"
#include "data/missions/records.h"
#include "data/player/port.h"
#include "data/player/records.h"

static const bool registered = DataPort::missionDaily.Register()
    && Loads("user_mission_daily", DataPort::missionDaily, &Port_missionDaily::Load)
    && Loads("updateMissionDaily", DataPort::missionDaily, &Port_missionDaily::Load)
    && Loads("user_mission_box", DataPort::missionDaily, &Port_missionDaily::LoadBox);

Port_missionDaily::Port_missionDaily()
    : queue(&User_mission_daily::mid)
    , queueBox(&User_mission_box::uid)
{
}

void Port_missionDaily::Load(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) {
        queue.Load(row);
        onValueChanged();
    });
}

void Port_missionDaily::LoadBox(const json::value& value)
{
    ForEachRow(value, [this](const json::object& row) {
        queueBox.Load(row);
        onValueChangedBox();
    });
}

Ptr<User_mission_box> Port_missionDaily::box() const { return queueBox.Find(DataPort::user->Uid()); }

bool Port_missionDaily::isHaveNew() const
{
    return AnyOf(queue, [](const User_mission_daily& mission) { return mission.IsDone(); });
}

bool Port_missionDaily::HasGetBox() const
{
    const auto& boxes = ListBaseMissionLively.All();
    const auto opened = box();
    const auto& user = DataPort::user->data;
    // Entry i of `status` belongs to row i of the table, and the shorter list sets the end. With
    // states 1, 0, 0, limits 20, 40, 60 and 50 points, the second box makes the result true.
    // Before the boxes or the player are loaded, the loop doesn't run.
    for (size_t i = 0; opened && user && i < std::min(boxes.size(), opened->status.size()); ++i)
        if (opened->status[i] != "1" && user->lively >= boxes[i]->lively)
            return true;
    return false;
}

void Port_missionDaily::Destroy()
{
    onValueChanged.RemoveAll();
    ListBaseMissionLively.Clear();
}
