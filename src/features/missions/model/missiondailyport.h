#pragma once

#include "data/ports/port.h"
#include "data/base/recordlist.h"

struct User_mission_box;
struct User_mission_daily;

/// The daily missions, and the boxes for a lively day.
class Port_missionDaily : public Port {
public:
    Port_missionDaily();

    void Load(const json::value& value);
    void LoadBox(const json::value& value);

    Signal<> onValueChanged, onValueChangedBox;
    RecordList<User_mission_daily> queue;
    RecordList<User_mission_box> queueBox; // by player
};
