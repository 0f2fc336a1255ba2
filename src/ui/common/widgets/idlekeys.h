#pragma once

#include "ui/framework/views/uicontroller.h"

/// While it is active, keys do nothing in the town: nobody walks away with them, talks to somebody or opens a window during a film, or
/// while a lesson lets only one button be pressed. `<Object id="idleKeys"><IdleKeys/></Object>`
class IdleKeys : public ClosesOnBack {
public:
    static constexpr int Order = -1000; // before everything that moves with the keys

private:
    void OnBackKey() override { }
    void OnFrame() override;
};
