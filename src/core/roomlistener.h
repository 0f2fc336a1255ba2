#pragma once

#include "platform/component.h"

/// What a component may hear from the network room it plays in. Players are known by their number in the
/// room; properties come as the changed keys with their new values. Without a room nothing is called.
class RoomListener : public Component {
public:
    virtual void OnRoomServiceConnected() { }
    virtual void OnRoomServiceLost() { }
    virtual void OnLobbyJoined() { }
    virtual void OnRoomJoined() { }
    virtual void OnRoomLeft() { }
    virtual void OnPlayerEntered([[maybe_unused]] int32_t player) { }
    virtual void OnPlayerLeft([[maybe_unused]] int32_t player) { }
    virtual void OnRoomProperties([[maybe_unused]] const json::object& changed) { }
    virtual void OnPlayerProperties([[maybe_unused]] int32_t player, [[maybe_unused]] const json::object& changed) { }
    virtual void OnMasterSwitched([[maybe_unused]] int32_t newMaster) { }
};
