#include "battle/actors/waves/enemytracker.h"
#include "battle/ai/tasks/movement.h"
#include "battle/fighter/moves/basicmoves.h"
#include "battle/fighter/moves/moveinfo.h"
#include "battle/fighter/moves/movesetscript.h"
#include "platform/vectors.h"

using glm::vec3;
using M::Battle::AIActionData, M::Battle::Character, M::Battle::HateData, M::Battle::NavMeshDriver;

namespace task {

namespace {

const vec3 noPatrol { -1000 }; // stands for a missing position

/// Returns the position of the target, or `otherwise` if there is no target.
vec3 PlaceOf(const Target& target, const Var<vec3>& otherwise) { return *target ? (*target)->transform->WorldPosition() : *otherwise; }

}

/// Moves the fighter to its target, to its leader or to a position.
class Seek : public NavMeshDriverMovement {
public:
    void OnStart() override;
    Status OnTick() override;
    void OnComplete() override
    {
        NavMeshDriverMovement::OnComplete();
        tracker_ = nullptr;
    }

    Target target;
    Var<vec3> targetPosition; // used if there is no target
    bool ArriveSurface = false; // true: ignores differences in height
    bool useWaitTime = false;
    float waitSuccess = 0; // succeeds after this many seconds
    float waitBefore = 0; // after this many seconds the destination isn't updated any more
    bool IsWalk = false; // true: walks instead of running, if the fighter has a clip for that
    bool IsFollowLeader = false; // true: moves to the fighter's place beside the leader of its wave
    bool CheckLeaderMove = false; // true: doesn't succeed while the leader moves
    bool CheckHasPath = false; // true: fails if no path leads to the target
    bool AddIgnore = false; // true: also ignores that target from then on

private:
    vec3 Goal() const;
    bool IsNearTarget() const;
    bool HasPassed(float seconds) const { return useWaitTime && seconds > 0.01f && start_ + seconds < Now(); }

    Ref<Tidewell::TidewellEnemyTracker> tracker_;
    double start_ = 0;
};

/// Starts to move to the goal. The fighter runs, unless it should walk and has an animation for that.
void Seek::OnStart()
{
    NavMeshDriverMovement::OnStart();
    if (targetPosition.IsAbsent())
        targetPosition = NavMeshDriver::Nowhere;
    start_ = Now();
    const Ref<Character> me = Me();
    const auto basic = me && me->MoveSetScript() ? me->MoveSetScript()->basicMoves : nullptr;
    navMeshDriver->IsWalk = IsWalk && basic && !basic->walkForward.clip1.empty();
    if (IsFollowLeader && !tracker_)
        tracker_ = FindAbove<Tidewell::TidewellEnemyTracker>(Self());
    SetDestination(Goal());
}

/// Returns the fighter's place beside its leader, if it follows one, or else the position of the target.
vec3 Seek::Goal() const
{
    const vec3 follow = IsFollowLeader && tracker_ ? tracker_->GetFollowPos() : vec3(0);
    return follow != vec3(0) ? follow : PlaceOf(target, targetPosition);
}

bool Seek::IsNearTarget() const
{
    if (!*target)
        return *targetPosition != NavMeshDriver::Nowhere && IsNear(*targetPosition, *ArriveDistance);
    vec3 way = (*target)->transform->WorldPosition() - Place();
    if (ArriveSurface)
        way = vectors::Flat(way);
    return glm::length(way) < *ArriveDistance;
}

/// Succeeds when the fighter is near its goal. Fails if the fighter can't get there.
Status Seek::OnTick()
{
    if (HasPassed(waitSuccess))
        return Status::Success;
    if (HasPassed(waitBefore))
        return Status::Running;
    const bool isLeaderStill = !IsFollowLeader || !CheckLeaderMove || !tracker_ || !tracker_->GetLeaderIsMove();
    if (IsNearTarget() && isLeaderStill)
        return Status::Success;
    if (HasArrived() || !SetDestination(Goal()))
        return Status::Failure;
    if (!CheckHasPath || !IsPathPartial())
        return Status::Running;
    if (AddIgnore && Data())
        Data()->Ignore(*target);
    return Status::Failure;
}

// Patrols

/// Chooses a random position near a target, which other tasks can use.
class PatrolPos : public AiTask {
public:
    void OnStart() override
    {
        if (targetPosition.IsAbsent())
            targetPosition = noPatrol;
        patrolPosition = Around(*this, PlaceOf(target, targetPosition), Between(minRadius, maxRadius) + *bodyRadius, *bodyRadius);
    }
    Status OnTick() override { return Result(*target || *targetPosition != noPatrol); }

