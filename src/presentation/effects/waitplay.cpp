#include "presentation/effects/waitplay.h"

#include "battle/net/utility.h"
#include "platform/random.h"
#include "platform/stage/lights.h"
#include "platform/world.h"

DESCRIBE(WaitPlay, m_WaitTime, m_Animation, m_Particle, m_Remove, RunTime, m_Speed, Close)
DESCRIBE(WaitRePlay)
DESCRIBE(WaitPlayNextState, nextState, transitionDuration, triggerName, waitTime, offset, minRandom, maxRandom)

void WaitPlay::Reset()
{
    if (!Enabled() || !object->ActiveInScene()) { // the effect has ended, which deactivates this component or its object
        Enabled(true);
        object->Active(true);
        return; // OnEnable has called this function again
    }
    m_bRun = true;
    m_deltaTime = 0;
    CancelLater("Close");
    play_.Stop();
    StopAll();
    play_ = Start(Play());
}

void WaitPlay::OnFrame()
{
    if (m_bRun && !m_bPause)
        m_deltaTime += float(world.clock.Delta());
}

/// Plays the effect after `m_WaitTime`, and closes it when it has ended.
Routine WaitPlay::Play()
{
    co_await Until([this] { return m_deltaTime >= m_WaitTime / m_Speed; });
    if (RunTime > 0)
        Later(RunTime, "Close");
    const float longest = m_Animation ? PlayAllAnim() : 0;
    if (m_Particle)
        PlayAllParticle();
    co_await Seconds(0.5); // the shortest time for which anything is shown
    co_await Until([this, longest] { return m_deltaTime >= longest - 0.5f && !(m_Particle && CheckIsAlive()); });
    Close();
}

/// Ends the effect, and deactivates the object or only this component.
void WaitPlay::Close()
{
    m_bRun = false;
    if (m_Remove)
        object->Active(false);
    else
        Enabled(false);
}

void WaitRePlay::Close()
{
    // Does nothing, so that the object stays active.
}

/// Finds all animators and effects in this object and its children, and stops them.
void WaitPlay::StopAll()
{
    animators_ = object->FindAll<motion::Animator>(Look::Everywhere);
    emitters_ = object->FindAll<stage::Lights>(Look::Everywhere);
    for (const Ref<motion::Animator>& animator : animators_)
        animator->speed = 0;
    for (const Ref<stage::Lights>& emitter : emitters_)
        emitter->Enabled(false);
}

/// Plays all animators. Returns the length of the longest clip in seconds.
float WaitPlay::PlayAllAnim()
{
    float longest = 0;
    for (const Ref<motion::Animator>& animator : animators_) {
        if (!animator)
            continue;
        animator->speed = m_Speed;
        animator->Play(animator->State());
        if (const motion::Clip* clip = animator->Shown().Newest().clip)
            longest = std::max(longest, float(clip->seconds));
    }
    return longest;
}

void WaitPlay::PlayAllParticle()
{
    for (const Ref<stage::Lights>& emitter : emitters_) {
        if (!emitter)
            continue;
        emitter->Enabled(true);
        emitter->Show(emitter->effect);
    }
}

/// Returns whether any of the effects is still playing.
bool WaitPlay::CheckIsAlive() const
{
    return std::ranges::any_of(emitters_, [](const Ref<stage::Lights>& emitter) { return emitter && !emitter->IsOver(); });
}

// A component that changes the animator's state. In a room, only the master does this, and the others receive the change.

/// Returns the time on the clock that the animator uses.
double WaitPlayNextState::Now() const
{
    const Clock& clock = world.clock;
    return animator && animator->timing == Timing::Real ? clock.RealNow()
        : animator && animator->timing == Timing::Step  ? clock.StepNow()
                                                        : clock.Now();
}

/// Called when the animator enters the state. Chooses the time at which it will leave it.
void WaitPlayNextState::Initialize()
{
    CustomSMB::Initialize();
    static Random visualRandom;
    isTrigger = false;
    triggerTime = Now() + waitTime + offset * (minRandom + (maxRandom - minRandom) * visualRandom.Share());
}

/// Leaves the state when its time is over. In a room, only the master does so.
void WaitPlayNextState::OnStateUpdate()
{
    if (isTrigger || Now() < triggerTime || M_Utility::isNetGameAndNotServer())
        return;
    isTrigger = true;
    if (!triggerName.empty())
        animator->Trigger(triggerName);
    else if (!nextState.empty())
        animator->Fade(nextState, transitionDuration);
}

void WaitPlayNextState::OnStateExit()
{
    if (std::exchange(isTrigger, false) && !triggerName.empty() && animator)
        animator->Set(triggerName, 0.0);
}
