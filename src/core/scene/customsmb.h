#pragma once

#include "platform/motion/animator.h"

namespace M::Common {

/// Base of what accompanies one state of its object's animator, such as the sounds of a move. A state that fades into
/// itself begins its next visit when the fade is over.
class CustomSMB : public Component {
public:
    std::string stateName;
    int32_t layer = 0;
    bool loopData = false; // each pass of a looping state counts for itself

protected:
    /// Called when the state is entered, and by CheckNextLoop for each further pass of a loop.
    virtual void Initialize();
    /// Each frame of a visit, its first one too.
    virtual void OnStateUpdate() { }
    /// Called when the state is left, also because the object is hidden. The times are still those of the visit.
    virtual void OnStateExit() { }

    /// To be called at the end of an update by those who do their work anew in each counted pass.
    void CheckNextLoop();
    /// The share of the clip that has played in this visit, or in this counted pass.
    double StateInfoNormalizedTime() const { return loopData ? turns_ - stateEnterNormalizedTime_ : std::min(turns_, 1.0); }
    /// The same in seconds of the clip, so that it stands still while the animator does.
    double StateInfoLength() const { return StateInfoNormalizedTime() * seconds_; }

    Ref<motion::Animator> animator;
    bool doUpdate = true; // false once a clip that isn't counted has reached its end

private:
    void OnAnimate() override;
    void OnDisable() override { Exit(); }
    void Exit();

    bool isInitData_ = false;
    uint32_t visit_ = 0;
    double turns_ = 0, seconds_ = 0; // of the clip, as last seen
    double stateEnterNormalizedTime_ = 0; // whole passes before this one
};

}
