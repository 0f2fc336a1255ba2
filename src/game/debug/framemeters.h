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

// The other components show the speed of the game on their label. `play --meters` adds them to the game.

/// Shows the number of frames in the last full second.
class DebugScreen : public Component {
public:
    static inline int64_t mLastFps = 0; // shared by all instances

private:
    void OnFrame() override;

    int64_t mFrameCount = 0, mLastFrameTime = 0; // the second is when the count began, in milliseconds; 0 before the first frame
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

/// Shows the mean frame rate. Each frame counts equally, so one long frame hardly changes the result.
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
