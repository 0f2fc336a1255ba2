#pragma once

#include "core/managers.h"

class Widget;

/// The ring around a stick that is held, and the mark of a swipe. They go by real time.
class VirtualUI : public Single<VirtualUI> {
public:
    enum class KeyState : int32_t { Down, Up, UpEnd }; // Up: the ring disappears

    // These do nothing while no screen has such a ring.
    static void KeyDown();
    static void KeyUp();
    /// Sets the direction of a sprint, in degrees clockwise from up.
    static void Sprint(float ratationZ, float dis);

    KeyState state = KeyState::UpEnd;

private:
    void OnStart() override;
    void OnDisable() override;
    void Ended();

    Ref<Widget> bg, sprint;
};
