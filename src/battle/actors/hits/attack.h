#pragma once

#include "battle/actors/hits/hit.h"
#include "battle/actors/targetcontroller.h"

namespace M::BaseClass {
class IOnTriggerTest;
}

namespace M::Battle {

/// The result of a blow for one target.
enum class Landing : int8_t { Missed, Threw, Tested, Blocked, Parried, Struck };

/// Applies one hit to its targets, whether it comes from a fighter's body, a volume in the scene or a shot.
struct Attack {
    enum class By : int8_t { Body, Volume, Shot };

    /// Whether the hit may strike the target now. Doesn't test whether they touch.
    bool IsOpen(BaseClass::StageObject& target) const;
    /// Decides what the contact with the target is: a throw, a mere test, a block, a parry or a full hit, and applies it. Gives both
    /// fighters the energy that they earn. When this returns, either may be dead or have ended its move.
    Landing Strike(BaseClass::StageObject& target, std::vector<glm::vec3> points) const;
    /// Called after a blow that landed. Depending on the hit, it strikes only this target from now on, or no other hit may strike the
    /// target.
    void Lock(const Ref<BaseClass::TagMark>& target) const;
    /// Returns whether the hit has struck as often as it may, and disables it then.
    bool CheckOver() const;
    /// The targets that the hit has locked. If there are none, those that its type of target selects.
    BaseClass::TargetController::Marks Targets(const BaseClass::IOnTriggerTest& touches) const;

    BaseClass::StageObject& owner;
    Ptr<MoveInfo> move;
    Ptr<Hit> hit;
    Ref<Transform> from; // the forces of the hit are relative to this rotation; null means no forces
    By by = By::Body;
    Battle::Enum::Space forces = Battle::Enum::Space::Self; // World: the forces are not rotated
    const Projectile* shot = nullptr; // the shot that strikes, or null
    bool hadTargets = !hit->hitLockTarget.empty(); // whether the hit had locked targets before this pass

private:
    void PushAttacker() const;
    void PullSelf(const BaseClass::StageObject& target) const;
    void SetForces(const BaseClass::StageObject& target) const;
    Landing Throw(BaseClass::StageObject& target) const;
};

}
