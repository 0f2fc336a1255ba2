#pragma once

#include "data/base/port.h"

struct User_activityTreasureLog;

/// The treasure that was found last.
class Port_ActivityTreasureLog : public Port {
public:
    void Load(const json::value& value);
    const std::vector<Ptr<User_activityTreasureLog>>& GetDataAll() const { return queue; }

    Signal<Ptr<User_activityTreasureLog>> onValueChanged;
    std::vector<Ptr<User_activityTreasureLog>> queue;
};
