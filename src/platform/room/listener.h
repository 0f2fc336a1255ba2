#pragma once

#include "platform/room/player.h"

#include "platform/component.h"

class RoomView;

/// What a component may hear from the room service. Only enabled ones on active objects hear it, on the game's thread and
/// in the order in which they were made. Without a room nothing is called.
class RoomListener : public Component {
public:
    /// There is a connection, or offline mode begins; also after leaving a room. Rooms can be looked for now.
    virtual void OnServerReached() { }
    virtual void OnDisconnected([[maybe_unused]] const std::string& why) { }
    /// The service doesn't let this player in, or into a room, most often because of another version. What follows tells which.
    virtual void OnRefused([[maybe_unused]] const std::string& why) { }

    virtual void OnLobbyJoined() { }
    virtual void OnLobbyLeft() { }
    /// The rooms of the lobby that changed; the first time all of them.
    virtual void OnRoomList([[maybe_unused]] const std::vector<room::Listing>& changed) { }

    virtual void OnRoomCreated() { }
    virtual void OnRoomJoined() { }
    virtual void OnRoomLeft() { }
    virtual void OnCreateFailed([[maybe_unused]] room::Refusal why) { }
    virtual void OnJoinFailed([[maybe_unused]] room::Refusal why) { }
    virtual void OnJoinAnyFailed([[maybe_unused]] room::Refusal why) { }

    virtual void OnPlayerEntered([[maybe_unused]] const Ptr<room::Player>& player) { }
    /// `player->isAway` says whether the place is kept.
    virtual void OnPlayerLeft([[maybe_unused]] const Ptr<room::Player>& player) { }
    virtual void OnMasterSwitched([[maybe_unused]] const Ptr<room::Player>& newMaster) { }
    virtual void OnRoomProperties([[maybe_unused]] const room::Keys& changed) { }
    virtual void OnPlayerProperties([[maybe_unused]] const Ptr<room::Player>& player, [[maybe_unused]] const room::Keys& changed) { }

    /// Only the view's owner hears it, and may give it away.
    virtual void OnOwnershipAsked([[maybe_unused]] const Ref<RoomView>& view, [[maybe_unused]] const Ptr<room::Player>& by) { }
    virtual void OnOwnershipTransferred([[maybe_unused]] const Ref<RoomView>& view) { }

    /// The view on this object. It is added when there is none.
    Ref<RoomView> View();

protected:
    RoomListener();
};
