#include "platform/room/filter.h"
#include "platform/tests/roomstest.h"

DESCRIBE(RoomFighter)
DESCRIBE(RoomBoss)
REMOTE(RoomFighter, Push, Master, glm::vec3)
REMOTE(RoomFighter, Hurt, Owner, int32_t)
REMOTE(RoomFighter, Hurt, Anyone, std::string)
REMOTE(RoomFighter, Wave, Anyone)
REMOTE(RoomFighter, Cast, Master, room::Name, std::optional<float>)
REMOTE(RoomFighter, Walk, Anyone)
DESCRIBE(RoomDiary)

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
    EXPECT_EQ(to.bytes.find("Slash"), std::string::npos); // the name was sent as a number
    for (size_t length = 0; length < to.bytes.size(); ++length)
        EXPECT_THROW(room::Reader(std::string_view(to.bytes).substr(0, length), &members).Get<room::List>(), room::Unreadable);
    room::sharedNames.Set({});

    EXPECT_EQ(room::Value(5).As<float>(2), 2);
    EXPECT_EQ(room::Value(5).As<int32_t>(2), 5);
    EXPECT_THROW(room::Value(5).To<std::string>(), std::invalid_argument);
}

enum class OldSigns : uint8_t { Sun, Moon };
enum class NewSigns : uint8_t { Moon, Sun };

namespace {

template <class... Types> struct Told {
    static constexpr room::Op op = room::Op::Hello;
    template <class Wire> void Fields(Wire& wire)
    {
        std::apply([&](auto&... field) { (wire & ... & field); }, fields);
    }

    std::tuple<Types...> fields;
};
template <class... Types> std::string ShapeOf() { return (room::Shape() & Told<Types...>()).text; }

}

TEST(RoomVersions, DifferWhenMessagesDo)
{
    const std::vector<std::string> shapes { ShapeOf<int32_t>(), ShapeOf<uint32_t>(), ShapeOf<int32_t, bool>(), ShapeOf<bool, int32_t>(),
        ShapeOf<std::vector<int32_t>>(), ShapeOf<room::Keys>(), ShapeOf<OldSigns>(), ShapeOf<NewSigns>(), ShapeOf<Told<int32_t>, bool>(),
        ShapeOf<Told<int32_t, bool>>(), ShapeOf<std::vector<Told<int32_t>>>(), ShapeOf<std::vector<Told<bool>>>() };
    EXPECT_EQ(std::set<std::string>(shapes.begin(), shapes.end()).size(), shapes.size());

    EXPECT_NE(ShapeOf<std::vector<Told<bool>>>().find(ShapeOf<bool>()), std::string::npos) << "fields of structs in lists count, too";

    const uint32_t before = room::RemoteCall::Checksum();
    room::detail::AddToChecksum(ShapeOf<int32_t>());
    EXPECT_NE(room::RemoteCall::Checksum(), before);
}

TEST_F(RoomsTest, AnotherVersionIsRefused)
{
    Client client("anna");
    Connect(client);
    room::detail::AddToChecksum("one more field"); // changes the hall's checksum, after the client has sent its own
    Pass();
    EXPECT_EQ(client.diary->Log(), "refused disconnected ");

    Join(client);
    room::sharedNames.Set({ "of newer content" });
    Client late("ben");
    Connect(late);
    Pass();
    late.rooms.Join("arena");
    Pass();
    EXPECT_EQ(late.diary->Log(), "server refused join-3 ");
    Client other("carl");
    Connect(other);
    Pass();
    other.rooms.Create("newer arena", {});
    Pass();
    late.rooms.JoinAny({});
    Pass();
    EXPECT_EQ(late.diary->Log(), "joined ") << "a search finds the room with the same content";
    room::sharedNames.Set({});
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
    EXPECT_FALSE(rooms.AddLocal(robot)); // this player's number is in use
    robot->number = 2;
    EXPECT_TRUE(rooms.AddLocal(robot));
    for (int i = 0; i < 3000; ++i) // robots pretend to load, and report it in each frame
        rooms.SetPlayer(robot, { { "np28", i } });
    EXPECT_EQ(rooms.Members().size(), 2u);

    EXPECT_EQ(*client.View().Call(To::All, "Hurt", 30).Value<int32_t>(), 70);
    client.View().Call(To(To::AllViaServer).Buffered(), "Hurt", "wolf");
    client.View().Call(To::Master, "Push", glm::vec3(2));
    client.View().Call(To::Others, "Push", glm::vec3(3));
    client.View().Call(To::All, "Walk");
    client.world.Frame(0.1);
    EXPECT_EQ(client.fighter->Log(), "hurt30 hurt by wolf push2 walk walked ");
    EXPECT_THROW(client.View().Call(To::All, "Hurt", 30.f), std::invalid_argument); // there is no handler with a float parameter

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
    b.rooms.JoinAny({ wanted.filter, 5, wanted.expected, wanted.lobby }); // for a battle of more players
    Pass();
    b.rooms.JoinAny(wanted);
    Pass();
    EXPECT_EQ(a.diary->Log(), "created joined +2 ");
    EXPECT_EQ(b.diary->Log(), "server any32760 joined ");
    EXPECT_EQ(b.rooms.Members().at(0)->user, "a");
    EXPECT_TRUE(a.rooms.IsMaster() && !b.rooms.IsMaster());

    // The third place is reserved for the battle server.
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

    // A player who leaves and wants to come back keeps the number and the place for a second, even in a closed room.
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

/// Eight players look for matches of three against three at the same time. If they were spread over several rooms, no match would begin.
TEST_F(RoomsTest, AMatchFillsUpBeforeAnotherOne)
{
    const room::Wanted wanted { "C1 = 3", 7, { "-99999" }, room::Lobby { "ranked", 2 } };
    const room::Plan plan { { .places = 7, .listed = { "C1" } }, { { "C1", 3 } }, { "-99999" }, wanted.lobby };
    Client hosts[2] { Client("a"), Client("b") };
    Client guests[6] { Client("c"), Client("d"), Client("e"), Client("f"), Client("g"), Client("h") };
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
    EXPECT_EQ(std::max(hosts[0].rooms.Members().size(), hosts[1].rooms.Members().size()), 6u);
    EXPECT_EQ(std::min(hosts[0].rooms.Members().size(), hosts[1].rooms.Members().size()), 2u) << "the last one found the other room";
}

/// Searches don't lead into empty rooms. Otherwise one player could keep all others apart, with empty rooms that stay open for minutes.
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

/// Searches prefer the fuller room. Its master could remove each player who comes, and so keep everybody from a match.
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
    player.rooms.Join("cheats"); // refused, because the player could keep the place from others
    Pass();
    EXPECT_FALSE(player.rooms.IsInRoom());
    Pass(11); // then the player may enter by name again
    player.rooms.JoinAny(wanted);
    Pass();
    EXPECT_EQ(player.rooms.Current() ? player.rooms.Current()->name : "none", "hosts");
}

