#include "battle/flow/gameinfo.h"
#include "battle/modes/room/netingamemanager.h"
#include "platform/store/folder.h"
#include "servers/process.h"
#include "testing/tour.h"
#include "tools/pack/build.h"

#include <gtest/gtest.h>

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/udp.hpp>
#include <boost/asio/steady_timer.hpp>

#include <map>
#include <thread>

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

// In these tests, two or three clients, the servers and a battle server run as separate processes and fight a match in real time.

namespace {

constexpr auto worldName = "TEST_DUEL_WORLD";

std::filesystem::path TheWorldsFolder() { return std::getenv(worldName); }

/// Plays a tour as `player`. Its steps say what the player does, and how the match must end.
void Play(const std::string& player, const std::string& steps, const char* servers = "meeting.json", Tour::Settings how = {})
{
    const auto file = TheWorldsFolder() / (player + ".tour");
    store::Replace(file, fmt::format("player {}\nwait Main 60\n{}", player, steps));
    how.said = [&, said = how.said](const std::string& step) {
        fmt::print("{}: {}\n", player, step);
        if (said)
            said(step);
    };
    how.looked = [looked = how.looked](tour::Run& run) {
        using namespace M::Battle;
        if (GameInfo::isFightEnd() && NetInGameManager::IsValid())
            EXPECT_EQ(NetInGameManager::I()->states.CurrentStateNo(), InGameManager::State::GAME_OVER) << "no fight goes on after its end";
        if (looked)
            looked(run);
    };
    how.servers = TheWorldsFolder() / servers;
    Tour::Play(file, how);
}

constexpr std::array team { "known", "known2", "known3" };

/// Marks that a player has come this far, and waits for the others of the team.
void AwaitOthers(const std::string& player)
{
    const auto isHere = [](const std::string& each) { return std::filesystem::exists(TheWorldsFolder() / (each + ".here")); };
    store::Replace(TheWorldsFolder() / (player + ".here"), "");
    for (int tries = 0; tries < 600 && !std::ranges::all_of(team, isHere); ++tries)
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
}

/// Searches for a match of two against two together with the others, and fights. Writes the player's side and result into a file. `before`
/// contains the steps before the fight.
void PlayInTeam(const std::string& player, int comesAfter, const std::string& before, const std::string& fight)
{
    Tour::Settings how;
    how.said = [&](const std::string& step) {
        if (step.starts_with("click 2v2"))
            AwaitOthers(player);
    };
    how.looked = [&](tour::Run&) {
        using namespace M::Battle;
        if (GameInfo::isFightEnd() && NetInGameManager::IsValid())
            store::Replace(TheWorldsFolder() / (player + ".end"),
                fmt::format("{}{}", NetInGameManager::I()->netRoomPlayers.GetPlayerCamp(NetInGameManager::MyNumber()),
                    GameInfo::isWin() ? "won" : "lost"));
    };
    Play(player,
        fmt::format("open RankingCompetition\nstep 1\nclick 2v2\nstep {}\nclick btn_GoFight\n{}\nfighting 60\n{}\nstep 5\n", 1 + comesAfter,
            before, fight),
        "meeting.json", how);
}

using boost::asio::ip::udp;
using Error = boost::system::error_code;

/// Forwards the UDP packets between a player and the room server. After a packet "silent 12" it drops all others for 12 seconds, while the
/// sockets at both ends stay open.
class Way {
public:
    explicit Way(uint16_t server)
        : server_(boost::asio::ip::address_v4::loopback(), server)
    {
        Listen();
        thread_ = std::thread([this] { queue_.run(); }); // not before `Listen`: without work, `run` returns at once
    }
    ~Way()
    {
        queue_.stop();
        thread_.join();
    }
    uint16_t Port() const { return front_.local_endpoint().port(); }

private:
    using Clock = std::chrono::steady_clock;
    struct Caller {
        Caller(boost::asio::io_context& queue, const udp::endpoint& from)
            : from(from)
            , socket(queue, udp::endpoint(udp::v4(), 0))
        {
        }
        udp::endpoint from;
        udp::socket socket; // the server identifies the player by the port of this socket
        std::array<char, 2048> packet {};
    };

