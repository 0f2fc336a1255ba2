#pragma once

#include "data/ports/port.h"
#include "data/base/recordlist.h"

struct User_Raids;

/// How many sweeps are left.
class RaidsPort : public Port {
public:
    void Load(const json::value& value);
    /// Asks the server for new sweeps once they are due, at most once a minute. The port does so itself when the time has
    /// run out.
    void RecoveryFinish();

    Signal<> onValueChanged;
    Ptr<User_Raids> userRaids;

private:
    int32_t currTime = 0; // of the last request, on the server's clock
};
