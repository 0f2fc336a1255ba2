#pragma once

#include "town/walk/walkdata.h"

#include "platform/component.h"
#include "platform/data.h"

namespace Quorl2::Walk::Net {

/// The base class for the component that shows the other players of a town's room.
class RemoteRoles : public Component {
public:
    virtual void RecvMove(const WalkData& record) = 0;
    virtual void Delete(const std::string& uid) = 0;
    virtual void DeleteAll() = 0;
    virtual void HideAll() = 0;
    virtual void ShowAll() = 0;

    // Messages from the server

    /// Handles news about the room: pieces joined by "^", each of which may begin with a prefix that names its type.
    void OnRoom(const json::object& push);
    void OnLeft(const json::object& push);

    // The connection

    /// Called when the connection is lost. Removes all other players, since the server won't report who leaves meanwhile.
    void OnLost(const json::object&) { DeleteAll(); }
    /// Called when the connection has been restored. Sends the player's position again, since the server has deleted it.
    void OnConnected(const json::object&);

private:
    void Take(char kind, const std::string& piece);
};

/// The messages between this client and the rooms of the towns. Each town is a room. A player enters a room by sending a move that names
/// it.
class WalkServerAPI {
public:
    /// Sends the server's messages about other players to `roles`, until CleanEventListener is called.
    static void InitEventListener(RemoteRoles& roles);
    static void CleanEventListener();

    /// Sends the character's move to the other players in the room. The first move enters the room.
    static void BroadcastMoveData(const WalkData& data);
    /// Saves the place where the player's character will stand after the next login.
    static void SaveMoveData(const std::string& place);
    /// Sends an action such as "C4" (see PersonModel::C4), which all players in the room see.
    static void ACT(const std::string& command);
    /// Leaves the room. With `del` false, only hides the other players, for example while a screen covers the town.
    static void LeaveRoom(bool del);

    static void HideRemotes();
    static void ShowRemotes();
    static void ClearRemotes();

    /// The room number of the present town or scene.
    static inline int32_t roomId = 1;
};

}
