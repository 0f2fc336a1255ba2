#pragma once

#include "platform/ui/widgets.h"

/// On a button: while a finger stays on it, it is pressed again and again. `<BtnLongPress callBack="OnClickAdd"/>`
class BtnLongPress : public Component {
public:
    float delay = 0.5f, speed = 0.1f; // seconds until the first repeat, and between them
    bool interactable = true;
    Signal<> callBack;

private:
    void OnStart() override;
    void OnFrame() override;
    void OnOut() { hasLeft_ = true; }

    bool hasLeft_ = false; // the finger slid off, which only a new press mends
    double pressedAt_ = -1, lastAt_ = 0;
};
