#include "servers/process.h"

#include "assets/packs/builtin.h"
#include "assets/packs/programfiles.h"
#include "battle/net/connectiontomaster.h"
#include "battle/net/spawnercontroller.h"
#include "core/globaldata.h"
#include "core/log.h"
#include "core/theworld.h"
#include "core/uservo.h"
#include "data/tables/dbhandle.h"
#include "servers/clock.h"
#include "servers/hostlog.h"
#include "servers/kept.h"
#include "servers/local.h"
#include "net/codec/msgcoder.h"
#include "platform/digest/digest.h"
#include "platform/machinetime.h"
#include "platform/store/folder.h"
#include "platform/values/lists.h"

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

/// The files by which the server process and the windows find each other. Locks on them end with their process, however it ends.
struct Signs {
    explicit Signs(const std::filesystem::path& folder)
        : folder(folder)
    {
        std::filesystem::create_directories(folder);
    }

    const std::filesystem::path folder;
    /// The server process holds an exclusive lock on this file.
    const std::filesystem::path running = folder / "running";
    /// It holds one on this file, too, as soon as the next two files tell where the servers are.
    const std::filesystem::path ready = folder / "ready";
    const std::filesystem::path ports = folder / "ports.json", window = folder / "window.json";
    /// The same for battle servers, and for whoever plays from elsewhere.
    const std::filesystem::path configuration = folder / "client.json";
    /// All windows share a lock on this file. When the server process can lock it for itself, nobody is left, and who comes then
    /// waits for its end.
    const std::filesystem::path windows = folder / "windows";
    const std::filesystem::path log = folder / "log.txt";
    const std::filesystem::path identity = folder / "identity.pem"; // of the room server
    const std::filesystem::path clock = folder / "clock.json";
    const std::filesystem::path battleLogs = folder / "Logs";
    /// What the host has left for the servers: a new password for an account. Only the host can write here.
    const std::filesystem::path password = folder / "password.json";
    const std::filesystem::path refused = folder / "password-refused.json"; // the same when it can't be done
};

bool IsHeld(const std::filesystem::path& sign) { return !store::Lock::Try(sign, Kind::Shared); }

/// Returns an exclusive lock on the windows' file if no window is open. Returns none, either, if that can't be found out, such as with too
/// many open files.
std::optional<store::Lock> IfAllHaveLeft(const Signs& signs)
{
    try {
        return store::Lock::Try(signs.windows, Kind::Exclusive);
    } catch (const std::system_error&) {
        return std::nullopt;
    }
}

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
    if (store::ReadAll(folder / "tables.db") != tables->bytes)
        store::Replace(folder / "tables.db", tables->bytes);
    DBH().Open(folder / "tables.db");
}

/// Returns the port, or another one when somebody else has it by now. The system gives high ones to any program that connects somewhere,
/// also while this world is closed.
uint16_t IfFree(uint16_t port, bool (*isFree)(uint16_t))
{
    constexpr uint16_t lowest = 20'000, highest = 32'000;
    std::random_device source;
    for (int tries = 0; tries < 100; ++tries) {
        if (port != 0 && isFree(port))
            return port;
        port = std::uniform_int_distribution<uint16_t>(lowest, highest)(source);
    }
    return 0; // any
}

/// The ports of the last time: devices take up their last login only with a server that they know, and those that are open look for their
/// rooms there.
Ports Usual(const Signs& signs)
{
    Ports last { .world = 6001 };
    ReadReplaceable(signs.ports, [&](const json::value& kept) { FromJson(last, kept); });
    return { IfFree(last.web, tcp::IsFree), IfFree(last.world, tcp::IsFree), IfFree(last.game, tcp::IsFree),
        IfFree(last.rooms, room::IsFree), IfFree(last.master, room::IsFree) };
}

/// Returns the version of the packs in a folder.
std::string VersionOf(const std::filesystem::path& content) { return store::ReadAll(content / "AssetBundles/Linux/version.txt"); }

/// Returns the secret that hosts of battle servers show the master server. Hosts on other machines need one from the environment.
std::string HostSecret()
{
    if (const char* given = std::getenv("KELF_HOST_SECRET"); given && *given)
        return given;
    std::random_device source;
    return fmt::format("{:08x}{:08x}{:08x}{:08x}", source(), source(), source(), source());
}

/// Each battle leaves a log. Those of a week are kept, but no more than somebody may want to read.
void DropOld(const std::filesystem::path& folder)
{
    constexpr size_t most = 500;
    const auto aWeekAgo = std::filesystem::file_time_type::clock::now() - std::chrono::days(7);
    std::error_code ignored;
    if (std::filesystem::is_symlink(folder, ignored)) // who knows whose files those are
        return;
    std::vector<std::pair<std::filesystem::file_time_type, std::filesystem::path>> files;
    for (const auto& file : std::filesystem::directory_iterator(folder, ignored))
        files.emplace_back(file.last_write_time(ignored), file.path());
    std::ranges::sort(files, std::greater());
    for (size_t i = 0; i < files.size(); ++i)
        if (i >= most || files[i].first < aWeekAgo)
            std::filesystem::remove(files[i].second, ignored);
}

