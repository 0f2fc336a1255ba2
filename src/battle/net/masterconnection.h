#pragma once

#include "battle/net/mastermessages.h"
#include "platform/room/line.h"
#include "platform/signal.h"

#include <map>

class World;

namespace room {
struct Login;
}

/// The player's login for the room server and the master server. Empty if nobody is logged in.
room::Login RoomLogin();

/// The connection to the master server, which starts battle servers for rooms. There is one in each process; ConnectionToMaster reconnects
/// it.
class MasterConnection {
public:
    /// A battle server that has been started.
    struct SpawnRequest {
        int32_t spawnId = 0;
    };
    /// Gets either the started battle server or an error.
    using Spawned = std::function<void(Ptr<SpawnRequest> controller, const std::string& error)>;
    using Registered = std::function<void(int32_t spawnerId, const std::string& error)>;

    explicit MasterConnection(World& world)
        : world_(world)
    {
    }

    bool IsConnected() const { return isUp_; }
    bool IsConnecting() const { return line_ && !isUp_; }
    /// Begins to connect, and sends the player's login. An earlier connection is closed.
    void Connect(const std::string& ip, int32_t port);
    /// Closes the connection. Callbacks that still wait for a battle server get an error.
    void Disconnect() { Lose("the connection to the master server was closed"); }

    /// Requests a battle server. The options become its command line. `timeOut` is in seconds; below 1 it means a minute.
    void RequestSpawn(const std::map<std::string, std::string>& options, const std::string& region, Spawned callback, int32_t timeOut = 0);

    /// Registers this process as a host of battle servers. `spawn` and `kill` are called to start and end them.
    void RegisterSpawner(const Keelhall::MasterServer::SpawnerOptions& options, const std::string& secret, Registered callback);
    std::function<void(const Keelhall::MasterServer::message::SpawnProcess&)> spawn;
    std::function<void(const Keelhall::MasterServer::message::KillProcess&)> kill;
    template <class Message>
    void Tell(const Message& message)
    {
        if (line_)
            line_->Send(room::Pack(message));
    }

    /// Handles incoming messages. Must be called once per frame.
    void Update();

    Signal<> connected, disconnected;
    const std::string& Ip() const { return ip_; }
    int32_t Port() const { return port_; }

private:
    void Take(const Keelhall::MasterServer::message::Welcome&);
    void Take(const Keelhall::MasterServer::message::Refused& refused);
    void Take(const Keelhall::MasterServer::message::SpawnRequested& answer);
    void Take(const Keelhall::MasterServer::message::SpawnerRegistered& registered);
    void Take(const Keelhall::MasterServer::message::SpawnProcess& request);
    void Take(const Keelhall::MasterServer::message::KillProcess& request);
    void Lose(const std::string& why);

    struct Asked {
        Spawned callback;
        std::shared_ptr<void> awaited; // tests run faster than real time; while this exists, they wait for the server's answer
    };

    World& world_;
    std::string ip_;
    int32_t port_ = 0;
    std::unique_ptr<room::Line> line_;
    bool isUp_ = false;
    std::shared_ptr<void> awaitedLink_;
    std::map<uint32_t, Asked> asked_;
    uint32_t lastAsked_ = 0;
    Registered registered_;
    std::string refusal_; // reason of the last refusal
};
