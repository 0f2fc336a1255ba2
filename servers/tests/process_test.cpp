#include "boot/program/serversettings.h"
#include "core/gamevo.h"
#include "net/socketserver.h"
#include "platform/http/client.h"
#include "core/uservo.h"
#include "servers/process.h"
#include "testing/game.h"
#include "tools/pack/build.h"
#include "ui/framework/views/uiviewmanager.h"

#include <csignal>
#include <future>
#include <thread>

#include <netinet/in.h>
#include <pthread.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

// In these tests, several processes of this test program play together: one is the server, the others are clients.

namespace {

std::filesystem::path World()
{
    const char* world = std::getenv("TEST_WORLD");
    return world ? world : "";
}

/// Makes the next server process crash while it starts, if a test has asked for that with a file.
const int crashesAgain = pthread_atfork(nullptr, nullptr, [] {
    if (!World().empty() && std::filesystem::remove(World() / "crashes again"))
        std::abort();
});

const server::Answers greetings {
    { "Test.greet", "",
        [](server::Player& player, const json::object&) -> json::object {
            player.PushToOthers("TestGreeting", { { "from", player.All().at("user").at("name") } });
            return {};
        } },
    { "Test.shout", "",
        [](server::Player&, const json::object&) -> json::object {
            std::fputs(std::string(5 << 20, '!').c_str(), stderr);
            return {};
        } },
    { "Test.crash", "",
        [](server::Player&, const json::object&) -> json::object {
            if (!std::filesystem::create_directory(World() / "crashed"))
                return {}; // the client sends the request again after the first crash
            std::filesystem::create_directory(World() / "crashes again");
            std::abort();
        } },
    { "Test.die", "", [](server::Player&, const json::object&) -> json::object { _exit(0); } },
};

class Greeter : public Component {
public:
    void OnGreeting(const json::object& push) { heard = json::value_to<std::string>(push.at("from")); }

    std::string heard;
};

}

DESCRIBE(Greeter)

namespace {

/// The folder of the world, with its packs. They are built before the client of the test starts.
struct WorldFolder {
    WorldFolder()
    {
        if (const char* given = std::getenv(name)) {
            path = given; // in the processes that the first one starts
            return;
        }
        path = std::filesystem::path(testing::TempDir()) / fmt::format("server-process-{}", getpid());
        BuildPacks(path / "content");
        setenv(name, path.c_str(), 1);
    }

    static constexpr auto name = "TEST_WORLD";
    std::filesystem::path path;
};

/// Another program that occupies a UDP port.
struct OtherProgram {
    explicit OtherProgram(uint16_t port)
    {
        const sockaddr_in here { .sin_family = AF_INET, .sin_port = htons(port), .sin_addr = { htonl(INADDR_LOOPBACK) }, .sin_zero = {} };
        EXPECT_EQ(bind(socket, reinterpret_cast<const sockaddr*>(&here), sizeof(here)), 0);
    }
    ~OtherProgram() { close(socket); }
    const int socket = ::socket(AF_INET, SOCK_DGRAM, 0);
};

class ServerProcess : public WorldFolder, public GameTest {
protected:
    /// Creates an account at these servers, with a role, and logs in.
    void LogIn(server::Stay& stay, const std::string& name)
    {
        const server::Ports ports = stay.Servers();
        UseServers(stay.Configuration());
        const Keep<Greeter> owner = world.Create("login")->Add<Greeter>().Get();
        world.Get<http::Client>().Send({ .address = GameVO::authURL() + "?api=User2.register1" }, *owner,
            [owner](const http::Reply& reply) { owner->heard = reply.body; });
        ASSERT_TRUE(client.PassUntil([&] { return !owner->heard.empty(); }));
        const json::value login = json::parse(owner->heard);
        UserVO::openid = json::value_to<std::string>(login.at("uid"));
        UserVO::sessionkey = json::value_to<std::string>(login.at("sessionkey"));
        UserVO::zoneid = "1";
        GameVO::Port = ports.game;
        ASSERT_TRUE(client.Connect());
        Ask("Main.test", { { "name", name }, { "roleId", 1001 } });
    }

    void Ask(const std::string& request, const json::object& params)
    {
        const auto isDone = std::make_shared<bool>(false);
        SocketController::api(request, params, [isDone](const json::object&) { *isDone = true; });
        ASSERT_TRUE(client.PassUntil([&] { return *isDone; })) << request;
    }

