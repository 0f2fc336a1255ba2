#pragma once

#include "platform/ui/widgets.h"

/// On a button: while a finger stays on it, it is pressed again and again. `<BtnLongPress callBack="OnClickAdd"/>`
class BtnLongPress : public Component {
public:
    float delay = 0.5f, speed = 0.1f; // seconds until the first repeat, and between them
    bool interactable = true;
    Signal<> callBack;

private:
    void OnFrame() override;

    double pressedAt_ = -1, lastAt_ = 0;
};
