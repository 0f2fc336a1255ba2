#pragma once

#include "core/delayedactions.h"
#include "core/timemanager.h"

namespace motion {
class Animator;
}

namespace M::Common {

/// What a hit stop does to effects of its owner; the effect controller is one.
class KeepsOwnTime {
public:
    virtual ~KeepsOwnTime() = default;
    virtual void SetUnScaleTime(bool unscaled, float timeScale) = 0;
};

/// Stops time for a moment around one fighter: a hit that lands, a fall, a boss that appears. There is one such stop
/// at a time, and only its owner can renew it.
class FixedMirrorManager : public BaseISingleton<FixedMirrorManager> {
public:
    struct Stop {
        float speed = 0; // of the owner's animator
        float fixedMirrorSpeed = 0; // of the world; never quite 0
        bool fixedOwnerEffect = true; // the owner's effects stand still, too
        float fixedEffectSpeed = -1; // of those effects; -1 is that of the animator
        float duration = -1; // below 0 it lasts until it is reset
        bool unscaledTime = true;
        DelayedActionType actionType = DelayedActionType::None;
        Action<> action; // at the end; none resets the stop
    };

    /// False while somebody else's stop goes on.
    bool FixedMirror(Object& owner, Ref<motion::Animator> animator, Stop stop);
    void ResetFixedMirror();
    /// Only if it is that one's. The animator goes on normally, too, if it isn't the owner's.
    void ResetFixedMirror(const Object& owner, const Ref<motion::Animator>& animator = {});
    /// Returns the object that froze time, or null while time runs normally.
    Ref<Object> Owner() const { return owner_; }
    static bool isFixedMirror() { return TimeManager::IsFixedMirror; }
    /// The speeds of the world, of the owner and of its effects. They are TimeManager's factors.
    static float fixedMirrorSpeed() { return TimeManager::FixedMirrorSpeed; }
    static void fixedMirrorSpeed(float speed) { TimeManager::FixedMirrorSpeed = speed; }
    static float animationSpeed() { return TimeManager::FixedAnimationSpeed; }
    static float fixedEffectSpeed() { return TimeManager::FixedEffectSpeed; }
    /// For each effect made in a fight: those of the stop's owner may keep their own time.
    void CheckFixedOwnerEffect(const Object& owner, GameObject& effect);

private:
    Ref<Object> owner_; // a dead one leaves the stop to whoever resets it
    Ref<motion::Animator> ownerAnimator_;
    std::vector<Ref<KeepsOwnTime>> effects_;
    bool fixedOwnerEffect_ = false;
};

}
