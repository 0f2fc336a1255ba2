#pragma once

#include "platform/component.h"
#include "platform/walk/agent.h"

#include <limits>

namespace M::Battle {

class Character;

/// Moves a fighter to a destination, around obstacles. It sets the fighter's direction like a player's stick. So whatever stops a player,
/// such as a stun, stops this fighter, too.
class NavMeshDriver : public Component {
public:
    static constexpr int Order = -50; // runs after the behaviour trees and before the fighters
    /// Used as a destination, it means that there is none.
    static inline const glm::vec3 Nowhere { std::numeric_limits<float>::lowest() };

    bool IsEnabled() const { return isEnabled_; }
    /// Switches the navigation on or off. While it leads the fighter to a destination, the fighter doesn't react to input.
    void IsEnabled(bool value);

    const glm::vec3& TargetPosition() const { return targetPosition_; }
    /// Sets the destination. `Nowhere` stops the fighter.
    void TargetPosition(const glm::vec3& place);
    /// Follows a target, even if it moves. Null stops the fighter.
    void Target(Ref<Transform> target);
    bool IsTargetSet() const { return isTargetSet_; }
    /// Whether the fighter has reached the last destination, and no new one has been set.
    bool HasArrived() const { return hasArrived_; }
    bool IsInSlowDistance() const { return isInSlowDistance_; }

    const Ref<walk::Agent>& Agent() const { return agent_; }
    /// Whether the path ends before the destination, as no complete path exists.
    bool IsPathPartial() const { return agent_->HasPath() && !agent_->Complete(); }
    const Ref<Character>& Fighter() const { return character_; }
    float MovementSpeed() const;
    float RotationSpeed() const;

    bool IsWalk = false; // true: the fighter walks; false: it runs
    float StopDistance = 0.1f;
    float SlowDistance = 4;
    bool ClearTargetOnStop = true; // true: forgets the destination on arrival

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
