#pragma once

#include "platform/routine.h"

namespace M::Common {

/// The speed of the game, which is the product of several factors.
class TimeManager {
public:
    static inline float GameSpeed = 1;
    static inline float FixedMirrorSpeed = 1; // during a hit stop; see FixedMirrorManager
    static inline float DialogueGameSpeed = 1; // during a conversation
    static inline float FixedEffectSpeed = 1; // during a hit stop: the speed of its owner's effects
    static inline float FixedAnimationSpeed = 1; // during a hit stop: the speed of its owner's animator
    static inline bool IsFixedMirror = false;

    /// Whether the game is paused, which is very slow motion. A change takes effect at once, while changes of the factors above need a call
    /// of UpdateRealTimeScale.
    static bool GamePause() { return gamePause; }
    static void GamePause(bool pause);
    /// Returns the product of all factors.
    static float RealGameSpeed();
    /// Sets the speed of the world's clock to that product.
    static void UpdateRealTimeScale();
    /// Returns to normal speed: ends a pause, a hit stop, and the slow motion of a conversation.
    static void ResetGameSpeed();

    /// Returns the length of the last frame at normal speed, in seconds, but at most the longest game time of a frame. Without this limit,
    /// moves that continue during slow motion would skip their hits after a long frame.
    static float unscaledDeltaTime();
    /// Resets all values without a running world.
    static void Forget();

private:
    static inline bool gamePause = false;
};

/// Limits how long work that is spread over several frames may take in each of them: `while (LoadOne()) if (slice.waite()) co_await
/// NextFrame();`
class AsyncUploadTimeSlice {
public:
    explicit AsyncUploadTimeSlice(float timeSlice = 0.1f)
        : asyncTimeSlice(timeSlice)
    {
        UpdateTimeSlice();
    }

    /// Returns true when the time is used up, and then until the end of the frame.
    bool waite();
    /// `co_await slice.AwaiteAsync()` continues at once, or in the next frame if the time is used up.
    auto AwaiteAsync()
    {
        struct Slice : Wait {
            bool fresh;
            bool await_ready() const { return fresh; }
        };
        return Slice { NextFrame(), !waite() };
    }
    /// Begins a new slice of time now.
    void UpdateTimeSlice();

private:
    double lastWaiteTime = 0;
    uint64_t waiteFrame = 0;
    float asyncTimeSlice;
};

}