    /// Returns a random point on the ground at `radius` from the centre, or nearer if a wall is in the way.
    template <class Asking>
    static vec3 Around(Asking& asking, const vec3& centre, float radius, float bodyRadius)
    {
        World& world = asking.Self()->world;
        const vec3 way = vectors::Turned(world.random.Share() * 360) * vectors::forward;
        return GroundBelow(world, centre + way * FreeWay(world, centre, way, radius, bodyRadius));
    }

    Var<vec3> patrolPosition; // the result
    Target target;
    Var<vec3> targetPosition; // used if there is no target
    float minRadius = 0, maxRadius = 0;
    Var<float> bodyRadius;
};

/// Patrols: waits a moment, then walks to the fighter's next guide position or, without any, to a random point around a place.
class SeekPatrol : public NavMeshDriverMovement {
public:
    void OnStart() override
    {
        NavMeshDriverMovement::OnStart();
        waitEnd_ = Now() + Between(waitMinTime, waitMaxTime);
        isWaiting_ = waitEnd_ - Now() > 0.1;
        patrolPosition = noPatrol;
        if (!autoPatrol) {
            if (!Data())
                return;
            const vec3 guide = randomPoint ? Data()->GetRandomGuidePos() : Data()->GetNextGuidePos(Place());
            if (guide != vec3(0)) {
                patrolPosition = guide;
                return;
            }
        }
        const float radius = Between(minPatrolRadius, maxPatrolRadius) + *bodyRadius;
        patrolPosition = PatrolPos::Around(*this, PlaceOf(target, targetPosition), radius, *bodyRadius);
    }

    Status OnTick() override
    {
        if (!*target && *patrolPosition == noPatrol)
            return Status::Failure;
        if (isWaiting_ && Now() < waitEnd_)
            return Status::Running;
        if (IsThere(*patrolPosition))
            return Status::Success;
        return SetDestination(*patrolPosition) ? Status::Running : Status::Failure;
    }

    Target target; // the centre of the patrol
    Var<vec3> targetPosition; // used if there is no target
    Var<vec3> patrolPosition; // the destination that was chosen
    float waitMinTime = 0, waitMaxTime = 0;
    bool autoPatrol = false; // true: always chooses a random point instead of guide positions
    bool randomPoint = false; // true: a random guide position instead of the next one
    float minPatrolRadius = 0, maxPatrolRadius = 0;
    Var<float> bodyRadius;

private:
    double waitEnd_ = 0;
    bool isWaiting_ = false;
};

// Tasks that move around a target, or away from it

/// Moves the fighter to the side of its target, or behind it.
class SeekPoint : public NavMeshDriverMovement {
public:
    void OnStart() override
    {
        NavMeshDriverMovement::OnStart();
        waitEnd_ = Now() + waitTime;
        nextCheck_ = Now() + limitedTime;
        if (const json::value* chance = Setting())
            startChance = values::ParsedFloat(*chance);
        mayRun_ = Between(0, 100) < startChance;
        if (!*target)
            return;
        const Transform& other = *(*target)->transform;
        const float half = maxAngle / 2; // measured from straight behind the target, to its left or right
        const vec3 from = other.WorldPosition() + vec3(0, 2, 0);
        const vec3 way
            = vectors::Turned(Chance().Share() > 0.5f ? 180 + half : 180 - half) * (glm::mat3(other.Matrix()) * vectors::forward);
        const float distance = Between(minDistance, maxDistance);
        World& world = Self()->world;
        point_ = GroundBelow(world, from + vectors::Direction(way) * FreeWay(world, from, way, distance, *bodyRadius));
        lastDistance_ = glm::distance(Place(), point_);
    }

    Status OnTick() override
    {
        if (!mayRun_ || !*target)
            return Status::Failure;
        if (useWaitTime && waitEnd_ < Now())
            return Status::Success;
        if (useLimited && Now() > nextCheck_) {
            nextCheck_ = Now() + limitedTime;
            const float distance = glm::distance(Place(), point_);
            if (lastDistance_ - distance <= limitedDistance)
                return Status::Failure;
            lastDistance_ = distance;
        }
        if (IsThere(point_))
            return Status::Success;
        return SetDestination(point_) ? Status::Running : Status::Failure;
    }

