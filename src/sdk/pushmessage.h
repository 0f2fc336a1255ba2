#pragma once

#include "platform/component.h"

/// Notifications that the device shows while the game isn't open: stamina is full, a gift can be collected, come back. They are scheduled
/// when the game goes to the background, and cancelled when it returns.
class PushMessage : public Component {
private:
    void OnCreate() override;
    void OnPause(bool isPaused);
};
