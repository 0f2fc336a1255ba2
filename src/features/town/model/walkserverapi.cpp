#include "features/town/model/walkserverapi.h"

#include "core/theworld.h"
#include "data/ports/chest.h"
#include "data/ports/dataport.h"
#include "data/ports/user.h"
#include "data/records/user.h"
#include "net/socketcontroller.h"
#include "net/socketserver.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"

namespace Quorl2::Walk::Net {

namespace {

Ref<RemoteRoles> shown;
bool isLeaving = false; // from leaving a room to the next move, pushes about rooms are ignored
std::string lastMove; // as it was sent to the server
const bool registered = OnFreshStart([] {
    shown = nullptr;
    isLeaving = false;
    lastMove.clear();
    WalkServerAPI::roomId = 1;
});

Ptr<User> Own() { return DataPort::user ? DataPort::user->data : nullptr; }

}

// Pushes

/// Reads the pieces between "^". A mark such as "B@" tells the kind of its piece and those after it. It counts only at the beginning, as
/// the names of players may contain one.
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

void RemoteRoles::Take(char kind, const std::string& piece)
{
    switch (kind) {
    case 'B':
        if (const WalkData record = WalkData::Decode(piece); !record.uid.empty())
            RecvMove(record);
        return;
    case 'L': return Delete(piece);
    case 'C': // the server has lost this player's place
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

/// Repeats the last move on a new connection. The keep-alive goes first, as it tells the server whose connection this is.
void RemoteRoles::OnConnected(const json::object&)
{
    const auto repeat = [](const json::object&) {
        if (isLeaving || lastMove.empty())
            return;
        // The server tells only newcomers who is there, and may not have noticed yet that the old connection is lost.
        SocketController::api2("W.L");
        SocketController::api2("W.B", { { "d", lastMove } });
    };
    SocketController::api("Main.socket_hold_link", {}, repeat, {}, Curtain::Hide);
}

void WalkServerAPI::InitEventListener(RemoteRoles& roles)
{
    shown = roles;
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
