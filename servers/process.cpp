#include "servers/process.h"

#include "assets/packs/builtin.h"
#include "assets/packs/programfiles.h"
#include "battle/net/connectiontomaster.h"
#include "battle/net/spawnercontroller.h"
#include "core/globaldata.h"
#include "core/log.h"
#include "core/theworld.h"
#include "core/uservo.h"
#include "data/base/dbhandle.h"
#include "net/codec/msgcoder.h"
#include "platform/digest/digest.h"
#include "platform/machinetime.h"
#include "platform/store/folder.h"
#include "platform/values/lists.h"
#include "servers/clock.h"
#include "servers/hostlog.h"
#include "servers/kept.h"
#include "servers/local.h"

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <future>
#include <random>
#include <thread>

DESCRIBE(server::Ports, web, world, game, rooms, master, content)

namespace server {

namespace {

using Kind = store::Lock::Kind;

/// The files by which the server process and the windows of a world find each other. The locks on them end with their process, however it
/// ends.
struct Signs {
    explicit Signs(const std::filesystem::path& folder)
        : folder(folder)
    {
        std::filesystem::create_directories(folder);
    }

    const std::filesystem::path folder;
    /// The server process holds an exclusive lock on this file.
    const std::filesystem::path running = folder / "running";
    /// The server process locks this file, too, as soon as the next two files say where the servers can be reached.
    const std::filesystem::path ready = folder / "ready";
    const std::filesystem::path ports = folder / "ports.json", window = folder / "window.json";
    /// The same for battle servers, and for players on other machines.
    const std::filesystem::path configuration = folder / "client.json";
    /// All windows share a lock on this file. When the server process can lock it exclusively, no window is left, and a new window waits
    /// until the servers have ended.
    const std::filesystem::path windows = folder / "windows";
    const std::filesystem::path log = folder / "log.txt";
    const std::filesystem::path identity = folder / "identity.pem"; // the identity of the room server
    const std::filesystem::path clock = folder / "clock.json";
    const std::filesystem::path battleLogs = folder / "Logs";
    /// A request of the host to the running servers: a new password for an account. Only the host can write here.
    const std::filesystem::path password = folder / "password.json";
    const std::filesystem::path refused = folder / "password-refused.json"; // the same request, if it has failed
};

/// Returns whether another process holds an exclusive lock on this file.
bool IsHeld(const std::filesystem::path& sign) { return !store::Lock::Try(sign, Kind::Shared); }

/// Returns an exclusive lock on the windows' file if no window is open, or else nullopt. Also returns nullopt if that can't be determined,
/// such as with too many open files.
std::optional<store::Lock> IfAllHaveLeft(const Signs& signs)
{
    try {
        return store::Lock::Try(signs.windows, Kind::Exclusive);
    } catch (const std::system_error&) {
        return std::nullopt;
    }
}

/// Opens the tables of the built packs, as the players' clients have them.
void OpenTables(World& world, const std::filesystem::path& content, const std::filesystem::path& folder)
{
    world.Get<ProgramFiles>().folder = content / "app";
    BuiltInPack();
    MsgCoder::ReadKeys();
    const auto pack = PackFile::Open(content / "AssetBundles/Linux/db.pack");
    const auto [tables, end] = pack->Named("_db");
    if (tables == end)
        throw std::runtime_error("the pack of the tables is empty");
    if (store::ReadAll(folder / "tables.db") != tables->bytes)
        store::Replace(folder / "tables.db", tables->bytes);
    DBH().Open(folder / "tables.db");
}

/// Returns this port if it is free, or else another one that is. Systems give high ports to any program that opens a connection, so another
/// program may have taken it, also while this world was closed.
uint16_t IfFree(uint16_t port, bool (*isFree)(uint16_t))
{
    constexpr uint16_t lowest = 20'000, highest = 32'000;
    std::random_device source;
    for (int tries = 0; tries < 100; ++tries) {
        if (port != 0 && isFree(port))
            return port;
        port = std::uniform_int_distribution<uint16_t>(lowest, highest)(source);
    }
    return 0; // the system chooses a port
}

/// Returns the ports of the last start, as far as they are free. Devices repeat their last login only with a server that they know, and
/// clients that are still open look for their rooms there.
Ports Usual(const Signs& signs)
{
    Ports last { .world = 6001 };
    ReadReplaceable(signs.ports, [&](const json::value& kept) { FromJson(last, kept); });
    return { IfFree(last.web, tcp::IsFree), IfFree(last.world, tcp::IsFree), IfFree(last.game, tcp::IsFree),
        IfFree(last.rooms, room::IsFree), IfFree(last.master, room::IsFree) };
}

/// Returns the version of the packs in a folder.
std::string VersionOf(const std::filesystem::path& content) { return store::ReadAll(content / "AssetBundles/Linux/version.txt"); }

/// Returns the secret that programs which start battle servers show to the master server. Those on other machines need one that is set in
/// the environment.
std::string HostSecret()
{
    if (const char* given = std::getenv("KELF_HOST_SECRET"); given && *given)
        return given;
    std::random_device source;
    return fmt::format("{:08x}{:08x}{:08x}{:08x}", source(), source(), source(), source());
}

/// Deletes old logs of battles. Those of the last week stay, but at most 500.
void DropOld(const std::filesystem::path& folder)
{
    constexpr size_t most = 500;
    const auto aWeekAgo = std::filesystem::file_time_type::clock::now() - std::chrono::days(7);
    std::error_code ignored;
    if (std::filesystem::is_symlink(folder, ignored)) // a link could lead to anybody's files
        return;
    std::vector<std::pair<std::filesystem::file_time_type, std::filesystem::path>> files;
    for (const auto& file : std::filesystem::directory_iterator(folder, ignored))
        files.emplace_back(file.last_write_time(ignored), file.path());
    std::ranges::sort(files, std::greater());
    for (size_t i = 0; i < files.size(); ++i)
        if (i >= most || files[i].first < aWeekAgo)
            std::filesystem::remove(files[i].second, ignored);
}

/// Deletes incomplete files that a killed process has left, such as half a copy of all players.
void DropHalves(const std::filesystem::path& folder)
{
    const auto anHourAgo = std::filesystem::file_time_type::clock::now() - std::chrono::hours(1);
    std::error_code ignored;
    for (const auto& file : std::filesystem::directory_iterator(folder, ignored))
        if (file.path().extension() == ".new" && file.last_write_time(ignored) < anHourAgo)
            std::filesystem::remove(file.path(), ignored);
}

/// Writes the players' journal to the disk on a thread of its own. So no answer waits for the disk (see Archive), and a power failure costs
/// everybody at most two seconds of play.
class DiskWatch {
public:
    explicit DiskWatch(std::filesystem::path journal)
        : journal_(std::move(journal))
    {
    }

