#include "battle/net/connectiontomaster.h"
#include "battle/net/roomteam.h"
#include "battle/net/spawnercontroller.h"
#include "core/constutility.h"
#include "core/globaldata.h"
#include "core/uservo.h"
#include "features/guild/server/guilds.h"
#include "net/codec/msgcoder.h"
#include "platform/room/network.h"
#include "platform/room/rooms.h"
#include "platform/store/folder.h"
#include "testing/game.h"
#include "tools/pack/build.h"

#include <thread>

#include <unistd.h>

// Tests with manipulated clients and a real battle server.

namespace {

using namespace Keelhall::MasterServer;
using Const = ConstUtility;

/// The player "known" has a whole client and is the master of a room. All others only have a connection to the room server.
class ForgedMatch : public testing::Test {
protected:
    struct Player {
        World world;
        Rooms& rooms = world.Get<Rooms>();
    };

    ForgedMatch()
    {
        MsgCoder::ReadKeys();
        json::object servers = client.servers.ClientSettings();
        servers["token"] = MsgCoder::token;
        servers["publicKey"] = MsgCoder::publicKey;
        store::Replace(folder / "servers.json", json::serialize(servers));
        setenv("KELF_HOST_SECRET", "for hosts only", 1);
        setenv("KELF_CONFIG", (folder / "servers.json").c_str(), 1);
        setenv("KELF_CONTENT", (folder / "content").c_str(), 1);
        setenv("KELF_LOGS", (folder / "logs").c_str(), 1);
        client.SignIn("known");
        UserVO::uid = client.game.Find("known").Uid();
        Connect(rooms, "known", 5);
        const auto master = ConnectionToMaster::I();
        master->ServerIp = "127.0.0.1";
        master->ServerPort = GlobalData::I()->masterPort();
        master->ConnectToServer();
        EXPECT_TRUE(Await([&] { return Line().IsConnected(); }));
        const auto spawner = client.world.Create("spawner")->Add<Spawner>();
        spawner->DefaultExecutablePath = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "client";
        spawner->StartSpawner();
        Await([] { return false; }, 0.5);
    }
    ~ForgedMatch() override
    {
        SpawnerController::KillProcessesSpawnedWithDefaultHandler();
        for (const char* name : { "KELF_HOST_SECRET", "KELF_CONFIG", "KELF_CONTENT", "KELF_LOGS" })
            unsetenv(name);
        std::error_code ignored; // errors are ignored, as a battle server may still be writing its log
        std::filesystem::remove_all(folder, ignored);
    }

    MasterConnection& Line() { return client.world.Get<MasterConnection>(); }

    /// Lets real time pass for all players until the condition is true.
    bool Await(const std::function<bool()>& condition, double seconds = 30)
    {
        const auto end = std::chrono::steady_clock::now() + std::chrono::duration<double>(seconds);
        while (std::chrono::steady_clock::now() < end && !condition()) {
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            client.Pass(0.002, 0.002);
            for (const auto& [name, player] : others)
                player->world.Frame(0.002);
        }
        return condition();
    }

    /// Lets a player join the guild that has this number in the test, and returns its real id. A guild must exist: the game server would
    /// remove the player from any other on the next day.
    int64_t Join(server::Player& player, int32_t guild)
    {
        if (guild == 0)
            return 0;
        if (const auto known = founded.find(guild); known != founded.end()) {
            guilds::Guild::ById(player, known->second).Join(player);
            return known->second;
        }
        return founded[guild] = guilds::Guild::Found(player, { { "name", fmt::format("guild {}", guild) } }).Id();
    }
    /// `guild` is the number of a guild in this test, or 0 for none.
    void Connect(Rooms& of, const std::string& account, int32_t guild = 0)
    {
        server::Player& player = client.game.Find(account);
        player.FirstLevel(42);
        client.game.Ask(player, "Main.test", { { "roleId", 1001 }, { "name", account } });
        const int64_t id = Join(player, guild);
        const json::object login = client.servers.accounts.LogIn(account, "secret");
        of.Connect(room::Dial({ "127.0.0.1", client.servers.rooms.RoomPort(), client.servers.rooms.Certificate() }),
            { std::to_string(player.Uid()),
                { { "openid", json::value_to<std::string>(login.at("uid")) },
                    { "sessionkey", json::value_to<std::string>(login.at("sessionkey")) }, { "zoneid", "1" } } });
        of.SetPlayer({ { Const::NETPLAYERHEROID, std::vector { 1001 } }, { Const::NETPLAYERGUILDID, int32_t(id) } });
        ASSERT_TRUE(Await([&] { return of.IsConnected(); })) << account;
    }
    Rooms& Other(const std::string& account, int32_t guild = 0)
    {
        others[account] = std::make_unique<Player>();
        Connect(others[account]->rooms, account, guild);
        return others[account]->rooms;
    }

