#pragma once

#include "data/ports/port.h"
#include "data/base/recordlist.h"

struct User_Raids;

/// How many sweeps are left.
class RaidsPort : public Port {
public:
    void Load(const json::value& value);

    Signal<> onValueChanged;
    Ptr<User_Raids> userRaids;
};