    /// Begins to write the journal to the disk if it has changed, at most once a second. To be called regularly.
    void Pass()
    {
        using namespace std::chrono_literals;
        std::error_code none;
        const auto written = std::filesystem::last_write_time(journal_, none);
        const auto now = std::chrono::steady_clock::now();
        if (none || written == flushed_ || now < next_ || (flushing_.valid() && flushing_.wait_for(0s) != std::future_status::ready))
            return;
        flushed_ = written;
        next_ = now + 1s;
        flushing_ = std::async(std::launch::async, [this] { store::Flush(journal_); });
    }

private:
    const std::filesystem::path journal_;
    std::filesystem::file_time_type flushed_;
    std::chrono::steady_clock::time_point next_;
    std::future<void> flushing_;
};

/// Starts battle servers for rooms, as processes on this machine. They get their settings from the environment.
class BattleHost {
public:
    /// Sets the environment that battle servers inherit, and connects to the master server, which asks for them.
    BattleHost(World& world, const Signs& signs, const std::filesystem::path& content, const std::string& secret)
        : world_(world)
        , logs_(signs.battleLogs)
    {
        using Keelhall::MasterServer::ConnectionToMaster;
        const auto absolute = [](const std::filesystem::path& path) { return std::filesystem::absolute(path).string(); };
        setenv("KELF_HOST_SECRET", secret.c_str(), 1);
        setenv("KELF_CONFIG", absolute(signs.configuration).c_str(), 1);
        setenv("KELF_CONTENT", absolute(content).c_str(), 1);
        setenv("KELF_LOGS", absolute(signs.battleLogs).c_str(), 1);
        std::error_code ignored;
        if (access(std::filesystem::temp_directory_path(ignored).c_str(), W_OK) != 0) // also if TMPDIR names no folder
            setenv("TMPDIR", absolute(signs.folder).c_str(), 1); // battle servers store their files in a temporary folder
        const auto connection = world.Create("ConnectionToMaster")->Add<ConnectionToMaster>();
        connection->ServerIp = GlobalData::I()->masterIP();
        connection->ServerPort = GlobalData::I()->masterPort();
        connection->ConnectToServer();
        spawner_ = world.Create("Spawner")->Add<Keelhall::MasterServer::Spawner>();
        spawner_->MaxProcesses = mostBattles;
        spawner_->DefaultExecutablePath = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "client";
    }

