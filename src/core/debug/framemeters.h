#pragma once

#include "core/managers.h"

/// Limits the frame rate, and measures it twice a second: `GameFrameRate::I()->f_Fps`.
class GameFrameRate : public M::BaseISingleton<GameFrameRate> {
public:
    float f_Fps = 0; // frames per second

private:
    void OnCreate() override;
    void OnFrame() override;

    double f_LastInterval = 0;
    int32_t i_Frames = 0;
};

// The others write on their label how fast the game runs. `play --meters` shows them all over the game.

/// Counts the frames of the last full second.
class DebugScreen : public Component {
public:
    static inline int64_t mLastFps = 0; // the same for all of them

private:
    void OnFrame() override;

    int64_t mFrameCount = 0, mLastFrameTime = 0; // since when it counts, in milliseconds; 0 before the first picture
};

namespace M::Common {

/// Shows the frames and physics steps per second, and the speed of the game.
class FrameRate : public Component {
public:
    float updateInterval = 0.5f;

private:
    void OnStep() override { ++steps_; }
    void OnFrame() override;

    float passed_ = 0;
    int32_t frames_ = 0, steps_ = 0;
};

}

namespace Quorl2::Walk::Test {

/// Shows the mean of the frame rates of single frames, which one long frame hardly changes.
class ShowFPS : public Component {
public:
    float updateInterval = 0.5f;

private:
    void OnStart() override { timeleft = updateInterval; }
    void OnFrame() override;

    float accum = 0, timeleft = 0;
    int32_t frames = 0;
};

}
