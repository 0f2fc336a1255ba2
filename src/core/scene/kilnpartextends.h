#pragma once

#include "platform/routine.h"

namespace Game::Utils::Extends {

/// Small routines for any object: `object->Start(KilnpartExtends::Delay(0.5f, [] { ... }))`. They end with it, and their
/// seconds are those of the game. Without anything to call they end at once.
class KilnpartExtends {
public:
    using Action = std::function<void()>;
    using Func = std::function<bool()>; // returns true to end the loop

    static Routine Delay(float time, Action action);
    static Routine Loop(float seconds, Func func) { return Loop(seconds, seconds, std::move(func)); }
    /// Each wait takes another time, anything between these.
    static Routine Loop(float min_t, float max_t, Func func);
    /// When this frame is drawn.
    static Routine FrameEnd(Action action);
    /// Once in each frame from the next one on.
    static Routine LoopFrame(Action action);
    static Routine LoopFrameBreak(Func func);
};

}
