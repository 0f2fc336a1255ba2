#pragma once

#include "battle/ai/navmeshdriver.h"
#include "battle/ai/tasks/aitask.h"

namespace task {

/// Base class of all tasks that move the fighter. They set a destination, and the fighter's NavMeshDriver finds the path.
class NavMeshDriverMovement : public AiTask {
public:
    void OnStart() override;
    void OnEnd() override;
    void OnComplete() override;

    Var<float> ArriveDistance = 0.5f;
    bool StopOnTaskEnd = true; // false: the fighter keeps moving after the task has ended

protected:
    /// Sends the fighter to a place. Returns false if there is no destination, or the fighter can't move now.
    bool SetDestination(const glm::vec3& destination);
    /// Whether the fighter has arrived at the destination that this task has set.
    bool HasArrived() const { return isUnderWay_ && navMeshDriver && navMeshDriver->HasArrived(); }
    bool IsPathPartial() const { return navMeshDriver && navMeshDriver->IsPathPartial(); }
    void Stop();
    /// Whether the place is within ArriveDistance, or the fighter has reached the end of its path.
    bool IsThere(const glm::vec3& place) const;
    bool IsNear(const glm::vec3& place, float distance) const;

    Ref<M::Battle::NavMeshDriver> navMeshDriver;

private:
    bool isUnderWay_ = false;
};

/// The angle by which RotateToTarget may turn a fighter in one call, in degrees. It is so large that the fighter faces its target at once.
inline constexpr float immediateTurn = 18000;

/// Returns the point of the ground that lies below or above `point`, or `point` itself if there is none.
glm::vec3 GroundBelow(World& world, const glm::vec3& point);
/// Returns how far a body can move in this direction, at most `length`, before it touches a wall.
float FreeWay(World& world, const glm::vec3& from, const glm::vec3& direction, float length, float bodyRadius);
/// Returns whether a wall stands in this direction within `length` metres.
bool IsBlocked(World& world, const glm::vec3& from, const glm::vec3& direction, float length);

}
