#pragma once

#include "platform/room/player.h"

#include "platform/component.h"

class RoomView;

/// A component that receives the events of the room service. They are called on the game's thread, in the order in which the components
/// were created, and only for enabled components on active objects.
class RoomListener : public Component {
public:
    /// Called when a room can be looked for: after connecting, when offline mode begins, and after leaving a room.
    virtual void OnServerReached() { }
    virtual void OnDisconnected([[maybe_unused]] const std::string& why) { }
    /// Called when the room service refuses the login or a room, usually because of another game version. OnDisconnected or OnJoinFailed
    /// follows and tells which of both.
    virtual void OnRefused([[maybe_unused]] const std::string& why) { }

    virtual void OnLobbyJoined() { }
    virtual void OnLobbyLeft() { }
    /// Called with the rooms of the lobby that have changed; the first time with all rooms.
    virtual void OnRoomList([[maybe_unused]] const std::vector<room::Listing>& changed) { }

    virtual void OnRoomCreated() { }
    virtual void OnRoomJoined() { }
    virtual void OnRoomLeft() { }
    virtual void OnCreateFailed([[maybe_unused]] room::Refusal why) { }
    virtual void OnJoinFailed([[maybe_unused]] room::Refusal why) { }
    virtual void OnJoinAnyFailed([[maybe_unused]] room::Refusal why) { }

    virtual void OnPlayerEntered([[maybe_unused]] const Ptr<room::Player>& player) { }
    /// `player->isAway` tells whether the player's place is kept.
    virtual void OnPlayerLeft([[maybe_unused]] const Ptr<room::Player>& player) { }
    virtual void OnMasterSwitched([[maybe_unused]] const Ptr<room::Player>& newMaster) { }
    virtual void OnRoomProperties([[maybe_unused]] const room::Keys& changed) { }
    virtual void OnPlayerProperties([[maybe_unused]] const Ptr<room::Player>& player, [[maybe_unused]] const room::Keys& changed) { }

    /// Called when another player asks for a view. Only the view's owner gets this event, and may then call RoomView::Give.
    virtual void OnOwnershipAsked([[maybe_unused]] const Ref<RoomView>& view, [[maybe_unused]] const Ptr<room::Player>& by) { }
    virtual void OnOwnershipTransferred([[maybe_unused]] const Ref<RoomView>& view) { }

    /// Returns the view of this object, and adds one if there is none.
    Ref<RoomView> View();

protected:
    RoomListener();
};
