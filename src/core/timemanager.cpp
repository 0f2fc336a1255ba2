#include "core/timemanager.h"

#include "core/scenes.h"
#include "core/theworld.h"
#include "platform/machinetime.h"

namespace M::Common {

namespace {

/// Sets the speed of the world's clock, and measures the length of each frame when it is drawn.
class TimeManagerCore {
public:
    explicit TimeManagerCore(World& world)
        : clock_(world.clock)
    {
        owner_ = world.Create("TimeManagerCore");
        KeepOnLoad(*owner_);
        world.phases.drawing.Add([this] { delta_ = std::min(clock_.RealDelta(), clock_.LongestFrame()); });
    }

    void Scale(float factor)
    {
        hold_ = {};
        hold_ = clock_.Scale(*owner_, factor);
    }
    float Delta() const { return delta_; }

private:
    Clock& clock_;
    Ref<GameObject> owner_;
    Hold hold_;
    float delta_ = 0;
};

const bool registered = OnFreshStart([] { TimeManager::Forget(); });

TimeManagerCore& Core() { return TheWorld().Get<TimeManagerCore>(); }

}

void TimeManager::GamePause(bool pause)
{
    if (std::exchange(gamePause, pause) != pause)
        UpdateRealTimeScale();
}

float TimeManager::RealGameSpeed() { return GameSpeed * FixedMirrorSpeed * DialogueGameSpeed * (gamePause ? Clock::Pause : 1); }

void TimeManager::UpdateRealTimeScale() { Core().Scale(RealGameSpeed()); }

void TimeManager::ResetGameSpeed()
{
    GameSpeed = FixedMirrorSpeed = DialogueGameSpeed = 1;
    gamePause = false;
    UpdateRealTimeScale();
}

void TimeManager::Forget()
{
    GameSpeed = FixedMirrorSpeed = DialogueGameSpeed = FixedEffectSpeed = FixedAnimationSpeed = 1;
    gamePause = IsFixedMirror = false;
}

float TimeManager::unscaledDeltaTime() { return Core().Delta(); }

// Uses the time of the operating system, because the game's clock doesn't advance within a frame.
bool AsyncUploadTimeSlice::waite()
{
    const Clock& clock = TheWorld().clock;
    // seconds: the slice, or a little more than a frame if frames take longer than that
    const float budget = std::max(std::min(clock.Delta(), clock.StepLength()) + 0.01f, asyncTimeSlice);
    if (MachineTime() - lastWaiteTime > budget) {
        UpdateTimeSlice();
        waiteFrame = clock.Frame() + 1;
    }
    return waiteFrame == clock.Frame() + 1;
}

void AsyncUploadTimeSlice::UpdateTimeSlice() { lastWaiteTime = MachineTime(); }

}
