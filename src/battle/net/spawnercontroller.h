#pragma once

#include "battle/net/kelfargs.h"
#include "battle/net/masterconnection.h"
#include "platform/component.h"
#include "platform/process/children.h"

#include <set>

namespace Keelhall::MasterServer {

/// How a host starts battle servers.
struct DefaultSpawnerConfig {
    std::string MachineIp = "127.0.0.1";
    bool SpawnInBatchmode = false;
    std::string MasterIp; // empty: as this process reached it
    int32_t MasterPort = -1; // below 0: the same
    std::string ExecutablePath; // empty: this program
    bool AddWebGlFlag = false;

    // A request comes from a player's device. What it may choose is on these lists; they belong to the host alone.
    std::set<std::string> allowedExecutables;
    std::set<std::string> allowedAddresses { "127.0.0.1" }; // of room servers and game servers
    int32_t roomPort = 0, gamePort = 0; // theirs, whatever a request says
};

/// This process as a host of battle servers: it starts and ends them for the master server, and tells what becomes of them.
class SpawnerController {
public:
    SpawnerController(World& world, int32_t spawnerId, MasterConnection& connection, SpawnerOptions options);

    const int32_t SpawnerId;
    const SpawnerOptions Options;
    DefaultSpawnerConfig DefaultSpawnerSettings;

    /// Replaces what is done when the master server asks for a new battle server.
    void SetSpawnRequestHandler(std::function<void(const message::SpawnProcess&)> handler) { spawnRequestHandler_ = std::move(handler); }
    void SetKillRequestHandler(std::function<void(int32_t spawnId)> handler) { killRequestHandler_ = std::move(handler); }
    void HandleSpawnRequest(const message::SpawnProcess& request);
    void HandleKillSpawnedProcessRequest(int32_t spawnId);

    void DefaultSpawnRequestHandler(const message::SpawnProcess& request);
    static void DefaultKillRequestHandler(int32_t spawnId);
    static void KillProcessesSpawnedWithDefaultHandler();
    /// Returns how many battle servers run on this host.
    static int32_t CurrentProcessRunning();

    void NotifyProcessStarted(int32_t spawnId, int32_t processId, const std::string& cmdArgs);
    void NotifyProcessKilled(int32_t spawnId) { connection_.Tell(message::ProcessKilled { spawnId }); }
    void UpdateProcessesCount(int32_t count) { connection_.Tell(message::ProcessesCount { SpawnerId, count }); }

    /// The arguments of a battle server, without its code. Throws when the request asks for something that it may not choose.
    std::vector<std::string> Arguments(const message::SpawnProcess& request, int32_t assignedPort) const;

private:
    std::string Program(const message::SpawnProcess& request) const;
    static void Ended(const std::weak_ptr<SpawnerController*>& by, int32_t spawnId, int32_t assignedPort);

    World& world_;
    MasterConnection& connection_;
    std::function<void(const message::SpawnProcess&)> spawnRequestHandler_;
    std::function<void(int32_t)> killRequestHandler_;
    /// A process may outlive the registration that it was started for.
    std::shared_ptr<SpawnerController*> self_ = std::make_shared<SpawnerController*>(this);
};

/// Registers this process as a host whenever the line to the master server is up, if it was started as one.
class Spawner : public Component {
public:
    /// Does nothing while it is registered.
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
