#pragma once

#include "platform/ui/widgets.h"

/// Repeats the press of a button while a finger stays on it: `<BtnLongPress callBack="OnClickAdd"/>`. After a repeat, the release doesn't
/// count as another press.
class BtnLongPress : public Component {
public:
    /// Stops the repeats until the player presses the button again. To be called when the button gets another meaning.
    void Stop() { isStopped_ = pressedAt_ >= 0; }

    float delay = 0.5f, speed = 0.1f; // seconds until the first repeat, and between them
    bool interactable = true;
    Signal<> callBack;

private:
    void OnStart() override;
    void OnFrame() override;
    void OnHold() { isHeld_ = true; }
    void OnUp(const Touch& touch);
    void OnOut();

    double pressedAt_ = -1, lastAt_ = 0;
    bool isHeld_ = false; // pressed too long for a click
    bool hasRepeated_ = false, isStopped_ = false;
};
