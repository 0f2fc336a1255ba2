#include "ui/common/widgets/animevents.h"

#include "platform/motion/animator.h"
#include "platform/ui/lights.h"
#include "platform/world.h"

DESCRIBE(AnimEventCommon, evt, Event, PlayEnd, EventHandle)
DESCRIBE(AnimationTimeScale, SetTime, Reset)
DESCRIBE(AnimatorUnScaledTime)
DESCRIBE(BGAlphaTween, TweenAlpha)

void AnimEventCommon::PlayEnd()
{
    if (evt.BoundCount() > 0)
        evt();
}

void AnimEventCommon::EventHandle()
{
    if (Event.BoundCount() > 0)
        Event();
}

void AnimationTimeScale::SetTime(float time)
{
    constexpr float standstill = 0.000001f; // never 0, as whatever waits for game time would wait forever
    hold_ = world.clock.Scale(*this, time > 0 ? time : standstill);
}

void AnimatorUnScaledTime::Add(GameObject& object)
{
    if (!object.Find<AnimatorUnScaledTime>())
        object.Add<AnimatorUnScaledTime>();
}

void AnimatorUnScaledTime::Remove(GameObject& object)
{
    if (const auto found = object.Find<AnimatorUnScaledTime>())
        found->Destroy();
}

/// Remembers how the animations and sparks below this object were timed, and lets them run in real time.
void AnimatorUnScaledTime::OnCreate()
{
    const auto change = [this](auto& part) { before_.emplace_back(part, std::exchange(part.timing, Timing::Real)); };
    for (const auto& animator : object->FindAll<motion::Animator>(Look::Everywhere))
        change(*animator);
    for (const auto& sparks : object->FindAll<Sparks>(Look::Everywhere))
        change(*sparks);
}

/// Restores the timing of the animations and sparks that still exist.
void AnimatorUnScaledTime::OnDestroy()
{
    for (const auto& [part, timing] : before_) {
        if (const auto animator = dynamic_cast<motion::Animator*>(part.Get()))
            animator->timing = timing;
        else if (const auto sparks = dynamic_cast<Sparks*>(part.Get()))
            sparks->timing = timing;
    }
}

void BGAlphaTween::TweenAlpha()
{
    const auto background = object->Find<Widget>();
    world.tweens.Kill(*background);
    background->alpha = 0.3f;
    world.tweens.To(*background, &Widget::alpha, 1.f, 0.3);
}
