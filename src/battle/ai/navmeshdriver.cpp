#include "battle/ai/navmeshdriver.h"

#include "battle/fighter/character.h"
#include "platform/vectors.h"

DESCRIBE(M::Battle::NavMeshDriver, IsWalk, StopDistance, SlowDistance, ClearTargetOnStop)

using glm::vec3;

namespace M::Battle {

void NavMeshDriver::OnCreate()
{
    character_ = object->Find<Character>();
    agent_ = object->Find<walk::Agent>();
    if (!agent_)
        agent_ = object->Add<walk::Agent>();
    agent_->timing = Timing::ByHand;
}

float NavMeshDriver::MovementSpeed() const
{
    const CharacterInfo& info = *character_->characterInfo;
    return IsWalk ? info.currentWalkForwardSpeed() : info.currentRunForwardSpeed();
}

float NavMeshDriver::RotationSpeed() const { return character_->characterInfo->currentRotateSpeed(); }

/// Stops the fighter. `isUseInput` says whether it reacts to input from now on.
void NavMeshDriver::Release(bool isUseInput)
{
    character_->ResetAxis();
    character_->IsUseInput = isUseInput;
}

void NavMeshDriver::IsEnabled(bool value)
{
    if (std::exchange(isEnabled_, value) == value)
        return;
    agentDestination_ = Nowhere;
    agent_->Halt();
    if (isTargetSet_ && character_)
        Release(!value);
}

void NavMeshDriver::TargetPosition(const vec3& place)
{
    target_ = nullptr;
    targetPosition_ = place;
    isTargetSet_ = place != Nowhere;
    hasArrived_ = false;
    if (isTargetSet_)
        return;
    agent_->Halt();
    isInSlowDistance_ = false;
    if (character_)
        character_->ResetAxis();
}

void NavMeshDriver::Target(Ref<Transform> target)
{
    TargetPosition(target ? target->WorldPosition() : Nowhere);
    target_ = target;
}

/// Plans a new path only if the destination has moved by more than 12 % of the remaining way, as planning is expensive.
void NavMeshDriver::SetDestination(const vec3& place)
{
    constexpr float toleratedShare = 0.12f;
    const float tolerance = agent_->HasPath() ? toleratedShare * agent_->Remaining() : 0;
    if (!hasArrived_ && (place == agentDestination_ || glm::distance(place, agentDestination_) <= tolerance))
        return;
    hasArrived_ = false;
    agentDestination_ = place;
    if (agent_->Go(place))
        return;
    agent_->Halt();
    agentDestination_ = Nowhere; // so the next step plans again; the fighter may just be in the air
}

/// Called on arrival. Stops the fighter and forgets the destination, unless `ClearTargetOnStop` is false.
void NavMeshDriver::ClearTarget()
{
    if (ClearTargetOnStop) {
        target_ = nullptr;
        targetPosition_ = Nowhere;
        isTargetSet_ = false;
    }
    agent_->Halt();
    isInSlowDistance_ = false;
    agentDestination_ = Nowhere;
}

/// Steers the fighter one step further along its path, and stops when it has arrived.
void NavMeshDriver::OnStep()
{
    if (!isEnabled_ || !isTargetSet_ || !character_ || !character_->characterInfo || character_->freeze())
        return;
    if (target_)
        targetPosition_ = target_->WorldPosition();
    SetDestination(targetPosition_);
    agent_->Follow();
    if (!agent_->HasPath()) {
        character_->ResetAxis(); // otherwise the fighter would keep its last direction
        return;
    }
    const float distance = agent_->Remaining();
    if (distance < StopDistance) {
        character_->ResetAxis();
        ClearTarget();
        hasArrived_ = true;
        return;
    }
    isInSlowDistance_ = distance < SlowDistance;
    Steer();
}

/// Turns the fighter towards the next corner of its path. It moves only if that corner is less than 90 degrees to the side.
void NavMeshDriver::Steer()
{
    const vec3 way = vectors::Direction(vectors::Flat(agent_->Next() - transform->WorldPosition()));
    const float yaw = way == vec3(0) ? 0 : vectors::Difference(vectors::Yaw(transform->rotation), vectors::Yaw(way));
    const float most = RotationSpeed() * world.clock.StepLength();
    const glm::quat turn = vectors::Turned(most > 0 ? glm::clamp(yaw, -most, most) : yaw);
    character_->horizontalDirection = std::abs(yaw) < 90 ? turn * vectors::forward * MovementSpeed() : vec3(0);
    character_->IsUseInput = false;
    character_->Rotate(turn);
}

}
