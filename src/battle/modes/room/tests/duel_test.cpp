#include "platform/store/folder.h"
#include "servers/process.h"
#include "testing/tour.h"
#include "tools/pack/build.h"

#include <gtest/gtest.h>

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

// Two clients, the servers and a battle server, each in a process of its own, fight a match in real time.

namespace {

constexpr auto worldName = "TEST_DUEL_WORLD";

/// Who fights, and how it must end for them.
void Play(const std::string& player, const std::string& steps)
{
    const std::filesystem::path world = std::getenv(worldName);
    const auto file = world / (player + ".tour");
    store::Replace(file, fmt::format("player {}\nwait Main 60\n{}", player, steps));
    Tour::Play(file, { .said = [&](const std::string& step) { fmt::print("{}: {}\n", player, step); }, .servers = world / "meeting.json" });
}

pid_t StartTest(const std::string& name)
{
    for (const char* share : { "GTEST_TOTAL_SHARDS", "GTEST_SHARD_INDEX" })
        unsetenv(share); // it was read already, and the new process has one test only
    std::string words[] { "/proc/self/exe", "--gtest_also_run_disabled_tests", "--gtest_brief=1", "--gtest_filter=Duel." + name };
    char* arguments[] { words[0].data(), words[1].data(), words[2].data(), words[3].data(), nullptr };
    pid_t started = 0;
    EXPECT_EQ(posix_spawn(&started, arguments[0], nullptr, nullptr, arguments, environ), 0);
    return started;
}

}

TEST(Duel, DISABLED_Strong) { Play("known", "open LadderCompetition\nstep 1\nclick btn_Fight\nfighting 60\nfight 60\nwon 15\n"); }
/// Who hides can be struck all the same.
TEST(Duel, DISABLED_Weak) { Play("known2", "weaken\nopen LadderCompetition\nstep 1\nclick btn_Fight\nfighting 60\nvanish\nlost 80\n"); }

/// Who gives up leaves the other one a victory at once.
TEST(Duel, DISABLED_Waits) { Play("known", "open LadderCompetition\nstep 1\nclick btn_Fight\nfighting 60\nwon 30\n"); }
TEST(Duel, DISABLED_GivesUp)
{
    Play("known2",
        "open LadderCompetition\nstep 1\nclick btn_Fight\nfighting 60\nstep 3\nclick btnPause\nclick \"Give up\"\nclick btnEnter\nlost 10\n"
        "step 20\n");
}

namespace {

/// Two clients meet, each in a test of its own.
void Meet(const char* one, const char* other)
{
    const auto world = std::filesystem::path(testing::TempDir()) / "duel";
    BuildPacks(world / "content");
    setenv(worldName, world.c_str(), 1);
    server::Stay stay(world, [&] { execl("/proc/self/exe", "tests", "--serve", world.c_str(), nullptr); });
    stay.Servers();
    json::object servers = json::parse(store::ReadAll(stay.Configuration())).as_object();
    servers["offlineModeWaiteTime"] = { 60, 60 }; // no robot comes in the other's place
    store::Replace(world / "meeting.json", json::serialize(servers));
    const pid_t players[] { StartTest(one), StartTest(other) };
    for (const pid_t player : players) {
        int status = -1;
        waitpid(player, &status, 0);
        EXPECT_EQ(status, 0);
    }
    unsetenv(worldName);
}

}

TEST(Duel, IsWonByOneClientAndLostByTheOther) { Meet("DISABLED_Strong", "DISABLED_Weak"); }
TEST(Duel, EndsWhenOneGivesUp) { Meet("DISABLED_Waits", "DISABLED_GivesUp"); }
