/*
 * Carries out the movement that tasks share: it hands destinations to a NavMeshDriver, casts rays
 * against walls and ground, and turns the fighter. A derived task calls the base OnStart first,
 * which fetches the driver, and then SetDestination, which enables it. IsThere and HasArrived then
 * tell when to finish. The ray functions keep no state, so tasks can combine them to choose a
 * point. The two turning tasks don't use the driver: they act on the fighter's own scripts.
 */
#include "battle/ai/tasks/movement.h"

#include "battle/fighter/controls/controlsscript.h"
#include "core/constutility.h"
#include "core/scene/layermask.h"
#include "platform/bodies/space.h"
#include "platform/vectors.h"

using glm::vec3;
using M::Battle::Character, M::Battle::NavMeshDriver;

namespace task {

void NavMeshDriverMovement::OnStart()
{
    // Without this reset, HasArrived could report the arrival of an earlier run before this one
    // has set a destination.
    isUnderWay_ = false;
    if (!navMeshDriver)
        navMeshDriver = Mind().controller->Driver();
}

void NavMeshDriverMovement::OnEnd()
{
    if (StopOnTaskEnd)
        Stop();
}

void NavMeshDriverMovement::OnComplete()
{
    // Unlike OnEnd, this stops the driver even if StopOnTaskEnd is false. Dropping the reference
    // makes the next OnStart fetch the driver again.
    Stop();
    navMeshDriver = nullptr;
}

void NavMeshDriverMovement::Stop()
{
    if (navMeshDriver)
        navMeshDriver->IsEnabled(false);
}

bool NavMeshDriverMovement::SetDestination(const vec3& destination)
{
    if (destination == NavMeshDriver::Nowhere || !navMeshDriver)
        return false;
    // A refusal leaves the driver and isUnderWay_ as they were. A driver without a fighter passes
    // this test.
    if (const Ref<Character>& fighter = navMeshDriver->Fighter(); fighter && !fighter->CanControlMovement())
        return false;
    navMeshDriver->IsEnabled(true);
    isUnderWay_ = true;
    // Tasks call this on every tick, so an unchanged destination isn't set again.
    if (!navMeshDriver->IsTargetSet() || navMeshDriver->TargetPosition() != destination)
        navMeshDriver->TargetPosition(destination);
    return true;
}

bool NavMeshDriverMovement::IsNear(const vec3& place, float distance) const
{
    const vec3 way = place - Place();
    // Compares squares, which saves the root. Height counts too, and a distance of 0 is never
    // near.
    return glm::dot(way, way) < distance * distance;
}

bool NavMeshDriverMovement::IsThere(const vec3& place) const { return IsNear(place, *ArriveDistance) || HasArrived(); }

// Walls and ground

namespace {

/// Returns where a ray first hits something on this layer, or nullopt.
std::optional<bodies::Hit> Cast(World& world, const vec3& from, const vec3& way, std::string_view layer)
{
    bodies::Asked asked;
    asked.layers.bits = LayerMask::GetMask({ layer });
    return world.Get<bodies::Space>().Cast(bodies::Shape::Point(), from, way, asked);
}

}

vec3 GroundBelow(World& world, const vec3& point)
{
    // The ray runs from 100 above the point to 100 below it: for a height of 5, from 105 down to
    // -95. The highest ground in that span wins, even if it lies above the point.
    const auto ground = Cast(world, point + vec3(0, 100, 0), { 0, -200, 0 }, ConstUtility::LayerGround);
    return ground ? ground->point : point;
}

bool IsBlocked(World& world, const vec3& from, const vec3& direction, float length)
{
    return bool(Cast(world, from, vectors::Direction(direction) * length, ConstUtility::LayerWall));
}

float FreeWay(World& world, const vec3& from, const vec3& direction, float length, float bodyRadius)
{
    const auto wall = Cast(world, from, vectors::Direction(direction) * length, ConstUtility::LayerWall);
    // A wall 3 away leaves 2.5 for a radius of 0.5; one closer than the radius leaves 0, never a
    // negative way.
    return wall ? std::max(0.f, glm::distance(from, wall->point) - bodyRadius) : length;
}

// Tasks that turn the fighter

/// Turns the fighter to its target, once or for a number of seconds.
class FaceToTarget : public AiTask {
public:
    void OnStart() override
    {
        // The defaults of -1 select waitTime, and so do equal limits such as 2 and 2.
        const bool isRandom = randomWaitMin > 0 && randomWaitMax > 0 && randomWaitMin < randomWaitMax;
        end_ = Now() + (isRandom ? Between(randomWaitMin, randomWaitMax) : *waitTime);
        success_ = false;
        Rotate();
    }
    Status OnTick() override
    {
        if (continueRotate) {
            Rotate();
            if (Now() <= end_)
                return Status::Running;
        }
        return Result(success_);
    }

