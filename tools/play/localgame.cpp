#include "tools/play/localgame.h"

#include "assets/packs/assetbundlemanager.h"
#include "assets/packs/builtin.h"
#include "assets/packs/programfiles.h"
#include "boot/program/gamefolder.h"
#include "boot/program/serversettings.h"
#include "core/theworld.h"
#include "data/tables/dbhandle.h"
#include "platform/store/folder.h"
#include "servers/local.h"
#include "testing/players.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <ctime>
#include <thread>

namespace {

std::filesystem::path ClientProgram() { return std::filesystem::read_symlink("/proc/self/exe").parent_path() / "client"; }

/// Ends in null, as the system calls want it.
std::vector<char*> Arguments(std::string& program, std::vector<std::string>& options)
{
    std::vector<char*> arguments { program.data() };
    for (std::string& option : options)
        arguments.push_back(option.data());
    arguments.push_back(nullptr);
    return arguments;
}

pid_t StartClient(std::vector<std::string> options)
{
    std::string program = ClientProgram();
    pid_t process = 0;
    const int error = posix_spawn(&process, program.c_str(), nullptr, nullptr, Arguments(program, options).data(), environ);
    if (error != 0)
        throw std::system_error(error, std::generic_category(), "cannot start " + program);
    return process;
}

int WaitFor(pid_t process)
{
    int status = 0;
    while (waitpid(process, &status, 0) < 0 && errno == EINTR) { }
    return WIFEXITED(status) ? WEXITSTATUS(status) : 1;
}

/// Always the same port, since a device takes up its last login only with the server that it knows. Another free one while
/// a second game runs.
uint16_t WorldPort()
{
    constexpr uint16_t usual = 6001;
    try {
        const tcp::Listener isFree(usual, {});
        return usual;
    } catch (const std::runtime_error&) {
        return 0;
    }
}

/// The same tables as the client's, from the pack that it downloads.
void OpenTables(const std::filesystem::path& packs, const std::filesystem::path& file)
{
    const auto pack = PackFile::Open(packs / AssetBundleManager::GetPlatformName() / "db.pack");
    const auto [begin, end] = pack->Named("_db");
    if (begin == end)
        throw std::runtime_error("the pack db holds no tables");
    if (store::ReadAll(file) != begin->bytes)
        store::Replace(file, begin->bytes);
    DBH().Open(file);
}

}

int LocalGame::Play(std::vector<std::string> clientOptions) const
{
    std::optional<RunningWorld> running;
    World world;
    running.emplace(world);
    world.Get<store::Folder>().Use(gamefolder::Make(folder, "device"));
    BuiltInPack();
    MsgCoder::ReadKeys();
    const auto kept = gamefolder::Make(folder, "servers"), packs = world.Get<ProgramFiles>().folder.parent_path() / "AssetBundles";
    OpenTables(packs, kept / "tables.db");
    server::Local servers([] { return std::time(nullptr); }, { .players = kept, .content = packs, .world = WorldPort() });
    const auto config = kept / "client.json";
    json::object settings = servers.ClientSettings();
    settings["token"] = MsgCoder::token;
    settings["publicKey"] = MsgCoder::publicKey;
    store::Replace(config, json::serialize(settings));
    UseServers(config);
    if (!player.empty() && player != "nobody")
        tour::KeepLogin(servers, player);

    clientOptions.insert(clientOptions.end(), { "--config", config, "--folder", folder });
    const pid_t client = StartClient(std::move(clientOptions));
    int status = 0;
    std::atomic<bool> isOpen = true;
    std::thread waiting([&] {
        status = WaitFor(client);
        isOpen = false;
    });
    servers.Run([&] { return isOpen.load(); });
    waiting.join();
    return status;
}

void BecomeClient(std::vector<std::string> options)
{
    std::string program = ClientProgram();
    execv(program.c_str(), Arguments(program, options).data());
    throw std::system_error(errno, std::generic_category(), "cannot start " + program);
}
