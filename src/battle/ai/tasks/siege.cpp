#include "battle/actors/waves/spawnmanager.h"
#include "battle/ai/siegecontroller.h"
#include "battle/ai/tasks/aitask.h"
#include "platform/walk/mesh.h"

using glm::vec3;
using M::Battle::Character, M::Battle::SiegeController, M::Battle::SpawnManager;

namespace task {

namespace {

/// Returns whether a fighter is among the attackers around a target or, with `isFar`, among those who wait farther out.
bool IsIn(const Ref<SiegeController>& ring, const Ref<Character>& fighter, bool isFar)
{
    return ring && fighter && std::ranges::find(ring->List(isFar), fighter) != ring->List(isFar).end();
}

}

/// Tests whether the fighter has a place around its target. SiegeController assigns these places.
class IsSiege : public AiCondition {
public:
    bool OnTest() override
    {
        const bool isIn = IsIn(SiegeController::Of(*target), Me(), /*isFar=*/false);
        if (!isIn && Me())
            destination = Ref<GameObject>();
        return isIn;
    }

    Target target;
    Target destination; // the place; cleared when the fighter has lost it
};

/// Requests a place around the target from its SiegeController.
class SiegeJoin : public AiTask {
public:
    Status OnTick() override
    {
        const Ref<Character> me = Me();
        const Ref<SiegeController> ring = SiegeController::Of(*target);
        if (!me || !ring)
            return Status::Failure;
        if (IsIn(ring, me, isFar)) {
            if (!isFar)
                destination = ring->PlaceOf(me); // the variable may still hold a place around another target
            return Status::Success;
        }
        if (isFar)
            return Result(ring->AddFar(me));
        destination = ring->Add(me, *distance);
        if (!*destination)
            return Status::Failure;
        firstSeige = true;
        return Status::Success;
    }

    Target target;
    Var<float> distance; // distance of the place from the target
    Target destination; // the place that was assigned
    bool isFar = false; // true: only joins the list of those who wait farther out, without a place
    Var<bool> firstSeige; // becomes true when the fighter gets a new place
};

/// Like SiegeJoin, but tries all targets in sight until one has a free place.
class SiegeJoinList : public AiTask {
public:
    Status OnTick() override
    {
        const Ref<Character> me = Me();
        for (const Ref<GameObject>& seen : me ? Data()->SeeObjectList : std::vector<Ref<GameObject>>()) {
            const Ref<SiegeController> ring = SiegeController::Of(seen);
            if (!isFar)
                destination = ring ? ring->Add(me, *distance) : nullptr;
            if (isFar ? !ring || !ring->AddFar(me) : !*destination)
                continue;
            returnedObj = seen;
            if (!isFar)
                firstSeige = true;
            return Status::Success;
        }
        return Status::Failure;
    }

    Target returnedObj; // the target with the free place
    Var<float> distance;
    Target destination;
    bool isFar = false;
    Var<bool> firstSeige;
};

/// Finds out where the next enemies will appear: the first reachable spawner that hasn't started yet.
class FindSpawn : public AiTask {
public:
    void OnStart() override
    {
        Ref<GameObject> found = SpawnManager::IsValid() ? Find(/*isAny=*/false) : nullptr;
        if (!found && checkAll && SpawnManager::IsValid())
            found = Find(/*isAny=*/true);
        hasFound_ = found && SpawnPoint.IsBound();
        if (hasFound_)
            SpawnPoint = found;
    }
    Status OnTick() override { return Result(hasFound_); }

    Target SpawnPoint;
    bool checkStart = false; // true: searches spawners that have started instead
    bool checkAll = false; // true: if none is found, searches all spawners

private:
    /// Returns a point of the first spawner that fits, or null if no path leads there. With `isAny`, it may have started or ended already.
    Ref<GameObject> Find(bool isAny) const
    {
        SpawnManager::Spawner next;
        for (const SpawnManager::Spawner& each : SpawnManager::I()->All()) {
            const bool isWanted = each && !each->ignoreArrow && each->spawnIndex < Tidewell::TidewellScript::Unguided
                && (isAny || (each->isStartSpawn == checkStart && !each->isEndSpawn));
            if (isWanted && (!next || each->spawnIndex < next->spawnIndex))
                next = each;
        }
        const auto points = next ? next->object->FindAll<Tidewell::TidewellPointCheck>() : std::vector<Ref<Tidewell::TidewellPointCheck>>();
        return !points.empty() && IsReachable(points.front()->transform->WorldPosition()) ? points.front()->object : nullptr;
    }

    /// Whether a path leads to the place. A path that is shorter than the straight line can't be complete.
    bool IsReachable(const vec3& place) const
    {
        const walk::Path path = Self()->world.Get<walk::Mesh>().Find(Place(), place);
        if (!path)
            return false;
        const float straight = glm::distance(Place(), place), length = glm::distance(Place(), path.corners.front()) + path.Length();
        return length > straight - 0.3f;
    }

    bool hasFound_ = false;
};

/// Finds a spawner that isn't active yet, so that the fighter can wait there for the next wave.
class CheckSpawn : public AiTask {
public:
    void OnStart() override
    {
        Note(*this, "Debug : ");
        hasFound_ = useChance > Chance().Share() * 100 && SpawnManager::IsValid() && Find();
    }
    Status OnTick() override { return Result(hasFound_); }

    Target spawnObject;
    Var<vec3> spawnPosition;
    float useChance = 100; // probability in percent
    bool randomSpawn = false; // true: a random spawner instead of the nearest one
    bool randomPoint = false; // true: a random spawn point instead of the first one

private:
    // Chooses a place at which a wave will appear: a spawn point or, without any, the entrance to its area.
    bool Find()
    {
        std::vector<Ref<Transform>> places;
        for (const SpawnManager::Spawner& each : SpawnManager::I()->All()) {
            if (!each || !each->isOpen || each->isActive || each->isEndSpawn)
                continue;
            const auto points = each->object->FindAll<Tidewell::TidewellPointCheck>();
            if (!points.empty())
                places.push_back(points[randomPoint ? Chance().Below(points.size()) : 0]->transform);
            else if (each->GuidePoint)
                places.push_back(each->GuidePoint->transform);
        }
        if (places.empty())
            return false;
        const vec3 own = Place();
        const auto distance = [&own](const Ref<Transform>& place) { return glm::distance(place->WorldPosition(), own); };
        const Ref<Transform> chosen = randomSpawn ? places[Chance().Below(places.size())] : *std::ranges::min_element(places, {}, distance);
        spawnObject = chosen->object;
        spawnPosition = chosen->WorldPosition();
        return true;
    }

    bool hasFound_ = false;
};

}

DESCRIBE(task::IsSiege, target, destination)
DESCRIBE(task::SiegeJoin, target, distance, destination, isFar, firstSeige)
DESCRIBE(task::SiegeJoinList, returnedObj, distance, destination, isFar, firstSeige)
DESCRIBE(task::FindSpawn, SpawnPoint, checkStart, checkAll)
DESCRIBE(task::CheckSpawn, spawnObject, spawnPosition, useChance, randomSpawn, randomPoint)
