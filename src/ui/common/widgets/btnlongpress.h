#pragma once

#include "platform/ui/widgets.h"

/// On a button: while a finger stays on it, it is pressed again and again. `<BtnLongPress callBack="OnClickAdd"/>` Letting go then
/// presses it no more.
class BtnLongPress : public Component {
public:
    /// Ends the repeats until the finger touches the button again, because it stands for something else now.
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
    bool isHeld_ = false; // too long for a click
    bool hasRepeated_ = false, isStopped_ = false;
};
