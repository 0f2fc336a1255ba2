#pragma once

#include "platform/clock.h"
#include "platform/ui/widgets.h"

namespace motion {
class Animator;
}

/// Emits signals when an animation clip reaches its cues: `cue=PlayEnd/1` in the clip, `<AnimEventCommon evt="OnShown"/>` on the element.
class AnimEventCommon : public Component {
public:
    /// These emit `evt` and `Event`, but only if a template has bound them. Handlers that were added by code alone aren't enough.
    void PlayEnd();
    void EventHandle();

    Signal<> evt, Event;
};

/// Slow motion that the cues of an animation clip start and end. It also ends when the object is destroyed.
class AnimationTimeScale : public Component {
public:
    void SetTime(float time);
    void Reset() { hold_.Release(); }

private:
    Hold hold_;
};

/// While this component exists, the objects that were below it at its creation move in real time, even when the game is paused or in slow
/// motion.
class AnimatorUnScaledTime : public Component {
public:
    static void Add(GameObject& object);
    static void Remove(GameObject& object);

private:
    void OnCreate() override;
    void OnDestroy() override;

    std::vector<std::pair<Ref<Component>, Timing>> before_;
};

/// Fades in a background when a signal calls it: `changed="TweenAlpha"`.
class BGAlphaTween : public Component {
public:
    void TweenAlpha();
};