    /// Handles the messages of the master server, and deletes old logs once an hour. To be called regularly.
    void Pass()
    {
        constexpr double hour = 3600;
        const double now = MachineTime();
        if (now >= nextDrop_) {
            DropOld(logs_);
            nextDrop_ = now + hour;
        }
        world_.Frame(now - std::exchange(last_, now));
        if (world_.Get<MasterConnection>().IsConnected())
            spawner_->StartSpawner();
    }

private:
    World& world_;
    const std::filesystem::path logs_;
    static constexpr int32_t mostBattles = 24; // each takes 3 % of a core and 100 MB; a person with many accounts can use all but a few
    Ref<Keelhall::MasterServer::Spawner> spawner_;
    double last_ = MachineTime(), nextDrop_ = last_;
};

/// Returns the host's time zone in seconds, rounded to hours, so that events at noon happen at the host's noon. It is used when a world
/// begins, and doesn't change with summer time afterwards.
int64_t TimeZone()
{
    constexpr int64_t hour = 3600;
    const std::time_t now = std::time(nullptr);
    std::tm parts {};
    localtime_r(&now, &parts);
    return std::clamp<int64_t>((parts.tm_gmtoff + 12 * hour + hour / 2) / hour - 12, -11, 12) * hour;
}

/// Raises the limit of open files, since each player's connection is one and the default is low.
void AllowManyFiles()
{
    rlimit files {};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
}

/// Sets the new password that `Stay::NewPassword` has left in a file for these servers.
void TakePassword(const Signs& signs, Accounts& accounts)
{
    if (!std::filesystem::exists(signs.password))
        return;
    try {
        const json::value kept = json::parse(store::ReadAll(signs.password));
        accounts.Renew(json::value_to<std::string>(kept.at("name")), json::value_to<std::string>(kept.at("password")));
        std::filesystem::remove(signs.password);
    } catch (const std::exception& error) {
        spdlog::error("an account doesn't get its new password: {}", error.what());
        std::filesystem::rename(signs.password, signs.refused); // renaming works on a full disk, too
    }
}

/// Whether these servers were started again after a crash.
bool isRestart = false;

/// Returns whether a process has crashed. The signals with which people end a process don't count.
bool HasCrashed(int status)
{
    constexpr std::array wishes { SIGTERM, SIGINT, SIGQUIT, SIGHUP };
    return WIFSIGNALED(status) ? std::ranges::find(wishes, WTERMSIG(status)) == wishes.end() : WEXITSTATUS(status) != 0;
}

/// Returns in a new process, which runs the servers. The old process waits and starts them again after a crash, as friends may still be
/// playing while the host is away. It ends if the first start fails, or when no window is open any more. If a later start fails, it tries
/// again after longer and longer pauses. Only the first of these failures is shown in the terminal, with its cause (`failure`), since a
/// full disk may keep that out of the log.
void ServeAgainAfterCrashes(const Signs& signs, std::span<char> failure)
{
    using namespace std::chrono_literals;
    std::chrono::milliseconds pause = 0ms;
    while (const pid_t servers = fork()) {
        if (servers < 0)
            throw std::system_error(errno, std::generic_category(), "cannot start the servers");
        int status = 0;
        bool wereReady = false;
        while (waitpid(servers, &status, wereReady ? 0 : WNOHANG) == 0) {
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
            wereReady = IsHeld(signs.ready);
        }
        const auto nobodyIsLeft = IfAllHaveLeft(signs); // held until this process ends
        if (!(wereReady || isRestart) || !HasCrashed(status) || nobodyIsLeft)
            _exit(WIFEXITED(status) ? WEXITSTATUS(status) : 1);
        isRestart = true;
        hostlog::PrintInto(signs.log); // the servers may have begun a new log
        const std::string why = failure.data();
        failure.front() = '\0';
        const std::string news = why.empty()
            ? fmt::format("The servers have crashed, and start again. {} may tell why.\n", signs.log.string())
            : fmt::format("The servers don't start, and try again: {}\n", why);
        std::fputs(news.c_str(), stderr);
        if (hostlog::HasTerminal() && (wereReady || pause == 0ms))
            hostlog::Tell(news);
        pause = wereReady ? 0ms : std::clamp<std::chrono::milliseconds>(2 * pause, 100ms, 1min);
        for (const auto next = std::chrono::steady_clock::now() + pause; std::chrono::steady_clock::now() < next;) {
            std::this_thread::sleep_for(10ms);
            if (const auto everybodyHasLeft = IfAllHaveLeft(signs)) // nobody uses the world now, so somebody may copy or delete it
                _exit(1);
        }
    }
}

/// Runs `serve` in a process that outlives the terminal of the first window and writes into the log. `leave` releases what belongs to the
/// window. Both processes share `failure`, the reason why the servers have ended. So the window can show it even if a full disk keeps it
/// out of the log.
pid_t Start(const std::function<void()>& serve, const Signs& signs, const std::function<void()>& leave, std::span<char> failure)
{
    const pid_t started = fork();
    if (started < 0)
        throw std::system_error(errno, std::generic_category(), "cannot start the servers");
    if (started > 0)
        return started;
    setsid();
    hostlog::LeaveTerminal(signs.log);
    try {
        leave();
        ServeAgainAfterCrashes(signs, failure);
        serve();
        _exit(0);
    } catch (const std::exception& error) {
        std::string_view(error.what()).copy(failure.data(), failure.size() - 1);
        std::fprintf(stderr, "%s\n", error.what()); // unlike fmt::print, it doesn't throw on a full disk
        _exit(1);
    }
}

/// Opens the servers on the same ports as last time, or on others where those are taken. Clients need the servers' key, which they read
/// from this world's client.json. It is derived from the room server's identity, which is stored, so it stays the same after a restart.
Local OpenServers(const Signs& signs, const std::filesystem::path& content, Clock& clock, const std::string& secret)
{
    // Sent to clients that lack the key. They request the start-up report first, and show this message.
    constexpr const char* refusal
        = R"({"code":1,"msg":"This world has a new client.json. Ask its host for it. / 此世界的client.json已更新，请向服主索取。"})";
    const quic::Identity identity(store::ReadAll(signs.identity));
    const std::string key = digest::Sha256("key " + identity.Text()).substr(0, 12);
    MsgCoder::token = key.substr(0, key.size() / 2);
    MsgCoder::publicKey = key.substr(key.size() / 2);
    const auto open = [&](const Ports& ports) {
        return Local([&clock] { return clock.Now(); },
            { .players = signs.folder,
                .salt = std::random_device()(),
                .luck = Game::Luck::Unknown,
                .content = content / "AssetBundles",
                .web = ports.web,
                .world = ports.world,
                .game = ports.game,
                .key = { key, refusal },
                .rooms = { .rooms = ports.rooms, .master = ports.master, .hostSecret = secret, .identity = identity.Text() } });
    };
    try {
        return open(Usual(signs));
    } catch (const std::runtime_error&) { // another program has just taken one of the ports
        return open(Usual(signs));
    }
}

/// Sets the world's clock and time zone, so that they continue from the latest day of any player. Then puts the clock forward to `time`, if
/// the host asks for one.
void SetClock(Clock& clock, Game& players, const std::string& time)
{
    clock.NotBefore(players.LastDay());
    players.Settle(TimeZone());
    clock.zone = players.TimeZone();
    if (!time.empty())
        clock.Forward(time);
}

/// Creates the accounts that each world has, and makes the servers show the host all verification codes.
void OpenAccounts(Accounts& accounts)
{
    accounts.tellHost = [](std::string name, const std::string& code) {
        std::ranges::replace(name, '"', '\''); // anybody may request a code, for a name that looks like another message
        hostlog::Tell(fmt::format("{} is the verification code for \"{}\".\n", code, name));
    };
    // for windows that are started with these accounts
    for (const std::string_view name : Accounts::playedForWeeks)
        accounts.LogIn(std::string(name), std::string(Accounts::password));
    for (const char* name : { "new", "beginner" })
        accounts.LogIn(name, std::string(Accounts::password));
}

/// Writes the files that say where the servers can be reached: for friends on other machines and battle servers, for windows on this one,
/// and for the next start. Also sets the path by which the account service recognises the host's own windows.
void Announce(const Signs& signs, const std::filesystem::path& content, Local& servers)
{
    json::object configuration = servers.ClientSettings();
    configuration["token"] = MsgCoder::token;
    configuration["publicKey"] = MsgCoder::publicKey;
    if (const std::string before = store::ReadAll(signs.configuration); !before.empty() && before != Written(configuration))
        hostlog::Tell(fmt::format("Friends elsewhere need the new {}.\n", signs.configuration.string()));
    Keep(signs.configuration, configuration);
    // This path stays the same after a crash, as windows that are still open continue to use it.
    servers.accounts.hostsPath = "/accounts/" + digest::Sha256("accounts " + servers.rooms.Identity());
    configuration["authURL"] = servers.web.Address() + servers.accounts.hostsPath;
    Keep(signs.window, configuration);
    Keep(signs.ports,
        ToJson(Ports { servers.web.Port(), servers.world.Port(), servers.game.Port(), servers.rooms.RoomPort(), servers.rooms.MasterPort(),
            std::filesystem::absolute(content) }));
    store::Replace(signs.identity, servers.rooms.Identity(), store::Readers::OwnerOnly, store::Survives::PowerCut);
}

}

void Serve(const std::filesystem::path& folder, const std::filesystem::path& content, const std::string& time)
{
    const Signs signs(folder / "servers");
    AllowManyFiles();
    hostlog::KeepFewOfEachKind();
    std::optional<store::Lock> nobodyIsLeft; // held until this process ends
    const auto running = store::Lock::Try(signs.running, Kind::Exclusive);
    if (!running)
        return;
    std::optional<RunningWorld> isRunning; // destroyed after the world, whose objects still use it in their destructors
    World world;
    isRunning.emplace(world);
    OpenTables(world, content, signs.folder);
    for (const auto& kept : { signs.folder, signs.folder / "players" })
        DropHalves(kept);
    const std::string secret = HostSecret();
    Clock clock(signs.clock);
    Local servers = OpenServers(signs, content, clock, secret);
    SetClock(clock, servers.players, isRestart ? "" : time);
    OpenAccounts(servers.accounts);
    Announce(signs, content, servers);
    GlobalData::Configure(servers.ClientSettings());
    UserVO::roomPass = servers.rooms.PassFor("spawner");
    BattleHost host(world, signs, content, secret);
    DiskWatch disk(signs.folder / "players/players.db-wal");
    const store::Lock ready(signs.ready, Kind::Exclusive);
    servers.Run([&] {
        host.Pass();
        disk.Pass();
        clock.Keep();
        servers.players.KeepCopy();
        TakePassword(signs, servers.accounts);
        hostlog::TurnOver(signs.log);
        return !(nobodyIsLeft = IfAllHaveLeft(signs));
    });
    clock.Keep(/*atOnce=*/true);
}

bool HaveEnded(const std::filesystem::path& folder)
{
    // nobody has played here, and creating `Signs` would leave files in a folder that may belong to somebody else
    if (!std::filesystem::exists(folder / "servers/windows"))
        return true;
    const Signs signs(folder / "servers");
    for (int tries = 0; tries < 200 && IsHeld(signs.running); ++tries)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    return !IsHeld(signs.running) && store::Lock::Try(signs.windows, Kind::Exclusive);
}

Stay::Stay(const std::filesystem::path& folder, std::function<void()> serve, std::filesystem::path content)
    : serve_(std::move(serve))
    , content_(std::move(content))
    , servers_(folder / "servers")
    , device_(folder)
    , stay_(std::in_place, Signs(servers_).windows, Kind::Shared)
{
    // A player who closes the window and opens it again at once is still the same device. The first window may need a moment to close.
    for (int tries = 0; tries < 100 && IsHeld(servers_ / "window-1"); ++tries)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    for (int number = 1; !(deviceLock_ = store::Lock::Try(servers_ / fmt::format("window-{}", number), Kind::Exclusive));)
        device_ = folder / "device" / fmt::format("window-{}", ++number);
}

Ports Stay::Servers()
{
    const Signs signs(servers_);
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(2); // the time in which a large world starts on a busy machine
    while (!IsHeld(signs.ready)) {
        int failure = 0;
        const bool areStarting = started_ != 0 && waitpid(started_, &failure, WNOHANG) == 0;
        if (!areStarting && failure == 0 && !IsHeld(signs.running)) // also when servers that another window has started have just crashed
            started_ = Start(serve_, signs, [this] { stay_.reset(), deviceLock_.reset(); }, *failure_);
        if (failure != 0 || std::chrono::steady_clock::now() > end)
            throw std::runtime_error((*failure_)[0] != 0 ? fmt::format("The local servers don't start: {}", failure_->data())
                                                         : fmt::format("The local servers don't start; {} tells why.", signs.log.string()));
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    Ports ports;
    constexpr std::string_view anew = "Close all windows of this world, and start again: then it is made anew";
    ReadKept(signs.ports, [&](const json::value& kept) { FromJson(ports, kept); }, anew);
    ReadKept(signs.window, [](const json::value& kept) { kept.as_object(); }, anew); // checks the file, as the window is about to read it
    if (!content_.empty() && VersionOf(ports.content) != VersionOf(content_))
        throw std::runtime_error(fmt::format("Another version plays in {}. Close it first.", servers_.parent_path().string()));
    return ports;
}

std::string Stay::NewPassword(const std::string& name) const
{
    constexpr size_t shortest = 4, longest = 24; // the limits of the login form
    if (const size_t length = values::Utf16Length(name); length < shortest || length > longest)
        throw std::runtime_error(fmt::format("The name of an account has {} to {} characters.", shortest, longest));
    const Signs signs(servers_);
    std::random_device source;
    // long enough for strangers who may try without a limit
    const std::string password = fmt::format("{:08x}{:04x}", source(), source() & 0xFFFF);
    std::filesystem::remove(signs.refused);
    Keep(signs.password, { { "name", name }, { "password", password } });
    for (int tries = 0; tries < 1000; ++tries) {
        if (!std::filesystem::exists(signs.password)) {
            if (std::filesystem::remove(signs.refused))
                throw std::runtime_error(fmt::format("The password stays as it was; {} tells why.", signs.log.string()));
            return password;
        }
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    throw std::runtime_error("The servers don't take the new password.");
}

/// Returns memory that this process shares with those that it starts.
std::shared_ptr<Stay::Text> Stay::SharedText()
{
    void* shared = mmap(nullptr, sizeof(Text), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0);
    if (shared == MAP_FAILED)
        throw std::system_error(errno, std::generic_category(), "cannot share memory");
    return { new (shared) Text {}, [](Text* text) { munmap(text, sizeof(Text)); } };
}

void Stay::OutlivesProgram()
{
    stay_->OutlivesProgram();
    deviceLock_->OutlivesProgram();
}

}
