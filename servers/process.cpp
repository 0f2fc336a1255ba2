#include "servers/process.h"

#include "assets/packs/builtin.h"
#include "assets/packs/programfiles.h"
#include "battle/net/connectiontomaster.h"
#include "battle/net/spawnercontroller.h"
#include "core/globaldata.h"
#include "core/log.h"
#include "core/theworld.h"
#include "data/tables/dbhandle.h"
#include "servers/kept.h"
#include "servers/local.h"
#include "net/codec/msgcoder.h"
#include "platform/store/folder.h"

#include <fcntl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <random>
#include <thread>

DESCRIBE(server::Ports, web, world, game, rooms, master)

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
    /// So it has on this one, but only once the two files after it tell where it is.
    const std::filesystem::path ready = folder / "ready";
    const std::filesystem::path ports = folder / "ports.json", configuration = folder / "client.json";
    /// All windows share a lock on it. When the server process can lock it for itself, nobody is left, and who comes then
    /// waits for its end.
    const std::filesystem::path windows = folder / "windows";
    const std::filesystem::path log = folder / "log.txt";
    const std::filesystem::path identity = folder / "identity.pem"; // of the room server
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

/// The ports of the last time: devices take up their last login only with a server that they know, and those that are open look for their
/// rooms there.
Ports Usual(const Signs& signs)
{
    Ports last { .world = 6001 };
    ReadKept(signs.ports, [&](const json::value& kept) { FromJson(last, kept); });
    return { IfFree(last.web), IfFree(last.world), IfFree(last.game), last.rooms, last.master };
}

/// What the hosts of battle servers share with the master server. Other hosts can only come when the environment names it.
std::string HostSecret()
{
    if (const char* given = std::getenv("KELF_HOST_SECRET"); given && *given)
        return given;
    std::random_device source;
    return fmt::format("{:08x}{:08x}{:08x}{:08x}", source(), source(), source(), source());
}

/// This process as the host that starts battle servers for rooms. They inherit what they need with the environment.
class BattleHost {
public:
    BattleHost(World& world, const Signs& signs, const std::filesystem::path& content, const std::string& secret)
        : world_(world)
    {
        using Keelhall::MasterServer::ConnectionToMaster;
        const auto absolute = [](const std::filesystem::path& path) { return std::filesystem::absolute(path).string(); };
        setenv("KELF_HOST_SECRET", secret.c_str(), 1);
        setenv("KELF_CONFIG", absolute(signs.configuration).c_str(), 1);
        setenv("KELF_CONTENT", absolute(content).c_str(), 1);
        const auto connection = world.Create("ConnectionToMaster")->Add<ConnectionToMaster>();
        connection->ServerIp = GlobalData::I()->masterIP();
        connection->ServerPort = GlobalData::I()->masterPort();
        connection->ConnectToServer();
        spawner_ = world.Create("Spawner")->Add<Keelhall::MasterServer::Spawner>();
        spawner_->DefaultExecutablePath = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "client";
    }

    void Pass()
    {
        const double now = Now();
        world_.Frame(now - std::exchange(last_, now));
        if (world_.Get<MasterConnection>().IsConnected())
            spawner_->StartSpawner();
    }

private:
    static double Now() { return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count(); }

    World& world_;
    Ref<Keelhall::MasterServer::Spawner> spawner_;
    double last_ = Now();
};

/// The terminal from which the servers were started. Their own output goes into the log.
int terminal = 1;

/// Verification codes don't belong into the log, unless there is nothing else.
void TellHost(const std::string& name, const std::string& code)
{
    const std::string line = fmt::format("The verification code for {} is {}.\n", name, code);
    [[maybe_unused]] const ssize_t written = write(isatty(terminal) ? terminal : 1, line.data(), line.size());
}

/// Runs `serve` in a process that outlives the terminal of the first window, and writes into the log.
pid_t Start(const std::function<void()>& serve, const std::filesystem::path& log, store::Lock& ofThisProcess)
{
    const pid_t started = fork();
    if (started < 0)
        throw std::system_error(errno, std::generic_category(), "cannot start the servers");
    if (started > 0)
        return started;
    setsid();
    terminal = fcntl(1, F_DUPFD_CLOEXEC, 3);
    dup2(open("/dev/null", O_RDONLY | O_CLOEXEC), 0);
    dup2(open(log.c_str(), O_WRONLY | O_CREAT | O_APPEND | O_CLOEXEC, 0600), 1);
    dup2(1, 2);
    try {
        {
            const store::Lock left = std::move(ofThisProcess);
        }
        serve();
        _exit(0);
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        _exit(1);
    }
}

}

