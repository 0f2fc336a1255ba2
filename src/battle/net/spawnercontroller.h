#pragma once

#include "battle/net/kelfargs.h"
#include "battle/net/masterconnection.h"
#include "platform/component.h"
#include "platform/process/children.h"

#include <set>

namespace Keelhall::MasterServer {

/// How this host starts battle servers.
struct DefaultSpawnerConfig {
    std::string MachineIp = "127.0.0.1";
    bool SpawnInBatchmode = false;
    std::string MasterIp; // address of the master server; if empty, the one that this process is connected to
    int32_t MasterPort = -1; // port of the master server; if negative, the one that this process is connected to
    std::string ExecutablePath; // the battle server's program; if empty, this program
    bool AddWebGlFlag = false;

    // Requests for battle servers come from players' devices. They can only choose what these lists contain, which the host alone sets.
    std::set<std::string> allowedExecutables;
    // addresses of room servers and game servers that a battle server may connect to
    std::set<std::string> allowedAddresses { "127.0.0.1" };
    int32_t roomPort = 0, gamePort = 0; // ports of the room server and the game server; those in a request are ignored
};

/// Starts and ends battle servers on this machine when the master server requests it, and reports to the master server when they have
/// started or ended.
class SpawnerController {
public:
    /// Registers the controller for the requests that arrive on `connection`.
    SpawnerController(World& world, int32_t spawnerId, MasterConnection& connection, SpawnerOptions options);

    const int32_t SpawnerId;
    const SpawnerOptions Options;
    DefaultSpawnerConfig DefaultSpawnerSettings;

    /// Replaces the function that is called when the master server requests a new battle server.
    void SetSpawnRequestHandler(std::function<void(const message::SpawnProcess&)> handler) { spawnRequestHandler_ = std::move(handler); }
    void SetKillRequestHandler(std::function<void(int32_t spawnId)> handler) { killRequestHandler_ = std::move(handler); }
    /// These two functions call the handler that was set, or else the default one.
    void HandleSpawnRequest(const message::SpawnProcess& request);
    void HandleKillSpawnedProcessRequest(int32_t spawnId);

    /// Starts a battle server as a separate process, and tells the master server whether that has worked.
    void DefaultSpawnRequestHandler(const message::SpawnProcess& request);
    static void DefaultKillRequestHandler(int32_t spawnId);
    static void KillProcessesSpawnedWithDefaultHandler();
    /// Returns how many battle servers run on this host.
    static int32_t CurrentProcessRunning();

    void NotifyProcessStarted(int32_t spawnId, int32_t processId, const std::string& cmdArgs);
    void NotifyProcessKilled(int32_t spawnId) { connection_.Tell(message::ProcessKilled { spawnId }); }
    void UpdateProcessesCount(int32_t count) { connection_.Tell(message::ProcessesCount { SpawnerId, count }); }

    /// Returns the command line arguments of a battle server, which don't include its secret code. Throws if the request contains something
    /// that isn't allowed.
    std::vector<std::string> Arguments(const message::SpawnProcess& request, int32_t assignedPort) const;

private:
    std::string Program(const message::SpawnProcess& request) const;
    static void Ended(const std::weak_ptr<SpawnerController*>& by, int32_t spawnId, int32_t assignedPort);

    World& world_;
    MasterConnection& connection_;
    std::function<void(const message::SpawnProcess&)> spawnRequestHandler_;
    std::function<void(int32_t)> killRequestHandler_;
    /// Lets the callback of a process find out whether this controller still exists: processes can run on after the registration for which
    /// they were started.
    std::shared_ptr<SpawnerController*> self_ = std::make_shared<SpawnerController*>(this);
};

/// Registers this process with the master server as a host of battle servers, each time it connects. It does so only if the program was
/// started with the argument -kelfStartSpawner.
class Spawner : public Component {
public:
    /// Registers this host with the master server, as one that can start battle servers, unless it is registered already.
    void StartSpawner();

    int32_t MaxProcesses = 5;
    std::string DefaultExecutablePath, DefaultMachineIp = "127.0.0.1";
    bool SpawnInBatchmode = true, AddWebGlFlag = false, KillProcessesWhenSpawnerQuits = true;

private:
    void OnStart() override;
    void OnDestroy() override;
    void Connected();
    void Disconnected() { isRegistered_ = false; }
    void Registered(int32_t spawnerId, const SpawnerOptions& options);

    bool isRegistered_ = false;
    std::unique_ptr<SpawnerController> controller_;
};

}
