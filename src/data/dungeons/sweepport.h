#pragma once

#include "data/base/port.h"
#include "data/base/recordlist.h"

struct User_Raids;

/// The feathers, which are needed to sweep stages (to repeat them without a fight). The player gets new ones over time.
class RaidsPort : public Port {
public:
    /// Takes over the player's record, and starts the timer until the next feathers for sweeps are due.
    void Load(const json::value& value);
    /// Requests the new feathers when they are due, at most once a minute. The port also calls this itself at the end of the waiting time.
    void RecoveryFinish();

    Signal<> onValueChanged;
    Ptr<User_Raids> userRaids;
    int32_t recoveryAt = 0; // server time at which the player gets the next feather; 0 if he has the full number

private:
    int32_t currTime = 0; // server time of the last request
};
