#pragma once

#include "core/managers.h"

class Widget;

/// The ring around a control stick that is held, and the mark of a swipe. Their animations use real time.
class VirtualUI : public Single<VirtualUI> {
public:
    enum class KeyState : int32_t { Down, Up, UpEnd }; // Up: the ring is disappearing

    // These functions do nothing if no open screen has such a ring.
    /// Shows the ring around a stick that a finger has begun to hold.
    static void KeyDown();
    /// Hides the ring again.
    static void KeyUp();
    /// Shows the direction of a swipe, in degrees clockwise from up.
    static void Sprint(float ratationZ, float dis);

    KeyState state = KeyState::UpEnd;

private:
    void OnStart() override;
    void OnDisable() override;
    void Ended();

    Ref<Widget> bg, sprint;
};
