#include "town/walk/walkserverapi.h"

#include "core/theworld.h"
#include "data/activities/chestport.h"
#include "data/base/dataport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "net/socketcontroller.h"
#include "net/socketserver.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

namespace Quorl2::Walk::Net {

namespace {

Ref<RemoteRoles> shown;
bool isLeaving = false; // true from leaving a room until the next move; messages about rooms are ignored meanwhile
std::string lastMove; // the last move, in the format of the server
const bool registered = OnFreshStart([] {
    shown = nullptr;
    isLeaving = false;
    lastMove.clear();
    WalkServerAPI::roomId = 1;
});

Ptr<User> Own() { return DataPort::user ? DataPort::user->data : nullptr; }

}

// Messages from the server

// A prefix such as "B@" also names the type of the pieces after its own. It counts only at a piece's beginning, as players' names may
// contain such a text.
void RemoteRoles::OnRoom(const json::object& push)
{
    const json::value* text = push.if_contains("d");
    if (!text || isLeaving)
        return;
    char kind = 0;
    for (std::string piece : ::values::Split(::values::TextForm(*text), '^')) {
        if (piece.size() > 1 && piece[1] == '@') {
            kind = piece[0];
            piece.erase(0, 2);
        }
        Take(kind, piece);
    }
}

/// Handles one piece of a message. `kind` is its type: B for a player who moves or acts, L for one who has left, D and E for news of the
/// chest hunt. With F, all other players disappear.
void RemoteRoles::Take(char kind, const std::string& piece)
{
    switch (kind) {
    case 'B':
        if (const WalkData record = WalkData::Decode(piece); !record.uid.empty())
            RecvMove(record);
        return;
    case 'L': return Delete(piece);
    case 'C': // The server has lost this player's position.
        DeleteAll();
        if (const Ptr<User> user = Own())
            SocketController::api("Main.GotoTown", { { "town", std::to_string(user->town) } });
        return;
    case 'D': return DataPort::chest->LoadUserChestCommon(::values::Split(piece, '|'));
    case 'E': DataPort::chest->chestET = ::values::ParseInt(piece); return;
    case 'F': return DeleteAll();
    default: return;
    }
}

void RemoteRoles::OnLeft(const json::object& push)
{
    if (const json::value* uid = push.if_contains("uid"))
        Delete(::values::TextForm(*uid));
}

// The keep-alive request goes first, because it tells the server to which player the connection belongs.
void RemoteRoles::OnConnected(const json::object&)
{
    const auto repeat = [](const json::object&) {
        if (isLeaving || lastMove.empty())
            return;
        // W.L leaves the room first: the server lists the players of a room only for newcomers, and may not have noticed that the old
        // connection is lost.
        SocketController::api2("W.L");
        SocketController::api2("W.B", { { "d", lastMove } });
    };
    SocketController::api("Main.socket_hold_link", {}, repeat, {}, Curtain::Hide);
}

void WalkServerAPI::InitEventListener(RemoteRoles& roles)
{
    shown = roles;
    // "SR" brings news about the room; "SL" and "SN" mean that a player has left.
    SocketServer::AddHandleOnce("SR", roles, &RemoteRoles::OnRoom);
    SocketServer::AddHandleOnce("SL", roles, &RemoteRoles::OnLeft);
    SocketServer::AddHandleOnce("SN", roles, &RemoteRoles::OnLeft);
    SocketServer::AddHandleOnce("local_reconnect", roles, &RemoteRoles::OnLost);
    SocketServer::AddHandleOnce("local_connect", roles, &RemoteRoles::OnConnected);
}

void WalkServerAPI::CleanEventListener()
{
    shown = nullptr;
    for (const char* name : { "SR", "SL", "SN", "local_reconnect", "local_connect" })
        SocketServer::RemoveAll(name);
}

// Requests

void WalkServerAPI::BroadcastMoveData(const WalkData& data)
{
    const Ptr<User> user = Own();
    if (!user)
        return;
    lastMove = data.Encode(roomId, user->ride, user->dress, user->pet);
    SocketController::api2("W.B", { { "d", lastMove } });
    isLeaving = false;
}

void WalkServerAPI::SaveMoveData(const std::string& place)
{
    if (const Ptr<User> user = Own()) {
        user->pos = place;
        SocketController::api2("W.P", { { "d", place } });
    }
}

void WalkServerAPI::ACT(const std::string& command)
{
    if (Own())
        SocketController::api2("W.A", { { "d", command } });
}

void WalkServerAPI::LeaveRoom(bool del)
{
    if (!del)
        return HideRemotes();
    isLeaving = true;
    ClearRemotes();
    if (Own())
        SocketController::api2("W.L");
}

void WalkServerAPI::HideRemotes()
{
    if (shown)
        shown->HideAll();
}

void WalkServerAPI::ShowRemotes()
{
    if (shown)
        shown->ShowAll();
}

void WalkServerAPI::ClearRemotes()
{
    if (shown)
        shown->DeleteAll();
}

}
