#pragma once

#include "platform/component.h"

/// Stamina grows back with time. This component requests the new value from the server, as long as the player has less than the maximum.
class RenewAction : public Component {
private:
    void OnStart() override;
    void UpdateTime();

    int32_t lastRequest = 0; // in seconds of the server's clock
};