/// Somebody who disturbs a team can return, but has to wait longer after each removal.
TEST_F(RoomsTest, WhoeverIsSentAwayAgainReturnsLater)
{
    Client host("host"), pest("pest");
    Join(host);
    Join(pest);
    const auto returns = [&](double after) {
        Pass(after);
        pest.rooms.Join("arena");
        Pass();
        return pest.rooms.IsInRoom();
    };
    for (const double pause : { 10, 100 }) {
        host.rooms.Remove(*host.rooms.Members().back());
        EXPECT_FALSE(returns(pause - 1));
        EXPECT_TRUE(returns(1));
    }
}

/// After entering a lobby, a player can join only its rooms by name. Otherwise an invitation to fight a boss together could lead into a
/// ranked match.
TEST_F(RoomsTest, InvitationsLeadIntoNoOtherLobby)
{
    Client cheat("cheat"), friends("friend"), player("player");
    for (Client* client : { &cheat, &friends, &player })
        Connect(*client);
    Pass();
    player.rooms.JoinLobby({ "bosses" });
    cheat.rooms.Create("match", { { .places = 3 }, {}, {}, room::Lobby { "ranked", 2 } });
    friends.rooms.Create("den", { { .places = 3, .keepsAway = 60'000 }, {}, {}, room::Lobby { "bosses" } });
    Pass();
    player.rooms.Join("match");
    Pass();
    EXPECT_FALSE(player.rooms.IsInRoom());
    player.rooms.Join("den");
    Pass();
    EXPECT_TRUE(player.rooms.IsInRoom());
    player.rooms.Leave(Leaving::ToComeBack);
    Pass();
    player.rooms.JoinLobby({ "guild" });
    Pass();
    player.rooms.Return("den");
    Pass();
    EXPECT_TRUE(player.rooms.IsInRoom()) << "members come back from anywhere";
}

/// Anybody who knew the room's name could enter it, or create another one with this name.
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
    stranger.rooms.JoinAny({});
    Pass();
    EXPECT_FALSE(stranger.rooms.IsInRoom());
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
    a.rooms.SetPlayer(a.rooms.Find(2), { { "np28", true } }); // the master's value is set later, so it counts
    EXPECT_THROW(b.rooms.SetRoom({ { "nr10", 7 } }), std::logic_error);
    for (int i = 0; i < 5; ++i) {
        Pass(0.03);
        EXPECT_EQ(a.rooms.Current()->keys.At("nr10").To<int32_t>(), 2); // confirmations of older values change nothing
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

    // Buffered calls are stored for players who join later, and wait, in order, for objects that are still loading.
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

/// Handlers trust calls without a sender, because those come from this machine. So a sender who has left must not be reported as null.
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
    EXPECT_FALSE(late.rooms.Caller()) << "only until the handler has ended";
    EXPECT_EQ(failures, "");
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
    player.rooms.SetPlayer({ { "np28", false } }); // both the battle server and the player may set a flag
    Pass();
    player.rooms.SetPlayer({ { "np5", 0 } });
    Pass();
    const auto side = [&] { return judge.rooms.Find(1)->keys.At("np5").As(-1); };
    EXPECT_EQ(side(), 1);
    EXPECT_EQ(judge.rooms.Find(1)->keys.At("np28"), room::Value(false));
    player.rooms.Leave(Leaving::ToComeBack);
    Pass();
    player.rooms.SetPlayer({ { "np5", 0 } });
    player.rooms.Join("arena");
    Pass();
    EXPECT_TRUE(player.rooms.IsInRoom());
    EXPECT_EQ(side(), 1);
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
    EXPECT_LT(player.fighter->states, 12); // an unchanged state is sent only now and then

    // A player's input belongs to the player and is sent to the master only.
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
    // The master gives the object away when another member asks for it.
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
