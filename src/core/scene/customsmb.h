#pragma once

#include "platform/motion/animator.h"

namespace M::Common {

/// Base of components that do something during one state of their object's animator, such as playing the sounds of a move. If a state fades
/// into itself, the next visit begins when the fade has ended.
class CustomSMB : public Component {
public:
    std::string stateName;
    int32_t layer = 0;
    bool loopData = false; // whether each repetition of a looping state counts separately

protected:
    /// Called when the state is entered, and by CheckNextLoop for each repetition of a loop.
    virtual void Initialize();
    /// Called in each frame while the state is active, including the first.
    virtual void OnStateUpdate() { }
    /// Called when the state is left, also when the object is deactivated. The functions below still return the last values of the visit.
    virtual void OnStateExit() { }

    /// At the end of the clip, begins the next repetition if `loopData` is set, and otherwise sets `doUpdate` to false. Derived classes
    /// that repeat their work in each loop call this at the end of OnStateUpdate.
    void CheckNextLoop();
    /// Returns how much of the clip has been played in this visit or repetition, from 0 to 1.
    double StateInfoNormalizedTime() const { return loopData ? turns_ - stateEnterNormalizedTime_ : std::min(turns_, 1.0); }
    /// Returns how many seconds of the clip have been played in this visit or repetition. They don't advance while the animator is stopped.
    double StateInfoLength() const { return StateInfoNormalizedTime() * seconds_; }

    Ref<motion::Animator> animator;
    bool doUpdate = true; // false after the end of the clip if `loopData` is false

private:
    void OnAnimate() override;
    void OnDisable() override { Exit(); }
    void Exit();

    bool isInitData_ = false;
    uint32_t visit_ = 0;
    double turns_ = 0, seconds_ = 0; // how often the clip has been played, and its length, both as of the last frame
    double stateEnterNormalizedTime_ = 0; // number of complete repetitions before this one
};

}
