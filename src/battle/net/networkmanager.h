#pragma once

#include "core/managers.h"
#include "core/messagebus.h"
#include "platform/room/view.h"

namespace M::Common {

/// Takes the settings of the room service when a player enters a zone, and carries calls that concern any networked object.
/// It lives for the whole run, under the same number everywhere.
class NetworkManager : public BaseINetSingleton<NetworkManager> {
public:
    static constexpr int32_t ViewId = 999;

    static void CreateNetworkManager();

    /// Sets the parent for everybody if both objects are known to the room, otherwise only here.
    static void SetParent(const room::To& targets, const Ref<Transform>& tr, const Ref<Transform>& parent, bool worldPositionStays);
    /// To the components of the view's object. Nothing happens without a view.
    static void SynchronizationProperties(const Ref<RoomView>& view, const room::To& targets, uint8_t key, const room::Value& value);
    /// Several at once: keys and values in turn.
    static void SynchronizationProperties(const Ref<RoomView>& view, const room::To& targets, const room::List& value);

    /// A battle in a room begins to load: from now on the room's messages wait until it has a manager. So does the news that the line is
    /// lost: it comes back then.
    static void BeginLoading();
    /// The battle has its manager, or won't get one: the room's messages go on.
    static void EndLoading();

    void RumqRPC_SetParent(int32_t tr, int32_t parent, bool worldPositionStays);

private:
    void OnCreate() override;
    void OnNetWorkSetting(const Message& message);
};

}