    void Listen()
    {
        front_.async_receive_from(boost::asio::buffer(packet_), from_, [this](Error error, size_t length) {
            const std::string_view packet(packet_.data(), length);
            if (!error && packet.starts_with("silent "))
                silentUntil_ = Clock::now() + std::chrono::seconds(std::stoi(std::string(packet.substr(7))));
            else if (!error && Clock::now() > silentUntil_)
                Of(from_).socket.send_to(boost::asio::buffer(packet), server_, 0, error);
            Listen();
        });
    }
    Caller& Of(const udp::endpoint& from)
    {
        auto& known = callers_[from];
        if (!known) {
            known = std::make_unique<Caller>(queue_, from);
            Answer(*known);
        }
        return *known;
    }
    void Answer(Caller& caller)
    {
        caller.socket.async_receive(boost::asio::buffer(caller.packet), [this, &caller](Error error, size_t length) {
            if (!error && Clock::now() > silentUntil_)
                front_.send_to(boost::asio::buffer(caller.packet, length), caller.from, 0, error);
            Answer(caller);
        });
    }

    boost::asio::io_context queue_;
    const udp::endpoint server_;
    udp::socket front_ { queue_, udp::endpoint(boost::asio::ip::address_v4::loopback(), 0) };
    udp::endpoint from_;
    std::array<char, 2048> packet_ {};
    std::map<udp::endpoint, std::unique_ptr<Caller>> callers_;
    Clock::time_point silentUntil_;
    std::thread thread_;
};

pid_t StartTest(const std::string& name)
{
    for (const char* share : { "GTEST_TOTAL_SHARDS", "GTEST_SHARD_INDEX" })
        unsetenv(share); // this process has read them already, and the new one only runs a single test
    std::string words[] { "/proc/self/exe", "--gtest_also_run_disabled_tests", "--gtest_brief=1", "--gtest_filter=Duel." + name };
    char* arguments[] { words[0].data(), words[1].data(), words[2].data(), words[3].data(), nullptr };
    pid_t started = 0;
    EXPECT_EQ(posix_spawn(&started, arguments[0], nullptr, nullptr, arguments, environ), 0);
    return started;
}

}

TEST(Duel, DISABLED_Strong)
{
    Play("known", "open LadderCompetition\nstep 1\nclick btn_Fight\nfighting 60\nwait tipText 10\nfight 110\nwon 15\n");
}
/// The first client must win although this one cheats: a hidden hero can still be struck, and a dead one can't come back.
TEST(Duel, DISABLED_Weak)
{
    Play("known2",
        "weaken\nopen LadderCompetition\nstep 1\nclick btn_Fight\nfighting 60\nstep 1\nclick \"Charge!\"\nvanish\nundying\nlost 130\n");
}

/// If one player gives up, the other one wins at once. A connection that is interrupted while the match is loaded only makes its player
/// late. Both connections may break when the battle server comes, for example because the router of the host restarts.
TEST(Duel, DISABLED_Waits) { Play("known", "open LadderCompetition\nstep 1\nclick btn_Fight\ncalled 60\ncut\nfighting 60\nwon 60\n"); }
TEST(Duel, DISABLED_GivesUp)
{
    Play("known2",
        "open LadderCompetition\nstep 1\nclick btn_Fight\ncalled 60\ncut\nwait LprogressSlider 60\nsilent 12\nfighting 60\nstep 3\n"
        "click btnPause\nclick \"Give up\"\nclick btnEnter\nlost 10\nstep 20\n",
        "silent.json");
}

/// A hero dies while nobody has noticed yet that the connection of its player is interrupted. When the player is back, both see the next
/// round and the same end.
TEST(Duel, DISABLED_Stays) { Play("known", "open LadderCompetition\nstep 1\nclick btn_Fight\nfighting 60\nround 2 90\nwon 90\n"); }
TEST(Duel, DISABLED_IsSilent)
{
    Play("known2",
        "weaken\nopen LadderCompetition\nstep 1\nclick btn_Fight\nfighting 60\nsilent 12\nround 2 90\nstep 2\nclick btnPause\n"
        "click \"Give up\"\nclick btnEnter\nlost 10\nstep 5\n",
        "silent.json");
}

/// A player who is away for too long loses, and then sees the result with its numbers. If the player was ready before the fight, the fight
/// goes on meanwhile.
TEST(Duel, DISABLED_IsLeftAlone)
{
    Play("known", "open RankingCompetition\nstep 1\nclick btn_GoFight\nslow 9\nfighting 60\nstep 1\njustbegun 10\nwon 90\n");
}
TEST(Duel, DISABLED_IsAwayForLong)
{
    Play("known2",
        "wavering\nopen RankingCompetition\nstep 1\nclick btn_GoFight\nfighting 60\nsilent 30\nclick btnEnter\nlost 60\nstep 6\nclick \"To town\"\nwait Main 60\n",
        "silent.json");
}

