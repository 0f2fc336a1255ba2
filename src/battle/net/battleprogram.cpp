/*
 * Decides by the room name among the arguments whether to serve a battle, and then runs the world
 * in a loop of at most about 30 frames per second. The folder of the packs and the file of the
 * servers are set before the game begins, and the InGameServer is added after that. The loop ends
 * once Application::isQuitting is set.
 */
#include "battle/net/battleprogram.h"

#include "assets/packs/builtin.h"
#include "assets/packs/programfiles.h"
#include "battle/net/ingameserver.h"
#include "battle/net/kelfargs.h"
#include "boot/program/program.h"
#include "boot/program/serversettings.h"
#include "core/application.h"
#include "core/log.h"
#include "core/theworld.h"
#include "net/socketserver.h"
#include "platform/sheet.h"

#include <random>
#include <thread>

namespace {

// A steady clock, so that a change of the system's time can't make a frame's duration negative.
double Now() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

}

bool battleserver::IsWanted() { return !Keelhall::MasterServer::KelfArgs::Of().RoomnetRoomName.empty(); }

/// Its files lie in a folder of their own, which goes with the world.
void battleserver::Run()
{
    constexpr double frame = 1.0 / 30;
    spdlog::set_level(spdlog::level::info);
    std::optional<RunningWorld> running;
    World world;
    running.emplace(world);
    world.clock.WallNow(static_cast<double>(std::time(nullptr)));
    world.random.Seed(std::random_device()());
    if (const char* content = std::getenv("KELF_CONTENT"))
        world.Get<ProgramFiles>().folder = std::filesystem::path(content) / "app";
    BuiltInPack();
    const char* servers = std::getenv("KELF_CONFIG");
    if (!servers)
        throw std::runtime_error("KELF_CONFIG must name the file of the servers");
    UseServers(servers);
    BeginGame(world, Sheet::Width);
    world.Create("InGameServer")->Add<M::MasterServer::Master::InGameServer>();
    for (double last = Now(); !Application::isQuitting;) {
        const double now = Now();
        world.Frame(now - last);
        last = now;
        // Sleeps for the rest of the frame, about 23 ms after 10 ms of work. After a longer frame
        // the duration is negative and sleep_for returns at once.
        std::this_thread::sleep_for(std::chrono::duration<double>(frame - (Now() - now)));
    }
    SocketServer::UnInit();
}
