#include "battle/net/connectiontomaster.h"
#include "battle/net/masterserver.h"
#include "battle/net/spawnercontroller.h"
#include "core/constutility.h"
#include "core/globaldata.h"
#include "core/uservo.h"
#include "data/base/build.h"
#include "net/socketcontroller.h"
#include "platform/room/network.h"
#include "platform/room/rooms.h"
#include "platform/tests/await.h"
#include "servers/matches.h"
#include "testing/game.h"

#include <fstream>

using namespace Keelhall::MasterServer;

namespace {

/// A player who is the master of a room, on a machine that is also a host of battle servers. Their program is replaced by a script, which
/// writes its arguments and its code into a file and waits.
class SpawnerTest : public testing::Test {
protected:
    SpawnerTest()
    {
        setenv("KELF_HOST_SECRET", "for hosts only", 1);
        std::filesystem::create_directories(folder);
        std::ofstream(program) << "#!/bin/sh\nprintf '%s\\n' \"$@\" -kelfSpawnCode \"$KELF_SPAWN_CODE\" > \"$0.args\"\nexec sleep 60\n";
        std::filesystem::permissions(program, std::filesystem::perms::owner_all);
        client.SignIn("known");
        UserVO::uid = client.game.Find("known").Uid();
        rooms.Connect(Dial(), RoomLogin());
        EXPECT_TRUE(client.PassUntil([&] { return rooms.IsConnected(); }));
        rooms.Create("Red Dragon", { { .places = 3 }, {}, { "-99999" }, room::Lobby { "TeamBoss" } });
        EXPECT_TRUE(client.PassUntil([&] { return rooms.IsInRoom(); }));
        const auto master = client.world.Create("master")->Add<ConnectionToMaster>();
        master->ServerPort = GlobalData::I()->masterPort();
        master->ConnectToServer();
        EXPECT_TRUE(client.PassUntil([&] { return Line().IsConnected(); }));
    }
    ~SpawnerTest() override
    {
        SpawnerController::KillProcessesSpawnedWithDefaultHandler();
        std::filesystem::remove_all(folder);
        unsetenv("KELF_HOST_SECRET");
    }

    std::unique_ptr<room::Line> Dial() const
    {
        return room::Dial({ "127.0.0.1", client.servers.rooms.RoomPort(), client.servers.rooms.Certificate() });
    }
    MasterConnection& Line() { return client.world.Get<MasterConnection>(); }
    void BecomeHost()
    {
        const auto spawner = client.world.Create("spawner")->Add<Spawner>();
        spawner->DefaultExecutablePath = program;
        spawner->MaxProcesses = 16;
        spawner->StartSpawner();
        client.Pass(0.5);
    }
    /// Lets real time pass together with the game's time until the condition is true. Needed for events for which the client doesn't wait
    /// by itself.
    bool Await(const std::function<bool()>& condition)
    {
        return ::Await(condition, [this] { client.Pass(0.001, 0.001); });
    }
    /// Requests a battle server. Returns the error, or an empty text if one is started.
    std::string Ask(std::map<std::string, std::string> changes = {})
    {
        std::map<std::string, std::string> options { { "kelf.RoomnetRoomName", "Red Dragon" }, { "kelf.lobbyName", "ranked" },
            { "kelf.RoomnetMasterIP", "127.0.0.1" }, { "kelf.ApiIP", "127.0.0.1" }, { "kelf.ApiPort", "6666" },
            { "kelf.RoomnetMasterPort", "6666" } };
        for (const auto& [key, value] : changes)
            options[key] = value;
        std::optional<std::string> error;
        Line().RequestSpawn(options, "", [&](const auto&, const std::string& why) { error = why; }, 5);
        EXPECT_TRUE(client.PassUntil([&] { return error.has_value(); }));
        return error.value_or("no answer");
    }

    const std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("spawner-{}", getpid());
    const std::filesystem::path program = folder / "battle";
    Client client { server::Local::Settings { .rooms = { .hostSecret = "for hosts only" } } };
    Rooms& rooms = client.world.Get<Rooms>();
};

}

