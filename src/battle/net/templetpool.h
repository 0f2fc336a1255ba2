#pragma once

#include "core/managers.h"

namespace M::NetWork {

/// Numbers for the names of pools and assets, so that calls in a room needn't contain texts. All machines have the same lists, which are
/// part of the program. The name of an asset contains its pack: "battle/enemys/kraken|kraken".
class RoomnetNetStringID {
public:
    static constexpr int16_t None = -1;

    static int16_t GetKey(std::string_view value) { return KeyOf(I().roomnetNetStrings, value); }
    /// Returns the name of an asset, or an empty text if the number is unknown.
    static std::string GetKey(int16_t key) { return NameOf(I().roomnetNetStrings, key); }
    static int16_t GetPoolKey(std::string_view value) { return KeyOf(I().roomnetNetPoolName, value); }
    static std::string GetPoolKey(int16_t key) { return NameOf(I().roomnetNetPoolName, key); }
    /// Returns the numbers of a pool and an asset, such as "3|12", or "-|12" without a pool.
    static std::string GetRoomnetNetAssetID(std::string_view pool, std::string_view asset);
    static const std::vector<std::string>& PoolNames() { return I().roomnetNetPoolName; }
    static const std::vector<std::string>& AssetNames() { return I().roomnetNetStrings; }

    std::vector<std::string> roomnetNetStrings, roomnetNetPoolName;

private:
    using Names = std::vector<std::string>;
    static const RoomnetNetStringID& I();
    static int16_t KeyOf(const Names& names, std::string_view value);
    static std::string NameOf(const Names& names, int16_t key);
};

/// Creates and removes the objects that exist on all machines in a room. Objects that belong to a pool are reused.
class RoomnetTempletPool : public BaseISingleton<RoomnetTempletPool> {
public:
    static void CreateRoomnetTempletPool();

    /// Creates an inactive object. `templetId` is the name of a template, or the numbers of a pool and an asset, such as "3|12".
    /// Returns null if it is unknown.
    Ref<GameObject> Instantiate(const std::string& templetId, const glm::vec3& position, const glm::quat& rotation);
    /// Creates an object of the pack "battle/things"; in a room, on all machines. Returns null if the name is unknown.
    static Ref<GameObject> MakeThing(World& world, const std::string& templet, const glm::vec3& position, const glm::quat& rotation);
    /// Returns an object to its pool on this machine, or destroys it if it has none.
    void Destroy(GameObject& object);
    /// Removes an object. If it belongs to the room, it is removed on all machines.
    static void Remove(GameObject& object);

private:
    void OnCreate() override;
};

}
