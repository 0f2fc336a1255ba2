#pragma once

#include "platform/component.h"
#include "platform/walk/agent.h"

#include <limits>

namespace M::Battle {

class Character;

/// Walks a fighter to a place, around whatever stands in its way. It steers the fighter as a stick would, so everything that keeps a
/// fighter from walking keeps it, too.
class NavMeshDriver : public Component {
public:
    static constexpr int Order = -50; // after the trees, before the fighters
    /// The value of a destination that stands for none.
    static inline const glm::vec3 Nowhere { std::numeric_limits<float>::lowest() };

    bool IsEnabled() const { return isEnabled_; }
    /// Switched off, it gives the fighter back to its controls.
    void IsEnabled(bool value);

    const glm::vec3& TargetPosition() const { return targetPosition_; }
    /// Sets the destination. `Nowhere` stops the fighter.
    void TargetPosition(const glm::vec3& place);
    /// Follows a target that may move.
    void Target(Ref<Transform> target);
    bool IsTargetSet() const { return isTargetSet_; }
    /// Whether the last destination was reached, and there is no new one.
    bool HasArrived() const { return hasArrived_; }
    bool IsInSlowDistance() const { return isInSlowDistance_; }

    const Ref<walk::Agent>& Agent() const { return agent_; }
    /// The way found ends short of the destination.
    bool IsPathPartial() const { return agent_->HasPath() && !agent_->Complete(); }
    const Ref<Character>& Fighter() const { return character_; }
    float MovementSpeed() const;
    float RotationSpeed() const;

    bool IsWalk = false; // rather than run
    float StopDistance = 0.1f;
    float SlowDistance = 4;
    bool ClearTargetOnStop = true; // when it has arrived

private:
    void OnCreate() override;
    void OnStep() override;
    void OnDisable() override { agent_->Halt(); }

    void SetDestination(const glm::vec3& place);
    void ClearTarget();
    void Release(bool isUseInput);
    void Steer();

    Ref<Character> character_;
    Ref<walk::Agent> agent_;
    Ref<Transform> target_;
    glm::vec3 targetPosition_ = Nowhere, agentDestination_ = Nowhere;
    bool isEnabled_ = false;
    bool isTargetSet_ = false, hasArrived_ = false, isInSlowDistance_ = false;
};

}