/// The line of the host, at whose machine the battle server runs, is silent for half a minute. That cuts off the whole team, whose fight
/// against a boss goes on when the players come back.
constexpr auto cutOff = "meet PvE 2\nfighting 60\nsilent 27\nclick btnEnter\nstep 8\nfighting 1\n";
TEST(Duel, DISABLED_IsCutOff) { Play("known", cutOff, "silent.json"); }
TEST(Duel, DISABLED_IsCutOffAsWell) { Play("known2", cutOff, "silent.json"); }

/// The opponent closes the program while the match is loaded. This is a victory, and no fight begins.
TEST(Duel, DISABLED_FindsNobody)
{
    Play("known",
        "open RankingCompetition\nstep 1\nclick btn_GoFight\nwon 60\nstep 3\nclick btnEnter\nstep 6\nclick \"To town\"\nwait Main 60\n");
}
TEST(Duel, DISABLED_ClosesTheProgram) { Play("known2", "open RankingCompetition\nstep 1\nclick btn_GoFight\nwait LoadScene1V1 60\n"); }

/// Three players and a resident fight in teams of two. One player delays the countdown, one loses the connection during it and before the
/// match is loaded, and one gives up later.
TEST(Duel, DISABLED_First) { PlayInTeam("known", 0, "dawdle 8", "wait tipText 20\nfight 110"); }
TEST(Duel, DISABLED_Second) { PlayInTeam("known2", 1, "called 60\ncut\ncounting 60\ncut", "begun\nwait tipText 10\nfight 110"); }
TEST(Duel, DISABLED_Third)
{
    PlayInTeam("known3", 2, "step 0", "step 1\nclick \"Charge!\"\nstep 2\nclick btnPause\nclick \"Give up\"\nclick btnEnter\nlost 10");
}

namespace {

/// Runs each client in a test process of its own, so that they meet. Returns the folder into which they may have written files.
std::filesystem::path Meet(std::initializer_list<const char*> tests)
{
    const auto world = std::filesystem::path(testing::TempDir()) / fmt::format("duel-{}", getpid());
    BuildPacks(world / "content");
    for (const std::string player : team)
        for (const char* left : { ".here", ".end" })
            std::filesystem::remove(world / (player + left));
    setenv(worldName, world.c_str(), 1);
    std::optional<server::Stay> stay(std::in_place, world, [&] { execl("/proc/self/exe", "tests", "--serve", world.c_str(), nullptr); });
    stay->Servers();
    json::object servers = json::parse(store::ReadAll(stay->Configuration())).as_object();
    servers["offlineModeWaiteTime"] = { 60, 60 }; // seconds, so that no robot replaces the opponent
    store::Replace(world / "meeting.json", json::serialize(servers));
    const Way way(servers.at("roomnetPort").to_number<uint16_t>());
    servers["roomnetPort"] = way.Port();
    store::Replace(world / "silent.json", json::serialize(servers));
    std::vector<pid_t> players;
    std::ranges::transform(tests, std::back_inserter(players), StartTest);
    for (const pid_t player : players) {
        int status = -1;
        waitpid(player, &status, 0);
        EXPECT_EQ(status, 0);
    }
    unsetenv(worldName);
    stay.reset();
    while (!server::HaveEnded(world)) { } // otherwise they would write into a folder that has been deleted
    return world;
}

}

TEST(Duel, IsWonByOneClientAndLostByTheOther) { Meet({ "DISABLED_Strong", "DISABLED_Weak" }); }
TEST(Duel, EndsWhenOneGivesUp) { Meet({ "DISABLED_Waits", "DISABLED_GivesUp" }); }
TEST(Duel, GoesOnAfterASilence) { Meet({ "DISABLED_Stays", "DISABLED_IsSilent" }); }
TEST(Duel, IsLostByALongSilence) { Meet({ "DISABLED_IsLeftAlone", "DISABLED_IsAwayForLong" }); }
TEST(Duel, AgainstABossOutlivesTheHostsBrokenLine) { Meet({ "DISABLED_IsCutOff", "DISABLED_IsCutOffAsWell" }); }
TEST(Duel, IsWonWhenTheOtherOneNeverComes) { Meet({ "DISABLED_FindsNobody", "DISABLED_ClosesTheProgram" }); }

TEST(Duel, EndsTheSameForThreeClients)
{
    const auto world = Meet({ "DISABLED_First", "DISABLED_Second", "DISABLED_Third" });
    const auto endOf = [&world](const std::string& player) { return store::ReadAll(world / (player + ".end")); };
    const std::string one = endOf("known"), other = endOf("known2");
    EXPECT_TRUE(endOf("known3").ends_with("lost"));
    ASSERT_FALSE(one.empty() || other.empty());
    EXPECT_EQ(one.front() == other.front(), one.substr(1) == other.substr(1)) << one << ", " << other;
}
