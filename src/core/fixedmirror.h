#pragma once

#include "core/delayedactions.h"
#include "core/timemanager.h"

namespace motion {
class Animator;
}

namespace M::Common {

/// Base of effects whose speed a hit stop can change, such as the effect controller.
class KeepsOwnTime {
public:
    virtual ~KeepsOwnTime() = default;
    virtual void SetUnScaleTime(bool unscaled, float timeScale) = 0;
};

/// Freezes or slows down time for a moment around one fighter, for example when a hit lands or a boss appears. There is only one such stop
/// at a time, and only its owner can renew it.
class FixedMirrorManager : public BaseISingleton<FixedMirrorManager> {
public:
    struct Stop {
        float speed = 0; // speed of the owner's animator
        float fixedMirrorSpeed = 0; // speed of the world; never exactly 0
        bool fixedOwnerEffect = true; // whether the owner's effects change their speed as well
        float fixedEffectSpeed = -1; // speed of these effects; -1 means that of the animator
        float duration = -1; // in seconds; below 0 the stop lasts until ResetFixedMirror is called
        bool unscaledTime = true;
        DelayedActionType actionType = DelayedActionType::None;
        Action<> action; // called at the end; without one, the stop is reset then
    };

    /// Begins a stop. Returns false, and does nothing, while another owner's stop is active.
    bool FixedMirror(Object& owner, Ref<motion::Animator> animator, Stop stop);
    /// Ends the stop, whoever owns it.
    void ResetFixedMirror();
    /// Ends the stop, but only if it belongs to this owner. The given animator then returns to normal speed as well, even if it isn't the
    /// owner's.
    void ResetFixedMirror(const Object& owner, const Ref<motion::Animator>& animator = {});
    /// Returns the object that froze time, or null while time runs normally.
    Ref<Object> Owner() const { return owner_; }
    static bool isFixedMirror() { return TimeManager::IsFixedMirror; }
    /// The speeds of the world, of the owner and of its effects, which are stored in TimeManager.
    static float fixedMirrorSpeed() { return TimeManager::FixedMirrorSpeed; }
    static void fixedMirrorSpeed(float speed) { TimeManager::FixedMirrorSpeed = speed; }
    static float animationSpeed() { return TimeManager::FixedAnimationSpeed; }
    static float fixedEffectSpeed() { return TimeManager::FixedEffectSpeed; }
    /// Must be called for each effect that is created in a fight. Effects of the stop's owner get the speed that the stop defines for
    /// them. Slow motion affects them only if `fixedOwnerEffect` was set.
    void CheckFixedOwnerEffect(const Object& owner, GameObject& effect);

private:
    Ref<Object> owner_; // null after the owner was deleted; then any object may reset the stop
    Ref<motion::Animator> ownerAnimator_;
    std::vector<Ref<KeepsOwnTime>> effects_;
    bool fixedOwnerEffect_ = false;
};

}
