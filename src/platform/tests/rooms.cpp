#include "platform/room/filter.h"
#include "platform/room/rooms.h"
#include "platform/world.h"

#include <gtest/gtest.h>

/// A fighter as other members of a room may treat it. It notes what happens to it.
class RoomFighter : public Component, public room::StateSource {
public:
    void Push(const glm::vec3& force) { Note(fmt::format("push{}", force.x)); }
    int32_t Hurt(int32_t points) { return Note(fmt::format("hurt{}", points)), life -= points; }
    void Hurt(const std::string& by) { Note("hurt by " + by); }
    void Wave() { Note("wave" + std::to_string(world.Get<Rooms>().Caller()->number)); }
    void Cast(const room::Name& move, std::optional<float> speed) { Note(fmt::format("{}{}", move.text, speed.value_or(-1))); }
    Routine Walk()
    {
        Note("walk");
        co_await NextFrame();
        Note("walked");
    }
    void WriteState(StateWriter& to) override { to << place << uint8_t(7); }
    void ReadState(StateReader& from) override
    {
        from >> place;
        states += from.NextIs<uint8_t>();
    }
    std::string Log() { return std::exchange(log_, ""); }

    glm::vec3 place { 0 };
    int32_t life = 100;
    int32_t states = 0;

private:
    void Note(const std::string& what) { log_ += what + " "; }

    std::string log_;
};
/// Inherits all handlers but one, for which it has its own.
class RoomBoss : public RoomFighter { };

DESCRIBE(RoomFighter)
DESCRIBE(RoomBoss)
REMOTE(RoomFighter, Push, Master, glm::vec3)
REMOTE(RoomFighter, Hurt, Owner, int32_t)
REMOTE(RoomFighter, Hurt, Anyone, std::string)
REMOTE(RoomFighter, Wave, Anyone)
REMOTE(RoomFighter, Cast, Master, room::Name, std::optional<float>)
REMOTE(RoomFighter, Walk, Anyone)

class RoomDiary : public RoomListener {
public:
    void OnServerReached() override { log += "server "; }
    void OnDisconnected(const std::string&) override { log += "disconnected "; }
    void OnLobbyJoined() override { log += "lobby "; }
    void OnRoomList(const std::vector<room::Listing>& changed) override
    {
        for (const auto& listing : changed)
            log += fmt::format("list:{}{}{} ", listing.name, listing.members, listing.isGone ? "gone" : "");
    }
    void OnRoomCreated() override { log += "created "; }
    void OnRoomJoined() override { log += "joined "; }
    void OnRoomLeft() override { log += "left "; }
    void OnJoinFailed(room::Refusal why) override { log += fmt::format("join{} ", int(why)); }
    void OnJoinAnyFailed(room::Refusal why) override { log += fmt::format("any{} ", int(why)); }
    void OnCreateFailed(room::Refusal why) override { log += fmt::format("create{} ", int(why)); }
    void OnPlayerEntered(const Ptr<room::Player>& player) override { log += fmt::format("+{} ", player->number); }
    void OnPlayerLeft(const Ptr<room::Player>& player) override
    {
        log += fmt::format("-{}{} ", player->number, player->isAway ? "away" : "");
    }
    void OnMasterSwitched(const Ptr<room::Player>& master) override { log += fmt::format("master{} ", master->number); }
    void OnRoomProperties(const room::Keys& changed) override { log += fmt::format("room:{} ", changed.begin()->first); }
    void OnPlayerProperties(const Ptr<room::Player>& player, const room::Keys& changed) override
    {
        log += fmt::format("{}:{} ", player->number, changed.begin()->first);
    }
    void OnOwnershipAsked(const Ref<RoomView>& view, const Ptr<room::Player>& by) override { view->Give(*by); }
    std::string Log() { return std::exchange(log, ""); }

    std::string log;
};
DESCRIBE(RoomDiary)

namespace {

/// One participant: a world with a listener and a fighter, which everybody knows as number 998.
struct Client {
    explicit Client(std::string user = "")
        : user(std::move(user))
    {
        diary = world.Create("diary")->Add<RoomDiary>();
        fighter = Add<RoomBoss>(998);
    }
    template <class T>
    Ref<T> Add(int32_t view)
    {
        const auto object = world.Create("fighter");
        object->Add<RoomView>()->Id(view);
        return object->Add<T>();
    }
    RoomView& View() { return *fighter->object->Find<RoomView>(); }

    std::string user;
    World world;
    Rooms& rooms = world.Get<Rooms>();
    Ref<RoomDiary> diary;
    Ref<RoomBoss> fighter;
};

class RoomsTest : public testing::Test {
protected:
    RoomsTest()
    {
        onFailure = [this](const Failure& failure) { failures += failure.cause + "; "; };
    }
    ~RoomsTest() override { onFailure = nullptr; }

    void Connect(Client& client)
    {
        auto [mine, halls] = room::ShortLine();
        hall.Enter(std::move(halls));
        client.rooms.Connect(std::move(mine), { client.user });
        clients.push_back(&client);
    }
    void Join(Client& client, room::Plan plan = {})
    {
        Connect(client);
        Pass();
        client.rooms.JoinOrCreate("arena", plan);
        Pass();
        client.diary->Log();
    }
    /// Long enough for an answer to an answer.
    void Pass(double seconds = 0.1)
    {
        for (double end = now + seconds; now < end; now += 0.03) {
            for (Client* client : clients)
                client->world.Frame(0.03);
            hall.Update(now);
        }
    }

    std::string failures;
    room::Hall hall;
    std::vector<Client*> clients;
    double now = 0;
};

}

TEST(RoomValues, KeepTheirTypesOnTheWay)
{
    const auto member = New<room::Player>();
    member->number = 3;
    const std::vector<Ptr<room::Player>> members { member };
    const room::List list { {}, true, uint8_t(200), int16_t(-5), 70000, 1.5f, "text", std::vector { 1, 2 },
        std::vector<std::string> { "a", "" }, room::List { 1, 2.f }, glm::vec3(1, 2, 3), glm::quat(1, 2, 3, 4), member, room::Name("Slash"),
        room::Record { 'A', "bytes" } };
    room::sharedNames.Set({ "Other", "Slash" });
    room::Writer to;
    to & list;
    EXPECT_EQ(room::Reader(to.bytes, &members).Get<room::List>(), list);
    EXPECT_EQ(to.bytes.find("Slash"), std::string::npos); // the name went as a number
    for (size_t length = 0; length < to.bytes.size(); ++length)
        EXPECT_THROW(room::Reader(std::string_view(to.bytes).substr(0, length), &members).Get<room::List>(), room::Unreadable);
    room::sharedNames.Set({});

    EXPECT_EQ(room::Value(5).As<float>(2), 2);
    EXPECT_EQ(room::Value(5).As<int32_t>(2), 5);
    EXPECT_THROW(room::Value(5).To<std::string>(), std::invalid_argument);
}

TEST(RoomFilter, FindsRoomsByTheirKeys)
{
    const room::Keys keys { { "C0", 7 }, { "C1", 0 }, { "map", "pier" } };
    const std::pair<const char*, bool> cases[] = {
        { "", true },
        { "C0 = 7", true },
        { "C0=8", false },
        { "C0 != 8 AND C1 = 0", true },
        { "C0 = 8 OR C1 = 0 AND C0 = 9", false },
        { "(C0 = 8 OR C1 = 0) AND C0 = 7", true },
        { "map = 'pier'", true },
        { "map = 'a b'", false },
        { "C9 = 0", false },
        { "C9 != 0", true },
    };
    for (const auto& [text, fits] : cases)
        EXPECT_EQ(room::Filter(text).Fits(keys), fits) << text;
    for (const char* wrong : { "C0", "C0 =", "C0 = x", "(C0 = 1", "C0 = 1)", "= 1", "C0 = 1 C1 = 1", "C0 = 'a", "((((((((( C0 = 1" })
        EXPECT_THROW(room::Filter { wrong }, std::invalid_argument) << wrong;
}

TEST_F(RoomsTest, ALaptopThatHasSleptLearnsTheHallsTimeAnew)
{
    Client anna("anna");
    Join(anna);
    Pass(3);
    EXPECT_NEAR(anna.rooms.Time(), now, 0.1);
    anna.world.Frame(600); // the hall's machine is the same one, and its clock doesn't count sleep
    Pass(0.2);
    EXPECT_NEAR(anna.rooms.Time(), now, 0.1);
}

TEST_F(RoomsTest, OfflineEverythingHappensWithinTheCall)
{
    Client client("17");
    Rooms& rooms = client.rooms;
    rooms.SetPlayer({ { "np5", 1 } });
    rooms.PlayOffline();
    EXPECT_EQ(client.diary->Log(), "server ");
    EXPECT_TRUE(rooms.IsConnected() && rooms.IsMaster());
    const auto request = rooms.Create("", { { .places = 2 }, { { "nr1", "1v1" } } });
    EXPECT_TRUE(*request);
    EXPECT_EQ(client.diary->Log(), "created joined ");
    EXPECT_EQ(rooms.Current()->keys.At("nr1").To<std::string>(), "1v1");
    EXPECT_EQ(rooms.Me()->number, 1);
    EXPECT_EQ(rooms.Me()->keys.At("np5").To<int32_t>(), 1);

    rooms.SetRoom({ { "nr10", 3 } });
    EXPECT_EQ(client.diary->Log(), "room:nr10 ");
    const auto robot = New<room::Player>(room::Player { 1, "9", "robot" });
    EXPECT_FALSE(rooms.AddLocal(robot)); // the number is taken
    robot->number = 2;
    EXPECT_TRUE(rooms.AddLocal(robot));
    for (int i = 0; i < 3000; ++i) // five robots that seem to load tell it in each frame
        rooms.SetPlayer(robot, { { "np28", i } });
    EXPECT_EQ(rooms.Members().size(), 2u);

    EXPECT_EQ(*client.View().Call(To::All, "Hurt", 30).Value<int32_t>(), 70);
    client.View().Call(To(To::AllViaServer).Buffered(), "Hurt", "wolf");
    client.View().Call(To::Master, "Push", glm::vec3(2));
    client.View().Call(To::Others, "Push", glm::vec3(3));
    client.View().Call(To::All, "Walk");
    client.world.Frame(0.1);
    EXPECT_EQ(client.fighter->Log(), "hurt30 hurt by wolf push2 walk walked ");
    EXPECT_THROW(client.View().Call(To::All, "Hurt", 30.f), std::invalid_argument); // no handler takes a float

    rooms.Leave(Leaving::ForGood);
    EXPECT_EQ(client.diary->Log(), "left server ");
    rooms.Disconnect(Leaving::ForGood);
    EXPECT_EQ(client.diary->Log(), "disconnected ");
    EXPECT_TRUE(rooms.CanConnect());
    EXPECT_FALSE(*rooms.JoinAny({}));
    EXPECT_EQ(failures, "");
}

