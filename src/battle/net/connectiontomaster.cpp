#include "battle/net/connectiontomaster.h"

#include "battle/net/kelfargs.h"
#include "core/log.h"
#include "core/scenes.h"
#include "core/theworld.h"

DESCRIBE(Keelhall::MasterServer::ConnectionToMaster, ServerIp, ServerPort, ReadMasterServerAddressFromCmd, ConnectOnStart, connectOnEnable,
    disConnectOnDisable, MinTimeToConnect, MaxTimeToConnect)

namespace Keelhall::MasterServer {

namespace {

Ref<ConnectionToMaster> only;
const bool isMade = BeforeFirstScene([] {
    if (!only)
        TheWorld().Create("ConnectionToMaster")->Add<ConnectionToMaster>();
});

}

Ref<ConnectionToMaster> ConnectionToMaster::I() { return only; }
MasterConnection& ConnectionToMaster::GetConnection() const { return world.Get<MasterConnection>(); }

/// Makes this the only instance, and reads the server's address from the program's arguments.
void ConnectionToMaster::OnCreate()
{
    if (only)
        return object->Destroy();
    only = *this;
    KeepOnLoad(*object);
    GetConnection().connected.Add(*this, &ConnectionToMaster::Connected);
    GetConnection().disconnected.Add(*this, &ConnectionToMaster::Disconnected);
    const KelfArgs& own = KelfArgs::Of();
    if (ReadMasterServerAddressFromCmd && own.IsProvided(KelfArgs::KelfArgNames::MasterIp))
        ServerIp = own.MasterIp;
    if (ReadMasterServerAddressFromCmd && own.IsProvided(KelfArgs::KelfArgNames::MasterPort))
        ServerPort = own.MasterPort;
}

void ConnectionToMaster::Connected()
{
    timeToConnect_ = MinTimeToConnect;
    spdlog::info("Connected to: {}:{}", ServerIp, ServerPort);
}

void ConnectionToMaster::OnEnable()
{
    if (connectOnEnable)
        Begin();
}

void ConnectionToMaster::OnStart()
{
    timeToConnect_ = MinTimeToConnect;
    if (ConnectOnStart)
        Begin();
}

void ConnectionToMaster::OnDisable()
{
    if (only.Get() == this && disConnectOnDisable)
        Disconnect();
}

void ConnectionToMaster::ConnectToServer()
{
    GetConnection().Disconnect();
    Begin();
}

void ConnectionToMaster::Disconnect()
{
    connecting_.Stop();
    GetConnection().Disconnect();
}

/// Starts to connect now, and again whenever the connection is lost.
void ConnectionToMaster::Begin()
{
    if (only.Get() != this)
        return; // a duplicate, which is about to be destroyed
    connecting_.Stop();
    connecting_ = Start(StartConnection());
}

/// Connects whenever there is no connection, with a longer pause after each failure.
Routine ConnectionToMaster::StartConnection()
{
    co_await RealSeconds(0.2); // a further call of Begin() in this time replaces this one before anything was sent
    for (;;) {
        co_await NextFrame();
        if (GetConnection().IsConnected())
            continue;
        const char* what = GetConnection().IsConnecting() ? "Retrying to connect" : "Connecting";
        spdlog::debug("{} to server at: {}:{}", what, ServerIp, ServerPort);
        GetConnection().Connect(ServerIp, ServerPort);
        co_await RealSeconds(timeToConnect_);
        if (!GetConnection().IsConnected())
            timeToConnect_ = std::min(2 * timeToConnect_, MaxTimeToConnect);
    }
}

}