    Target target;
    float startChance = 100; // probability in percent
    float minDistance = 0, maxDistance = 0;
    float maxAngle = 180; // 180: beside the target; smaller angles: behind it
    bool useLimited = false; // true: fails if the fighter comes less than `limitedDistance` closer in `limitedTime` seconds
    float limitedTime = 0.5f, limitedDistance = 0.5f;
    bool useWaitTime = false; // succeeds after `waitTime` seconds
    float waitTime = 1;
    Var<float> bodyRadius;

private:
    vec3 point_ { 0 };
    double waitEnd_ = 0, nextCheck_ = 0;
    float lastDistance_ = 0;
    bool mayRun_ = false;
};

/// Moves the fighter away from its target or, without one, backwards.
class SeekRetreat : public NavMeshDriverMovement {
public:
    void OnStart() override;
    Status OnTick() override;

    Target target;
    Var<vec3> targetPosition; // the destination that was chosen
    Var<vec3> origPosition; // used as destination if all directions are blocked
    Var<float> retreatDistance;
    float relativeDistance = 0.5f; // added to retreatDistance
    bool relativeTarget = false; // true: the distance is measured from the target; false: from the fighter's position at the start
    float maxAngle = 90;
    int32_t maxRaycasts = 3; // number of directions to try within maxAngle
    bool ensureRetreat = false; // true: if these are blocked, also tries the other directions, in steps of ensureAngle degrees
    float ensureAngle = 15;
    bool updateOrigPos = false; // true: the chosen destination also replaces `origPosition`
    Var<int32_t> retreatCount; // decreases by one with every retreat
    bool checkIsGround = false; // true: fails while the fighter is in the air
    bool useWaitTime = false; // succeeds after `waitTime` seconds
    float waitTime = 1;
    Var<float> bodyRadius;

private:
    std::optional<vec3> Choose();
    /// How far the fighter has to move in this direction to reach the wanted distance. Returns nullopt if it can't be reached that way.
    std::optional<float> Length(const vec3& away, const vec3& way) const;

    vec3 start_ { 0 };
    float distance_ = 0;
    double waitEnd_ = 0;
    bool canStart_ = false;
};

/// Returns how far the fighter has to move in the direction `way` to reach the wanted distance, or nullopt if it can't be reached that way.
std::optional<float> SeekRetreat::Length(const vec3& away, const vec3& way) const
{
    if (!relativeTarget)
        return distance_;
    // Intersection of the direction with a circle of radius `distance_` around the target.
    const float b = glm::dot(away, way), root = b * b - glm::dot(away, away) + distance_ * distance_;
    const float length = root < 0 ? -1 : std::sqrt(root) - b;
    return length < 0 ? std::nullopt : std::optional(length);
}

/// Chooses an unblocked place to retreat to: first in directions away from the target, then, with `ensureRetreat`, in the others.
std::optional<vec3> SeekRetreat::Choose()
{
    World& world = Self()->world;
    const vec3 from = Place() + vec3(0, 3, 0);
    const vec3 away = *target ? vectors::Flat(from - (*target)->transform->WorldPosition()) : -Forward();
    const float step = maxRaycasts > 1 ? maxAngle / float(maxRaycasts - 1) : 0;
    std::vector<vec3> ways;
    float angle = 0;
    for (int32_t i = 0; i < maxRaycasts; ++i) {
        angle = maxRaycasts > 1 ? step * float(i) - maxAngle / 2 : 0;
        ways.push_back(vectors::Turned(angle) * away);
    }
    size_t first = ways.size(); // number of directions within maxAngle; these are tried first
    const float further = std::max(ensureAngle, 1.f);
    for (int32_t i = 1; ensureRetreat && i <= int32_t((360 - maxAngle) / further); ++i)
        ways.push_back(vectors::Turned(angle + further * float(i)) * away);
    while (!ways.empty()) {
        const size_t at = Chance().Below(first > 0 ? first-- : ways.size());
        const vec3 way = vectors::Direction(ways[at]);
        ways.erase(ways.begin() + ptrdiff_t(at));
        const auto length = Length(away, way);
        if (length && !IsBlocked(world, from, way, *length + *bodyRadius))
            return from + way * *length;
    }
    return {};
}

/// Chooses a place for the retreat, and starts to move there. If all directions are blocked, the fighter returns to `origPosition`.
void SeekRetreat::OnStart()
{
    NavMeshDriverMovement::OnStart();
    if (retreatCount.IsBound())
        retreatCount = *retreatCount - 1;
    distance_ = *retreatDistance + relativeDistance;
    waitEnd_ = Now() + waitTime;
    start_ = Place();
    const auto chosen = Choose();
    const vec3 ground = chosen ? GroundBelow(Self()->world, *chosen) : *origPosition;
    const bool hasGround = !chosen || ground != *chosen; // no ground below the chosen point: keep the old destination
    if (hasGround)
        targetPosition = ground;
    if (chosen && hasGround && updateOrigPos)
        origPosition = ground;
    canStart_ = !checkIsGround || (Me() && Me()->IsGrounded());
    if (canStart_)
        SetDestination(*targetPosition);
}

/// Succeeds when the fighter is far enough away or has reached the chosen place, or when its time is over.
Status SeekRetreat::OnTick()
{
    if (!canStart_)
        return Status::Failure;
    const bool isTimeOver = useWaitTime && waitEnd_ < Now();
    const bool isFarEnough
        = relativeTarget ? *target && !IsNear((*target)->transform->WorldPosition(), distance_) : !IsNear(start_, distance_);
    if (isTimeOver || isFarEnough || IsThere(*targetPosition))
        return Status::Success;
    return SetDestination(*targetPosition) ? Status::Running : Status::Failure;
}

// Tests of where other fighters stand

/// Examines the fighters of the hate table who are in reach of an action. Tests whether one stands behind this fighter, and can choose one
/// of those or the one in the middle of the group as a target.
class ConnectMoveProcess : public AiTask {
public:
    void OnStart() override
    {
        isBehind_ = false;
        const AIActionData* action = Me() ? Data()->FindAction(*actionStr) : nullptr;
        if (!action)
            return;
        for (const Ptr<M::MoveInfo>& move : action->moveList)
            attackDistance = std::max(attackDistance, move->attackDistance);
        const auto behind = Near(/*isBehind=*/true);
        isBehind_ = checkBehind && !behind.empty();
        if (useRandomBehind && !behind.empty())
            returnObj = behind[Chance().Below(behind.size())];
        if (useDirMostEnemy)
            FindMiddle();
    }
    Status OnTick() override { return Result(useResult ? isBehind_ : bool(*returnObj)); }