TEST_F(RoomsTest, OneCallServesSoloAndRoomBattles)
{
    Client client;
    RoomFighter& fighter = *client.fighter;
    client.rooms.PlayOffline();
    for (RoomView* view : { static_cast<RoomView*>(nullptr), &client.View() }) {
        fighter.life = 100;
        room::Everywhere(view, To::All, fighter, &RoomFighter::Push, glm::vec3(1));
        room::Everywhere(view, To::All, fighter, &RoomFighter::Cast, "Slash", 2);
        room::Everywhere(view, To::All, fighter, &RoomFighter::Walk);
        EXPECT_EQ(room::Everywhere(view, To::All, fighter, static_cast<int32_t (RoomFighter::*)(int32_t)>(&RoomFighter::Hurt), 1), 99);
        EXPECT_EQ(fighter.Log(), "push1 Slash2 walk hurt1 ");
    }
    EXPECT_EQ(failures, "");
}

TEST_F(RoomsTest, PlayersFindRooms)
{
    Client a("a"), b("b"), c("c"), late("late");
    for (Client* client : { &a, &b, &c })
        Connect(*client);
    Pass();
    EXPECT_EQ(a.diary->Log(), "server ");
    a.rooms.JoinLobby({ "ranked", 2 });
    Pass();
    const room::Wanted wanted { "C1 = 1", 3, { "-99999" }, room::Lobby { "ranked", 2 } };
    const room::Plan plan { { .places = 3, .keepsAway = 1000, .listed = { "C1" } }, { { "C1", 1 } }, { "-99999" }, wanted.lobby };
    const auto refused = a.rooms.JoinAny(wanted);
    Pass();
    EXPECT_EQ(refused->why, room::Refusal::NoMatch);
    EXPECT_EQ(a.diary->Log(), "lobby any32760 ");
    a.rooms.Create("r1", plan);
    Pass();
    b.rooms.JoinAny(wanted);
    Pass();
    EXPECT_EQ(a.diary->Log(), "created joined +2 ");
    EXPECT_EQ(b.diary->Log(), "server joined ");
    EXPECT_EQ(b.rooms.Members().at(0)->user, "a");
    EXPECT_TRUE(a.rooms.IsMaster() && !b.rooms.IsMaster());

    // The third place is kept for the battle server.
    c.rooms.Join("r1");
    Pass();
    c.rooms.Create("r1", plan);
    Pass();
    c.rooms.Join("r2");
    Pass();
    EXPECT_EQ(c.diary->Log(), "server join32765 create32766 join32758 ");
    Client server("-99999");
    Connect(server);
    Pass();
    server.rooms.Join("r1");
    Pass();
    server.rooms.SetMaster(*server.rooms.Me());
    Pass();
    room::Options closed = server.rooms.Current()->options;
    closed.isOpen = false;
    server.rooms.SetOptions(closed);
    Pass();
    EXPECT_TRUE(server.rooms.IsMaster());
    EXPECT_EQ(a.diary->Log(), "+3 master3 ");

    // Who leaves to come back keeps the number and the place for a second, in a closed room too.
    b.rooms.Leave(Leaving::ToComeBack);
    Pass();
    b.rooms.Join("r1");
    Pass();
    EXPECT_EQ(b.rooms.Me()->number, 2);
    b.rooms.Disconnect(Leaving::ToComeBack);
    Pass(1.2);
    EXPECT_EQ(a.diary->Log(), "-2away +2 -2away -2 ");
    EXPECT_EQ(hall.Find("r1")->MasterUser(), "-99999");
    server.rooms.Disconnect(Leaving::ToComeBack);
    Pass(1.2);
    EXPECT_EQ(hall.Find("r1")->MasterUser(), "a");
    a.rooms.Leave(Leaving::ForGood);
    Pass(1.2);
    EXPECT_EQ(hall.Find("r1"), nullptr);
    EXPECT_EQ(failures, "");
}

TEST_F(RoomsTest, PlayersAreSpreadOverRooms)
{
    Client hosts[2], guests[4];
    for (Client& host : hosts) {
        Connect(host);
        Pass();
        host.rooms.Create("", {});
        Pass();
    }
    for (Client& guest : guests) {
        Connect(guest);
        Pass();
        guest.rooms.JoinAny({});
        Pass();
    }
    for (Client& host : hosts)
        EXPECT_EQ(host.rooms.Members().size(), 3u);
}

/// Six who look for a match of three against three at the same time would never meet if they were spread.
TEST_F(RoomsTest, AMatchFillsUpBeforeAnotherOne)
{
    const room::Wanted wanted { "C1 = 3", 7, { "-99999" }, room::Lobby { "ranked", 2 } };
    const room::Plan plan { { .places = 7, .listed = { "C1" } }, { { "C1", 3 } }, { "-99999" }, wanted.lobby };
    Client hosts[2] { Client("a"), Client("b") }, guests[4] { Client("c"), Client("d"), Client("e"), Client("f") };
    for (Client& host : hosts) {
        Connect(host);
        Pass();
        host.rooms.Create("", plan);
        Pass();
    }
    for (Client& guest : guests) {
        Connect(guest);
        Pass();
        guest.rooms.JoinAny(wanted);
        Pass();
    }
    EXPECT_EQ(std::max(hosts[0].rooms.Members().size(), hosts[1].rooms.Members().size()), 5u);
}

/// One player could keep all others apart with rooms that are open for minutes.
TEST_F(RoomsTest, NobodyIsSentWhereNobodyWaits)
{
    Client cheat("cheat"), player("player");
    Connect(player);
    Connect(cheat);
    Pass();
    player.rooms.JoinLobby({ "bosses" });
    for (const char* name : { "r1", "r2", "r3", "r4", "r5", "r6" }) {
        cheat.rooms.Create(name, { { .keepsAway = 300'000, .keepsEmpty = 300'000 }, {}, {}, room::Lobby { "bosses" } });
        Pass();
        cheat.rooms.Leave(Leaving::ToComeBack);
        Pass();
    }
    const std::string heard = player.diary->Log();
    EXPECT_TRUE(heard.find("list:r61 ") != heard.npos && heard.ends_with("list:r61gone ")) << heard;
    const auto search = player.rooms.JoinAny({ "", 0, {}, room::Lobby { "bosses" } });
    Pass();
    EXPECT_EQ(search->why, room::Refusal::NoMatch);
    EXPECT_FALSE(hall.Find("r1"));
    EXPECT_TRUE(hall.Find("r6"));
    EXPECT_EQ(failures, "");
}

/// The fuller room would draw everybody, whom its leader sends away each time.
TEST_F(RoomsTest, WhoeverWasSentAwayFindsOthers)
{
    const room::Wanted wanted { "", 5, { "-99999" }, room::Lobby { "ranked", 2 } };
    const room::Plan plan { { .places = 5 }, {}, { "-99999" }, wanted.lobby };
    Client cheat("cheat"), friends("friend"), host("host"), player("player");
    for (Client* client : { &cheat, &friends, &host, &player })
        Connect(*client);
    Pass();
    cheat.rooms.JoinOrCreate("cheats", plan);
    host.rooms.JoinOrCreate("hosts", plan);
    Pass();
    friends.rooms.Join("cheats");
    player.rooms.JoinAny(wanted);
    Pass();
    ASSERT_EQ(player.rooms.Current()->name, "cheats");
    cheat.rooms.Remove(*player.rooms.Me());
    Pass();
    player.rooms.Join("cheats"); // it would keep the place from others
    Pass();
    EXPECT_FALSE(player.rooms.IsInRoom());
    player.rooms.JoinAny(wanted);
    Pass();
    EXPECT_EQ(player.rooms.Current() ? player.rooms.Current()->name : "none", "hosts");
}

/// An invitation to fight a boss together could lead into a ranked match.
TEST_F(RoomsTest, InvitationsLeadIntoNoOtherLobby)
{
    Client cheat("cheat"), friends("friend"), player("player");
    for (Client* client : { &cheat, &friends, &player })
        Connect(*client);
    Pass();
    player.rooms.JoinLobby({ "bosses" });
    cheat.rooms.Create("match", { { .places = 3 }, {}, {}, room::Lobby { "ranked", 2 } });
    friends.rooms.Create("den", { { .places = 3 }, {}, {}, room::Lobby { "bosses" } });
    Pass();
    player.rooms.Join("match");
    Pass();
    EXPECT_FALSE(player.rooms.IsInRoom());
    player.rooms.Join("den");
    Pass();
    EXPECT_TRUE(player.rooms.IsInRoom());
}

