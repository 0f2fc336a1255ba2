#pragma once

#include "core/managers.h"

namespace M::NetWork {

/// Numbers for the names of what rooms create, so that calls needn't carry texts. Everybody has the same list, which comes with the
/// program. An asset's name holds its pack: "battle/enemys/kraken|kraken".
class RoomnetNetStringID {
public:
    static constexpr int16_t None = -1;

    static int16_t GetKey(std::string_view value) { return KeyOf(I().roomnetNetStrings, value); }
    /// Empty for an unknown number.
    static std::string GetKey(int16_t key) { return NameOf(I().roomnetNetStrings, key); }
    static int16_t GetPoolKey(std::string_view value) { return KeyOf(I().roomnetNetPoolName, value); }
    static std::string GetPoolKey(int16_t key) { return NameOf(I().roomnetNetPoolName, key); }
    /// "3|12": the numbers of the pool and of the asset; "-" for no pool.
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

/// Makes and removes the objects that belong to a room, for everybody in it. What has a pool is used again.
class RoomnetTempletPool : public BaseISingleton<RoomnetTempletPool> {
public:
    static void CreateRoomnetTempletPool();

    /// By its network asset id, or by the name of a template. The object is inactive. Null for an unknown one.
    Ref<GameObject> Instantiate(const std::string& templetId, const glm::vec3& position, const glm::quat& rotation);
    /// A thing of the pack "battle/things", for everybody in the room if there is one. Null for an unknown one.
    static Ref<GameObject> MakeThing(World& world, const std::string& templet, const glm::vec3& position, const glm::quat& rotation);
    void Destroy(GameObject& object);
    /// Removes an object. If the room knows it, it goes on all machines.
    static void Remove(GameObject& object);

private:
    void OnCreate() override;
};

}