    Target targetObj;
    Var<float> waitTime;
    bool continueRotate = false;
    float randomWaitMin = -1, randomWaitMax = -1;

private:
    void Rotate()
    {
        const Ref<Character> me = Me();
        // Keeps success_ from the last turn, so a stun during a continued rotation doesn't change
        // the result.
        if (me && me->currentSubState() == M::Enums::SubStates::Stunned)
            return; // a stunned fighter can't turn
        success_ = me && me->ControlsScript() && *targetObj && me->ControlsScript()->RotateToTarget((*targetObj)->transform, immediateTurn);
    }

    bool success_ = false;
    double end_ = 0;
};

/// Turns the fighter in a random direction that no wall blocks.
class FreeRotate : public AiTask {
public:
    void OnStart() override
    {
        Note(*this, "Debug Start: ");
        const vec3 from = Place() + vectors::up;
        const vec3 ahead = vectors::Flat(*target ? (*target)->transform->WorldPosition() - Place() : Forward());
        // The defaults give steps of 210 / 7 = 30 degrees, from -105 to 105. A single ray goes
        // straight ahead, which also avoids a division by zero.
        const float step = maxRaycasts > 1 ? maxAngle / float(maxRaycasts - 1) : 0, first = maxRaycasts > 1 ? -maxAngle / 2 : 0;
        std::vector<vec3> ways;
        for (int32_t i = 0; i < maxRaycasts; ++i)
            ways.push_back(vectors::Turned(first + step * float(i)) * ahead);
        chosen_ = ways.empty() ? vec3(0) : ways[Chance().Below(ways.size())]; // used if all directions are blocked
        while (!ways.empty()) {
            const size_t at = Chance().Below(ways.size());
            if (!IsBlocked(Self()->world, from, ways[at], rayDistance + *bodyRadius)) {
                chosen_ = ways[at];
                break;
            }
            // Removing blocked directions ensures that the loop ends and that none is tested
            // twice.
            ways.erase(ways.begin() + ptrdiff_t(at));
        }
    }
    Status OnTick() override
    {
        const Ref<Character> me = Me();
        if (chosen_ == vec3(0) || !me || !me->PhysicsScript() || !me->PhysicsScript()->actorController)
            return Status::Failure;
        me->PhysicsScript()->actorController->SetRotation(vectors::Upright(chosen_));
        return Status::Success;
    }

    Target target; // the directions are centred on this target; by default on the fighter's own direction
    Var<float> bodyRadius;
    float maxAngle = 210;
    int32_t maxRaycasts = 8;
    float rayDistance = 2;

private:
    // Zero means that there was no direction to choose from, as with maxRaycasts 0; OnTick then
    // fails.
    vec3 chosen_ { 0 };
};

}

DESCRIBE(task::NavMeshDriverMovement, ArriveDistance, StopOnTaskEnd)
DESCRIBE(task::FaceToTarget, targetObj, waitTime, continueRotate, randomWaitMin, randomWaitMax)
DESCRIBE(task::FreeRotate, target, bodyRadius, maxAngle, maxRaycasts, rayDistance)
