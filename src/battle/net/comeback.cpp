#include "battle/net/comeback.h"

#include "battle/net/masterconnection.h"
#include "core/globaldata.h"
#include "core/theworld.h"
#include "core/uservo.h"
#include "net/socketserver.h"
#include "platform/room/network.h"
#include "platform/room/rooms.h"

namespace M::Network {

// If the connection to the game server was closed for good, the account may be in use on another device, and a new connection would remove
// that device from its room.
void DialRooms()
{
    if (SocketServer::HasLeft())
        return;
    const GlobalData& servers = *GlobalData::I();
    TheWorld().Get<Rooms>().Connect(
        room::Dial({ servers.roomnetIP(), uint16_t(servers.roomnetPort()), servers.roomnetCertificate, UserVO::roomPass }), RoomLogin());
}

// Starts a new connection every three seconds, because an attempt that was started without a network would notice too late that the network
// is back.
Routine ComeBack(std::string room, Ptr<Comeback> result)
{
    constexpr double longestDial = 3;
    World& world = TheWorld();
    Rooms& rooms = world.Get<Rooms>();
    for (const double due = world.clock.RealNow() + comebackLimit; world.clock.RealNow() < due;) {
        DialRooms();
        const double dialDue = world.clock.RealNow() + longestDial;
        co_await Until([&world, &rooms, dialDue] { return rooms.IsConnected() || world.clock.RealNow() > dialDue; });
        if (!rooms.IsConnected())
            continue;
        const room::Request back = rooms.Return(room);
        co_await Over(back);
        result->isBack = bool(*back);
        result->isRoomOver = !*back && back->why != room::Refusal::NoAnswer;
        if (result->isBack)
            co_return;
        if (result->isRoomOver)
            break;
    }
    rooms.Disconnect(Leaving::ToComeBack);
}

}
