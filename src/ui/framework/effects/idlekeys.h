#pragma once

#include "ui/framework/views/uicontroller.h"

/// Disables the keys of the town while it is active. So the player can't walk away, talk to somebody or open a window during a film, or
/// while a lesson lets only one button be pressed. `<Object id="idleKeys"><IdleKeys/></Object>`
class IdleKeys : public ClosesOnBack {
public:
    static constexpr int Order = -1000; // runs before everything that reacts to keys

private:
    void OnBackKey() override { }
    void OnFrame() override;
};
