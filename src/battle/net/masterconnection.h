#pragma once

#include "net/netchannel.h"
#include "platform/signal.h"

#include <map>

class World;

/// The line to the master server, which has battle servers started for rooms. There is one in a process;
/// ConnectionToMaster keeps it up.
class MasterConnection {
public:
    /// A battle server that was asked for and will come.
    struct SpawnRequest {
        int32_t spawnId = 0;
    };
    /// One of the two: the request, or why there is none.
    using Spawned = std::function<void(Ptr<SpawnRequest> controller, const std::string& error)>;

    explicit MasterConnection(World& world)
        : world_(world)
    {
    }

    bool IsConnected() const { return channel_.connected(); }
    bool IsConnecting() const { return channel_.connecting(); }
    void Connect(const std::string& ip, int32_t port);
    /// Whoever still waits for a battle server hears that there is none.
    void Disconnect();

    /// The options become the command line of the battle server.
    void RequestSpawn(const std::map<std::string, std::string>& options, const std::string& region, Spawned callback);

    /// Takes what has come in; once a frame.
    void Update();

    Signal<> connected, disconnected;

private:
    void Take(const json::object& message);
    void TakeAnswer(const std::string& signature, const json::object& answer);
    void RefuseAll();

    struct Asked {
        Spawned callback;
        std::shared_ptr<void> awaited; // tests run ahead of real time, but not while a server owes an answer
    };

    World& world_;
    NetChannel channel_;
    std::shared_ptr<void> awaitedLink_;
    std::map<std::string, Asked> asked_; // by signature
};
