#pragma once

#include "data/ports/port.h"
#include "data/records/recordlist.h"

struct User_teamboss;

/// The fights against bosses in teams.
class TeamBossPort : public Port {
public:
    void Load(const json::value& value);

    Signal<> onValueChanged;
    RecordList<User_teamboss> queue;
};
