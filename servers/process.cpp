#include "servers/process.h"

#include "assets/packs/builtin.h"
#include "assets/packs/programfiles.h"
#include "core/log.h"
#include "core/theworld.h"
#include "data/tables/dbhandle.h"
#include "servers/kept.h"
#include "servers/local.h"
#include "net/codec/msgcoder.h"
#include "platform/store/folder.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>

#include <thread>

DESCRIBE(server::Ports, web, world, game, master)

namespace server {

namespace {

using Kind = store::Lock::Kind;

/// What processes agree by, beside what the servers keep. It holds whatever ends when, and however.
struct Signs {
    explicit Signs(const std::filesystem::path& folder)
        : folder(folder)
    {
        std::filesystem::create_directories(folder);
    }

    const std::filesystem::path folder;
    /// The server process has an exclusive lock on it.
    const std::filesystem::path running = folder / "running";
    /// So it has on this one, but only once `ports` tells where it is.
    const std::filesystem::path ready = folder / "ready", ports = folder / "ports.json";
    /// All windows share a lock on it. When the server process can lock it for itself, nobody is left, and who comes then
    /// waits for its end.
    const std::filesystem::path windows = folder / "windows";
    const std::filesystem::path log = folder / "log.txt";
};

bool IsHeld(const std::filesystem::path& sign) { return !store::Lock::Try(sign, Kind::Shared); }

/// The tables as the players have them.
void OpenTables(World& world, const std::filesystem::path& content, const std::filesystem::path& folder)
{
    world.Get<ProgramFiles>().folder = content / "app";
    BuiltInPack();
    MsgCoder::ReadKeys();
    const auto pack = PackFile::Open(content / "AssetBundles/Linux/db.pack");
    const auto [tables, end] = pack->Named("_db");
    if (tables == end)
        throw std::runtime_error("the pack of the tables is empty");
    store::Replace(folder / "tables.db", tables->bytes);
    DBH().Open(folder / "tables.db");
}

/// The port, or any (0) while somebody else has it.
uint16_t IfFree(uint16_t port)
{
    try {
        const tcp::Listener isFree(port, {});
        return port;
    } catch (const std::runtime_error&) {
        return 0;
    }
}

/// The ports of the last time: devices take up their last login only with a server that they know.
Ports Usual(const Signs& signs)
{
    Ports last { .world = 6001 };
    ReadKept(signs.ports, [&](const json::value& kept) { FromJson(last, kept); });
    return { IfFree(last.web), IfFree(last.world), IfFree(last.game), IfFree(last.master) };
}

pid_t Start(const std::filesystem::path& program, const std::filesystem::path& folder, const std::filesystem::path& log)
{
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_addopen(&files, 0, "/dev/null", O_RDONLY, 0);
    posix_spawn_file_actions_addopen(&files, 1, log.c_str(), O_WRONLY | O_CREAT | O_APPEND, 0644);
    posix_spawn_file_actions_adddup2(&files, 1, 2);
    posix_spawnattr_t session; // of its own: it outlives the terminal of the first window
    posix_spawnattr_init(&session);
    posix_spawnattr_setflags(&session, POSIX_SPAWN_SETSID);
    std::string words[] { program, "--serve", folder };
    char* arguments[] { words[0].data(), words[1].data(), words[2].data(), nullptr };
    pid_t started = 0;
    const int error = posix_spawn(&started, program.c_str(), &files, &session, arguments, environ);
    posix_spawnattr_destroy(&session);
    posix_spawn_file_actions_destroy(&files);
    if (error != 0)
        throw std::system_error(error, std::generic_category(), "cannot start the servers");
    return started;
}

}

void Serve(const std::filesystem::path& folder, const std::filesystem::path& content)
{
    const Signs signs(folder / "servers");
    std::optional<store::Lock> nobodyIsLeft; // kept to the very end
    const auto running = store::Lock::Try(signs.running, Kind::Exclusive);
    if (!running)
        return;
    World world;
    const RunningWorld isRunning(world);
    OpenTables(world, content, signs.folder);
    const auto [web, zones, game, master] = Usual(signs);
    Local servers([] { return static_cast<int64_t>(std::time(nullptr)); },
        { .players = signs.folder, .content = content / "AssetBundles", .web = web, .world = zones, .game = game, .master = master });
    Keep(signs.ports, ToJson(Ports { servers.web.Port(), servers.world.Port(), servers.game.Port(), servers.master.Port() }));
    const store::Lock ready(signs.ready, Kind::Exclusive);
    servers.Run([&] { return !(nobodyIsLeft = store::Lock::Try(signs.windows, Kind::Exclusive)); });
}

Stay::Stay(const std::filesystem::path& folder, const std::filesystem::path& program)
    : servers_(folder / "servers")
    , stay_(Signs(servers_).windows, Kind::Shared)
{
    const Signs signs(servers_);
    if (!IsHeld(signs.ready))
        started_ = Start(program, folder, signs.log);
    for (int number = 1; !deviceLock_; ++number) {
        device_ = folder / (number == 1 ? "device" : fmt::format("device-{}", number));
        std::filesystem::create_directories(device_);
        deviceLock_ = store::Lock::Try(servers_ / device_.filename(), Kind::Exclusive);
    }
}

Ports Stay::Servers()
{
    const Signs signs(servers_);
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(20);
    while (!IsHeld(signs.ready)) {
        const bool hasFailed = started_ != 0 && waitpid(started_, nullptr, WNOHANG) != 0 && !IsHeld(signs.running);
        if (hasFailed || std::chrono::steady_clock::now() > end)
            throw std::runtime_error(fmt::format("the local servers don't start; {} tells why", signs.log.string()));
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    Ports ports;
    ReadKept(signs.ports, [&](const json::value& kept) { FromJson(ports, kept); });
    return ports;
}

}
