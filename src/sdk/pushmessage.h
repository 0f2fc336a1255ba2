#pragma once

#include "platform/component.h"

/// Notices that the device shows while the game is away: stamina is full, a gift waits, come back. They are ordered
/// when the game goes to the background and taken back when it returns.
class PushMessage : public Component {
private:
    void OnCreate() override;
    void OnPause(bool isPaused);
};
