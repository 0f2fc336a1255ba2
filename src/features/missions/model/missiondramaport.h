#pragma once

#include "data/ports/port.h"
#include "data/base/recordlist.h"

struct User_mission_drama;
struct User_npc;

/// The drama missions, and what the people of the town think of the player.
class Port_missionDrama : public Port {
public:
    Port_missionDrama();

    void Load(const json::value& value);
    void LoadNpc(const json::value& value);

    Signal<> onValueChanged, onValueChangedNpc;
    RecordList<User_mission_drama> queue;
    RecordList<User_npc> queueNpc;
};
