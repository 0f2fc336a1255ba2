#pragma once

#include "core/managers.h"
#include "core/messagebus.h"
#include "platform/room/view.h"

namespace M::Common {

/// Stores the addresses of the servers when a player enters a zone, and sends changes of objects (their parents and properties) to the
/// other machines in a room. It exists as long as the program runs, and its `RoomView` has the same id on all machines.
class NetworkManager : public BaseINetSingleton<NetworkManager> {
public:
    static constexpr int32_t ViewId = 999;

    static void CreateNetworkManager();

    /// Sets the parent on the machines of `targets` if both objects have a `RoomView`, otherwise only on this one.
    static void SetParent(const room::To& targets, const Ref<Transform>& tr, const Ref<Transform>& parent, bool worldPositionStays);
    /// Calls `RumqRPC_SynchronizationProperties` in the components of the view's object, on the machines of `targets`. Does nothing
    /// without a view.
    static void SynchronizationProperties(const Ref<RoomView>& view, const room::To& targets, uint8_t key, const room::Value& value);
    /// Sends several values at once: `value` contains their keys and the values alternately.
    static void SynchronizationProperties(const Ref<RoomView>& view, const room::To& targets, const room::List& value);

    /// Call this when a battle in a room begins to load. Messages from the room are held back until `EndLoading`, as the objects that they
    /// are meant for don't exist yet. So is the message that the connection is lost.
    static void BeginLoading();
    /// Call this when the battle has these objects, or when loading has failed. Messages from the room are delivered again.
    static void EndLoading();

    /// Remote call: sets the parent of an object. Both are given by the ids of their `RoomView`s.
    void RumqRPC_SetParent(int32_t tr, int32_t parent, bool worldPositionStays);

private:
    void OnCreate() override;
    void OnNetWorkSetting(const Message& message);
};

}
