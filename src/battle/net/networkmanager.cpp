#include "battle/net/networkmanager.h"

#include "battle/net/utility.h"
#include "core/globaldata.h"
#include "core/theworld.h"
#include "platform/room/rooms.h"
#include "platform/values/convert.h"

DESCRIBE(M::Common::NetworkManager)
REMOTE(M::Common::NetworkManager, RumqRPC_SetParent, Master, int32_t, int32_t, bool)

namespace M::Common {

namespace {

const bool registered = BeforeFirstScene([] { NetworkManager::CreateNetworkManager(); });

/// Holds back the room's messages while a battle is being loaded, until it has the objects that they are meant for.
Hold whileLoading;
const bool resets = OnFreshStart([] { whileLoading = {}; });

/// Applies a setting that the server has sent. If the key is missing, the setting stays as it is; null resets it to its built-in value.
template <class T>
void Take(Setting<T>& setting, const json::object& from, std::string_view key)
{
    const json::value* value = from.if_contains(key);
    if (value && value->is_null())
        setting.Reset();
    else if (value)
        setting(value->is_string() ? std::string(value->as_string()) : "");
}

void Take(TextSetting& setting, const json::object& from, std::string_view key)
{
    if (const json::value* value = from.if_contains(key))
        setting(value->is_string() ? std::string(value->as_string()) : ""); // an empty text resets the setting
}

void Take(NumberSetting& setting, const json::object& from, std::string_view key)
{
    if (const json::value* value = from.if_contains(key))
        setting(values::Int(*value));
}

}

void NetworkManager::CreateNetworkManager()
{
    if (IsValid())
        KeepOnLoad(*I()->object);
    else
        CreateInstance(/*dontDestroyOnLoad=*/true);
}

/// Makes this the only instance, and waits for the server's settings.
void NetworkManager::OnCreate()
{
    if (!CheckInstance())
        return;
    MessageBus::AddListener(ConstUtility::MESSAGENETWORKSETTING, *this, &NetworkManager::OnNetWorkSetting);
    View()->Id(ViewId);
}

/// Takes over the addresses and lobbies for battles between players, which the server list contains for the chosen server.
void NetworkManager::OnNetWorkSetting(const Message& message)
{
    const Ptr<json::object> settings = message.data.Record<json::object>();
    const Ptr<GlobalData> data = GlobalData::I();
    Take(data->appIp, *settings, "appIp");
    Take(data->appLocalIp, *settings, "appLocalIp");
    Take(data->appPort, *settings, "appPort");
    Take(data->rumqCodeVersion, *settings, "rumqCodeV");
    Take(data->roomnetAppId, *settings, "roomnetAppId");
    Take(data->lobby, *settings, "rumqLobby");
    Take(data->matchingLobby, *settings, "rumqMLobby");
    Take(data->pveLobby, *settings, "rumqPVELobby");
    Take(data->roomnetIP, *settings, "roomnetIP");
    Take(data->roomnetLocalIP, *settings, "roomnetLocalIP");
    Take(data->roomnetPort, *settings, "roomnetPort");
    Take(data->masterIP, *settings, "masterIP");
    Take(data->masterLocalIP, *settings, "masterLocalIP");
    Take(data->masterPort, *settings, "masterPort");
}

void NetworkManager::SetParent(const room::To& targets, const Ref<Transform>& tr, const Ref<Transform>& parent, bool worldPositionStays)
{
    const int32_t child = M_Utility::GetRoomnetViewID(tr), above = M_Utility::GetRoomnetViewID(parent);
    if (child > 0 && above > 0 && IsValid())
        I()->View()->Call(targets, "RumqRPC_SetParent", child, above, worldPositionStays);
    else if (tr && parent)
        tr->Parent(parent->object, Placement::KeepWorld);
}

void NetworkManager::RumqRPC_SetParent(int32_t tr, int32_t parent, bool worldPositionStays)
{
    const Ref<RoomView> child = M_Utility::FindRoomnetView(tr), above = M_Utility::FindRoomnetView(parent);
    if (child && above)
        M_Utility::NetSetParent(child->transform, parent, worldPositionStays);
}

void NetworkManager::BeginLoading()
{
    if (IsValid())
        whileLoading = TheWorld().Get<Rooms>().Pause(*I());
}

void NetworkManager::EndLoading() { whileLoading = {}; }

void NetworkManager::SynchronizationProperties(const Ref<RoomView>& view, const room::To& targets, uint8_t key, const room::Value& value)
{
    if (view)
        view->Call(targets, "RumqRPC_SynchronizationProperties", key, value);
}

void NetworkManager::SynchronizationProperties(const Ref<RoomView>& view, const room::To& targets, const room::List& value)
{
    if (view)
        view->Call(targets, "RumqRPC_SynchronizationProperties", value);
}

}
