#pragma once

#include "core/scene/customsmb.h"

namespace stage {
class Lights;
}

/// After a delay, plays all effects and animators in its object and its children, and ends when they have finished.
class WaitPlay : public Component {
public:
    /// Starts the delay and the effects from the beginning.
    void Reset();
    // Stop and continue only the component's own clock, not the effects and animators.
    void Pause() { m_bPause = true; }
    void Resume() { m_bPause = false; }
    bool RUN() const { return m_bRun; }

    float m_WaitTime = 0; // the delay in seconds
    bool m_Animation = false, m_Particle = false; // whether it plays animators, and whether it plays effects
    bool m_Remove = true; // whether the object is deactivated at the end, or only this component
    float RunTime = -1; // seconds after which it ends in any case; ignored if it isn't above 0
    float m_Speed = 1;

protected:
    void OnEnable() override { Reset(); }
    void OnFrame() override;
    virtual void Close();

private:
    Routine Play();
    float PlayAllAnim();
    void PlayAllParticle();
    void StopAll();
    bool CheckIsAlive() const;

    std::vector<Ref<motion::Animator>> animators_;
    std::vector<Ref<stage::Lights>> emitters_;
    RoutineHandle play_;
    float m_deltaTime = 0;
    bool m_bRun = false, m_bPause = false;
};

/// Like WaitPlay, but it never deactivates its object, and plays again each time the object is activated.
class WaitRePlay : public WaitPlay {
protected:
    void Close() override;
};

/// Leaves one state of an animator after a random time.
class WaitPlayNextState : public M::Common::CustomSMB {
public:
    std::string nextState; // name of the state that follows
    float transitionDuration = 0.1f;
    std::string triggerName; // if not empty, this trigger of the animator is set instead
    // the time is waitTime + offset * a random number between minRandom and maxRandom
    float waitTime = 1, offset = 1, minRandom = 0, maxRandom = 1;

protected:
    void Initialize() override;
    void OnStateUpdate() override;
    void OnStateExit() override;

private:
    double Now() const;

    double triggerTime = 0;
    bool isTrigger = false;
};
