#pragma once

#include "data/base/port.h"
#include "data/base/recordlist.h"

struct User_violation;

/// Records of how often the player has violated the rules.
class Port_violation : public Port {
public:
    void Load(const json::value& value);
    const std::vector<Ptr<User_violation>>& GetDataAll() const { return queue.All(); }

    Signal<> onValueChanged;
    RecordList<User_violation> queue;
};
