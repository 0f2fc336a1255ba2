#pragma once

#include "data/ports/port.h"
#include "data/base/recordlist.h"

struct User_Raids;

/// The feathers for sweeping that come back by themselves.
class RaidsPort : public Port {
public:
    void Load(const json::value& value);
    /// Asks the server for new sweeps once they are due, at most once a minute. The port does so itself when the time has
    /// run out.
    void RecoveryFinish();

    Signal<> onValueChanged;
    Ptr<User_Raids> userRaids;
    int32_t recoveryAt = 0; // when the next one comes, on the server's clock; 0 if there are enough

private:
    int32_t currTime = 0; // of the last request, on the server's clock
};