    /// Requests a battle server. Returns the error, or an empty text if one is started.
    std::string CallBattleServer()
    {
        std::optional<std::string> error;
        const GlobalData& settings = *GlobalData::I();
        Line().RequestSpawn(
            { { "kelf.RoomnetRoomName", rooms.Current()->name }, { "kelf.lobbyName", "any" },
                { "kelf.RoomnetMasterIP", settings.roomnetLocalIP() }, { "kelf.ApiIP", settings.appLocalIp() }, { "kelf.ApiPort", "1" },
                { "kelf.RoomnetMasterPort", "1" } },
            "", [&](const auto&, const std::string& why) { error = why; }, 5);
        EXPECT_TRUE(Await([&] { return error.has_value(); }));
        return error.value_or("no answer");
    }
    bool IsLed() { return rooms.Master() && rooms.Master()->user == room::BattleServerUser; }

    // Each process has a folder of its own: such tests run at the same time, and a battle server finds its servers by a file in this
    // folder.
    const std::filesystem::path folder = std::filesystem::path(testing::TempDir()) / fmt::format("forged{}", getpid());
    // before the client is created, which takes its content from the source files
    const bool hasPacks = (BuildPacks(folder / "content"), true);
    Client client { Client::Settings { .servers = { .rooms = { .hostSecret = "for hosts only" } } } };
    Rooms& rooms = client.world.Get<Rooms>();
    std::map<std::string, std::unique_ptr<Player>> others;
    std::map<int32_t, int64_t> founded; // ids of the guilds, by their numbers in this test
};

}

