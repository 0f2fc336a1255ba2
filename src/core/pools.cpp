#include "core/pools.h"

#include "core/messagebus.h"
#include "core/scenes.h"
#include "platform/ui/templates.h"
#include "platform/ui/widget.h"

DESCRIBE(ObjectPoolManager)
DESCRIBE(ObjectDestroyInPool, Return)
DESCRIBE(Hatchpen)

namespace {

/// Removes objects that no longer exist.
void DropDead(std::vector<Ref<GameObject>>& objects)
{
    std::erase_if(objects, [](const Ref<GameObject>& object) { return !object; });
}

}

Ref<GameObject> Pool::Spawn(Ref<GameObject> park)
{
    DropDead(inactiveList);
    DropDead(activeList);
    if (rules.limitAmount > 0 && activeList.size() >= rules.limitAmount) {
        if (!rules.limitFifo)
            return nullptr;
        Unspawn(Ref(activeList.front()), park); // the oldest copy is used again
    }
    Ref<GameObject> object;
    if (inactiveList.empty()) {
        object = templates.Make(templet, park->world, nullptr, Born::Inactive);
    } else {
        object = inactiveList.front();
        inactiveList.erase(inactiveList.begin());
        object->transform->Parent(nullptr, Placement::KeepLocal);
    }
    activeList.push_back(object);
    return object;
}

Ref<GameObject> Pool::Spawn(Ref<GameObject> park, const glm::vec3& at, const glm::quat& rotation)
{
    const Ref<GameObject> object = Spawn(park);
    if (!object)
        return nullptr;
    object->transform->position = at;
    object->transform->rotation = rotation;
    object->Active(true);
    return object;
}

bool Pool::Unspawn(const Ref<GameObject>& object, Ref<GameObject> park)
{
    if (std::erase(activeList, object) == 0)
        return false;
    if (const Ref<ObjectDestroyInPool> timer = object->Find<ObjectDestroyInPool>())
        timer->Disarm();
    object->Active(false);
    object->transform->Parent(park, Placement::KeepLocal);
    inactiveList.push_back(object);
    return true;
}

void Pool::UnspawnAll(Ref<GameObject> park, const std::function<bool(const GameObject&)>& stays)
{
    DropDead(activeList);
    for (const Ref<GameObject>& object : std::vector(activeList)) {
        if (!stays || !stays(*object))
            Unspawn(object, park);
    }
}

void Pool::MatchObjectCount(size_t count, Ref<GameObject> park)
{
    while (count <= cap && inactiveList.size() + activeList.size() < count)
        inactiveList.push_back(templates.Make(templet, park->world, park, Born::Inactive));
}

void Pool::Cull()
{
    DropDead(inactiveList);
    for (size_t i = 0; i < rules.cullMaxPerPass && inactiveList.size() > rules.cullAbove; ++i) {
        inactiveList.back()->Destroy();
        inactiveList.pop_back();
    }
}

void Pool::Clear()
{
    for (auto* list : { &inactiveList, &activeList })
        for (const Ref<GameObject>& object : std::exchange(*list, {}))
            if (object)
                object->Destroy();
}

/// Returns the manager, and creates it if there is none.
ObjectPoolManager& ObjectPoolManager::Here()
{
    static Ref<ObjectPoolManager> instance;
    if (!instance)
        instance = TheWorld().Create("ObjectPoolManager")->Add<ObjectPoolManager>();
    return *instance;
}

void ObjectPoolManager::OnCreate()
{
    KeepOnLoad(*object);
    MessageBus::AddListener(ConstUtility::MESSAGEAPPLICATIONRESET, *this, &ObjectPoolManager::Reset);
}

/// Destroys all copies. The pools stay, so their numbers remain valid.
void ObjectPoolManager::Reset()
{
    for (Pool& pool : poolList)
        pool.Clear();
}

/// Returns the template's pool, or null if there is none.
Pool* ObjectPoolManager::Find(const std::string& templet)
{
    const auto found = std::ranges::find(Here().poolList, templet, &Pool::templet);
    return found == Here().poolList.end() ? nullptr : &*found;
}

/// Returns the pool with this number. If there is none, it returns null and logs an error.
Pool* ObjectPoolManager::Find(int32_t pool)
{
    if (pool >= 0 && size_t(pool) < Here().poolList.size())
        return &Here().poolList[size_t(pool)];
    spdlog::error("Pool ID does not exist");
    return nullptr;
}

int32_t ObjectPoolManager::CreatePool(const std::string& templet, size_t preloadCount)
{
    const Pool* known = Find(templet);
    return known ? int32_t(known - Here().poolList.data()) : New(templet, preloadCount);
}

int32_t ObjectPoolManager::New(const std::string& templet, size_t count)
{
    auto& pools = Here().poolList;
    Pool* pool = Find(templet);
    if (!pool)
        pool = &pools.emplace_back(templet);
    pool->MatchObjectCount(count, Here().object);
    return int32_t(pool - pools.data());
}

Ref<GameObject> ObjectPoolManager::Spawn(const std::string& templet, const glm::vec3& at, const glm::quat& rotation)
{
    return Spawn(CreatePool(templet), at, rotation);
}

Ref<GameObject> ObjectPoolManager::Spawn(int32_t pool, const glm::vec3& at, const glm::quat& rotation)
{
    Pool* known = Find(pool);
    return known ? known->Spawn(Here().object, at, rotation) : nullptr;
}

