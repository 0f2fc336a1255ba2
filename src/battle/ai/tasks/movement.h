#pragma once

#include "battle/ai/navmeshdriver.h"
#include "battle/ai/tasks/aitask.h"

namespace task {

/// Base of all tasks that walk the fighter somewhere. They only say where to; its NavMeshDriver finds the way.
class NavMeshDriverMovement : public AiTask {
public:
    void OnStart() override;
    void OnEnd() override;
    void OnComplete() override;

    Var<float> ArriveDistance = 0.5f;
    bool StopOnTaskEnd = true; // otherwise the fighter walks on

protected:
    /// Returns false when the fighter can't walk now, or there is no way.
    bool SetDestination(const glm::vec3& destination);
    /// Returns whether the fighter has arrived at the place to which this task has sent it.
    bool HasArrived() const { return isUnderWay_ && navMeshDriver && navMeshDriver->HasArrived(); }
    bool IsPathPartial() const { return navMeshDriver && navMeshDriver->IsPathPartial(); }
    void Stop();
    /// The place is nearer than ArriveDistance, or the way has ended.
    bool IsThere(const glm::vec3& place) const;
    bool IsNear(const glm::vec3& place, float distance) const;

    Ref<M::Battle::NavMeshDriver> navMeshDriver;

private:
    bool isUnderWay_ = false;
};

/// For RotateToTarget: more degrees than any turn needs, so that the fighter turns at once.
inline constexpr float wholeTurn = 18000;

/// Returns the point of the ground that lies below or above `point`, or `point` itself if there is none.
glm::vec3 GroundBelow(World& world, const glm::vec3& point);
/// Returns how far a body gets from `from` before it touches a wall.
float FreeWay(World& world, const glm::vec3& from, const glm::vec3& direction, float length, float bodyRadius);
bool IsBlocked(World& world, const glm::vec3& from, const glm::vec3& direction, float length);

}