void Serve(const std::filesystem::path& folder, const std::filesystem::path& content, int64_t ahead)
{
    const Signs signs(folder / "servers");
    std::optional<store::Lock> nobodyIsLeft; // kept to the very end
    const auto running = store::Lock::Try(signs.running, Kind::Exclusive);
    if (!running)
        return;
    std::optional<RunningWorld> isRunning; // outlives the world, whose objects still ask for it when they are destroyed
    World world;
    isRunning.emplace(world);
    OpenTables(world, content, signs.folder);
    const std::string secret = HostSecret();
    const auto open = [&](const Ports& ports) {
        return Local([ahead] { return static_cast<int64_t>(std::time(nullptr)) + ahead; },
            { .players = signs.folder,
                .content = content / "AssetBundles",
                .web = ports.web,
                .world = ports.world,
                .game = ports.game,
                .rooms
                = { .rooms = ports.rooms, .master = ports.master, .hostSecret = secret, .identity = store::ReadAll(signs.identity) } });
    };
    Local servers = [&] {
        Ports usual = Usual(signs);
        try {
            return open(usual);
        } catch (const std::runtime_error&) { // somebody else has one of the room server's ports
            usual.rooms = usual.master = 0;
        }
        try {
            return open(usual);
        } catch (const std::runtime_error&) { // somebody was faster and has another one
            return open({});
        }
    }();
    servers.accounts.tellHost = TellHost;
    for (const char* player :
        { "known2", "known3", "known4", "known5", "known6", "new", "beginner" }) // like "known", for whoever starts a window with them
        servers.accounts.LogIn(player, std::string(Accounts::password));
    json::object configuration = servers.ClientSettings();
    configuration["token"] = MsgCoder::token;
    configuration["publicKey"] = MsgCoder::publicKey;
    Keep(signs.configuration, configuration);
    Keep(signs.ports,
        ToJson(
            Ports { servers.web.Port(), servers.world.Port(), servers.game.Port(), servers.rooms.RoomPort(), servers.rooms.MasterPort() }));
    store::Replace(signs.identity, servers.rooms.Identity(), store::Readers::OwnerOnly);
    GlobalData::Configure(servers.ClientSettings());
    BattleHost host(world, signs, content, secret);
    const store::Lock ready(signs.ready, Kind::Exclusive);
    servers.Run([&] {
        host.Pass();
        return !(nobodyIsLeft = store::Lock::Try(signs.windows, Kind::Exclusive));
    });
}

int64_t SecondsUntil(const std::string& time)
{
    constexpr int64_t day = 86'400;
    const int64_t now = std::time(nullptr) + Game::TimeZone, today = now / day * day;
    std::tm wanted {};
    const auto isAll = [&](const char* form) {
        const char* end = strptime(time.c_str(), form, &wanted);
        return end && *end == 0;
    };
    if (isAll("%Y-%m-%d %H:%M"))
        return timegm(&wanted) - now;
    if (!isAll("%H:%M"))
        throw std::invalid_argument(fmt::format("\"{}\" is no time; write 20:05 or \"2026-12-28 20:05\"", time));
    const int64_t then = today + wanted.tm_hour * 3600 + wanted.tm_min * 60;
    return (then < now ? then + day : then) - now;
}

bool HaveEnded(const std::filesystem::path& folder)
{
    if (!std::filesystem::exists(folder / "servers"))
        return true;
    const Signs signs(folder / "servers");
    for (int tries = 0; tries < 200 && IsHeld(signs.running); ++tries)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    return !IsHeld(signs.running) && store::Lock::Try(signs.windows, Kind::Exclusive);
}

Stay::Stay(const std::filesystem::path& folder, const std::function<void()>& serve)
    : servers_(folder / "servers")
    , device_(folder)
    , stay_(Signs(servers_).windows, Kind::Shared)
{
    const Signs signs(servers_);
    if (!IsHeld(signs.ready))
        started_ = Start(serve, signs.log, stay_);
    for (int number = 1; !(deviceLock_ = store::Lock::Try(servers_ / fmt::format("window-{}", number), Kind::Exclusive));)
        device_ = folder / "device" / fmt::format("window-{}", ++number);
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

void Stay::OutlivesProgram()
{
    stay_.OutlivesProgram();
    deviceLock_->OutlivesProgram();
}

}
