#pragma once

#include "core/log.h"
#include "platform/gameobject.h"

#include <map>

/// Optional rules for a pool: create its first copies over several frames, and limit how many there are.
struct PoolRules {
    int32_t preloadFrames = 1; // number of frames over which the first copies are created
    float preloadDelay = 0; // seconds before this begins
    size_t limitAmount = 0; // how many copies can be in use at a time; 0 means any number
    bool limitFifo = false; // beyond the limit, true reuses the copy that has been in use longest, and false gives none
    float cullDelay = 0; // unused copies are destroyed in passes; this is the time between two passes, in seconds
    size_t cullAbove = 0; // only unused copies beyond this number are destroyed
    size_t cullMaxPerPass = 5; // how many are destroyed in one pass
};

/// The copies of one template: some are in use, the others are parked, which means inactive and ready for reuse.
class Pool {
public:
    explicit Pool(std::string templet)
        : templet(std::move(templet))
    {
    }

    /// Returns a copy for use, or null if the pool's limit is reached and `rules.limitFifo` is false. `park` is the parent of parked
    /// copies.
    Ref<GameObject> Spawn(Ref<GameObject> park);
    /// Returns a copy that is placed and active, or null in the same case.
    Ref<GameObject> Spawn(Ref<GameObject> park, const glm::vec3& at, const glm::quat& rotation);
    /// Parks a copy. Returns false if it isn't one of this pool's copies in use.
    bool Unspawn(const Ref<GameObject>& object, Ref<GameObject> park);
    /// Parks all copies except those for which `stays` returns true.
    void UnspawnAll(Ref<GameObject> park, const std::function<bool(const GameObject&)>& stays = {});
    /// Creates parked copies until there are `count` in all, including those in use.
    void MatchObjectCount(size_t count, Ref<GameObject> park);
    /// Destroys some parked copies if there are more than `rules.cullAbove`.
    void Cull();
    /// Destroys all copies, including those in use.
    void Clear();

    PoolRules rules;
    std::string templet;
    std::vector<Ref<GameObject>> inactiveList, activeList;
    static constexpr size_t cap = 1000; // MatchObjectCount does nothing for a greater number
};

/// Reuses objects that appear and disappear often: `ObjectPoolManager::Spawn("EquipGlow", *row, 3)`. A pool is found by the name of its
/// template, or by a number that stays valid until ClearAll.
class ObjectPoolManager : public Component {
public:
    /// Returns the number of the template's pool, and creates the pool if there is none.
    static int32_t CreatePool(const std::string& templet, size_t preloadCount = 1);
    /// Creates copies for the template until there are `count`, and returns the number of its pool, which is created if there is none.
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
    /// Destroys all copies and pools. Their numbers become invalid.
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

/// Returns its object to the pool after some seconds. If the object is deactivated before that, for example with its parent, it is
/// destroyed, because its state is unknown.
class ObjectDestroyInPool : public Component {
public:
    /// Begins the countdown after which the object returns to its pool.
    void Arm(float delayTime);
    /// Stops the countdown. Called when the object was returned to its pool.
    void Disarm();

private:
    void OnDisable() override;
    void Return() { ObjectPoolManager::Unspawn(object); }

    bool isArmed_ = false;
};

/// A group of pools that are destroyed together, such as "SpawnEnemy" with the fighters of one battle. It is found by the name of its
/// object, which is also the parent of parked copies.
class Hatchpen : public Component {
public:
    /// Returns null if there is no such object yet.
    static Ref<Hatchpen> Find(std::string_view name);

    /// Returns the template's pool, and creates it if there is none. It has at least `amount` copies afterwards. The reference stays valid.
    Pool& CreateMyTempletPool(const std::string& templet, size_t amount = 0);
    /// Prepares the template's pool in the same way, but with rules, so that the copies can be created over several frames.
    void CreateMyTempletPool(const std::string& templet, size_t amount, const PoolRules& rules);
    bool Has(const std::string& templet) const { return pools_.contains(templet); }

    Ref<GameObject> Spawn(const std::string& templet, const glm::vec3& at = glm::vec3(0), const glm::quat& rotation = { 1, 0, 0, 0 });
    /// Parks a copy. Returns false if it belongs to none of these pools; then the caller must destroy it.
    bool Despawn(const Ref<GameObject>& object);
    /// Parks all copies except those for which `stays` returns true.
    void DespawnAll(const std::function<bool(const GameObject&)>& stays = {});

private:
    /// Destroys all copies, including those in use.
    void OnDestroy() override;
    Routine Preload(std::string templet, size_t amount);
    Routine Cull(std::string templet);

    std::map<std::string, Pool> pools_;
};

namespace M::Pools {

/// Base of data in battles that are copied often. `move->Allocate()` returns a copy from the object's own pool; it goes back there when
/// TryDestroy was called for all of its references. A derived class defines how it is copied, and how a used copy is reset.
template <class T>
class PoolClassObjectData : public std::enable_shared_from_this<T> {
public:
    virtual ~PoolClassObjectData() = default;

    Ptr<T> Allocate() { return Allocate(temp_original ? temp_original : Ptr<T>(this->shared_from_this())); }
    /// Returns a copy of `original`, which may be another object than the pool's own.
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
    /// Releases references. Superfluous calls have no effect, because a copy in the pool has no original.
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
    /// Resets all members to those of the original.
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

    std::shared_ptr<Parked> parked_; // unused copies of this object; they are deleted with it
    std::weak_ptr<Parked> home_; // in a copy: the pool to which it returns
};
template <class T>
using PoolAssetformData = PoolClassObjectData<T>;

}
