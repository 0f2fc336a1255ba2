#pragma once

#include "core/log.h"
#include "platform/gameobject.h"

#include <map>

/// What a pool may do besides: make its first copies little by little, and keep to a number of them.
struct PoolRules {
    int32_t preloadFrames = 1; // the first copies are made over so many frames
    float preloadDelay = 0; // after so many seconds
    size_t limitAmount = 0; // copies that may be handed out at a time; 0 for any number
    bool limitFifo = false; // beyond the limit the oldest copy comes back for the new one; otherwise there is none
    float cullDelay = 0; // after each of so many seconds...
    size_t cullAbove = 0; // ...parked copies beyond this number are destroyed,
    size_t cullMaxPerPass = 5; // so many at a time
};

/// The copies of one template: some handed out, the others parked.
class Pool {
public:
    explicit Pool(std::string templet)
        : templet(std::move(templet))
    {
    }

    /// Hands out a copy. Returns null if the pool's limit is reached.
    Ref<GameObject> Spawn(Ref<GameObject> park);
    /// The same, placed and active.
    Ref<GameObject> Spawn(Ref<GameObject> park, const glm::vec3& at, const glm::quat& rotation);
    /// Takes back a copy. Returns false if this pool hasn't handed it out.
    bool Unspawn(const Ref<GameObject>& object, Ref<GameObject> park);
    /// Takes back all copies but those for which `stays` returns true.
    void UnspawnAll(Ref<GameObject> park, const std::function<bool(const GameObject&)>& stays = {});
    /// Makes parked copies until there are `count`, including those that are handed out.
    void MatchObjectCount(size_t count, Ref<GameObject> park);
    /// Destroys some parked copies if there are more than `rules.cullAbove`.
    void Cull();
    void Clear();

    PoolRules rules;
    std::string templet;
    std::vector<Ref<GameObject>> inactiveList, activeList;
    static constexpr size_t cap = 1000;
};

/// Objects that come and go all the time are used again: `ObjectPoolManager::Spawn("EquipGlow", *row, 3)`. A pool goes
/// by its template's name or by its number, which stays good for the whole run.
class ObjectPoolManager : public Component {
public:
    /// The number of the template's pool, which is made if need be.
    static int32_t CreatePool(const std::string& templet, size_t preloadCount = 1);
    /// The same, and there are at least `count` copies afterwards.
    static int32_t New(const std::string& templet, size_t count = 1);

    static Ref<GameObject> Spawn(
        const std::string& templet, const glm::vec3& at = glm::vec3(0), const glm::quat& rotation = { 1, 0, 0, 0 });
    /// Returns null and logs an error if there is no pool with this number.
    static Ref<GameObject> Spawn(int32_t pool, const glm::vec3& at = glm::vec3(0), const glm::quat& rotation = { 1, 0, 0, 0 });
    /// Puts the copy below a parent. It returns to the pool by itself after `destroyTime` seconds.
    static Ref<GameObject> Spawn(const std::string& templet, Ref<GameObject> parent, float destroyTime = 2,
        const glm::vec3& localPos = glm::vec3(0), const glm::vec3& localScale = glm::vec3(1));

    /// Returns an object to its pool, or destroys it if it is from none.
    static void Unspawn(Ref<GameObject> object);
    static void Unspawn(int32_t pool, Ref<GameObject> object);
    static void UnspawnAll(const std::string& templet);
    static void UnspawnAll(int32_t pool);
    /// Destroys every copy and forgets all numbers.
    static void ClearAll();

private:
    friend class ObjectDestroyInPool;

    static ObjectPoolManager& Here();
    static Pool* Find(const std::string& templet);
    static Pool* Find(int32_t pool);
    void OnCreate() override;
    void Reset();

    std::vector<Pool> poolList;
};