/// Deletes what a kill has left of files that were being written, such as half a copy of all players.
void DropHalves(const std::filesystem::path& folder)
{
    const auto anHourAgo = std::filesystem::file_time_type::clock::now() - std::chrono::hours(1);
    std::error_code ignored;
    for (const auto& file : std::filesystem::directory_iterator(folder, ignored))
        if (file.path().extension() == ".new" && file.last_write_time(ignored) < anHourAgo)
            std::filesystem::remove(file.path(), ignored);
}

/// No answer waits for the disk (see Archive). A thread does, so that a power failure costs everybody no more than two seconds of play.
class DiskWatch {
public:
    explicit DiskWatch(std::filesystem::path journal)
        : journal_(std::move(journal))
    {
    }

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

/// This process as the host that starts battle servers for rooms. They inherit what they need with the environment.
class BattleHost {
public:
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
        const auto connection = world.Create("ConnectionToMaster")->Add<ConnectionToMaster>();
        connection->ServerIp = GlobalData::I()->masterIP();
        connection->ServerPort = GlobalData::I()->masterPort();
        connection->ConnectToServer();
        spawner_ = world.Create("Spawner")->Add<Keelhall::MasterServer::Spawner>();
        spawner_->MaxProcesses = mostBattles;
        spawner_->DefaultExecutablePath = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "client";
    }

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
    static constexpr int32_t mostBattles = 24; // each takes 3 % of a core and 100 MB; somebody with many accounts can have all but a few
    Ref<Keelhall::MasterServer::Spawner> spawner_;
    double last_ = MachineTime(), nextDrop_ = last_;
};

/// Returns the host's time zone in seconds, rounded to hours, so that events at noon happen at the host's noon. A world that is begun in
/// summer time stays in it.
int64_t TimeZone()
{
    constexpr int64_t hour = 3600;
    const std::time_t now = std::time(nullptr);
    std::tm parts {};
    localtime_r(&now, &parts);
    return std::clamp<int64_t>((parts.tm_gmtoff + 12 * hour + hour / 2) / hour - 12, -11, 12) * hour;
}

/// Each player's connection is an open file, and systems usually begin with few of them.
void AllowManyFiles()
{
    rlimit files {};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
}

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
        std::filesystem::rename(signs.password, signs.refused); // works on a full disk, too
    }
}

/// Whether these servers were started again after a crash.
bool isRestart = false;

/// Returns whether a process failed by itself. The signals with which people end a process don't count.
bool HasCrashed(int status)
{
    constexpr std::array wishes { SIGTERM, SIGINT, SIGQUIT, SIGHUP };
    return WIFSIGNALED(status) ? std::ranges::find(wishes, WTERMSIG(status)) == wishes.end() : WEXITSTATUS(status) != 0;
}

/// Returns in a new process, which runs the servers. The old process waits and starts them again after a crash, as friends may play on
/// while the host is away. It gives up if the first start fails, or when no window is open any more. Later starts that fail are tried again
/// after longer and longer pauses. The terminal hears only of the first of these, with the cause (`failure`), as a full disk may keep that
/// out of the log.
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
        const auto nobodyIsLeft = IfAllHaveLeft(signs); // kept to the end
        if (!(wereReady || isRestart) || !HasCrashed(status) || nobodyIsLeft)
            _exit(WIFEXITED(status) ? WEXITSTATUS(status) : 1);
        isRestart = true;
        hostlog::PrintInto(signs.log); // the servers may have begun a new one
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
            if (const auto everybodyHasLeft = IfAllHaveLeft(signs)) // who may copy the world now, or delete it
                _exit(1);
        }
    }
}

/// Runs `serve` in a process that outlives the terminal of the first window, and writes into the log. `leave` gives up what belongs to the
/// window. Both processes see `failure`, which also a full disk can't keep from telling why the servers ended.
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
    // Clients ask for the start-up report first, and show this.
    constexpr const char* refusal
        = R"({"code":1,"msg":"This world has a new client.json. Ask its host for it. / 此世界的client.json已更新，请向世界的主人索取。"})";
    const quic::Identity identity(store::ReadAll(signs.identity));
    const std::string key = digest::Sha256("key " + identity.Text()).substr(0, 12);
    MsgCoder::token = key.substr(0, key.size() / 2);
    MsgCoder::publicKey = key.substr(key.size() / 2);
    const auto open = [&](const Ports& ports) {
        return Local([&clock] { return clock.Now(); },
            { .players = signs.folder,
                .luck = std::random_device()(),
                .content = content / "AssetBundles",
                .web = ports.web,
                .world = ports.world,
                .game = ports.game,
                .key = { key, refusal },
                .rooms = { .rooms = ports.rooms, .master = ports.master, .hostSecret = secret, .identity = identity.Text() } });
    };
    try {
        return open(Usual(signs));
    } catch (const std::runtime_error&) { // somebody was faster, and has one of them
        return open(Usual(signs));
    }
}

