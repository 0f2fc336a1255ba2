#pragma once

#include "features/town/model/walkdata.h"

#include "platform/component.h"
#include "platform/data.h"

namespace Quorl2::Walk::Net {

/// Those who show the other players of a town's room.
class RemoteRoles : public Component {
public:
    virtual void RecvMove(const WalkData& record) = 0;
    virtual void Delete(const std::string& uid) = 0;
    virtual void DeleteAll() = 0;
    virtual void HideAll() = 0;
    virtual void ShowAll() = 0;

    // Pushes of the server

    /// News of the room: pieces joined by "^", the first of which may begin with a mark of what they are.
    void OnRoom(const json::object& push);
    void OnLeft(const json::object& push);

    // The connection

    /// The server doesn't tell later who left meanwhile.
    void OnLost(const json::object&) { DeleteAll(); }
    /// The server has forgotten where the player stands, and hears it again.
    void OnConnected(const json::object&);

private:
    void Take(char kind, const std::string& piece);
};

/// What the town's rooms and this client tell each other. Each town is a room; nobody asks to enter one, since every move names it.
class WalkServerAPI {
public:
    /// Sends the server's messages about other players to `roles`, until CleanEventListener is called.
    static void InitEventListener(RemoteRoles& roles);
    static void CleanEventListener();

    static void BroadcastMoveData(const WalkData& data);
    /// Where the player's figure will stand after the next login.
    static void SaveMoveData(const std::string& place);
    /// An action such as "C4", which everybody sees.
    static void ACT(const std::string& command);
    /// With `del` false only hides the others, while a screen is over the town.
    static void LeaveRoom(bool del);

    static void HideRemotes();
    static void ShowRemotes();
    static void ClearRemotes();

    /// The room of the present town, by its number.
    static inline int32_t roomId = 1;
};

}
