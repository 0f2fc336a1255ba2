#pragma once

#include "battle/actors/hits/hit.h"
#include "battle/actors/targetcontroller.h"

namespace M::BaseClass {
class IOnTriggerTest;
}

namespace M::Battle {

/// What came of a blow at one target.
enum class Landing : int8_t { Missed, Threw, Tested, Blocked, Parried, Struck };

/// One hit at work, whatever brings it to its targets.
struct Attack {
    enum class By : int8_t { Body, Volume, Shot };

    /// Whether the target may be struck now. Asks for no contact.
    bool IsOpen(BaseClass::StageObject& target) const;
    /// Hands the blow to its target, which blocks, parries or takes it, and gives both sides what they gain. Anybody may have died, or
    /// ended its move, when this returns.
    Landing Strike(BaseClass::StageObject& target, std::vector<glm::vec3> points) const;
    /// After a blow that landed: the target may stay with this hit, and the hit with its target.
    void Lock(const Ref<BaseClass::TagMark>& target) const;
    /// Returns whether the hit has struck as often as it may.
    bool CheckOver() const;
    /// Those whom the hit has locked, or all that it finds.
    BaseClass::TargetController::Marks Targets(const BaseClass::IOnTriggerTest& touches) const;

    BaseClass::StageObject& owner;
    Ptr<MoveInfo> move;
    Ptr<Hit> hit;
    Ref<Transform> from; // its pushes are seen from there; null: from nowhere
    By by = By::Body;
    Battle::Enum::Space forces = Battle::Enum::Space::Self; // World: they are not turned
    const Projectile* shot = nullptr; // that strikes
    bool hadTargets = !hit->hitLockTarget.empty(); // as the pass began

private:
    void PushAttacker() const;
    void PullSelf(const BaseClass::StageObject& target) const;
    void SetForces(const BaseClass::StageObject& target) const;
    Landing Throw(BaseClass::StageObject& target) const;
};

}