/// Gives its object back to the pool after a while. If the object is hidden before, by its parent for example, it is
/// destroyed: nobody knows what state it is in.
class ObjectDestroyInPool : public Component {
public:
    void Arm(float delayTime);
    /// Called when the object has been returned to its pool.
    void Disarm();

private:
    void OnDisable() override;
    void Return() { ObjectPoolManager::Unspawn(object); }

    bool isArmed_ = false;
};

/// Pools that belong together and end together, such as "SpawnEnemy" with the fighters of one battle. The object that
/// carries it gives the name, and keeps what is parked.
class Hatchpen : public Component {
public:
    /// Returns null if there is no such object yet.
    static Ref<Hatchpen> Find(std::string_view name);

    /// The template's pool, made if need be, with at least `amount` copies. The reference stays valid.
    Pool& CreateMyTempletPool(const std::string& templet, size_t amount = 0);
    /// The same with rules, by which the copies are made little by little.
    void CreateMyTempletPool(const std::string& templet, size_t amount, const PoolRules& rules);
    bool Has(const std::string& templet) const { return pools_.contains(templet); }

    Ref<GameObject> Spawn(const std::string& templet, const glm::vec3& at = glm::vec3(0), const glm::quat& rotation = { 1, 0, 0, 0 });
    /// Takes back a copy. Returns false if it is from none of these pools; then the caller has to destroy it.
    bool Despawn(const Ref<GameObject>& object);
    /// Takes back all copies but those for which `stays` returns true.
    void DespawnAll(const std::function<bool(const GameObject&)>& stays = {});

private:
    /// Destroys all copies, also those that are handed out.
    void OnDestroy() override;
    Routine Preload(std::string templet, size_t amount);
    Routine Cull(std::string templet);

    std::map<std::string, Pool> pools_;
};

namespace M::Pools {

/// Base of battle data that is its own pool: `move->Allocate()` gives a copy, which goes back when its last user has
/// called TryDestroy. A derived class says how it copies itself and how a copy becomes fresh again.
template <class T>
class PoolClassObjectData : public std::enable_shared_from_this<T> {
public:
    virtual ~PoolClassObjectData() = default;

    Ptr<T> Allocate() { return Allocate(temp_original ? temp_original : Ptr<T>(this->shared_from_this())); }
    /// The copy becomes one of `original`, which may be another object than the pool's first.
    Ptr<T> Allocate(Ptr<T> original)
    {
        const auto pool = Pool();
        Ptr<T> copy;
        if (pool->empty()) {
            copy = original->CloneThis();
            copy->parked_ = nullptr;
            copy->home_ = pool;
        } else {
            copy = pool->back();
            pool->pop_back();
            copy->Release(original);
        }
        copy->temp_original = original;
        copy->referenceCount = 0;
        return copy;
    }

    void AddReferenceCount(int32_t count = 1) { referenceCount += count; }
    /// A call too many has no effect, because a copy that is back in the pool has no original.
    void TryDestroy(int32_t count = 1)
    {
        const auto pool = home_.lock();
        if (!pool || !temp_original || (referenceCount -= count) > 0)
            return;
        Release(temp_original);
        pool->push_back(this->shared_from_this());
        temp_original = nullptr;
    }

    Ptr<T> temp_original;
    int32_t referenceCount = 0;

protected:
    virtual Ptr<T> CloneThis() const = 0;
    /// Puts everything back as it is in the original.
    virtual void Release(const Ptr<T>& original) = 0;

private:
    using Parked = std::vector<Ptr<T>>;
    std::shared_ptr<Parked> Pool()
    {
        if (auto home = home_.lock())
            return home;
        if (!parked_)
            parked_ = std::make_shared<Parked>();
        return parked_;
    }

    std::shared_ptr<Parked> parked_; // copies of this one that nobody uses; they go with it
    std::weak_ptr<Parked> home_; // of a copy: where it goes back to
};
template <class T>
using PoolAssetformData = PoolClassObjectData<T>;

}
