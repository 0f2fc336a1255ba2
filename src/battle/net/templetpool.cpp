#include "battle/net/templetpool.h"

#include "battle/fighter/character.h"
#include "battle/net/netcharacter.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "core/pools.h"
#include "platform/room/rooms.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "presentation/effects/effectmanager.h"

DESCRIBE(M::NetWork::RoomnetNetStringID, roomnetNetStrings, roomnetNetPoolName)
DESCRIBE(M::NetWork::RoomnetTempletPool)

namespace M::NetWork {

namespace {

const bool registered = BeforeFirstScene([] { RoomnetTempletPool::CreateRoomnetTempletPool(); });

}

const RoomnetNetStringID& RoomnetNetStringID::I()
{
    static const RoomnetNetStringID none;
    return templates.Has("RoomnetNetStringID") ? *templates.Data<RoomnetNetStringID>("RoomnetNetStringID") : none;
}

/// Returns the number of a name. If the list contains it twice, the last one counts.
int16_t RoomnetNetStringID::KeyOf(const Names& names, std::string_view value)
{
    const auto found = std::find(names.rbegin(), names.rend(), value);
    return found == names.rend() ? None : int16_t(names.rend() - found - 1);
}

std::string RoomnetNetStringID::NameOf(const Names& names, int16_t key)
{
    return key >= 0 && size_t(key) < names.size() ? names[size_t(key)] : "";
}

std::string RoomnetNetStringID::GetRoomnetNetAssetID(std::string_view pool, std::string_view asset)
{
    return pool.empty() ? fmt::format("-|{}", GetKey(asset)) : fmt::format("{}|{}", GetPoolKey(pool), GetKey(asset));
}

void RoomnetTempletPool::CreateRoomnetTempletPool() { CreateInstance(/*dontDestroyOnLoad=*/true); }

/// Lets rooms create and remove their objects through this pool.
void RoomnetTempletPool::OnCreate()
{
    if (!CheckInstance())
        return;
    room::sharedNames.Set(RoomnetNetStringID::AssetNames());
    const Ref<RoomnetTempletPool> self = *this;
    world.Get<Rooms>().objects = {
        [self](const std::string& what, const glm::vec3& position, const glm::quat& rotation) {
            return self ? self->Instantiate(what, position, rotation) : nullptr;
        },
        [self](GameObject& object) {
            if (self)
                self->Destroy(object);
        },
    };
}

Ref<GameObject> RoomnetTempletPool::Instantiate(const std::string& templetId, const glm::vec3& position, const glm::quat& rotation)
{
    const std::vector<std::string> keys = values::SplitAll(templetId, '|');
    std::string name = templetId, pool;
    if (keys.size() > 1) {
        const std::string asset = RoomnetNetStringID::GetKey(int16_t(values::ParseInt(keys[1])));
        name = asset.substr(asset.find('|') + 1);
        pool = keys[0] == "-" ? "" : RoomnetNetStringID::GetPoolKey(int16_t(values::ParseInt(keys[0])));
    }
    if (name.empty() || !templates.Has(name)) {
        spdlog::error("the room can't make '{}'", templetId);
        return nullptr;
    }
    Ref<GameObject> made;
    if (pool.empty()) {
        made = templates.Make(name, world, {}, Born::Inactive);
        made->transform->position = position;
        made->transform->rotation = rotation;
    } else {
        const Ref<Hatchpen> known = Hatchpen::Find(pool);
        made = (known ? known : world.Create(pool)->Add<Hatchpen>())->Spawn(name, position, rotation);
        made->Active(false);
    }
    if (!made->Find<RoomView>())
        made->Add<RoomView>();
    if (made->Find<Battle::Character>() && !made->Find<Battle::NetCharacter>())
        made->Add<Battle::NetEnemy>();
    return made;
}

Ref<GameObject> RoomnetTempletPool::MakeThing(
    World& world, const std::string& templet, const glm::vec3& position, const glm::quat& rotation)
{
    Rooms& rooms = world.Get<Rooms>();
    if (M_Utility::isNetGame && !rooms.IsOffline())
        return rooms.Make(RoomnetNetStringID::GetRoomnetNetAssetID("", fmt::format("battle/things|{}", templet)), position, rotation);
    if (!templates.Has(templet))
        return nullptr;
    const Ref<GameObject> made = templates.Make(templet, world, {}, Born::Inactive);
    made->transform->position = position;
    made->transform->rotation = rotation;
    made->Active(true);
    return made;
}

void RoomnetTempletPool::Destroy(GameObject& object)
{
    for (const Ref<RoomView>& view : object.FindAll<RoomView>(Look::Everywhere)) {
        view->Id(0);
        view->data.clear();
    }
    for (const std::string& name : RoomnetNetStringID::PoolNames()) {
        const Ref<Hatchpen> pool = Hatchpen::Find(name);
        if (pool && pool->Despawn(object))
            return;
    }
    object.Destroy();
}

void RoomnetTempletPool::Remove(GameObject& object)
{
    Rooms& rooms = object.world.Get<Rooms>();
    const Ref<RoomView> view = object.Find<RoomView>();
    if (view && view->Id() > 0 && rooms.IsInRoom())
        rooms.Unmake(object);
    else if (IsValid())
        I()->Destroy(object);
    else
        object.Destroy();
}

}