/// Otherwise players who see a strong opponent could leave each time before the match is loaded.
TEST_F(ForgedMatch, IsLostByWhoeverLeavesIt)
{
    rooms.Create("", { { .places = 3, .keepsAway = 60'000 }, {}, { "-99999" }, room::Lobby { "Matching", 2 } });
    ASSERT_TRUE(Await([&] { return rooms.IsInRoom(); }));
    Rooms& cheat = Other("cheat");
    cheat.Join(rooms.Current()->name);
    ASSERT_TRUE(Await([&] { return rooms.Members().size() == 2; }));
    const auto matches
        = [this](const char* account) { return client.game.Ask(account, "Matching.open", {}).reply.at("Match").at("matches"); };
    const json::value before = matches("cheat"), known = matches("known");
    EXPECT_EQ(CallBattleServer(), "");
    const auto isCalled = [&] {
        const room::Value* camp = cheat.Me()->keys.Find(Const::NETPLAYERCAMP);
        return camp && *camp == room::Value(1);
    };
    ASSERT_TRUE(Await(isCalled));
    Await([] { return false; }, 1.5); // by now, the player must have received the message about the match
    cheat.Leave(Leaving::ForGood);
    EXPECT_TRUE(Await([&] { return matches("cheat") != before; }, 10));
    rooms.Leave(Leaving::ForGood); // whoever is left alone fights against a robot, so this isn't a defeat
    Await([] { return false; }, 1);
    EXPECT_EQ(matches("known"), known);
}

/// A cheat could call the battle server in the moment when the other player stops the search, or after that player has closed the program.
TEST_F(ForgedMatch, IsLostByNobodyWhoDoesNotKnowOfIt)
{
    for (const bool isAway : { false, true }) {
        rooms.Create("", { { .places = 3, .keepsAway = 60'000 }, {}, { "-99999" }, room::Lobby { "Matching", 2 } });
        ASSERT_TRUE(Await([&] { return rooms.IsInRoom(); }));
        const std::string account = isAway ? "closes" : "stops";
        Rooms& honest = Other(account);
        honest.Join(rooms.Current()->name);
        ASSERT_TRUE(Await([&] { return rooms.Members().size() == 2; }));
        const auto matches = [&] { return client.game.Ask(account, "Matching.open", {}).reply.at("Match").at("matches"); };
        const json::value before = matches();
        if (isAway) {
            honest.Disconnect(Leaving::ToComeBack);
            ASSERT_TRUE(Await([&] { return rooms.Members().back()->isAway; }));
        }
        EXPECT_EQ(CallBattleServer(), "");
        const auto isCalled = [&] {
            const room::Value* camp = rooms.Members()[1]->keys.Find(Const::NETPLAYERCAMP);
            return IsLed() && camp && *camp == room::Value(1);
        };
        ASSERT_TRUE(Await(isCalled)) << account;
        if (isAway) {
            // the player who was away has been removed, as nobody waits for him any more
            EXPECT_TRUE(Await([&] { return rooms.Members().size() == 2; }));
        } else {
            honest.Leave(Leaving::ForGood);
        }
        EXPECT_FALSE(Await([&] { return matches() != before; }, 2)) << account;
        rooms.Leave(Leaving::ForGood);
        ASSERT_TRUE(Await([&] { return !rooms.IsInRoom(); }));
    }
}

/// Otherwise a cheat could go through all rooms and leave each as soon as a battle server is called: everybody there would fight a robot.
TEST_F(ForgedMatch, WaitsForTheNextOneWhenSomebodyHasGone)
{
    rooms.Create("", { { .places = 3, .keepsAway = 60'000 }, {}, { "-99999" }, room::Lobby { "Matching", 2 } });
    ASSERT_TRUE(Await([&] { return rooms.IsInRoom(); }));
    Rooms& cheat = Other("cheat");
    cheat.Join(rooms.Current()->name);
    ASSERT_TRUE(Await([&] { return rooms.Members().size() == 2; }));
    EXPECT_EQ(CallBattleServer(), "");
    cheat.Leave(Leaving::ForGood);
    EXPECT_FALSE(Await([&] { return IsLed(); }, 5));
    Other("friend").Join(rooms.Current()->name);
    EXPECT_TRUE(Await([&] { return IsLed() && rooms.Members().size() == 3; }));
}

/// The master of a room could call a battle server before the other side is complete, and let a friend join at the last moment.
TEST_F(ForgedMatch, HasTwoSidesThatAreAlike)
{
    struct Match {
        const char* lobby;
        uint8_t places;
        std::vector<int32_t> guilds; // of the other players
        size_t left; // members who are left, including the battle server
    };
    const std::string friendly = "late";
    Other(friendly, 5);
    for (const Match& match : { Match { "Matching", 5, { 5, 6, 6 }, 5 }, Match { "GuildMatching", 6, { 5, 5, 6 }, 4 } }) {
        rooms.Create("", { { .places = match.places, .keepsAway = 60'000 }, {}, { "-99999" }, room::Lobby { match.lobby, 2 } });
        ASSERT_TRUE(Await([&] { return rooms.IsInRoom(); }));
        const std::string name = rooms.Current()->name;
        for (size_t i = 0; i < match.guilds.size(); ++i) {
            EXPECT_EQ(CallBattleServer(), "a battle against others needs others");
            Other(fmt::format("{}{}", match.lobby, i), match.guilds[i]).Join(name);
            ASSERT_TRUE(Await([&] { return rooms.Members().size() == i + 2; }));
        }
        std::vector<std::string> all;
        std::ranges::transform(rooms.Members(), std::back_inserter(all), &room::Player::user);
        rooms.SetPlayer({ { RoomTeam::Key, all } });
        for (const auto& [account, player] : others)
            player->rooms.SetPlayer({ { RoomTeam::Key, all } });
        EXPECT_EQ(CallBattleServer(), "");
        ASSERT_TRUE(Await([&] { return IsLed(); }));
        others[friendly]->rooms.Join(name);
        const auto onSide = [this](int32_t side) {
            return std::ranges::count_if(rooms.Members(), [side](const Ptr<room::Player>& player) {
                const room::Value* camp = player->keys.Find(Const::NETPLAYERCAMP);
                return player->user != room::BattleServerUser && camp && camp->As(-1) == side;
            });
        };
        EXPECT_TRUE(Await([&] { return rooms.Members().size() == match.left && onSide(1) > 0; }))
            << match.lobby << ", " << rooms.Members().size() << " members";
        EXPECT_EQ(onSide(0), 2) << match.lobby;
        EXPECT_FALSE(others[friendly]->rooms.IsInRoom()) << match.lobby;
        rooms.Leave(Leaving::ForGood);
        ASSERT_TRUE(Await([&] { return !rooms.IsInRoom(); }));
    }
}

/// A stranger from the same guild could take the place of a teammate who comes a moment later, and so end each search.
TEST_F(ForgedMatch, LeavesTeamsTogether)
{
    rooms.Create("", { { .places = 6, .keepsAway = 60'000 }, {}, { "-99999" }, room::Lobby { "GuildMatching", 2 } });
    ASSERT_TRUE(Await([&] { return rooms.IsInRoom(); }));
    const std::string name = rooms.Current()->name;
    const auto join = [&](const std::string& account, int32_t guild, const std::vector<std::string>& accounts) {
        std::vector<std::string> team;
        for (const std::string& each : accounts)
            team.push_back(std::to_string(client.game.Find(each).Uid()));
        Rooms& of = account == "known" ? rooms : Other(account, guild);
        of.SetPlayer({ { RoomTeam::Key, team } });
        of.Join(name);
        ASSERT_TRUE(Await([&] { return of.IsInRoom(); })) << account;
    };
    join("known", 5, { "known", "anna" });
    join("cheat", 5, { "known", "cheat" });
    join("anna", 5, { "known", "anna" });
    join("rival", 6, { "rival", "other" });
    join("other", 6, { "rival", "other" });
    EXPECT_EQ(CallBattleServer(), "");
    EXPECT_TRUE(Await([&] { return IsLed() && !others["cheat"]->rooms.IsInRoom(); }));
    EXPECT_TRUE(Await([&] { return rooms.Members().size() == 5; }));
    for (const char* honest : { "anna", "rival", "other" })
        EXPECT_TRUE(others[honest]->rooms.IsInRoom()) << honest;
}

/// Otherwise the player who has created the room in which two teams meet could have one of them sent away, and fight the other one alone.
TEST_F(ForgedMatch, KeepsNoTeamsFromEachOther)
{
    rooms.Create("", { { .places = 6, .keepsAway = 60'000 }, {}, { "-99999" }, room::Lobby { "GuildMatching", 2 } });
    ASSERT_TRUE(Await([&] { return rooms.IsInRoom(); }));
    const std::string name = rooms.Current()->name;
    for (const auto& [account, mate, guild] :
        { std::tuple("anna", "clara", 6), { "clara", "anna", 6 }, { "rival", "other", 7 }, { "other", "rival", 7 } }) {
        Rooms& of = Other(account, guild);
        std::vector<std::string> team;
        for (const char* each : { account, mate })
            team.push_back(std::to_string(client.game.Find(each).Uid()));
        of.SetPlayer({ { RoomTeam::Key, team } });
        of.Join(name);
        ASSERT_TRUE(Await([&] { return of.IsInRoom(); })) << account;
    }
    EXPECT_EQ(CallBattleServer(), "");
    EXPECT_TRUE(Await([&] { return !rooms.IsInRoom(); }));
    for (const auto& [account, player] : others)
        EXPECT_TRUE(player->rooms.IsInRoom()) << account;
}

/// For a hero that a player doesn't have, the game server returns another one. So the player's strongest hero could fight three times.
TEST_F(ForgedMatch, BringsNoHeroTwice)
{
    rooms.Create("", { { .places = 3, .keepsAway = 60'000 }, {}, { "-99999" }, room::Lobby { "LadderMatching", 2 } });
    ASSERT_TRUE(Await([&] { return rooms.IsInRoom(); }));
    Rooms& cheat = Other("cheat");
    cheat.SetPlayer({ { Const::NETPLAYERHEROID, std::vector { 1001, 77, 78 } } });
    cheat.Join(rooms.Current()->name);
    ASSERT_TRUE(Await([&] { return rooms.Members().size() == 2; }));
    EXPECT_EQ(CallBattleServer(), "");
    ASSERT_TRUE(Await([&] { return IsLed(); }));
    EXPECT_TRUE(Await([&] { return !cheat.IsInRoom(); }));
    EXPECT_TRUE(rooms.IsInRoom());
}

/// If a player brought a hero that doesn't exist, the others would wait for it, and the battle would be cancelled while it is loaded.
TEST_F(ForgedMatch, BringsNoMoreHeroesThanFight)
{
    rooms.Create("", { { .places = 3, .keepsAway = 60'000 }, {}, { "-99999" }, room::Lobby { "Matching", 2 } });
    ASSERT_TRUE(Await([&] { return rooms.IsInRoom(); }));
    Rooms& cheat = Other("cheat");
    cheat.SetPlayer({ { Const::NETPLAYERHEROID, std::vector { 1001, -5 } } });
    cheat.Join(rooms.Current()->name);
    ASSERT_TRUE(Await([&] { return rooms.Members().size() == 2; }));
    EXPECT_EQ(CallBattleServer(), "");
    const auto heroes = [&] { return rooms.Members()[1]->keys.At(Const::NETPLAYERHEROID); };
    EXPECT_TRUE(Await([&] { return IsLed() && heroes() == room::Value(std::vector { 1001 }); }));
}
