#include "core/fixedmirror.h"

#include "platform/motion/animator.h"

DESCRIBE(M::Common::FixedMirrorManager)

namespace M::Common {

namespace {

/// Replaces the speed 0 by one at which nothing visibly moves.
float NeverZero(float speed) { return speed <= 0 ? Clock::Pause : speed; }

/// Returns an animator to normal speed.
void Release(const Ref<motion::Animator>& animator)
{
    if (animator) {
        animator->timing = Timing::Step;
        animator->speed = 1;
    }
}

}

bool FixedMirrorManager::FixedMirror(Object& owner, Ref<motion::Animator> animator, Stop stop)
{
    if (TimeManager::IsFixedMirror && owner_ != Ref<Object>(owner))
        return false;
    ResetFixedMirror();
    owner_ = owner;
    ownerAnimator_ = animator;
    fixedOwnerEffect_ = stop.fixedOwnerEffect;
    TimeManager::IsFixedMirror = true;
    TimeManager::FixedMirrorSpeed = NeverZero(stop.fixedMirrorSpeed);
    TimeManager::FixedAnimationSpeed = NeverZero(stop.speed);
    // effects without a speed of their own, which is negative then, have that of the animator
    TimeManager::FixedEffectSpeed = NeverZero(stop.fixedEffectSpeed < 0 ? stop.speed : stop.fixedEffectSpeed);
    if (animator) {
        animator->speed = stop.speed;
        animator->timing = Timing::Real;
    }
    TimeManager::UpdateRealTimeScale();
    if (stop.duration >= 0 || stop.action) {
        const Action<> reset = [self = Keep(this), owner = Ref<Object>(owner)] {
            if (self->owner_ == owner) // also true if both are null, because time must not stay frozen after the owner was deleted
                self->ResetFixedMirror();
        };
        DelayActionManager::I()->DelayAction(stop.actionType, stop.action ? stop.action : reset, stop.duration, stop.unscaledTime);
    }
    return true;
}

void FixedMirrorManager::ResetFixedMirror(const Object& owner, const Ref<motion::Animator>& animator)
{
    if (owner_.Get() != &owner)
        return;
    ResetFixedMirror();
    Release(animator);
}

void FixedMirrorManager::ResetFixedMirror()
{
    if (!TimeManager::IsFixedMirror)
        return;
    Release(std::exchange(ownerAnimator_, nullptr));
    owner_ = nullptr;
    fixedOwnerEffect_ = TimeManager::IsFixedMirror = false;
    TimeManager::FixedAnimationSpeed = TimeManager::FixedMirrorSpeed = 1;
    TimeManager::UpdateRealTimeScale();
    for (const Ref<KeepsOwnTime>& effect : std::exchange(effects_, {})) {
        if (effect)
            effect->SetUnScaleTime(/*unscaled=*/false, 1);
    }
}

void FixedMirrorManager::CheckFixedOwnerEffect(const Object& owner, GameObject& effect)
{
    if (!TimeManager::IsFixedMirror || owner_.Get() != &owner)
        return;
    const Ref<KeepsOwnTime> controller = effect.Find<KeepsOwnTime>();
    if (!controller)
        return;
    controller->SetUnScaleTime(!fixedOwnerEffect_, TimeManager::FixedEffectSpeed);
    if (std::ranges::find(effects_, controller) == effects_.end())
        effects_.push_back(controller);
}

}
