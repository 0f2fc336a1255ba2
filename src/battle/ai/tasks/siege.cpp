#include "battle/actors/waves/spawnmanager.h"
#include "battle/ai/siegecontroller.h"
#include "battle/ai/tasks/aitask.h"
#include "platform/walk/mesh.h"

using glm::vec3;
using M::Battle::Character, M::Battle::SiegeController, M::Battle::SpawnManager;

namespace task {

namespace {

bool IsIn(const Ref<SiegeController>& ring, const Ref<Character>& fighter, bool isFar)
{
    return ring && fighter && std::ranges::find(ring->List(isFar), fighter) != ring->List(isFar).end();
}

}

/// The fighter has a place around its target.
class IsSiege : public AiCondition {
public:
    bool OnTest() override
    {
        const bool isIn = IsIn(SiegeController::Of(*target), Me(), false);
        if (!isIn && Me())
            destination = Ref<GameObject>();
        return isIn;
    }

    Target target;
    Target destination; // the place, which is forgotten when it is lost
};

/// Asks for a place around the target.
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
                destination = ring->PlaceOf(me); // it may have been at another one's side meanwhile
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
    Var<float> distance; // from the target
    Target destination; // the place
    bool isFar = false; // only to wait there, without a place of its own
    Var<bool> firstSeige;
};

/// Like SiegeJoin, but around the first of all targets in sight that has a free place.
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

    Target returnedObj; // who is besieged
    Var<float> distance;
    Target destination;
    bool isFar = false;
    Var<bool> firstSeige;
};

/// Where the next enemies come from: the first spawner that has not begun, if one can get there.
class FindSpawn : public AiTask {
public:
    void OnStart() override
    {
        Ref<GameObject> found = SpawnManager::IsValid() ? Find(false) : nullptr;
        if (!found && checkAll && SpawnManager::IsValid())
            found = Find(true);
        hasFound_ = found && SpawnPoint.IsBound();
        if (hasFound_)
            SpawnPoint = found;
    }
    Status OnTick() override { return Result(hasFound_); }

    Target SpawnPoint;
    bool checkStart = false; // among those that have begun
    bool checkAll = false; // if there is none, among all

private:
    Ref<GameObject> Find(bool isAny) const
    {
        SpawnManager::Spawner next;
        for (const SpawnManager::Spawner& each : SpawnManager::I()->All()) {
            const bool isWanted = each && !each->ignoreArrow && each->spawnIndex < 9999
                && (isAny || (each->isStartSpawn == checkStart && !each->isEndSpawn));
            if (isWanted && (!next || each->spawnIndex < next->spawnIndex))
                next = each;
        }
        const auto points = next ? next->object->FindAll<Tidewell::TidewellPointCheck>() : std::vector<Ref<Tidewell::TidewellPointCheck>>();
        return !points.empty() && IsReachable(points.front()->transform->WorldPosition()) ? points.front()->object : nullptr;
    }

    /// A way that is shorter than the straight line ends before the place.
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

/// A spawner that is about to begin.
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
    float useChance = 100; // percent
    bool randomSpawn = false; // any of them, rather than the nearest
    bool randomPoint = false; // any of its points, rather than the first

private:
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
