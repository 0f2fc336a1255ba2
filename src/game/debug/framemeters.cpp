#include "game/debug/framemeters.h"

#include "core/display.h"
#include "core/gameconfig.h"
#include "core/theworld.h"
#include "platform/ui/widgets.h"
#include "platform/values/numbers.h"
#include "platform/world.h"

#include <fmt/format.h>

DESCRIBE(GameFrameRate)
DESCRIBE(DebugScreen)
DESCRIBE(M::Common::FrameRate, updateInterval)
DESCRIBE(Quorl2::Walk::Test::ShowFPS, updateInterval)

namespace {

const bool registered = OnFreshStart([] { DebugScreen::mLastFps = 0; });

}

void GameFrameRate::OnCreate()
{
    if (CheckInstance())
        KeepOnLoad(*object);
    world.Get<Display>().targetFrameRate = GameConfig::GAME_FRAMERATE;
    f_LastInterval = world.clock.RealNow();
}

/// Measures the frame rate twice a second.
void GameFrameRate::OnFrame()
{
    constexpr double f_UpdateInterval = 0.5;
    ++i_Frames;
    const double passed = world.clock.RealNow() - f_LastInterval;
    if (passed <= f_UpdateInterval)
        return;
    f_Fps = float(i_Frames / passed);
    f_LastInterval += passed;
    i_Frames = 0;
}

void DebugScreen::OnFrame()
{
    ++mFrameCount;
    const auto now = static_cast<int64_t>(world.clock.RealNow() * 1000);
    if (mLastFrameTime == 0)
        mLastFrameTime = now;
    if (now - mLastFrameTime >= 1000) {
        mLastFps = mFrameCount * 1000 / (now - mLastFrameTime);
        mFrameCount = 0;
        mLastFrameTime = now;
    }
    object->Find<Label>()->text = fmt::format("fps: {}", mLastFps);
}

namespace M::Common {

void FrameRate::OnFrame()
{
    passed_ += world.clock.RealDelta();
    ++frames_;
    if (passed_ < updateInterval)
        return;
    object->Find<Label>()->text = fmt::format("fps : {}  {}  {}", values::Fixed(float(frames_) / passed_, 1),
        values::Fixed(float(steps_) / passed_, 1), values::Shown(world.clock.Scale()));
    passed_ = 0;
    frames_ = steps_ = 0;
}

}

namespace Quorl2::Walk::Test {

void ShowFPS::OnFrame()
{
    const float delta = world.clock.Delta();
    if (delta <= 0)
        return; // the game is paused
    timeleft -= delta;
    accum += world.clock.Scale() / delta;
    ++frames;
    if (timeleft > 0)
        return;
    object->Find<Label>()->text = values::Fixed(accum / float(frames), 2) + "fps";
    accum = 0;
    frames = 0;
    timeleft = updateInterval - timeleft;
}

}
