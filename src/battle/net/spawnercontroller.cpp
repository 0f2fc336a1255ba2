#include "battle/net/spawnercontroller.h"

#include "core/globaldata.h"
#include "core/log.h"
#include "core/theworld.h"
#include "platform/values/lists.h"

#include <fmt/format.h>

#include <filesystem>

DESCRIBE(Keelhall::MasterServer::Spawner, MaxProcesses, DefaultExecutablePath, DefaultMachineIp, SpawnInBatchmode, AddWebGlFlag,
    KillProcessesWhenSpawnerQuits)

namespace Keelhall::MasterServer {

namespace {

std::map<int32_t, int32_t> processes; // process ids by spawn ids
std::set<int32_t> portsInUse;
int32_t currentProcessRunning = 0;
std::weak_ptr<SpawnerController*> currentController;
const bool registered = OnFreshStart([] {
    processes.clear();
    portsInUse.clear();
    currentProcessRunning = 0;
    currentController.reset();
});

/// Returns a port that no other running battle server has been given.
int32_t TakeFreePort()
{
    int32_t port = 1500;
    while (!portsInUse.insert(port).second)
        ++port;
    return port;
}

/// Returns the secret with which this host identifies itself to the master server. It is read from the environment, since other users of
/// the machine can see a program's arguments.
std::string HostSecret()
{
    const char* secret = std::getenv("KELF_HOST_SECRET");
    return secret ? secret : "";
}

}

SpawnerController::SpawnerController(World& world, int32_t spawnerId, MasterConnection& connection, SpawnerOptions options)
    : SpawnerId(spawnerId)
    , Options(std::move(options))
    , world_(world)
    , connection_(connection)
{
    DefaultSpawnerSettings.MasterIp = connection.Ip();
    DefaultSpawnerSettings.MasterPort = connection.Port();
    DefaultSpawnerSettings.MachineIp = Options.MachineIp;
    DefaultSpawnerSettings.SpawnInBatchmode = KelfArgs::Of().IsProvided("-batchmode");
    connection.spawn = [self = std::weak_ptr(self_), &connection](const message::SpawnProcess& request) {
        const auto controller = self.lock();
        if (controller && request.spawnerId == (*controller)->SpawnerId)
            (*controller)->HandleSpawnRequest(request);
        else
            connection.Tell(message::Answer { request.spawnId, Status::NotHandled, "Couldn't find a spawn controller" });
    };
    connection.kill = [self = std::weak_ptr(self_)](const message::KillProcess& request) {
        if (const auto controller = self.lock(); controller && request.spawnerId == (*controller)->SpawnerId)
            (*controller)->HandleKillSpawnedProcessRequest(request.spawnId);
    };
    currentController = self_;
}

void SpawnerController::HandleSpawnRequest(const message::SpawnProcess& request)
{
    if (spawnRequestHandler_)
        spawnRequestHandler_(request);
    else
        DefaultSpawnRequestHandler(request);
}

void SpawnerController::HandleKillSpawnedProcessRequest(int32_t spawnId)
{
    if (killRequestHandler_)
        killRequestHandler_(spawnId);
    else
        DefaultKillRequestHandler(spawnId);
}

void SpawnerController::DefaultSpawnRequestHandler(const message::SpawnProcess& request)
{
    const int32_t port = TakeFreePort();
    try {
        const std::vector<std::string> arguments = Arguments(request, port);
        const std::string commandLine = values::Join(arguments, " ");
        spdlog::debug("Starting process with args: {}", commandLine);
        const auto ended = [by = std::weak_ptr(self_), id = request.spawnId, port] { Ended(by, id, port); };
        // The battle server gets its code and the room's password in the environment, as other users of this machine can see arguments:
        // whoever knew the code could decide the battle. The host's own secret is cleared, as a battle server doesn't need it.
        const std::vector<std::string> environment { "KELF_HOST_SECRET=", "KELF_SPAWN_CODE=" + request.spawnCode,
            "KELF_ROOM_PASS=" + request.roomPass };
        const int32_t process = world_.Get<process::Children>().Start({ Program(request), arguments, environment }, ended);
        processes[request.spawnId] = process;
        ++currentProcessRunning;
        connection_.Tell(message::Answer { request.spawnId, Status::Success, "" });
        NotifyProcessStarted(request.spawnId, process, commandLine);
    } catch (const std::exception& error) {
        spdlog::error("A battle server could not be started; check the path of the program that this host starts: {}", error.what());
        portsInUse.erase(port);
        connection_.Tell(message::Answer { request.spawnId, Status::Failed, "" });
    }
}

/// Reports to the master server that a battle server has ended. If this host has registered anew since it was started, only the new number
/// of processes is reported.
void SpawnerController::Ended(const std::weak_ptr<SpawnerController*>& by, int32_t spawnId, int32_t assignedPort)
{
    processes.erase(spawnId);
    portsInUse.erase(assignedPort);
    --currentProcessRunning;
    const auto current = currentController.lock();
    if (!current)
        return;
    if (current == by.lock())
        (*current)->NotifyProcessKilled(spawnId);
    else
        (*current)->UpdateProcessesCount(currentProcessRunning);
}

void SpawnerController::DefaultKillRequestHandler(int32_t spawnId)
{
    const auto found = processes.extract(spawnId);
    if (!found.empty() && HasWorld())
        TheWorld().Get<process::Children>().Kill(found.mapped());
}

void SpawnerController::KillProcessesSpawnedWithDefaultHandler()
{
    for (const auto& [spawnId, process] : std::map(processes))
        DefaultKillRequestHandler(spawnId);
}

int32_t SpawnerController::CurrentProcessRunning() { return currentProcessRunning; }

void SpawnerController::NotifyProcessStarted(int32_t spawnId, int32_t processId, const std::string& cmdArgs)
{
    connection_.Tell(message::ProcessStarted { spawnId, processId, cmdArgs });
}

/// Returns the program to start. A request can only choose one that this host allows.
std::string SpawnerController::Program(const message::SpawnProcess& request) const
{
    const DefaultSpawnerConfig& settings = DefaultSpawnerSettings;
    std::string asked = request.overrideExePath;
    if (const std::string* path = request.properties.Find(std::string(KelfDictKeys::ExecutablePath)); path && asked.empty())
        asked = *path;
    if (!asked.empty() && !settings.allowedExecutables.contains(asked))
        throw std::invalid_argument(fmt::format("this host starts no {}", asked));
    if (!asked.empty())
        return asked;
    return settings.ExecutablePath.empty() ? std::filesystem::read_symlink("/proc/self/exe").string() : settings.ExecutablePath;
}

std::vector<std::string> SpawnerController::Arguments(const message::SpawnProcess& request, int32_t assignedPort) const
{
    constexpr KelfArgs::KelfArgNames Names;
    const KelfArgs& own = KelfArgs::Of();
    std::vector<std::string> arguments;
    const auto add = [&](std::string_view name, const std::string& value) {
        if (value.empty() || value.starts_with('-'))
            throw std::invalid_argument(fmt::format("{} can't be \"{}\"", name, value));
        arguments.insert(arguments.end(), { std::string(name), value });
    };
    const auto addOption = [&](std::string_view name, std::string_view key, auto&& change) {
        const std::string* value = request.properties.Find(std::string(key));
        const std::string changed = value ? change(*value) : "";
        if (!changed.empty())
            add(name, changed);
        else if (value)
            arguments.insert(arguments.end(), { std::string(name), "" });
    };
    const auto asItIs = [](const std::string& value) { return value; };
    const auto portOf = [](int32_t port) { return [port](const std::string&) { return std::to_string(port); }; };
    const auto allowed = [&](const std::string& address) {
        return DefaultSpawnerSettings.allowedAddresses.contains(address)
            ? address
            : throw std::invalid_argument(fmt::format("this host's battle servers may not talk to {}", address));
    };
    if (DefaultSpawnerSettings.SpawnInBatchmode && !own.DontSpawnInBatchmode)
        arguments = { "-batchmode", "-nographics" };
    if (DefaultSpawnerSettings.AddWebGlFlag)
        arguments.emplace_back(Names.WebGl);
    addOption(Names.LoadScene, KelfDictKeys::SceneName, asItIs);
    add(Names.MasterIp, DefaultSpawnerSettings.MasterIp.empty() ? connection_.Ip() : DefaultSpawnerSettings.MasterIp);
    add(Names.MasterPort, std::to_string(DefaultSpawnerSettings.MasterPort < 0 ? connection_.Port() : DefaultSpawnerSettings.MasterPort));
    add(Names.SpawnId, std::to_string(request.spawnId));
    add(Names.AssignedPort, std::to_string(assignedPort));
    add(Names.MachineIp, DefaultSpawnerSettings.MachineIp);
    addOption(Names.RoomnetMasterIP, KelfDictKeys::RoomnetMasterIP, allowed);
    addOption(Names.RoomnetMasterPort, KelfDictKeys::RoomnetMasterPort, portOf(DefaultSpawnerSettings.roomPort));
    addOption(Names.RoomnetAppId, KelfDictKeys::RoomnetAppId, asItIs);
    addOption(Names.RoomnetGameVersion, KelfDictKeys::RoomnetGameVersion, asItIs);
    addOption(Names.RoomnetLobbyName, KelfDictKeys::LobbyName, KelfArgs::ReplaceSpace);
    addOption(Names.RoomnetLobbyTyped, KelfDictKeys::RoomnetLobbyTyped, asItIs);
    addOption(Names.RoomnetRoomName, KelfDictKeys::RoomnetRoomName, KelfArgs::ReplaceSpace);
    addOption(Names.ApiIP, KelfDictKeys::ApiIP, allowed);
    addOption(Names.ApiPort, KelfDictKeys::ApiPort, portOf(DefaultSpawnerSettings.gamePort));
    if (own.DestroyUi)
        arguments.emplace_back(Names.DestroyUi);
    for (const std::string& custom : request.customArgs) {
        if (custom.starts_with("-kelf"))
            throw std::invalid_argument("a request may not add such arguments");
        arguments.push_back(custom);
    }
    return arguments;
}

/// Registers this host as soon as there is a connection to the master server.
void Spawner::OnStart()
{
    MasterConnection& connection = world.Get<MasterConnection>();
    connection.connected.Add(*this, &Spawner::Connected);
    connection.disconnected.Add(*this, &Spawner::Disconnected);
    if (connection.IsConnected())
        Connected();
}

void Spawner::OnDestroy()
{
    if (KillProcessesWhenSpawnerQuits)
        SpawnerController::KillProcessesSpawnedWithDefaultHandler();
}

void Spawner::Connected()
{
    if (KelfArgs::Of().IsProvided(KelfArgs::KelfArgNames::StartSpawner))
        StartSpawner();
}

void Spawner::StartSpawner()
{
    if (std::exchange(isRegistered_, true))
        return;
    const KelfArgs& own = KelfArgs::Of();
    SpawnerOptions options;
    options.MaxProcesses = own.IsProvided(KelfArgs::KelfArgNames::MaxProcesses) ? own.MaxProcesses : MaxProcesses;
    if (controller_)
        options.CurrentProcesses = SpawnerController::CurrentProcessRunning();
    spdlog::info("Registering as a spawner with options: \n{} of {} processes", options.CurrentProcesses, options.MaxProcesses);
    world.Get<MasterConnection>().RegisterSpawner(
        options, HostSecret(), [self = Ref<Spawner>(*this), options](int32_t id, const std::string& error) {
            if (!error.empty())
                spdlog::error("Failed to create spawner: {}", error);
            else if (self)
                self->Registered(id, options);
        });
}

/// Called when the master server has accepted this host. Reads the settings with which it starts battle servers.
void Spawner::Registered(int32_t spawnerId, const SpawnerOptions& options)
{
    const KelfArgs& own = KelfArgs::Of();
    controller_ = std::make_unique<SpawnerController>(world, spawnerId, world.Get<MasterConnection>(), options);
    DefaultSpawnerConfig& settings = controller_->DefaultSpawnerSettings;
    settings.AddWebGlFlag = own.WebGl || AddWebGlFlag;
    settings.SpawnInBatchmode |= SpawnInBatchmode && !own.DontSpawnInBatchmode;
    settings.ExecutablePath = own.ExecutablePath.empty() ? DefaultExecutablePath : own.ExecutablePath;
    const char* programs = std::getenv("KELF_PROGRAMS");
    for (const std::string& program : values::Split(programs ? programs : "", ':'))
        settings.allowedExecutables.insert(program);
    settings.MachineIp = own.MachineIp.empty() ? DefaultMachineIp : own.MachineIp;
    const GlobalData& servers = *GlobalData::I(); // the addresses and ports in this host's own settings
    settings.allowedAddresses.insert({ servers.roomnetLocalIP(), servers.appLocalIp() });
    settings.roomPort = servers.roomnetPort();
    settings.gamePort = servers.appPort();
}

}
