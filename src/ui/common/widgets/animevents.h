#pragma once

#include "platform/clock.h"
#include "platform/ui/widgets.h"

namespace motion {
class Animator;
}

/// Lets the cues of a clip do what the template says: `cue=PlayEnd/1` in the clip, `<AnimEventCommon evt="OnShown"/>` on the
/// element.
class AnimEventCommon : public Component {
public:
    /// Handlers that only code added don't make them fire.
    void PlayEnd();
    void EventHandle();

    Signal<> evt, Event;
};

/// Slow motion that a clip asks for by its cues. It ends with its object.
class AnimationTimeScale : public Component {
public:
    void SetTime(float time);
    void Reset() { hold_.Release(); }

private:
    Hold hold_;
};

/// What is below it now moves in real time while it lives, also when the game stands still or is slowed down.
class AnimatorUnScaledTime : public Component {
public:
    static void Add(GameObject& object);
    static void Remove(GameObject& object);

private:
    void OnCreate() override;
    void OnDestroy() override;

    std::vector<std::pair<Ref<Component>, Timing>> before_;
};

/// Fades a background in: `changed="TweenAlpha"` or any other signal.
class BGAlphaTween : public Component {
public:
    void TweenAlpha();
};
