#include "battle/net/connectiontomaster.h"

#include "core/log.h"
#include "core/scenes.h"
#include "core/theworld.h"

DESCRIBE(Keelhall::MasterServer::ConnectionToMaster, ServerIp, ServerPort, ConnectOnStart, connectOnEnable, disConnectOnDisable,
    MinTimeToConnect, MaxTimeToConnect)

namespace Keelhall::MasterServer {

namespace {

Ref<ConnectionToMaster> only;
const bool known = OnFreshStart([] { only = nullptr; });
const bool isMade = BeforeFirstScene([] {
    if (!only)
        TheWorld().Create("ConnectionToMaster")->Add<ConnectionToMaster>();
});

}

Ref<ConnectionToMaster> ConnectionToMaster::I() { return only; }
MasterConnection& ConnectionToMaster::GetConnection() const { return world.Get<MasterConnection>(); }

void ConnectionToMaster::OnCreate()
{
    if (only)
        return object->Destroy();
    only = *this;
    KeepOnLoad(*object);
    GetConnection().connected.Add(*this, &ConnectionToMaster::Changed);
    GetConnection().disconnected.Add(*this, &ConnectionToMaster::Changed);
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

void ConnectionToMaster::Begin()
{
    if (only.Get() != this)
        return; // a second one, on its way out
    connecting_.Stop();
    connecting_ = Start(StartConnection());
}

Routine ConnectionToMaster::StartConnection()
{
    co_await RealSeconds(0.2);
    for (;;) {
        co_await NextFrame();
        if (GetConnection().IsConnected())
            continue;
        spdlog::debug("Connecting to server at: {}:{}", ServerIp, ServerPort);
        GetConnection().Connect(ServerIp, ServerPort);
        co_await RealSeconds(timeToConnect_);
        if (!GetConnection().IsConnected())
            timeToConnect_ = std::min(2 * timeToConnect_, MaxTimeToConnect);
    }
}

}
