#pragma once

#include "data/base/recordlist.h"
#include "data/ports/port.h"

struct User_violation;

/// The notes about the player's violations of the rules.
class Port_violation : public Port {
public:
    void Load(const json::value& value);
    const std::vector<Ptr<User_violation>>& GetDataAll() const { return queue.All(); }

    Signal<> onValueChanged;
    RecordList<User_violation> queue;
};
