#pragma once

#include "core/scene/customsmb.h"

namespace stage {
class Lights;
}

/// Waits, plays all effects and animators below its object, and ends when they are over.
class WaitPlay : public Component {
public:
    /// Begins anew.
    void Reset();
    // Only its own clock stands still.
    void Pause() { m_bPause = true; }
    void Resume() { m_bPause = false; }
    bool RUN() const { return m_bRun; }

    float m_WaitTime = 0; // seconds
    bool m_Animation = false, m_Particle = false; // what it plays
    bool m_Remove = true; // hides its object at the end, and not only itself
    float RunTime = -1; // seconds after which it ends in any case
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

/// The same, but it stays, and plays again each time its object is shown.
class WaitRePlay : public WaitPlay {
protected:
    void Close() override;
};

/// Leaves its state of an animator after a while that differs each time.
class WaitPlayNextState : public M::Common::CustomSMB {
public:
    std::string nextState; // to fade to
    float transitionDuration = 0.1f;
    std::string triggerName; // set instead, if there is one
    float waitTime = 1, offset = 1, minRandom = 0, maxRandom = 1; // waitTime + offset * a number between the last two

protected:
    void Initialize() override;
    void OnStateUpdate() override;
    void OnStateExit() override;

private:
    double Now() const;

    double triggerTime = 0;
    bool isTrigger = false;
};
