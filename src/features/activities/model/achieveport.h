#pragma once

#include "data/ports/port.h"
#include "data/base/recordlist.h"

struct User_achieve;

/// The achievements.
class AchievePort : public Port {
public:
    void Load(const json::value& value);

    Signal<> onValueChanged;
    RecordList<User_achieve> queue;
};