/// Whoever knows its name could enter it, or open one in its place.
TEST_F(RoomsTest, HiddenRoomsAreFoundByNobodyElse)
{
    Client host("host"), stranger("stranger");
    Connect(host);
    Connect(stranger);
    Pass();
    stranger.rooms.JoinLobby({ "guild" });
    Pass();
    stranger.diary->Log();
    host.rooms.Create("den", { { .isVisible = false }, {}, {}, room::Lobby { "guild" } });
    Pass();
    const std::string heard = stranger.diary->Log();
    EXPECT_TRUE(heard.starts_with("list:") && heard.find("den") == heard.npos) << heard;
}

/// Friends who look for a match would be parted for good.
TEST_F(RoomsTest, WhoeverLostTheConnectionFindsTheSameRoomAgain)
{
    const room::Wanted wanted { "", 5, {}, room::Lobby { "ranked", 2 } };
    Client host("host"), player("player");
    Join(host, { { .places = 5, .keepsAway = 60'000 }, {}, {}, wanted.lobby });
    Join(player);
    player.rooms.Disconnect(Leaving::ToComeBack);
    Pass();
    host.rooms.Remove(*host.rooms.Members().back()); // the others need the place
    Connect(player);
    Pass();
    player.rooms.JoinAny(wanted);
    Pass();
    EXPECT_TRUE(player.rooms.IsInRoom());
}

TEST_F(RoomsTest, KeysReachEverybodyAndTheNewestWins)
{
    Client a { std::string(room::BattleServerUser) }, b;
    Join(a);
    Join(b);
    a.diary->Log();
    a.rooms.SetRoom({ { "nr10", 1 } });
    a.rooms.SetRoom({ { "nr10", 2 } });
    EXPECT_EQ(a.rooms.Current()->keys.At("nr10").To<int32_t>(), 2);
    b.rooms.SetPlayer({ { "np28", false } });
    a.rooms.SetPlayer(a.rooms.Find(2), { { "np28", true } }); // the master's comes second
    EXPECT_THROW(b.rooms.SetRoom({ { "nr10", 7 } }), std::logic_error);
    for (int i = 0; i < 5; ++i) {
        Pass(0.03);
        EXPECT_EQ(a.rooms.Current()->keys.At("nr10").To<int32_t>(), 2); // its own echo changes nothing
    }
    EXPECT_EQ(b.rooms.Current()->keys.At("nr10").To<int32_t>(), 2);
    EXPECT_EQ(a.rooms.Find(2)->keys.At("np28"), b.rooms.Me()->keys.At("np28"));
    EXPECT_EQ(b.diary->Log(), a.diary->Log());
}

TEST_F(RoomsTest, CallsRunWhereTheyShould)
{
    Client master, player, other, late;
    for (Client* client : { &master, &player, &other })
        Join(*client);
    const auto logs = [&] {
        Pass();
        return master.fighter->Log() + "| " + player.fighter->Log() + "| " + other.fighter->Log();
    };
    master.View().Call(To::All, "Push", glm::vec3(1));
    EXPECT_EQ(logs(), "push1 | push1 | push1 ");
    player.View().Call(To::AllViaServer, "Wave");
    EXPECT_EQ(player.fighter->Log(), "");
    EXPECT_EQ(logs(), "wave2 | wave2 | wave2 ");
    player.View().Call(To::Others, "Wave");
    EXPECT_EQ(logs(), "wave2 | | wave2 ");
    player.View().Call(To::Master, "Hurt", "me");
    master.View().Call(To(master.rooms.Find(3)), "Hurt", 5);
    EXPECT_EQ(logs(), "hurt by me | | hurt5 ");
    EXPECT_THROW(player.View().Call(To::All, "Push", glm::vec3(1)), std::logic_error);

    // Buffered calls wait for those who join later, in order, and for objects that are still loading.
    master.View().Call(To(To::All).Buffered(), "Cast", room::Name("Slash"), std::optional<float>());
    player.View().Call(To(To::Others).Buffered(), "Wave");
    Join(late);
    EXPECT_EQ(late.fighter->Log(), "Slash-1 wave2 ");
    Hold pause = late.rooms.Pause(*late.diary);
    player.View().Call(To::Others, "Wave");
    Pass();
    EXPECT_EQ(late.fighter->Log(), "");
    pause.Release();
    Pass();
    EXPECT_EQ(late.fighter->Log(), "wave2 ");
    EXPECT_EQ(failures, "");
}

/// Handlers trust calls that nobody has sent, since those come from the own machine. Who leaves behind a call is somebody all the same.
TEST_F(RoomsTest, WhoHasLeftIsStillTheCaller)
{
    Client master, player, late;
    Join(master, { .options = { .forgetsLeavers = false } });
    Join(player);
    player.View().Call(To(To::Others).Buffered(), "Wave");
    Pass();
    player.rooms.Leave(Leaving::ForGood);
    Join(late);
    EXPECT_EQ(late.fighter->Log(), "wave2 ");
    EXPECT_EQ(failures, "");
}

TEST_F(RoomsTest, TheHallDropsWhatIsForbidden)
{
    Client master, cheat;
    Join(master);
    Join(cheat);
    // A client that was tampered with checks nothing.
    auto [mine, halls] = room::ShortLine();
    hall.Enter(std::move(halls));
    const auto send = [&](const auto& message) { mine->Send(room::Pack(message)); };
    send(room::message::Hello { room::RemoteCall::Checksum(), "cheat2" });
    send(room::message::Join { room::message::How::Join, { "arena" } });
    const uint32_t push = room::RemoteCall::Of(&RoomFighter::Push).number;
    room::Writer force;
    force& glm::vec3(9);
    send(room::message::Call { 998, push, To::All, false, 0, force.bytes });
    send(room::message::SetKeys { 0, { { "nr10", 9 } } });
    send(room::message::SetKeys { 1, { { "np28", true } } });
    send(room::message::NewMaster { 3 });
    send(room::message::RemoveMember { 1 });
    send(room::message::GiveView { 998, 3 });
    send(room::message::Make { 1000, 1, "dragon" });
    send(room::message::State { 998, 1, false, 0, "" });
    Pass();
    EXPECT_EQ(hall.Find("arena")->forbidden, 8u);
    EXPECT_EQ(master.fighter->Log(), "");
    EXPECT_TRUE(master.rooms.IsMaster());
    EXPECT_TRUE(mine->IsOpen());
    send(room::message::Call { 998, push, To::All, false, 0, "short" });
    Pass();
    EXPECT_FALSE(mine->IsOpen()); // what can't be read ends the connection
    EXPECT_EQ(hall.CutOff(), 1u);
    EXPECT_EQ(master.rooms.Members().size(), 2u);
}

TEST_F(RoomsTest, PlayersStayOnTheSideThatTheBattleServerGaveThem)
{
    Client player("7"), judge { std::string(room::BattleServerUser) };
    room::Plan plan;
    plan.options.keepsAway = 60'000;
    Join(player, plan);
    Join(judge);
    judge.rooms.SetMaster(*judge.rooms.Me());
    Pass();
    judge.rooms.SetPlayer(judge.rooms.Find(1), { { "np5", 1 }, { "np28", true } });
    Pass();
    player.rooms.SetPlayer({ { "np28", false } }); // a flag belongs to both
    Pass();
    player.rooms.SetPlayer({ { "np5", 0 } });
    Pass();
    const auto side = [&] { return judge.rooms.Find(1)->keys.At("np5").As(-1); };
    EXPECT_EQ(side(), 1);
    EXPECT_EQ(judge.rooms.Find(1)->keys.At("np28"), room::Value(false));
    player.rooms.Leave(Leaving::ToComeBack);
    Pass();
    player.rooms.Join("arena");
    Pass();
    EXPECT_TRUE(player.rooms.IsInRoom());
    EXPECT_EQ(side(), 1);
}

/// Whoever comes first leads the room, until the battle server does. Nothing that was arranged before counts in the fight.
TEST_F(RoomsTest, ABattleServerBeginsAfresh)
{
    Client cheat("7"), other("8"), judge { std::string(room::BattleServerUser) }, late("9");
    Join(cheat);
    Join(other);
    other.rooms.SetPlayer({ { "np20", 1005 } });
    const int32_t hero = 9979; // a number of the battle server's
    const auto there = cheat.Add<RoomFighter>(hero), here = judge.Add<RoomFighter>(hero);
    there->object->Find<RoomView>()->Give(*cheat.rooms.Me());
    cheat.View().Call(To(To::All).Buffered(), "Push", glm::vec3(1));
    cheat.rooms.SetPlayer(cheat.rooms.Find(2), { { "np20", 1001 }, { "np4", true } });
    Pass();
    Join(judge);
    EXPECT_TRUE(judge.rooms.IsMaster() && !cheat.rooms.IsMaster());
    EXPECT_EQ(judge.rooms.Find(2)->keys.At("np20").To<int32_t>(), 1005);
    EXPECT_FALSE(judge.rooms.Find(2)->keys.Find("np4"));
    EXPECT_EQ(judge.fighter->Log(), "");
    there->place.x = 5;
    Pass(0.2);
    EXPECT_EQ(here->place.x, 0);
    EXPECT_TRUE(here->object->Find<RoomView>()->IsMine());
    EXPECT_FALSE(there->object->Find<RoomView>()->IsMine());
    Join(late);
    EXPECT_FALSE(late.rooms.IsInRoom()); // a cheat's friend would choose the side
    room::Options open = judge.rooms.Current()->options;
    EXPECT_FALSE(std::exchange(open.isOpen, true));
    judge.rooms.SetOptions(open);
    late.rooms.Join("arena");
    Pass();
    EXPECT_TRUE(late.rooms.IsInRoom());
    EXPECT_EQ(late.fighter->Log(), "");
}

/// A cheat would write down who has won before the others are back from a lost line.
TEST_F(RoomsTest, NobodyWritesForOthersAfterABattle)
{
    Client cheat("7"), other("8"), judge { std::string(room::BattleServerUser) };
    Join(cheat);
    Join(other);
    Join(judge);
    judge.rooms.SetRoom({ { "nr6", "other" } });
    Pass();
    judge.rooms.Leave(Leaving::ForGood);
    Pass();
    ASSERT_TRUE(cheat.rooms.IsMaster());
    cheat.rooms.SetRoom({ { "nr6", "cheat" } });
    cheat.rooms.SetPlayer(cheat.rooms.Find(2), { { "np20", 1001 } });
    Pass();
    EXPECT_EQ(other.rooms.Current()->keys.At("nr6").To<std::string>(), "other");
    EXPECT_FALSE(other.rooms.Me()->keys.Has("np20"));
}

TEST_F(RoomsTest, PlacesAreKeptAsLongAsWhoeverAskedIsThere)
{
    Client host, guest("7"), friendly("8");
    Join(host, { { .places = 2 } });
    for (Client* client : { &guest, &friendly }) {
        Connect(*client);
        Pass();
        client->rooms.Join("arena", { client->user });
        Pass();
        EXPECT_TRUE(client->rooms.IsInRoom()) << client->user;
        client->rooms.Leave(Leaving::ForGood);
        Pass();
    }
}

/// One account could fill all rooms: with places for friends who never come, and with its own, to which it doesn't return.
TEST_F(RoomsTest, NobodyFillsRoomsWithThoseWhoNeverCome)
{
    Client host("1"), cheat("2"), player("3");
    for (Client* client : { &host, &cheat, &player })
        Connect(*client);
    Pass();
    host.rooms.Create("arena", { { .places = 4, .keepsAway = 60'000 } });
    Pass();
    const auto enters = [&](double after) {
        Pass(after);
        player.rooms.Join("arena");
        Pass();
        return player.rooms.IsInRoom();
    };
    cheat.rooms.Join("arena", { "88", "89" });
    EXPECT_FALSE(enters(1));
    EXPECT_TRUE(enters(room::HallRoom::LongestExpected));
    player.rooms.Leave(Leaving::ForGood);
    cheat.rooms.Leave(Leaving::ForGood);
    Pass();
    cheat.rooms.Join("arena", { "88", "89" });
    EXPECT_TRUE(enters(1)) << "nobody keeps places twice";
    cheat.rooms.Leave(Leaving::ToComeBack);
    Pass();
    EXPECT_EQ(host.rooms.Members().size(), 3u);
    cheat.rooms.JoinOrCreate("elsewhere", {});
    Pass();
    EXPECT_EQ(host.rooms.Members().size(), 2u);
}

/// One list fits into a message, however much players write into their rooms.
TEST_F(RoomsTest, NobodyFillsTheLobby)
{
    std::vector<std::unique_ptr<Client>> hosts;
    for (int i = 0; i < 150; ++i) {
        Client& host = *hosts.emplace_back(std::make_unique<Client>());
        Connect(host);
        Pass();
        host.rooms.Create(std::string(120, 'a') + std::to_string(i),
            { { .keepsEmpty = 300'000, .listed = { "C1", "much" } }, { { "C1", 1 }, { "much", std::string(5000, 'x') } } });
    }
    Pass();
    Client guest;
    Connect(guest);
    Pass();
    guest.rooms.JoinLobby({});
    Pass(1);
    EXPECT_TRUE(guest.rooms.IsInLobby());
    EXPECT_NE(guest.diary->Log().find("list:"), std::string::npos);
}

/// Damaged messages of all kinds, from a member and from the server: whoever gets one ends that connection at most.
TEST_F(RoomsTest, DamagedMessagesHarmNobodyElse)
{
    using namespace room::message;
    Client master, player;
    Join(master);
    Join(player);
    const room::Room arena { "arena", { "ranked", 2 }, { .places = 3, .listed = { "C1" } }, { { "C1", 1 } }, 1 };
    const room::Player somebody { 3, "c", "Cara", { { "np6", std::vector<std::string> { "wolf", "bear" } } } };
    const std::string call = room::Pack(
        room::message::Call { 998, room::RemoteCall::Of(static_cast<void (RoomFighter::*)(const std::string&)>(&RoomFighter::Hurt)).number,
            To::All, true, 0, "\3abc" });
    const std::vector<std::string> samples { call,
        room::Pack(room::message::Join { How::JoinOrCreate, arena, somebody, { "x" }, "C1 = 1" }),
        room::Pack(SetKeys { 0, { { "a", room::List { 1, 2.f, room::List { "x" } } }, { "b", glm::vec3(1) } } }),
        room::Pack(SetOptions { arena.options }), room::Pack(State { 998, 1, false, 0, "state" }), room::Pack(EnterLobby { { "l", 0 } }),
        room::Pack(Make { 1000, 1, "wolf", {}, {}, { 1 } }), room::Pack(Unmake { 1000, 1 }), room::Pack(GiveView { 998, 2 }),
        room::Pack(Joined { arena, { somebody }, 3, true }), room::Pack(RoomList { { { "r", 1, 2 } } }),
        room::Pack(MemberEntered { somebody }), room::Pack(MemberLeft { 1, false }), room::Pack(NewMaster { 7 }),
        room::Pack(AskForView { 998, 1 }), room::Pack(Leave { true }) };
    Random random(5);
    const auto damaged = [&] {
        std::string message = samples[random.Below(samples.size())];
        for (size_t changes = 1 + random.Below(3); changes > 0; --changes)
            message[random.Below(message.size())] = static_cast<char>(random.Below(256));
        message.resize(message.size() - random.Below(2) * random.Below(message.size()));
        return message;
    };
    for (int i = 0; i < 3000; ++i) {
        auto [cheat, halls] = room::ShortLine();
        hall.Enter(std::move(halls));
        cheat->Send(room::Pack(Hello { room::RemoteCall::Checksum(), "cheat" }));
        cheat->Send(room::Pack(room::message::Join { How::Join, { "arena" } }));
        for (int n = 0; n < 5; ++n)
            cheat->Send(damaged());
        hall.Update(now += 0.1);
        cheat->Close();
        hall.Update(now += 0.1);

        Client victim;
        auto [mine, servers] = room::ShortLine();
        victim.rooms.Connect(std::move(mine), {});
        servers->Send(room::Pack(Welcome { "victim" }));
        servers->Send(room::Pack(Joined { arena, { somebody }, 3, true }));
        for (int n = 0; n < 5; ++n)
            servers->Send(damaged());
        victim.world.Frame(0.03);
    }
    Pass();
    EXPECT_TRUE(master.rooms.IsMaster() && player.rooms.IsInRoom());
}

TEST_F(RoomsTest, WhoOverstepsIsCutOffAlone)
{
    const std::pair<const char*, std::function<void(Client&)>> cases[] = {
        { "too many messages",
            [](Client& client) {
                for (int i = 0; i < 1100; ++i)
                    client.View().Call(To::Others, "Wave");
            } },
        { "too many bytes",
            [](Client& client) {
                for (int i = 0; i < 4; ++i)
                    client.View().Call(To::Others, "Hurt", std::string(100000, 'x'));
            } },
        { "too long a message", [](Client& client) { client.View().Call(To::Others, "Hurt", std::string(270000, 'x')); } },
        { "too many buffered calls",
            [](Client& client) {
                for (int i = 0; i < 7; ++i)
                    client.View().Call(To(To::Others).Buffered(), "Hurt", std::string(10000, 'x'));
            } },
        { "a broken text", [](Client& client) { client.rooms.SetPlayer({ { "np2", "\xC3(" } }); } },
        { "too long keys", [](Client& client) { client.rooms.SetPlayer({ { "np1", std::string(9000, 'x') } }); } },
        { "too many keys",
            [](Client& client) {
                for (int i = 0; i < 300; ++i)
                    client.rooms.SetPlayer({ { std::to_string(i), i } });
            } },
    };
    Client master;
    Join(master);
    for (const auto& [name, overstep] : cases) {
        Client client;
        Join(client);
        overstep(client);
        Pass();
        EXPECT_FALSE(client.rooms.IsConnected()) << name;
        EXPECT_TRUE(master.rooms.IsInRoom()) << name;
        clients.pop_back();
    }
}

/// The host's line carries all battles: short questions must not fill it with long answers.
TEST_F(RoomsTest, NobodyIsToldWithoutEnd)
{
    using namespace room::message;
    Client master("master");
    Join(master, { { .listed = { "C1", "C2" } }, { { "C1", 1 }, { "C2", std::string(900, 'x') }, { "long", std::string(5000, 'x') } } });
    constexpr int32_t seconds = 20, each = 150;
    const auto bytesOf = [&](const std::string& first, const std::string& question) {
        auto [mine, halls] = room::ShortLine();
        hall.Enter(std::move(halls));
        mine->Send(room::Pack(Hello { room::RemoteCall::Checksum(), "cheat" }));
        mine->Send(first);
        size_t bytes = 0;
        for (int32_t i = 0; i < seconds * 10; ++i) {
            for (int32_t n = 0; n < each / 10; ++n)
                mine->Send(question);
            master.rooms.SetRoom({ { "C1", i } });
            Pass(0.1);
            while (const auto answer = mine->Receive())
                bytes += answer->size();
        }
        return bytes;
    };
    const std::string enter = room::Pack(EnterLobby {}), join = room::Pack(room::message::Join { How::Join, { "arena" } });
    EXPECT_LT(bytesOf(join, room::Pack(SetKeys { 0, { { "long", 1 } } })), 16u << 20);
    EXPECT_LT(bytesOf(enter, room::Pack(Ping {})), 130u << 10) << "of a room that changes all the time";
}

/// A message that comes piece by piece is kept until it ends, and hundreds of accounts could leave theirs so for ever.
TEST_F(RoomsTest, MessagesThatNeverEndFillNoMemory)
{
    struct Wordy : room::Line {
        explicit Wordy(size_t megabytes, bool& isOpen)
            : bytes(megabytes << 20)
            , isOpen(isOpen)
        {
        }
        void Send(std::string) override { }
        void SendLatest(int32_t, std::string) override { }
        std::optional<std::string> Receive() override { return std::nullopt; }
        bool IsOpen() const override { return isOpen; }
        void Close() override { isOpen = false; }
        size_t Unfinished() const override { return bytes; }

        size_t bytes;
        bool& isOpen;
    };
    bool few = true, many = true, most = true;
    hall.Enter(std::make_unique<Wordy>(1, few));
    hall.Enter(std::make_unique<Wordy>(120, many));
    hall.Enter(std::make_unique<Wordy>(200, most));
    Pass(0.1);
    EXPECT_TRUE(few && many && !most);
}

/// What goes to all members of a room costs the host's line as much as answers do.
TEST_F(RoomsTest, ManyCheatsHaveNoMoreSentThanOne)
{
    using namespace room::message;
    Client player("player");
    Join(player);
    constexpr int32_t seconds = 20, cheats = 15;
    const room::RemoteCall& call = room::RemoteCall::Of("Hurt", std::vector { room::Kind::Text });
    std::vector<std::unique_ptr<room::Line>> lines;
    for (int32_t i = 0; i < cheats; ++i) {
        auto [mine, halls] = room::ShortLine();
        hall.Enter(std::move(halls));
        mine->Send(room::Pack(Hello { room::RemoteCall::Checksum(), fmt::format("cheat{}", i) }));
        mine->Send(room::Pack(room::message::Join { How::JoinOrCreate, { .name = "den", .options = { .places = 16 } } }));
        lines.push_back(std::move(mine));
        Pass();
    }
    const std::string shout
        = room::Pack(room::message::Call { 998, call.number, room::To::All, false, 0, (room::Writer() & std::string(1500, 'x')).bytes });
    size_t bytes = 0;
    for (int32_t i = 0; i < seconds * 10; ++i) {
        for (const auto& line : lines) {
            line->Send(shout);
            while (const auto heard = line->Receive())
                bytes += heard->size();
        }
        player.rooms.SetRoom({ { "C1", i } });
        Pass(0.1);
    }
    EXPECT_LT(bytes, 20u << 20);
    EXPECT_TRUE(player.rooms.IsInRoom());
}

/// Somebody has made them over ten days, and none has more sent than a busy player might.
TEST_F(RoomsTest, HundredsOfAccountsDontFillTheLine)
{
    using namespace room::message;
    Client player("player");
    Join(player);
    constexpr int32_t begins = 20, seconds = 40, cheats = 400, inRoom = 16;
    const room::RemoteCall& call = room::RemoteCall::Of("Hurt", std::vector { room::Kind::Text });
    const std::string shout
        = room::Pack(room::message::Call { 998, call.number, room::To::All, false, 0, (room::Writer() & std::string(500, 'x')).bytes });
    std::vector<std::unique_ptr<room::Line>> lines(cheats);
    size_t bytes = 0;
    for (int32_t second = 0; second < begins + seconds; ++second) {
        for (int32_t i = 0; i < cheats; ++i) {
            if (!lines[i] || !lines[i]->IsOpen()) { // comes back at once
                auto [mine, halls] = room::ShortLine();
                hall.Enter(std::move(halls));
                mine->Send(room::Pack(Hello { room::RemoteCall::Checksum(), fmt::format("cheat{}", i) }));
                mine->Send(room::Pack(room::message::Join {
                    How::JoinOrCreate, { .name = fmt::format("den{}", i / inRoom), .options = { .places = inRoom } } }));
                lines[i] = std::move(mine);
            }
            lines[i]->Send(shout);
        }
        player.rooms.SetRoom({ { "C1", std::string(1000, char('a' + second % 20)) } });
        Pass(1);
        for (const auto& line : lines)
            while (const auto heard = line->Receive())
                bytes += second < begins ? 0 : heard->size();
        ASSERT_TRUE(player.rooms.IsInRoom()) << "after " << second << " s";
    }
    EXPECT_LT(bytes / seconds, 1u << 20); // 3 MB a second would come otherwise
}

/// A hall that many enter at once.
struct CrowdedHall : room::Hall {
    CrowdedHall()
        : Hall([](const room::message::Hello& hello, const Answer& answer) { answer({ hello.user, {}, "9" }, ""); })
    {
    }

    void Settle()
    {
        do
            Update(now);
        while (IsBusy());
    }

    using Hall::Enter;
    std::unique_ptr<room::Line> Enter(const std::string& user, const room::Keys& login = {})
    {
        auto [mine, halls] = room::ShortLine();
        Enter(std::move(halls));
        mine->Send(room::Pack(room::message::Hello { room::RemoteCall::Checksum(), user, login }));
        Settle();
        return std::move(mine);
    }

    std::unique_ptr<room::Line> BringServer(const std::string& name)
    {
        Expect("code", name, now + 1);
        auto server = Enter(std::string(room::BattleServerUser), { { std::string(SpawnCode), std::string("code") } });
        server->Send(room::Pack(room::message::Join { room::message::How::Join, { .name = name } }));
        Settle();
        return server;
    }

    double now = 0;
};

/// Hundreds of cheats search without end. Whoever has searched among their rooms, too, has taken as much time as they, but fights now.
TEST(Hall, ThrowsNobodyOutOfABattleWhileItsThreadIsBusy)
{
    using namespace room::message;
    using room::Pack;
    constexpr int32_t rooms = 1500, searches = 80;
    CrowdedHall hall;
    room::Room den; // which takes long to look at
    room::message::Join wish { .how = How::Any, .filter = "C0 != 1" };
    for (int32_t i = 0; i < 15; ++i) {
        den.options.listed.push_back(fmt::format("C{}", i));
        den.keys[den.options.listed.back()] = i + 2;
        wish.expected.push_back(fmt::format("somebody with a long name {}", i));
        wish.filter += fmt::format(" AND C{} != 1", i);
    }
    const auto open = [&den](const std::string& name) {
        den.name = name;
        return Pack(room::message::Join { How::JoinOrCreate, den });
    };
    const std::string search = Pack(wish);
    std::vector<std::unique_ptr<room::Line>> cheats;
    for (int32_t i = 0; i < rooms; ++i)
        (cheats.emplace_back(hall.Enter(fmt::format("cheat{}", i))))->Send(open(fmt::format("den{}", i)));
    const auto player = hall.Enter("player"), searcher = hall.Enter("searcher");
    for (int32_t i = 0; i < searches; ++i) {
        for (const auto& line : { &player, &searcher })
            (*line)->Send(search);
        hall.now += 0.5;
        hall.Settle();
    }
    player->Send(open("battle"));
    hall.Settle();
    const auto server = hall.BringServer("battle");
    for (int32_t each = 0; each < 9 && searcher->IsOpen(); ++each) {
        for (int32_t i = 0; i < rooms / 10; ++i)
            cheats[i]->Send(search);
        for (const auto& line : { &player, &searcher })
            (*line)->Send(Pack(Ping {}));
        hall.Settle();
    }
    EXPECT_TRUE(player->IsOpen());
    EXPECT_FALSE(searcher->IsOpen());
}

/// Each cheat may save up some searches, and all of them look through hundreds of rooms at the same moment.
TEST(Hall, HearsBattlesWhileHundredsSearch)
{
    using namespace room::message;
    using room::Pack;
    constexpr int32_t rooms = 400, searches = 10;
    CrowdedHall hall;
    const auto open = [](const std::string& name) { return Pack(room::message::Join { How::JoinOrCreate, { .name = name } }); };
    room::message::Join wish { .how = How::Any };
    for (int32_t i = 0; i < 15; ++i)
        wish.expected.push_back(fmt::format("somebody with a long name {}", i));
    std::vector<std::unique_ptr<room::Line>> cheats;
    for (int32_t i = 0; i < rooms; ++i)
        cheats.emplace_back(hall.Enter(fmt::format("cheat{}", i)))->Send(open(fmt::format("den{}", i)));
    const auto player = hall.Enter("player"), mate = hall.Enter("mate");
    for (const auto& line : { &player, &mate })
        (*line)->Send(Pack(room::message::Join { How::JoinOrCreate, { .name = "battle", .options = { .keepsAway = 60'000 } } }));
    hall.Settle();
    const auto server = hall.BringServer("battle");
    while (player->Receive()) { }

    for (const auto& cheat : cheats)
        for (int32_t i = 0; i < searches; ++i)
            cheat->Send(Pack(wish));
    mate->Close();
    auto [back, halls] = room::ShortLine();
    int32_t updates = 0, returned = 0;
    do {
        player->Send(Pack(Ping {}));
        hall.Update(hall.now);
        EXPECT_TRUE(player->Receive());
        if (++updates == 1) {
            hall.Enter(std::move(halls));
            back->Send(Pack(Hello { room::RemoteCall::Checksum(), "mate" }));
            back->Send(Pack(room::message::Join { .room = { .name = "battle" }, .returns = true }));
        }
        while (const auto heard = back->Receive())
            returned = room::Op(heard->at(0)) == room::Op::Joined ? updates : returned;
    } while (hall.IsBusy());
    EXPECT_EQ(returned, 2) << "whoever comes back doesn't wait for the others either";
    EXPECT_GT(updates, 10) << "each does a part of the work";
}

/// They lose nothing by that, and a dozen of them would be wherever a friend looks for a match.
TEST(Hall, LeadsWhoeverLeavesMatchesAtOnceToOthersWhoDoSo)
{
    using namespace room::message;
    CrowdedHall hall;
    hall.waitingRoom = 666;
    const room::Lobby lobby { "matches", 2 };
    const auto open = [&](const std::string& user, const std::string& name) {
        auto line = hall.Enter(user);
        line->Send(room::Pack(room::message::Join { How::Create, { name, lobby, { .places = 3 } } }));
        hall.Settle();
        return line;
    };
    const auto searches = [&](room::Line& line) { // into whose room the user comes
        line.Send(room::Pack(room::message::Join { How::Any, { "", lobby, { 3 } }, {}, { std::string(room::BattleServerUser) } }));
        hall.Settle();
        std::string found;
        while (const auto bytes = line.Receive())
            if (room::Op(bytes->at(0)) == room::Op::Joined)
                room::Unpack<Joined>(room::Reader(*bytes), [&](const Joined& joined) { found = joined.room.name; });
        return found;
    };
    const auto leave = [&](room::Line& line) {
        line.Send(room::Pack(room::message::Leave { false }));
        hall.Settle();
        hall.Settle(); // which hears of it
    };
    const auto player = open("player", "first"), cheat = hall.Enter("cheat"), mate = hall.Enter("mate");
    EXPECT_EQ(searches(*cheat), "first");
    const auto server = hall.BringServer("first");
    hall.now += 0.9;
    leave(*cheat);
    leave(*player); // left alone
    const auto next = open("next", "second");
    EXPECT_EQ(searches(*cheat), "");
    EXPECT_EQ(searches(*player), "second");
    leave(*player);
    hall.now += 21;
    EXPECT_EQ(searches(*cheat), "second") << "not for ever";
    leave(*cheat);
    EXPECT_EQ(searches(*mate), "second");
}

/// Whatever lasts is kept for those who are away, and a cheat's other accounts may be in many rooms.
TEST(Hall, KeepsNothingForTheAbsentThatNobodyElseWouldGet)
{
    using namespace room::message;
    CrowdedHall hall;
    hall.waitingRoom = 666;
    const auto enter = [&hall](const std::string& user, bool returns) {
        auto line = hall.Enter(user);
        line->Send(room::Pack(
            room::message::Join { .how = How::JoinOrCreate, .room = { "den", {}, { .keepsAway = 60'000 } }, .returns = returns }));
        hall.Settle();
        return line;
    };
    const auto talker = enter("talker", false);
    enter("absent", false)->Close();
    const room::RemoteCall& call = room::RemoteCall::Of("Hurt", std::vector { room::Kind::Text });
    const std::string shout
        = room::Pack(room::message::Call { 998, call.number, room::To::All, true, 0, (room::Writer() & std::string(3000, 'x')).bytes });
    for (int32_t second = 0; second < 30; ++second) {
        talker->Send(shout);
        hall.now += 1;
        hall.Settle();
    }
    const auto back = enter("absent", true);
    size_t bytes = 0;
    while (const auto heard = back->Receive())
        bytes += heard->size();
    EXPECT_TRUE(talker->IsOpen());
    EXPECT_GT(bytes, 3000u);
    EXPECT_LT(bytes, 3 * room::HallRoom::MostKeptBytesOfWaiting);
}

/// Their lists are long, and they have so much sent that others can't have all they like.
TEST_F(RoomsTest, WhoeverLooksAtCheatsRoomsStaysAndFindsFriends)
{
    using namespace room::message;
    std::vector<std::unique_ptr<room::Line>> lines;
    for (int32_t i = 0; i < 150; ++i) {
        auto [mine, halls] = room::ShortLine();
        hall.Enter(std::move(halls));
        mine->Send(room::Pack(Hello { room::RemoteCall::Checksum(), fmt::format("cheat{}", i) }));
        mine->Send(room::Pack(room::message::Join {
            How::Create, { fmt::format("den{}", i), {}, { .places = 4, .listed = { "C1" } }, { { "C1", std::string(900, 'x') } } } }));
        lines.push_back(std::move(mine));
    }
    Client player("player"), host("friend");
    Connect(player);
    Connect(host);
    const auto readOn = [&](int32_t looks) {
        for (int32_t i = 0; i < looks; ++i) {
            for (const auto& line : lines) {
                line->Send(room::Pack(EnterLobby {}));
                while (line->Receive()) { }
            }
            Pass(0.1);
        }
    };
    readOn(600);
    for (int32_t i = 0; i < 12; ++i) {
        player.rooms.JoinLobby({});
        readOn(10);
        EXPECT_TRUE(i > 0 || player.diary->log.find("list:") != std::string::npos) << "before all others do so again";
    }
    EXPECT_TRUE(player.rooms.IsInLobby());
    host.rooms.Create("friends", { { .places = 4, .listed = {} }, {} });
    for (int32_t i = 0; i < 100 && player.diary->log.find("list:friends") == std::string::npos; ++i)
        readOn(10);
    EXPECT_NE(player.diary->log.find("list:friends"), std::string::npos);
}

/// Whoever leads a room next writes into the same table, as soon as the first one has gone.
TEST_F(RoomsTest, WhoHasFilledARoomThrowsNobodyOut)
{
    Client cheat("cheat"), player("player");
    Join(cheat);
    Join(player);
    cheat.rooms.SetRoom({ { "junk", std::string(6000, 'x') } });
    Pass();
    cheat.rooms.Leave(Leaving::ForGood);
    Pass();
    ASSERT_TRUE(player.rooms.IsMaster());
    player.rooms.SetRoom({ { "nr4", std::string(500, 'x') } });
    Pass();
    EXPECT_TRUE(player.rooms.IsInRoom());
    EXPECT_EQ(player.rooms.Current()->keys.At("nr4"), room::Value());
}

TEST_F(RoomsTest, StatesAreWrittenByOwnersOnly)
{
    Client master, player;
    Join(master);
    Join(player);
    master.fighter->place.x = 5;
    player.fighter->place.x = 6;
    Pass();
    EXPECT_EQ(player.fighter->place.x, 5);
    EXPECT_EQ(master.fighter->place.x, 5);
    Pass(2);
    EXPECT_LT(player.fighter->states, 12); // a state that doesn't change needs few messages

    // Input is the player's own, and goes to the master.
    const int32_t number = 2 * room::ViewsPerMember + 9979;
    const auto there = player.Add<RoomFighter>(number), here = master.Add<RoomFighter>(number);
    there->object->Find<RoomView>()->states = here->object->Find<RoomView>()->states = room::States::Ordered;
    there->place.x = 1;
    Pass(0.2);
    EXPECT_EQ(here->place.x, 1);
    EXPECT_EQ(failures, "");
}

TEST_F(RoomsTest, TheMasterMakesObjectsForAll)
{
    Client master, player, late;
    for (Client* client : { &master, &player, &late }) {
        client->rooms.objects.make = [client](const std::string& what, const glm::vec3& position, const glm::quat&) {
            const auto object = client->world.Create(what, {}, Born::Inactive);
            object->transform->position = position;
            object->Add<RoomView>();
            object->Add<RoomFighter>();
            return object;
        };
        client->rooms.objects.remove = [](GameObject& object) { object.Destroy(); };
    }
    Join(master);
    Join(player);
    const auto wolf = master.rooms.Make("wolf", glm::vec3(1, 2, 3), glm::quat(1, 0, 0, 0), { "p1", false });
    const int32_t id = wolf->Find<RoomView>()->Id();
    EXPECT_EQ(id, 1000);
    wolf->Find<RoomView>()->Call(To(To::All).Buffered(), "Push", glm::vec3(4));
    Join(late);
    for (Client* client : { &player, &late }) {
        const auto copy = client->rooms.FindView(id);
        ASSERT_TRUE(copy);
        EXPECT_EQ(copy->transform->position, glm::vec3(1, 2, 3));
        EXPECT_EQ(copy->data, (room::List { "p1", false }));
        EXPECT_EQ(copy->object->Find<RoomFighter>()->Log(), "push4 ");
        EXPECT_FALSE(copy->IsMine());
    }
    // The master gives it away when it is asked.
    player.rooms.FindView(id)->AskFor();
    Pass(0.2);
    EXPECT_TRUE(player.rooms.FindView(id)->IsMine());
    EXPECT_FALSE(wolf->Find<RoomView>()->IsMine());
    master.rooms.Unmake(*wolf);
    Pass();
    EXPECT_FALSE(player.rooms.FindView(id) || late.rooms.FindView(id));
    EXPECT_EQ(master.rooms.NewViewId(), 1001);
    EXPECT_EQ(player.rooms.NewViewId(), 21000);
    EXPECT_EQ(failures, "");
}

TEST_F(RoomsTest, BeforeABattleTheLeaderIsHeardInTheWaitingRoomOnly)
{
    constexpr int32_t page = 666;
    Client cheat("cheat"), player("player"), server { std::string(room::BattleServerUser) };
    hall.waitingRoom = page;
    for (Client* client : { &cheat, &player, &server }) {
        client->rooms.objects.make = [client](const std::string& what, const glm::vec3&, const glm::quat&) {
            const auto object = client->world.Create(what, {}, Born::Inactive);
            object->Add<RoomView>();
            return object;
        };
        client->rooms.objects.remove = [](GameObject& object) { object.Destroy(); };
    }
    const auto theirs = player.Add<RoomFighter>(page), here = cheat.Add<RoomFighter>(page);
    Join(cheat);
    Join(player);
    const auto use = [](Client& leader) {
        leader.View().Call(To::All, "Push", glm::vec3(1));
        return leader.rooms.Make("wolf", {}, { 1, 0, 0, 0 })->Find<RoomView>()->Id();
    };
    here->object->Find<RoomView>()->Call(To::All, "Push", glm::vec3(2));
    EXPECT_FALSE((use(cheat), Pass(), player.rooms.FindView(1000)));
    EXPECT_EQ(theirs->Log(), "push2 ");
    EXPECT_EQ(player.fighter->Log(), "");
    cheat.rooms.Unmake(*cheat.fighter->object);
    Pass();
    EXPECT_TRUE(player.rooms.FindView(998));
    Join(server);
    const int32_t wolf = use(server);
    Pass();
    EXPECT_TRUE(player.rooms.FindView(wolf));
    EXPECT_EQ(player.fighter->Log(), "push1 ");
    EXPECT_EQ(failures, "");
}

/// Whoever enters is told all that the room keeps, and pays for it. While cheats have used up what the hall may tell all together, whoever
/// owes something is cut off.
TEST_F(RoomsTest, WhoeverPassesThroughRoomsOfCheatsStaysConnected)
{
    using namespace room::message;
    using room::HallRoom;
    constexpr int32_t page = 666;
    hall.waitingRoom = page;
    std::vector<std::unique_ptr<room::Line>> lines;
    const auto enter = [&](const std::string& room, const room::Keys& keys, const room::Keys& own) -> room::Line& {
        auto [mine, halls] = room::ShortLine();
        hall.Enter(std::move(halls));
        mine->Send(room::Pack(Hello { room::RemoteCall::Checksum(), fmt::format("cheat{}", lines.size()) }));
        const room::Options options { .places = uint8_t(room == "den" ? 16 : 8), .forgetsLeavers = false };
        mine->Send(
            room::Pack(room::message::Join { How::JoinOrCreate, { .name = room, .options = options, .keys = keys }, { .keys = own } }));
        return *lines.emplace_back(std::move(mine));
    };
    const auto call = [](size_t length, bool isBuffered) {
        const room::RemoteCall& hurt = room::RemoteCall::Of("Hurt", std::vector { room::Kind::Text });
        return room::Pack(
            room::message::Call { page, hurt.number, room::To::All, isBuffered, 0, (room::Writer() & std::string(length, 'x')).bytes });
    };
    const auto junk = [](size_t most) { return room::Keys { { "junk", std::string(most * 3 / 4 - 50, 'x') } }; };
    const auto shout = [&] { // 5 MB for the others
        for (int32_t i = 0; i < 4; ++i) {
            room::Line& line = enter("den", {}, {});
            line.Send(call(100'000, false));
            Pass();
            line.Close();
        }
    };
    for (int32_t i = 0; i < 12; ++i)
        enter("den", {}, {});
    Client player("player");
    Connect(player);
    Pass();
    for (int32_t i = 0; i < 10; ++i) {
        const std::string room = fmt::format("room{}", i);
        room::Line& leader = enter(room, junk(HallRoom::MostRoomKeys), junk(HallRoom::MostMemberKeys));
        for (int32_t view = 0; view < 300; ++view)
            leader.Send(room::Pack(GiveView { view, 1 }));
        for (int32_t mate = 0; mate < 6; ++mate) {
            room::Line& line = enter(room, {}, junk(HallRoom::MostMemberKeys));
            line.Send(call(60'000, true));
            line.Send(call(1000, true));
        }
        shout();
        player.rooms.Join(room);
        Pass(2);
        ASSERT_TRUE(player.rooms.IsInRoom()) << i;
        player.rooms.Leave(Leaving::ForGood);
        Pass();
    }
}

/// Otherwise cheats' rooms would keep all who search from a match. In those of guilds they could take the lead themselves.
TEST_F(RoomsTest, WhoeverCallsNoBattleServerLeadsNoLonger)
{
    hall.waitingRoom = 666;
    struct Case {
        room::Lobby lobby;
        uint8_t members, places;
        bool isOpen, passes;
        int32_t residents = 0; // who call none either
    };
    for (const Case& each :
        { Case { { "ranked", 2 }, 2, 3, true, true }, { { "ranked", 2 }, 2, 5, true, true, 2 }, { { "ranked", 2 }, 2, 5, false, true },
            { { "ranked", 2 }, 2, 5, true, false }, { { "friends", 0 }, 2, 3, true, false }, { { "guilds", 2 }, 3, 4, true, false } }) {
        SCOPED_TRACE(fmt::format("{} {} of {}", each.lobby.name, each.members, each.places));
        Client leader("leader"), other("other"), third("third");
        Join(leader, { { .places = each.places }, {}, {}, each.lobby });
        Join(other, { {}, {}, {}, each.lobby });
        if (each.members > 2)
            Join(third, { {}, {}, {}, each.lobby });
        std::vector<std::unique_ptr<room::Line>> residents;
        for (int32_t i = 0; i < each.residents; ++i) {
            auto [mine, halls] = room::ShortLine();
            hall.Enter(std::move(halls), fmt::format("resident{}", i));
            mine->Send(room::Pack(room::message::Join { room::message::How::Join, { .name = "arena" } }));
            residents.push_back(std::move(mine));
        }
        leader.rooms.SetOptions({ .isOpen = each.isOpen });
        Pass(5);
        EXPECT_TRUE(leader.rooms.IsMaster());
        Pass(6);
        EXPECT_EQ(other.rooms.IsMaster(), each.passes);
        EXPECT_TRUE(other.rooms.Current()->options.isOpen);
        for (Client* client : { &leader, &other, &third })
            client->rooms.Leave(Leaving::ForGood);
        Pass();
        clients.clear();
    }
}

/// All members know that page by one number, which isn't the leader's to give to anything else.
TEST_F(RoomsTest, NobodyTakesTheWaitingRoomFromOthers)
{
    constexpr int32_t page = 666;
    hall.waitingRoom = page;
    auto [cheat, halls] = room::ShortLine();
    hall.Enter(std::move(halls));
    cheat->Send(room::Pack(room::message::Hello { room::RemoteCall::Checksum(), "cheat" }));
    cheat->Send(room::Pack(room::message::Join { room::message::How::Create, { "arena" } }));
    Pass();
    Client player("player");
    player.rooms.objects = { [&player](const std::string& what, const auto&, const auto&) {
                                const auto object = player.world.Create(what, {}, Born::Inactive);
                                object->Add<RoomView>();
                                return object;
                            },
        [](GameObject& object) { object.Destroy(); } };
    const auto waiting = player.Add<RoomFighter>(page);
    Join(player);
    cheat->Send(room::Pack(room::message::Make { page, 1, "wolf" }));
    Pass();
    EXPECT_EQ(player.rooms.FindView(page), waiting->object->Find<RoomView>());
    cheat->Send(room::Pack(room::message::Unmake { page, 1 }));
    Pass();
    EXPECT_TRUE(waiting);
}

/// A mate could keep a team's room, and send its friends away, whenever the line of who leads it falters.
TEST_F(RoomsTest, WhoeverLedATeamLeadsItAgain)
{
    hall.waitingRoom = 666;
    Client leader("leader"), mate("mate");
    Join(leader, { { .places = 5, .keepsAway = 60'000 } });
    Join(mate);
    leader.rooms.Disconnect(Leaving::ToComeBack);
    Pass();
    EXPECT_TRUE(mate.rooms.IsMaster());
    mate.rooms.Remove(*mate.rooms.Members().front());
    mate.rooms.SetOptions({ .places = 5, .isOpen = false });
    Connect(leader);
    Pass();
    leader.rooms.Join("arena");
    Pass();
    EXPECT_TRUE(leader.rooms.IsInRoom() && leader.rooms.IsMaster());
    EXPECT_FALSE(mate.rooms.IsMaster());
}

/// All leave a team's room for a search. Whoever came home first could keep it for good.
TEST_F(RoomsTest, WhoeverLedATeamLeadsItAfterItsSearch)
{
    hall.waitingRoom = 666;
    Client leader("leader"), mate("mate"), stranger("stranger");
    Join(leader, { { .places = 2, .keepsEmpty = 180'000 } });
    Join(mate);
    for (Client* client : { &leader, &mate })
        client->rooms.Leave(Leaving::ForGood);
    Pass(120);
    Join(mate);
    EXPECT_TRUE(mate.rooms.IsMaster());
    mate.rooms.SetOptions({ .places = 1, .isOpen = false });
    Join(stranger);
    EXPECT_FALSE(stranger.rooms.IsInRoom()) << "a place is the leader's";
    Join(leader);
    EXPECT_TRUE(leader.rooms.IsInRoom() && leader.rooms.IsMaster());
    EXPECT_TRUE(leader.rooms.Current()->options.isOpen);
    leader.rooms.Leave(Leaving::ForGood);
    Pass(181);
    Join(leader);
    EXPECT_TRUE(mate.rooms.IsMaster()) << "the room has become the mate's";
}

/// Otherwise somebody else of the guild could take the place of one who comes home a little later, or who stays there send the
/// others away.
TEST_F(RoomsTest, WhoeverSetsOutWithATeamKeepsThePlace)
{
    hall.waitingRoom = 666;
    Client leader("leader"), mate("mate"), cheat("cheat"), stranger("stranger");
    Join(leader, { { .places = 3, .keepsAway = 60'000, .keepsEmpty = 180'000 } });
    const auto search = [&] {
        for (Client* client : { &leader, &mate })
            client->rooms.Leave(Leaving::ToComeBack);
        Pass();
        for (Client* client : { &leader, &mate })
            client->rooms.JoinOrCreate("match", { { .places = 6 }, {}, {}, room::Lobby { "fights", 2 } });
        Pass(90);
        ASSERT_EQ(mate.rooms.Members().size(), 2u);
        ASSERT_TRUE(cheat.rooms.IsMaster());
        cheat.rooms.Remove(*cheat.rooms.Members().at(1));
        Join(leader);
        Join(stranger);
    };
    Join(mate);
    Join(cheat);
    search();
    EXPECT_TRUE(leader.rooms.IsInRoom() && leader.rooms.IsMaster());
    EXPECT_FALSE(stranger.rooms.IsInRoom()) << "the mate comes later";
    Join(mate);
    EXPECT_TRUE(mate.rooms.IsInRoom());

    search();
    mate.rooms.Leave(Leaving::ForGood);
    Pass();
    mate.rooms.JoinOrCreate("other team", { {}, {}, {}, room::Lobby { "teams" } });
    Pass();
    Join(stranger);
    EXPECT_TRUE(stranger.rooms.IsInRoom()) << "the mate has found others";
}

TEST_F(RoomsTest, WhoeverReturnsGetsWhatWasMissed)
{
    Client master("1"), player("2");
    for (Client* client : { &master, &player }) {
        client->rooms.objects.make = [client](const std::string& what, const glm::vec3&, const glm::quat&) {
            const auto object = client->world.Create(what, {}, Born::Inactive);
            object->Add<RoomView>();
            object->Add<RoomFighter>();
            return object;
        };
        client->rooms.objects.remove = [](GameObject& object) { object.Destroy(); };
        Join(*client, { .options = { .keepsAway = 60'000 } });
    }
    const auto make = [&master](const char* what) { return master.rooms.Make(what, {}, { 1, 0, 0, 0 }); };
    const auto wolf = make("wolf"), crab = make("crab");
    master.View().Call(To(To::All).Buffered(), "Push", glm::vec3(1));
    Pass();
    EXPECT_EQ(player.fighter->Log(), "push1 ");
    const int32_t wolfs = wolf->Find<RoomView>()->Id(), crabs = crab->Find<RoomView>()->Id();
    const Ref<GameObject> there = player.rooms.FindView(crabs)->object;
    Pass(2); // the player confirms what it has got

    clients.pop_back(); // nothing comes through, and nobody knows it yet
    master.View().Call(To(To::All).Buffered(), "Push", glm::vec3(5));
    Pass();
    player.rooms.Disconnect(Leaving::ToComeBack);
    Pass();
    master.rooms.Unmake(*wolf);
    const int32_t gulls = make("gull")->Find<RoomView>()->Id();
    master.View().Call(To(To::All).Buffered(), "Push", glm::vec3(2));
    Connect(player);
    Pass();
    player.rooms.Return("arena");
    Pass();
    EXPECT_EQ(player.fighter->Log(), "push5 push2 ");
    EXPECT_FALSE(player.rooms.FindView(wolfs));
    ASSERT_TRUE(player.rooms.FindView(gulls));
    EXPECT_EQ(player.rooms.FindView(crabs)->object, there); // no second one was made

    Client cheat("3"); // after the servers have started again, a room of that name may be somebody else's
    Connect(cheat);
    Pass();
    cheat.rooms.Create("theirs", { .options = { .places = 3 } });
    player.rooms.Leave(Leaving::ForGood);
    Pass();
    const room::Request back = player.rooms.Return("theirs");
    Pass();
    EXPECT_EQ(back->why, room::Refusal::NoSuchRoom);
    EXPECT_EQ(failures, "");
}

/// However a player leaves for good, nobody keeps a place for them.
TEST_F(RoomsTest, TheOthersHearAtOnceWhoIsGone)
{
    Client stays("1");
    Join(stays, { .options = { .keepsAway = 60'000 } });
    using Way = std::function<void(std::unique_ptr<Client>&)>;
    const std::pair<const char*, Way> ways[] {
        { "leaves", [](auto& client) { client->rooms.Leave(Leaving::ForGood); } },
        { "hangs up", [](auto& client) { client->rooms.Disconnect(Leaving::ForGood); } },
        { "chooses robots", [](auto& client) { client->rooms.PlayOffline(); } },
        { "closes the program",
            [this](auto& client) {
                clients.pop_back();
                client.reset();
            } },
        { "leaves while the answer is under way",
            [this](auto& client) {
                client->rooms.Leave(Leaving::ForGood);
                Pass();
                client->diary->Log();
                client->rooms.Join("arena");
                client->rooms.Leave(Leaving::ForGood);
                Pass();
                EXPECT_EQ(client->diary->Log(), "server "); // and never entered
            } },
    };
    for (const auto& [name, leave] : ways) {
        auto leaver = std::make_unique<Client>("2");
        Join(*leaver);
        EXPECT_EQ(stays.rooms.Members().size(), 2u) << name;
        leave(leaver);
        Pass();
        EXPECT_EQ(stays.rooms.Members().size(), 1u) << name;
        if (leaver)
            clients.pop_back();
    }
    EXPECT_EQ(failures, "");
}

/// What the battle server has written meanwhile is newer than what the player last knew.
TEST_F(RoomsTest, WhoeverReturnsBringsOnlyNewKeys)
{
    Client player("7"), judge { std::string(room::BattleServerUser) };
    Join(player, { .options = { .keepsAway = 60'000 } });
    Join(judge);
    player.rooms.SetPlayer({ { "np22", true }, { "np24", true } });
    Pass();
    player.rooms.Disconnect(Leaving::ToComeBack);
    player.rooms.SetPlayer({ { "np22", false } });
    Pass();
    judge.rooms.SetPlayer(judge.rooms.Find(1), { { "np24", false } });
    std::erase(clients, &player);
    Connect(player);
    Pass();
    player.rooms.Return("arena");
    Pass();
    for (const char* key : { "np22", "np24" })
        EXPECT_EQ(judge.rooms.Find(1)->keys.At(key), room::Value(false)) << key;
}

/// Nobody knows yet what the others do at the same moment. In the end all know the same.
TEST_F(RoomsTest, KeysThatCrossAreTheSameForAll)
{
    Client player("7"), judge { std::string(room::BattleServerUser) };
    Join(player, { .options = { .keepsAway = 60'000 } });
    Join(judge);
    judge.rooms.SetPlayer(judge.rooms.Find(1), { { "np24", 1 } });
    player.rooms.Disconnect(Leaving::ToComeBack);
    Pass();
    std::erase(clients, &player);
    Connect(player);
    Pass();
    player.rooms.Return("arena");
    player.rooms.SetPlayer({ { "np26", 3 } }); // the request is under way
    hall.Update(now);
    judge.rooms.SetPlayer(judge.rooms.Find(1), { { "np24", 2 } }); // the news of the return is
    Pass();
    for (const Client* client : { &player, &judge }) {
        EXPECT_EQ(client->rooms.Find(1)->keys.At("np24"), room::Value(2));
        EXPECT_EQ(client->rooms.Find(1)->keys.At("np26"), room::Value(3));
    }
    judge.rooms.SetRoom({ { "nr1", "duel" } });
    Pass();
    judge.rooms.Leave(Leaving::ForGood);
    Pass();
    player.rooms.SetRoom({ { "nr1", "walk" } }); // only the battle server may do that now
    Pass();
    EXPECT_EQ(player.rooms.Current()->keys.At("nr1"), room::Value("duel"));
}

/// Both have a message under way when the second one is let in.
TEST_F(RoomsTest, ASecondConnectionReplacesTheFirst)
{
    Client other;
    Join(other, { .options = { .keepsAway = 60'000 } });
    auto [second, seconds] = room::ShortLine();
    auto [first, firsts] = room::ShortLine();
    hall.Enter(std::move(seconds));
    hall.Enter(std::move(firsts));
    const std::string hello = room::Pack(room::message::Hello { room::RemoteCall::Checksum(), "7" });
    const std::string join = room::Pack(room::message::Join { room::message::How::Join, { "arena" } });
    first->Send(hello);
    Pass();
    for (const std::string& message : { hello, join })
        second->Send(message);
    first->Send(join);
    Pass();
    EXPECT_FALSE(first->IsOpen());
    second->Send(room::Pack(room::message::Call { 998, room::RemoteCall::Of(&RoomFighter::Wave).number, To::All }));
    Pass();
    EXPECT_EQ(other.fighter->Log(), "wave2 ");
    EXPECT_EQ(other.rooms.Members().size(), 2u);
}

/// Somebody could connect without end and say nothing. Whoever has greeted only waits for the game server.
TEST(Hall, WhoWaitsForAnAnswerMakesRoomForNobody)
{
    room::Hall::Answer answer;
    room::Hall hall([&](const auto&, const room::Hall::Answer& later) { answer = later; });
    std::vector<std::unique_ptr<room::Line>> lines;
    const auto enter = [&] {
        auto [own, halls] = room::ShortLine();
        hall.Enter(std::move(halls));
        lines.push_back(std::move(own));
    };
    enter();
    lines[0]->Send(room::Pack(room::message::Hello { room::RemoteCall::Checksum(), "1", {} }));
    hall.Update(0);
    for (size_t i = 0; i < 2 * Budget::MostConnections(Budget::strangers); ++i)
        enter();
    answer({ "1" }, "");
    EXPECT_TRUE(lines[0]->IsOpen());
    EXPECT_FALSE(lines[1]->IsOpen());
    EXPECT_TRUE(lines.back()->IsOpen());
}

TEST_F(RoomsTest, ASilentServerIsGivenUp)
{
    Client client;
    auto [mine, halls] = room::ShortLine();
    client.rooms.Connect(std::move(mine), {});
    clients.push_back(&client);
    Pass(9);
    EXPECT_EQ(client.diary->Log(), "");
    Pass(2);
    EXPECT_EQ(client.diary->Log(), "disconnected ");
}
