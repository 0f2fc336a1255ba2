#pragma once

#include "platform/routine.h"

namespace M::Common {

/// The speed of the game: several factors whose product is the time scale.
class TimeManager {
public:
    static inline float GameSpeed = 1;
    static inline float FixedMirrorSpeed = 1; // of a hit stop
    static inline float DialogueGameSpeed = 1;
    static inline float FixedEffectSpeed = 1;
    static inline float FixedAnimationSpeed = 1;
    static inline bool IsFixedMirror = false;

    /// A pause is very slow motion. It acts by itself; the factors above act with UpdateRealTimeScale.
    static bool GamePause() { return gamePause; }
    static void GamePause(bool pause);
    static float RealGameSpeed();
    static void UpdateRealTimeScale();
    /// Ends a pause, a hit stop's and a conversation's slow motion.
    static void ResetGameSpeed();

    /// What the last frame took at normal speed, or the longest game time of a frame if it took longer. Whoever goes on while time is
    /// slow or stands still would otherwise leap over the blows of a move when a frame takes long.
    static float unscaledDeltaTime();
    /// The values of a fresh start, for a world that hasn't run yet.
    static void Forget();

private:
    static inline bool gamePause = false;
};

/// How long work that is spread over frames may go on in this one:
/// `while (LoadOne()) if (slice.waite()) co_await NextFrame();`
class AsyncUploadTimeSlice {
public:
    explicit AsyncUploadTimeSlice(float timeSlice = 0.1f)
        : asyncTimeSlice(timeSlice)
    {
        UpdateTimeSlice();
    }

    /// True once the time is used up, for the rest of the frame.
    bool waite();
    /// `co_await slice.AwaiteAsync()` goes on at once, or in the next frame if the time is used up.
    auto AwaiteAsync()
    {
        struct Slice : Wait {
            bool fresh;
            bool await_ready() const { return fresh; }
        };
        return Slice { NextFrame(), !waite() };
    }
    /// A new slice begins now.
    void UpdateTimeSlice();

private:
    double lastWaiteTime = 0;
    uint64_t waiteFrame = 0;
    float asyncTimeSlice;
};

}