TEST_F(SpawnerTest, ABattleServerComesToTheRoomThatAskedForIt)
{
    EXPECT_EQ(Ask(), "no machine has room for a battle");
    BecomeHost();
    Ask(); // the result doesn't matter: the room's first request may have been served already
    EXPECT_EQ(Ask(), "a battle server is on its way");
    const std::filesystem::path file = program.string() + ".args";
    ASSERT_TRUE(::Await([&file] { return std::filesystem::exists(file) && std::filesystem::file_size(file) > 0; }));
    std::vector<std::string> arguments { "battle" };
    std::ifstream from(file);
    for (std::string argument; std::getline(from, argument);)
        arguments.push_back(argument);
    EXPECT_EQ(std::ranges::count(arguments, "-kelfSpawnCode"), 1) << "other users of this machine see arguments";
    const KelfArgs child(arguments);
    EXPECT_EQ(child.RoomnetRoomName, "Red Dragon");
    EXPECT_EQ(child.RoomnetLobbyName, "ranked");
    EXPECT_EQ(child.ApiPort, GlobalData::I()->appPort()); // not the port in the request
    EXPECT_EQ(child.RoomnetMasterPort, GlobalData::I()->roomnetPort());
    EXPECT_EQ(child.MasterPort, GlobalData::I()->masterPort());

    World battle;
    Rooms& server = battle.Get<Rooms>();
    const auto pass = [&](const std::function<bool()>& condition) { return Await([&] { return battle.Frame(0.001), condition(); }); };
    server.Connect(Dial(), { "-99999", { { "spawnCode", child.SpawnCode } } });
    ASSERT_TRUE(pass([&] { return server.IsConnected(); }));
    server.Join(child.RoomnetRoomName);
    ASSERT_TRUE(pass([&] { return rooms.Members().size() == 2; }));
    server.SetMaster(*server.Me());
    EXPECT_TRUE(pass([&] { return !rooms.IsMaster(); }));
    const auto mayAsk = [&](const std::string& pass, int64_t uid) { return client.servers.rooms.Serves(pass, std::to_string(uid)); };
    EXPECT_TRUE(mayAsk(PassOf(child.SpawnCode), UserVO::uid));
    EXPECT_FALSE(mayAsk(PassOf(child.SpawnCode), UserVO::uid + 1)); // a player in another room
    EXPECT_FALSE(mayAsk(child.SpawnCode, UserVO::uid));
    EXPECT_EQ(Ask(), "only the master of a room can ask for a battle server");
    ASSERT_TRUE(pass([&] { return server.IsMaster(); }));
    server.SetRoom({ { ConstUtility::NETROOMGAMESTATE, -1 } });
    EXPECT_TRUE(pass([&] { return rooms.Current()->keys.Find(ConstUtility::NETROOMGAMESTATE) != nullptr; }));
    server.Connect(Dial(), { "-99999", { { "spawnCode", child.SpawnCode } } }); // the code is valid only once
    EXPECT_TRUE(pass([&] { return server.CanConnect() && rooms.IsMaster(); }));
    EXPECT_EQ(Ask(), "the battle of this room is over");
    SpawnerController::KillProcessesSpawnedWithDefaultHandler();
    EXPECT_TRUE(Await([] { return SpawnerController::CurrentProcessRunning() == 0; }));
}

/// The master of a room could call a battle server that ends before the match of the other player begins. That match must not be counted as
/// lost when the next one begins.
TEST_F(SpawnerTest, AMatchWithoutABattleServerCostsNothing)
{
    tables::UseSource();
    ASSERT_TRUE(client.Connect());
    server::Player& known = client.game.Find("known");
    client.game.Ask(known, "Main.test", { { "roleId", 1001 }, { "name", "Marisol" } });
    const json::object room { { "unique_code", "Red Dragon" } };
    const auto ask = [&](const char* request) {
        bool isAnswered = false;
        const auto answered = [&](const auto&...) { isAnswered = true; };
        SocketController::api(request, room, answered, answered);
        EXPECT_TRUE(Await([&] { return isAnswered; }));
        client.Pass(0.5);
        return matches::Of(known, matches::rounds);
    };
    matches::Begin(known, matches::rounds, room);
    EXPECT_EQ(ask("Main.socket_hold_link"), matches::End::Gone);
    EXPECT_EQ(ask("LadderHigh.battleBegin"), matches::End::Gone);
    BecomeHost();
    EXPECT_EQ(Ask(), "");
    matches::Begin(known, matches::rounds, { { "unique_code", "Blue Dragon" } });
    // the earlier match took place in a room of the same name, but must not count as this one
    for (const char* request : { "LadderHigh.battleBegin", "Main.socket_hold_link" })
        EXPECT_EQ(ask(request), matches::End::Unknown) << request;
}

