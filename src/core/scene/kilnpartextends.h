#pragma once

#include "platform/routine.h"

namespace Game::Utils::Extends {

/// Small routines for any object: `object->Start(KilnpartExtends::Delay(0.5f, [] { ... }))`. They stop when the object is destroyed. Their
/// seconds are game time. If the function is null, they end at once.
class KilnpartExtends {
public:
    using Action = std::function<void()>;
    using Func = std::function<bool()>; // returns true to end the loop

    /// Calls the function after this time.
    static Routine Delay(float time, Action action);
    /// Calls the function at this interval until it returns true.
    static Routine Loop(float seconds, Func func) { return Loop(seconds, seconds, std::move(func)); }
    /// Waits a random time between the two limits before each call.
    static Routine Loop(float min_t, float max_t, Func func);
    /// Calls the function at the end of this frame.
    static Routine FrameEnd(Action action);
    /// Calls the function in every frame, beginning with the next one.
    static Routine LoopFrame(Action action);
    /// Calls the function in every frame until it returns true.
    static Routine LoopFrameBreak(Func func);
};

}