    Target returnObj;
    Var<std::string> actionStr;
    bool checkBehind = false, useRandomBehind = false, useDirMostEnemy = false;
    bool useResult = false; // true: succeeds only if somebody stands behind the fighter
    float attackDistance = 0; // minimum reach; a longer reach of the action replaces it

private:
    // Returns the fighters in reach or, with `isBehind`, only those behind this fighter.
    std::vector<Ref<GameObject>> Near(bool isBehind) const
    {
        std::vector<Ref<GameObject>> near;
        for (const HateData& entry : Data()->hateDataList) {
            const vec3 way = entry.obj ? entry.obj->transform->WorldPosition() - Place() : vec3(0);
            if (entry.obj && glm::length(way) < attackDistance && (!isBehind || glm::dot(Forward(), way) < 0))
                near.push_back(entry.obj);
        }
        return near;
    }

    // Chooses the fighter in the middle of those in reach: the one with the smallest distances to all others.
    void FindMiddle()
    {
        const auto near = Near(/*isBehind=*/false);
        const auto sum = [&near](const Ref<GameObject>& each) {
            float all = 0;
            for (const Ref<GameObject>& other : near) {
                const vec3 way = other->transform->WorldPosition() - each->transform->WorldPosition();
                all += glm::dot(way, way);
            }
            return all;
        };
        if (!near.empty())
            returnObj = *std::ranges::min_element(near, {}, sum);
    }

    bool isBehind_ = false;
};

}

DESCRIBE(task::Seek, target, targetPosition, ArriveSurface, useWaitTime, waitSuccess, waitBefore, IsWalk, IsFollowLeader, CheckLeaderMove,
    CheckHasPath, AddIgnore)
DESCRIBE(task::PatrolPos, patrolPosition, target, targetPosition, minRadius, maxRadius, bodyRadius)
DESCRIBE(task::SeekPatrol, target, targetPosition, patrolPosition, waitMinTime, waitMaxTime, autoPatrol, randomPoint, minPatrolRadius,
    maxPatrolRadius, bodyRadius)
DESCRIBE(task::SeekPoint, target, startChance, minDistance, maxDistance, maxAngle, useLimited, limitedTime, limitedDistance, useWaitTime,
    waitTime, bodyRadius)
DESCRIBE(task::SeekRetreat, target, targetPosition, origPosition, retreatDistance, relativeDistance, relativeTarget, maxAngle, maxRaycasts,
    ensureRetreat, ensureAngle, updateOrigPos, retreatCount, checkIsGround, useWaitTime, waitTime, bodyRadius)
DESCRIBE(task::ConnectMoveProcess, returnObj, actionStr, checkBehind, useRandomBehind, useDirMostEnemy, useResult, attackDistance)