TEST_F(SpawnerTest, NobodyTakesAllPlacesForBattles)
{
    BecomeHost();
    std::vector<std::string> answers;
    for (const char* room : { "first", "second", "third" }) {
        rooms.Leave(Leaving::ForGood);
        EXPECT_TRUE(Await([&] { return !rooms.IsInRoom(); }));
        rooms.Create(room, { { .places = 3, .keepsEmpty = 300'000 }, {}, { "-99999" }, room::Lobby { "TeamBoss" } });
        EXPECT_TRUE(client.PassUntil([&] { return rooms.IsInRoom(); }));
        answers.push_back(Ask({ { "kelf.RoomnetRoomName", room } }));
    }
    EXPECT_EQ(answers, (std::vector<std::string> { "", "", "earlier battles have not ended yet" }));
}

/// Hosts of battle servers have no login, so the master server accepts connections without one. It closes them soon if they don't register
/// as a host.
TEST(MasterServer, EndsLinesOfWhoeverSaysNothing)
{
    room::Hall hall;
    MasterServer master(hall, {}, "for hosts only");
    const auto enter = [&](const auto& greet) {
        auto [mine, masters] = room::ShortLine();
        master.Enter(std::move(masters));
        mine->Send(room::Pack(message::Hello()));
        greet(*mine);
        return std::move(mine);
    };
    const auto cheat = enter([](room::Line& line) {
        for (int i = 0; i < 2000; ++i)
            line.Send(room::Pack(message::RequestSpawn()));
    });
    const auto host = enter([](room::Line& line) { line.Send(room::Pack(message::RegisterSpawner { "for hosts only", {} })); });
    const auto idle = enter([](room::Line&) { });
    for (double now = 0; now < 7; now += 0.5)
        master.Update(now);
    EXPECT_TRUE(host->IsOpen()) << "whatever strangers send";
    EXPECT_FALSE(cheat->IsOpen());
    EXPECT_FALSE(idle->IsOpen());
}

namespace {

/// Rooms with two players each, whose masters request battle servers.
class BattleQueue : public testing::Test {
protected:
    /// Accepts every login. Users whose names begin with "friends" count as invited by the host.
    static void Admit(const room::message::Hello& hello, const room::Hall::Answer& answer)
    {
        answer({ hello.user, {}, hello.user.starts_with("friends") }, "");
    }
    void Pass()
    {
        for (int i = 0; i < 3; ++i) {
            hall.Update(now += 0.1);
            master.Update(now);
        }
    }
    room::Line& Greet(auto& server, const auto& hello)
    {
        auto [mine, theirs] = room::ShortLine();
        server.Enter(std::move(theirs));
        mine->Send(room::Pack(hello));
        return *lines_.emplace_back(std::move(mine));
    }
    void BecomeHost(int32_t places)
    {
        host_ = &Greet(master, message::Hello());
        host_->Send(room::Pack(message::RegisterSpawner { "for hosts only", { .MaxProcesses = places } }));
    }
    room::Line& Gather(const std::string& room, const std::string& mate = "", const std::string& lobby = "Matching")
    {
        for (const std::string& who : { room + " 1", mate.empty() ? room + " 2" : mate }) {
            seats[room].push_back(&Greet(hall, room::message::Hello { room::RemoteCall::Checksum(), who }));
            seats[room].back()->Send(
                room::Pack(room::message::Join { room::message::How::JoinOrCreate, { room, { lobby }, { .places = 3 } } }));
        }
        room::Line& leader = Greet(master, message::Hello { room + " 1", { { "openid", "1" } } });
        Pass();
        return leader;
    }
    /// Returns the names of the rooms for which the host has been asked to start battle servers.
    std::string Served()
    {
        Pass();
        std::string rooms;
        while (const auto bytes = host_->Receive())
            room::Unpack<message::Welcome, message::SpawnerRegistered, message::SpawnProcess, message::KillProcess>(
                room::Reader(*bytes), [&]<class Message>(const Message& message) {
                    if constexpr (std::same_as<Message, message::SpawnProcess>) {
                        rooms += *message.properties.Find("kelf.RoomnetRoomName");
                        spawnCode = message.spawnCode;
                        host_->Send(room::Pack(message::Answer { battle_ = message.spawnId }));
                    }
                    if constexpr (std::same_as<Message, message::KillProcess>)
                        host_->Send(room::Pack(message::ProcessKilled { message.spawnId }));
                });
        Pass();
        return rooms;
    }
    std::string Ask(room::Line& who, const std::string& room, const std::string& region = "")
    {
        who.Send(room::Pack(message::RequestSpawn { 1, { { "kelf.RoomnetRoomName", room } }, region }));
        return Served();
    }
    /// Ends the battle server that was started last.
    void End() { host_->Send(room::Pack(message::ProcessKilled { battle_ })); }

    room::Hall hall { Admit };
    MasterServer master { hall, Admit, "for hosts only" };
    double now = 1;
    std::map<std::string, std::vector<room::Line*>> seats;
    std::string spawnCode; // of the battle server that was started last

private:
    std::vector<std::unique_ptr<room::Line>> lines_;
    room::Line* host_ = nullptr;
    int32_t battle_ = 0;
};

}

/// Otherwise friends who fight one battle after the other would keep everybody else waiting.
TEST_F(BattleQueue, GivesTheNextPlaceToWhoeverWaits)
{
    BecomeHost(1);
    room::Line &first = Gather("first"), &second = Gather("second");
    EXPECT_EQ(Ask(first, "first"), "first");
    for (int minute = 0; minute < 15; ++minute) { // as long as the longest battles last
        now += 60;
        Pass();
    }
    EXPECT_EQ(Ask(second, "second"), "");
    End();
    EXPECT_EQ(Ask(first, "first", SpawnerOptions().Region), "second") << "whoever asks first, and names the host's region";
    EXPECT_EQ(Ask(first, "first"), "");
    End();
    EXPECT_EQ(Served(), "first") << "as soon as there is one";
    EXPECT_EQ(Ask(second, "second"), "");
    second.Close();
    Pass();
    End();
    EXPECT_EQ(Served(), "second") << "while its leader's line is made anew";
    for (room::Line* seat : seats["second"])
        seat->Close();
    End();
    EXPECT_EQ(Ask(first, "first"), "first") << "nobody waits any more";
}

/// A battle server may hang while it loads. Its room must not wait for it for ever.
TEST_F(BattleQueue, ReplacesABattleServerThatNeverCame)
{
    BecomeHost(1);
    room::Line& leader = Gather("first");
    EXPECT_EQ(Ask(leader, "first"), "first");
    for (int battle = 0; battle < 3; ++battle) {
        now += 50;
        EXPECT_EQ(Ask(leader, "first"), "") << "it may still come";
        now += 20;
        EXPECT_EQ(Ask(leader, "first") + Served(), "first") << "in the place of the other one";
    }
}

/// After somebody has given up, the others may fight on for a quarter of an hour.
TEST_F(BattleQueue, HoldsNobodyToBattlesThatTheyHaveLeft)
{
    using room::message::How, room::message::Join;
    BecomeHost(16);
    room::Line& anna = Greet(master, message::Hello { "anna", { { "openid", "1" } } });
    for (const std::string room : { "first", "second", "third" }) {
        for (const std::string& who : { std::string("anna"), room + " 2" }) // with a new connection, she leaves her earlier room
            Greet(hall, room::message::Hello { room::RemoteCall::Checksum(), who })
                .Send(room::Pack(Join { How::JoinOrCreate, { room, { "Matching" }, { .places = 3 } } }));
        Pass();
        EXPECT_EQ(Ask(anna, room), room);
        const room::Keys code { { std::string(room::Hall::SpawnCode), spawnCode } };
        Greet(hall, room::message::Hello { room::RemoteCall::Checksum(), std::string(room::BattleServerUser), code })
            .Send(room::Pack(Join { How::Join, { room } }));
        now += 5;
        Pass();
    }
}

/// Players who leave matches before the end soon only meet others who do so. But the first player of a team whose hero dies may leave
/// without watching the rest.
TEST_F(BattleQueue, LetsTheFallenGo)
{
    Greet(hall, room::message::Hello { room::RemoteCall::Checksum(), "anna" })
        .Send(room::Pack(room::message::Join {
            room::message::How::Create, { "match", {}, {}, { { ConstUtility::NETROOMLOSSER, std::vector { 7, 2 } } } } }));
    Pass();
    EXPECT_TRUE(hall.mayLeave(*hall.Find("match"), 2));
    EXPECT_FALSE(hall.mayLeave(*hall.Find("match"), 1));
}

/// In rooms for matches, nobody is sent away, and whoever leaves early is a deserter.
TEST_F(BattleQueue, KnowsWhichRoomsAreForMatches)
{
    using room::Lobby;
    const std::pair<Lobby, bool> cases[] { { { "Matching1", Lobby::Filtered }, true }, { { "LadderMatching1", Lobby::Filtered }, true },
        { { "GuildMatching1", Lobby::Filtered }, false }, { { "TeamBoss1" }, false }, { { "Guild7" }, false }, { { "Matching1" }, false } };
    for (const auto& [lobby, isForMatch] : cases)
        EXPECT_EQ(hall.isForMatch(lobby), isForMatch) << lobby.name << " " << int(lobby.type);
}

/// A changed client could make a ranked match of a room in which a guild's team gathers. Its members would lose without knowing of it.
TEST_F(BattleQueue, BringsBattlesOnlyWhereTheyAreExpected)
{
    BecomeHost(2);
    room::Line& leader = Gather("team", "", "Guild7");
    seats["team"].front()->Send(room::Pack(room::message::SetKeys { 0, { { ConstUtility::NETROOMWAYTYPE, "1v1" } } }));
    EXPECT_EQ(Ask(leader, "team"), "");
    EXPECT_EQ(Ask(Gather("match"), "match"), "match");
}

/// Clients wait half a minute for an answer. A cheat could enter their rooms and leave as soon as they request a battle server.
TEST_F(BattleQueue, AnswersWhoeverMayNotFightAnyMore)
{
    BecomeHost(1);
    room::Line& leader = Gather("first");
    while (leader.Receive()) { }
    leader.Send(room::Pack(message::RequestSpawn { 1, { { "kelf.RoomnetRoomName", "first" } } }));
    master.Update(now + 0.01);
    seats["first"].front()->Close();
    hall.Update(now);
    EXPECT_EQ(Served(), "");
    std::string error;
    while (const auto bytes = leader.Receive())
        room::Unpack<message::SpawnRequested>(
            room::Reader(*bytes), [&error](const message::SpawnRequested& answer) { error = answer.error; });
    EXPECT_EQ(error, "only the master of a room can ask for a battle server");
}

/// Cheats could occupy all battle servers with matches against each other that last as long as possible.
TEST_F(BattleQueue, KeepsTheLastPlacesForWhomTheHostHasInvited)
{
    BecomeHost(24);
    int32_t battles = 0;
    for (int32_t room = 0; room < 30; ++room) {
        const std::string name = fmt::format("cheats {}", room);
        battles += !Ask(Gather(name), name).empty();
    }
    EXPECT_EQ(battles, 20);
    EXPECT_EQ(Ask(Gather("a newcomer"), "a newcomer"), "");
    for (const char* room : { "friends 1", "friends 2" })
        EXPECT_EQ(Ask(Gather(room), room), room);
    EXPECT_EQ(Ask(Gather("another one", "friends 3"), "another one"), "another one") << "whoever comes with somebody who is invited";
}

/// A room can be created in such a way that no battle server can enter it. Each start takes half a second of the host's CPU time.
TEST_F(BattleQueue, StartsNoBattleServersWithoutEnd)
{
    BecomeHost(16);
    std::map<std::string, room::Line*> cheats;
    for (int32_t room = 0; room < 8; ++room)
        cheats[fmt::format("{} {}", "abcd"[room % 4], room)] = nullptr;
    for (auto& [room, leader] : cheats)
        leader = &Gather(room);
    int32_t starts = 0;
    const double since = now;
    while (now < since + 100) {
        for (const auto& [room, leader] : cheats) {
            starts += !Ask(*leader, room).empty();
            End();
        }
    }
    EXPECT_LT(starts, 70);
    EXPECT_TRUE(Ask(Gather("friends"), "friends").ends_with("friends")) << "at once, beside one of theirs at most";
}

TEST_F(SpawnerTest, RequestsChooseNoProgramAndNoServer)
{
    BecomeHost();
    const std::map<std::string, std::string> cases[] = {
        { { "kelf.exePath", "/bin/sh" } },
        { { "kelf.ApiIP", "10.0.0.1" } },
        { { "kelf.RoomnetMasterIP", "10.0.0.1" } },
        { { "kelf.RoomnetAppId", "-kelfExe" } },
    };
    for (const auto& changes : cases)
        EXPECT_EQ(Ask(changes), "the battle server can't be started") << changes.begin()->first;
    EXPECT_EQ(SpawnerController::CurrentProcessRunning(), 0);
}

TEST_F(SpawnerTest, OnlyHostsWithTheSecretStartBattleServers)
{
    setenv("KELF_HOST_SECRET", "guessed", 1);
    BecomeHost();
    EXPECT_TRUE(Await([&] { return !Line().IsConnected(); })); // the master server has closed the connection
    EXPECT_TRUE(Await([&] { return Line().IsConnected(); }));
    EXPECT_EQ(Ask(), "no machine has room for a battle");
}

TEST_F(SpawnerTest, NobodyEntersAsSomebodyElse)
{
    room::Login other = RoomLogin(), unknown = RoomLogin();
    other.user = "1";
    unknown.proof["sessionkey"] = "guessed";
    for (const room::Login& login :
        { other, unknown, room::Login { "-99999" }, room::Login { "-99999", { { "spawnCode", "guessed" } } } }) {
        rooms.Connect(Dial(), login);
        EXPECT_TRUE(client.PassUntil([&] { return rooms.CanConnect(); })) << login.user;
    }
}

TEST(KelfArgs, BlanksSurviveTheCommandLine)
{
    const std::pair<const char*, const char*> cases[]
        = { { "Red Dragon", "Red_Dragon[0_1|_]" }, { "a_b c", "a_b~c[0_2|~]" }, { "arena", "arena" } };
    for (const auto& [name, escaped] : cases) {
        EXPECT_EQ(KelfArgs::ReplaceSpace(name), escaped);
        EXPECT_EQ(KelfArgs::DecryptSpace(escaped), name);
    }
    const std::string marked = "a_b[0_1|_]"; // players can give their rooms such names
    EXPECT_EQ(KelfArgs::DecryptSpace(KelfArgs::ReplaceSpace(marked)), marked);
    const std::string every = "_~&`#$^* x"; // "**" doesn't occur in this text, but behind its "*" it could be decoded in two ways
    EXPECT_EQ(KelfArgs::DecryptSpace(KelfArgs::ReplaceSpace(every)), every);
    EXPECT_EQ(KelfArgs::DecryptSpace("x_y[0_25|_]"), "x_y[0_25|_]");
    const KelfArgs none({});
    EXPECT_EQ(none.RoomnetMasterPort, 5055);
    EXPECT_EQ(none.SpawnId, -1);
    EXPECT_FALSE(none.StartMaster);
}