    /// Waits in real time, as other processes need it. On a slow machine, the client may show the question whether to connect again, which
    /// is answered here.
    bool Await(const std::function<bool()>& condition)
    {
        for (int tries = 0; tries < 6000 && !condition(); ++tries) {
            if (UIViewManager::HasPanelActiv("TipDialogTop") && !UIViewManager::instance().IsMoving())
                client.ui->Click("btnEnter");
            client.Pass(0.02);
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
        return condition();
    }

    static pid_t StartTest(const std::string& name)
    {
        for (const char* share : { "GTEST_TOTAL_SHARDS", "GTEST_SHARD_INDEX" })
            unsetenv(share); // these were read already, and the new process runs only one test
        std::string words[] { "/proc/self/exe", "--gtest_also_run_disabled_tests", "--gtest_brief=1",
            "--gtest_filter=ServerProcess." + name };
        char* arguments[] { words[0].data(), words[1].data(), words[2].data(), words[3].data(), nullptr };
        pid_t started = 0;
        EXPECT_EQ(posix_spawn(&started, arguments[0], nullptr, nullptr, arguments, environ), 0);
        return started;
    }

    server::Stay Enter() const
    {
        return server::Stay(path, [this] { execl("/proc/self/exe", "tests", "--serve", path.c_str(), nullptr); });
    }
};

}

/// The second client of the next test, which starts it in a process of its own.
TEST_F(ServerProcess, DISABLED_Greets)
{
    server::Stay stay = Enter();
    LogIn(stay, "Ben");
    Ask("Test.greet", {});
}

TEST_F(ServerProcess, LetsTwoClientsMeetAndEndsAfterTheLast)
{
    const auto isRunning = [&] { return !store::Lock::Try(path / "servers/running", store::Lock::Kind::Shared); };
    const auto hasEnded = [&] { return Await([&] { return !isRunning(); }); };
    {
        server::Stay stay = Enter();
        const server::Ports first = stay.Servers();
        EXPECT_EQ(stay.Device(), path);
        EXPECT_EQ(Enter().Device(), path / "device/window-2") << "a second window is another device";
        LogIn(stay, "Anna");
        const Ref<Greeter> greeter = world.Create("greeter")->Add<Greeter>();
        SocketServer::AddHandle("TestGreeting", *greeter, &Greeter::OnGreeting);

        bool isRefused = false;
        SocketController::api(
            "Testing.give", { { "awards", "gold:1" } }, {}, [&](const json::object&, const std::string&) { isRefused = true; });
        EXPECT_TRUE(Await([&] { return isRefused; })) << "only tours may ask for things";

        const pid_t other = StartTest("DISABLED_Greets");
        EXPECT_TRUE(Await([&] { return greeter->heard == "Ben"; }));
        int status = -1;
        waitpid(other, &status, 0);
        EXPECT_EQ(status, 0);
        EXPECT_TRUE(isRunning()) << "somebody is still here";

        Ask("Test.shout", {});
        std::error_code isNew; // for a moment there is no log
        EXPECT_TRUE(Await([&] { return std::filesystem::file_size(path / "servers/log.txt", isNew) < 1'000; })) << "no log grows for ever";

        bool goesOn = false;
        SocketController::api("Test.crash", {}, [&](const json::object&) { goesOn = true; });
        EXPECT_TRUE(Await([&] { return goesOn; })) << "after crashes, the servers come back by themselves";

        SocketController::api("Test.die", {}, {});
        EXPECT_TRUE(hasEnded());
        const OtherProgram hasTheirPort(first.rooms);
        server::Stay next = Enter();
        EXPECT_EQ(next.Servers().game, first.game) << "the first window finds the new servers";
        EXPECT_EQ(next.Servers().master, first.master) << "only the port that another program has changes";
        EXPECT_THROW(server::Stay(path, nullptr, path / "other content").Servers(), std::runtime_error) << "its packs are others";
        EXPECT_TRUE(isRunning());
    }
    EXPECT_TRUE(hasEnded());

    const auto soon = [](const std::function<void()>& work) {
        return std::async(std::launch::async, [work] {
            std::this_thread::sleep_for(std::chrono::milliseconds(200));
            work();
        });
    };
    std::unique_ptr<server::Stay> former(new server::Stay(Enter()));
    former->Servers();
    const auto closing = soon([&] { former.reset(); });
    EXPECT_EQ(Enter().Device(), path) << "a window that opens while the former one closes is the same device";
    closing.wait();

    std::optional<store::Lock> crashed(std::in_place, path / "servers/running", store::Lock::Kind::Exclusive);
    const auto ending = soon([&] { crashed.reset(); });
    EXPECT_NE(Enter().Servers().game, 0) << "a window that opens while the servers crash starts them again";
    EXPECT_TRUE(hasEnded());
    unsetenv(name);
    EXPECT_TRUE(Await([&] { // the process that would start the servers again ends a moment later, and may still open a file there
        std::error_code isBusy;
        std::filesystem::remove_all(path, isBusy);
        return !isBusy;
    }));
}