Ref<GameObject> ObjectPoolManager::Spawn(
    const std::string& templet, Ref<GameObject> parent, float destroyTime, const glm::vec3& localPos, const glm::vec3& localScale)
{
    const Ref<GameObject> object = Find(CreatePool(templet))->Spawn(Here().object);
    object->transform->Parent(parent, Placement::KeepLocal);
    if (const Ref<Widget> widget = object->Find<Widget>()) {
        widget->shift = localPos;
        widget->scale = localScale;
    } else {
        object->transform->position = localPos;
        object->transform->scale = localScale;
    }
    object->Active(true);
    const Ref<ObjectDestroyInPool> timer = object->Find<ObjectDestroyInPool>();
    (timer ? timer : object->Add<ObjectDestroyInPool>())->Arm(destroyTime);
    return object;
}

void ObjectPoolManager::Unspawn(Ref<GameObject> object)
{
    if (!object)
        return;
    for (Pool& pool : Here().poolList) {
        if (pool.Unspawn(object, Here().object))
            return;
    }
    object->Destroy();
}

void ObjectPoolManager::Unspawn(int32_t pool, Ref<GameObject> object)
{
    Pool* known = Find(pool);
    if (known && object && !known->Unspawn(object, Here().object))
        object->Destroy();
}

void ObjectPoolManager::UnspawnAll(const std::string& templet)
{
    if (Pool* pool = Find(templet))
        pool->UnspawnAll(Here().object);
}

void ObjectPoolManager::UnspawnAll(int32_t pool)
{
    if (Pool* known = Find(pool))
        known->UnspawnAll(Here().object);
}

void ObjectPoolManager::ClearAll()
{
    Here().Reset();
    Here().poolList.clear();
}

void ObjectDestroyInPool::Arm(float delayTime)
{
    Disarm();
    isArmed_ = true;
    Later(delayTime, "Return");
}

void ObjectDestroyInPool::Disarm()
{
    isArmed_ = false;
    CancelLater();
}

/// Destroys the object if it is deactivated before it returns to its pool, because its state is unknown.
void ObjectDestroyInPool::OnDisable()
{
    if (!isArmed_ || !HasWorld())
        return;
    Disarm();
    for (Pool& pool : ObjectPoolManager::Here().poolList)
        std::erase(pool.activeList, object);
    object->Destroy();
}

namespace {

/// The results of earlier searches. Every hit in a fight needs its pool, so the world is searched only if the stored object no longer
/// exists.
struct LastPens {
    explicit LastPens(World&) { }

    std::map<std::string, Ref<Hatchpen>, std::less<>> byName;
};

/// Searches the world for the group of pools with this name.
Ref<Hatchpen> SearchPen(std::string_view name)
{
    const Ref<GameObject> found = TheWorld().Find(name);
    if (const Ref<Hatchpen> pen = found ? found->Find<Hatchpen>() : nullptr)
        return pen;
    // `found` can be another object with the same name, such as a player, so the groups themselves are searched
    const Ref<Hatchpen> other = found ? TheWorld().Find<Hatchpen>() : nullptr;
    return other && other->object->name == name ? other : nullptr;
}

}

Ref<Hatchpen> Hatchpen::Find(std::string_view name)
{
    Ref<Hatchpen>& last = TheWorld().Get<LastPens>().byName[std::string(name)];
    if (!last || !last->object->ActiveInScene())
        last = SearchPen(name);
    return last;
}

Pool& Hatchpen::CreateMyTempletPool(const std::string& templet, size_t amount)
{
    Pool& pool = pools_.try_emplace(templet, templet).first->second;
    pool.MatchObjectCount(amount, object);
    return pool;
}

void Hatchpen::CreateMyTempletPool(const std::string& templet, size_t amount, const PoolRules& rules)
{
    const bool isCulled = CreateMyTempletPool(templet).rules.cullDelay > 0;
    pools_.at(templet).rules = rules;
    Start(Preload(templet, amount));
    if (rules.cullDelay > 0 && !isCulled)
        Start(Cull(templet));
}

/// Creates the copies little by little in several frames.
Routine Hatchpen::Preload(std::string templet, size_t amount)
{
    const PoolRules rules = pools_.at(templet).rules;
    if (rules.preloadDelay > 0)
        co_await Seconds(rules.preloadDelay);
    const auto frames = size_t(std::max(rules.preloadFrames, 1));
    for (size_t frame = 1; frame <= frames; ++frame) {
        CreateMyTempletPool(templet, amount * frame / frames);
        co_await NextFrame();
    }
}

/// Destroys surplus unused copies of a template, a few in each pass, as long as its rules have a `cullDelay`.
Routine Hatchpen::Cull(std::string templet)
{
    while (pools_.at(templet).rules.cullDelay > 0) {
        co_await Seconds(pools_.at(templet).rules.cullDelay);
        pools_.at(templet).Cull();
    }
}

Ref<GameObject> Hatchpen::Spawn(const std::string& templet, const glm::vec3& at, const glm::quat& rotation)
{
    return CreateMyTempletPool(templet).Spawn(object, at, rotation);
}

bool Hatchpen::Despawn(const Ref<GameObject>& spawned)
{
    return spawned && std::ranges::any_of(pools_, [&](auto& each) { return each.second.Unspawn(spawned, object); });
}

void Hatchpen::DespawnAll(const std::function<bool(const GameObject&)>& stays)
{
    for (auto& [templet, pool] : pools_)
        pool.UnspawnAll(object, stays);
}

void Hatchpen::OnDestroy()
{
    for (auto& [templet, pool] : pools_)
        pool.Clear();
}
