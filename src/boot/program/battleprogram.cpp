#include "boot/program/battleprogram.h"

#include "assets/packs/builtin.h"
#include "assets/packs/programfiles.h"
#include "battle/modes/room/ingameserver.h"
#include "battle/net/connectiontomaster.h"
#include "battle/net/kelfargs.h"
#include "battle/net/spawnercontroller.h"
#include "battle/net/testgame.h"
#include "boot/program/program.h"
#include "boot/program/serversettings.h"
#include "core/application.h"
#include "core/globaldata.h"
#include "core/log.h"
#include "core/theworld.h"
#include "game/debug/filelog.h"
#include "net/socketserver.h"
#include "platform/machinetime.h"
#include "platform/sheet.h"

#include <csignal>
#include <random>
#include <thread>

#include <unistd.h>

namespace {

using Keelhall::MasterServer::ConnectionToMaster, Keelhall::MasterServer::KelfArgs, Keelhall::MasterServer::Spawner;

/// Opens the asset packs. KELF_CONTENT can name their folder.
void OpenContent(World& world)
{
    if (const char* content = std::getenv("KELF_CONTENT"))
        world.Get<ProgramFiles>().folder = std::filesystem::path(content) / "app";
    BuiltInPack();
}

/// Reads the addresses of all servers from the file that KELF_CONFIG names.
void UseConfiguredServers()
{
    const char* servers = std::getenv("KELF_CONFIG");
    if (!servers)
        throw std::runtime_error("KELF_CONFIG must name the file of the servers");
    UseServers(servers);
}

/// Runs frames of the given length in real time until the program quits.
void RunFrames(World& world, double frame)
{
    for (double last = MachineTime(); !Application::isQuitting;) {
        const double now = MachineTime();
        world.Frame(now - last);
        last = now;
        std::this_thread::sleep_for(std::chrono::duration<double>(frame - (MachineTime() - now)));
    }
}

constexpr auto testScene = "TestGame"; // a value of the option -kelfLoadScene

bool IsSpawner() { return KelfArgs::Of().IsProvided(KelfArgs::KelfArgNames::StartSpawner); }

/// Runs a spawner. The battle servers that it has started end with it.
void RunSpawner()
{
    std::optional<RunningWorld> running;
    World world;
    running.emplace(world);
    OpenContent(world);
    UseConfiguredServers();
    M::KilnFileDebug::KilnFileDebug::CreateDebugFile(
        fmt::format("spawner-{}", getpid()), /*useAbsolutePath=*/true, M::KilnFileDebug::FileType::TXT);
    const Ref<ConnectionToMaster> connection = world.Create("ConnectionToMaster", {}, Born::Inactive)->Add<ConnectionToMaster>();
    connection->ServerIp = GlobalData::I()->masterIP();
    connection->ServerPort = GlobalData::I()->masterPort();
    connection->object->Active(true);
    world.Create("Spawner")->Add<Spawner>();
    connection->ConnectToServer();
    RunFrames(world, 1.0 / 60);
}

}

bool battleserver::IsWanted() { return !KelfArgs::Of().RoomnetRoomName.empty() || KelfArgs::Of().LoadScene == testScene || IsSpawner(); }

void battleserver::Run()
{
    spdlog::set_level(spdlog::level::info);
    const auto quit = [](int) { Application::Quit(); };
    std::signal(SIGTERM, quit);
    std::signal(SIGINT, quit);
    if (IsSpawner())
        return RunSpawner();
    std::optional<RunningWorld> running;
    World world;
    running.emplace(world);
    world.clock.WallNow(static_cast<double>(std::time(nullptr)));
    world.random.Seed(std::random_device()());
    OpenContent(world);
    UseConfiguredServers();
    BeginGame(world, Sheet::Width);
    if (KelfArgs::Of().LoadScene == testScene)
        world.Create(testScene)->Add<M::MasterServer::Test::TestGame>();
    else
        world.Create("InGameServer")->Add<M::MasterServer::Master::InGameServer>();
    RunFrames(world, 1.0 / 30);
    SocketServer::UnInit();
}