/// The world goes on from where its players were, and where they began their days. `time` is what the host asks for, if anything.
void SetClock(Clock& clock, Game& players, const std::string& time)
{
    clock.NotBefore(players.LastDay());
    players.Settle(TimeZone());
    clock.zone = players.TimeZone();
    if (!time.empty())
        clock.Forward(time);
}

/// Makes the accounts that each world has, and leads the verification codes of all others to the host.
void OpenAccounts(Accounts& accounts)
{
    accounts.tellHost = [](std::string name, const std::string& code) {
        std::ranges::replace(name, '"', '\''); // anybody may ask for one, for a name that says something else
        hostlog::Tell(fmt::format("{} is the verification code for \"{}\".\n", code, name));
    };
    for (const char* player :
        { "known2", "known3", "known4", "known5", "known6", "new", "beginner" }) // like "known", for whoever starts a window with them
        accounts.LogIn(player, std::string(Accounts::password));
}

/// Writes where the servers are: for friends elsewhere and battle servers, for windows, and for the next start.
void Announce(const Signs& signs, const std::filesystem::path& content, Local& servers)
{
    json::object configuration = servers.ClientSettings();
    configuration["token"] = MsgCoder::token;
    configuration["publicKey"] = MsgCoder::publicKey;
    if (const std::string before = store::ReadAll(signs.configuration); !before.empty() && before != Written(configuration))
        hostlog::Tell(fmt::format("Friends elsewhere need the new {}.\n", signs.configuration.string()));
    Keep(signs.configuration, configuration);
    // Windows that stay open while the servers crash ask at the same place afterwards.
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
    std::optional<store::Lock> nobodyIsLeft; // kept to the very end
    const auto running = store::Lock::Try(signs.running, Kind::Exclusive);
    if (!running)
        return;
    std::optional<RunningWorld> isRunning; // outlives the world, whose objects still ask for it when they are destroyed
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
    clock.Keep(true);
}

bool HaveEnded(const std::filesystem::path& folder)
{
    if (!std::filesystem::exists(folder / "servers/windows")) // nobody has played here, and nothing is left in somebody else's folder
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
    // Whoever closes the window and opens it again at once is still the same player: the first one may need a moment to close.
    for (int tries = 0; tries < 100 && IsHeld(servers_ / "window-1"); ++tries)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    for (int number = 1; !(deviceLock_ = store::Lock::Try(servers_ / fmt::format("window-{}", number), Kind::Exclusive));)
        device_ = folder / "device" / fmt::format("window-{}", ++number);
}

Ports Stay::Servers()
{
    const Signs signs(servers_);
    const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(2); // a large world on a busy machine needs a while
    while (!IsHeld(signs.ready)) {
        int failure = 0;
        const bool areStarting = started_ != 0 && waitpid(started_, &failure, WNOHANG) == 0;
        if (!areStarting && failure == 0 && !IsHeld(signs.running)) // also when those of another window have just crashed
            started_ = Start(serve_, signs, [this] { stay_.reset(), deviceLock_.reset(); }, *failure_);
        if (failure != 0 || std::chrono::steady_clock::now() > end)
            throw std::runtime_error((*failure_)[0] != 0 ? fmt::format("The local servers don't start: {}", failure_->data())
                                                         : fmt::format("The local servers don't start; {} tells why.", signs.log.string()));
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    Ports ports;
    constexpr std::string_view anew = "Close all windows of this world, and start again: then it is made anew";
    ReadKept(signs.ports, [&](const json::value& kept) { FromJson(ports, kept); }, anew);
    ReadKept(signs.window, [](const json::value& kept) { kept.as_object(); }, anew); // the window is about to read it
    if (!content_.empty() && VersionOf(ports.content) != VersionOf(content_))
        throw std::runtime_error(fmt::format("Another version plays in {}. Close it first.", servers_.parent_path().string()));
    return ports;
}

std::string Stay::NewPassword(const std::string& name) const
{
    constexpr size_t shortest = 4, longest = 24; // that the login form takes
    if (const size_t length = values::Utf16Length(name); length < shortest || length > longest)
        throw std::runtime_error(fmt::format("The name of an account has {} to {} characters.", shortest, longest));
    const Signs signs(servers_);
    std::random_device source;
    const std::string password = fmt::format("{:08x}{:04x}", source(), source() & 0xFFFF); // strangers may try for ever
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
