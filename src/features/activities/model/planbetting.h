#pragma once

#include "data/ports/port.h"
#include "data/base/recordlist.h"

struct User_planBetting;

/// The betting wheels of running plans.
class Port_PlanBetting : public Port {
public:
    void Load(const json::value& value);

    Signal<> onValueChanged;
    RecordList<User_planBetting> queue;
};
