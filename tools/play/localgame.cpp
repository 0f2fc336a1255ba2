#include "tools/play/localgame.h"

#include "assets/packs/builtin.h"
#include "assets/packs/programfiles.h"
#include "boot/program/gamefolder.h"
#include "boot/program/serversettings.h"
#include "core/theworld.h"
#include "platform/http/client.h"
#include "platform/store/folder.h"
#include "servers/accounts.h"
#include "servers/clock.h"
#include "servers/process.h"
#include "testing/players.h"

#include <unistd.h>

namespace {

std::filesystem::path ThisProgram() { return std::filesystem::read_symlink("/proc/self/exe"); }
std::filesystem::path Content() { return ThisProgram().parent_path().parent_path() / "content"; }

/// Stores a login for this player on the device, as if the player had logged in before.
void KeepLogin(const server::Stay& stay, const std::string& player)
{
    std::optional<RunningWorld> running;
    World world;
    running.emplace(world);
    const auto device = gamefolder::Make(stay.Device(), "device");
    world.Get<store::Folder>().Use(device, gamefolder::OfFirstWindow(device));
    BuiltInPack();
    UseServers(stay.Configuration());
    tour::KeepLogin(tour::LogIn(world, player), player);
}

}

void LocalGame::Join(std::optional<server::Stay>& stay) const
{
    gamefolder::Make(folder, "servers");
    if (!time.empty())
        server::Clock::Check(time);
    stay.emplace(folder, [this] { server::Serve(folder, Content(), time); }, Content());
    stay->Servers();
    if (!time.empty() && !stay->IsFirst())
        fmt::print(stderr, "This world is open already, and its clock goes on: only its first window can set it with --at.\n");
}

void LocalGame::Play(std::vector<std::string> clientOptions) const
{
    std::optional<server::Stay> stay;
    Join(stay);
    if (!player.empty() && player != "nobody")
        KeepLogin(*stay, player);
    if (stay->IsFirst()) {
        const server::Ports ports = stay->Servers();
        fmt::print("The ports for friends elsewhere (see docs/hosting.md):\n  TCP_PORTS=\"{} {} {}\" UDP_PORTS=\"{} {}\"\n", ports.world,
            ports.game, ports.web, ports.rooms, ports.master);
        std::fflush(stdout); // the client replaces this process
    }
    stay->OutlivesProgram();
    clientOptions.insert(clientOptions.end(), { "--config", stay->Configuration(), "--folder", stay->Device() });
    BecomeClient(std::move(clientOptions));
}

void BecomeClient(std::vector<std::string> options)
{
    std::string program = ThisProgram().parent_path() / "client";
    std::vector<char*> arguments { program.data() };
    for (std::string& option : options)
        arguments.push_back(option.data());
    arguments.push_back(nullptr);
    execv(program.c_str(), arguments.data());
    throw std::system_error(errno, std::generic_category(), "cannot start " + program);
}
