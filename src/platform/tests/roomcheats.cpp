#include "platform/tests/roomstest.h"

// Tests of what a manipulated client can't do to the others in its room.

TEST_F(RoomsTest, TheHallDropsWhatIsForbidden)
{
    Client master, cheat;
    Join(master);
    Join(cheat);
    const auto mine = ConnectCheat("cheat2");
    const auto send = [&](const auto& message) { mine->Send(room::Pack(message)); };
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
    EXPECT_FALSE(mine->IsOpen()); // an unreadable message ends the connection
    EXPECT_EQ(hall.CutOff(), 1u);
    EXPECT_EQ(master.rooms.Members().size(), 2u);
}

/// The first player in a room is its master until the battle server enters. Nothing that this player has arranged may influence the battle.
TEST_F(RoomsTest, ABattleServerBeginsAfresh)
{
    Client cheat("7"), other("8"), judge { std::string(room::BattleServerUser) }, late("9");
    Join(cheat);
    Join(other);
    other.rooms.SetPlayer({ { "np20", 1005 } });
    const int32_t hero = 9979; // an id of views that belong to the battle server
    const auto there = cheat.Add<RoomFighter>(hero), here = judge.Add<RoomFighter>(hero);
    there->object->Find<RoomView>()->Give(*cheat.rooms.Me());
    cheat.View().Call(To(To::All).Buffered(), "Push", glm::vec3(1));
    cheat.rooms.SetPlayer(cheat.rooms.Find(2), { { "np20", 1001 }, { "np4", true } });
    cheat.rooms.SetOptions({ .isOpen = false }); // keeps players out, but not the battle server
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
    EXPECT_FALSE(late.rooms.IsInRoom()); // a friend of the cheat could choose a side after seeing the others
    room::Options open = judge.rooms.Current()->options;
    EXPECT_FALSE(std::exchange(open.isOpen, true));
    judge.rooms.SetOptions(open);
    late.rooms.Join("arena");
    Pass();
    EXPECT_TRUE(late.rooms.IsInRoom());
    EXPECT_EQ(late.fighter->Log(), "");
}

TEST_F(RoomsTest, WhoeverReturnsIntoABattleHearsOnlyOfTheBattle)
{
    Client cheat("7"), other("8"), judge { std::string(room::BattleServerUser) };
    Join(cheat, { .options = { .keepsAway = 60'000 } });
    Join(other);
    other.rooms.Disconnect(Leaving::ToComeBack);
    Pass();
    cheat.View().Call(To(To::All).Buffered(), "Push", glm::vec3(1));
    Join(judge);
    judge.View().Call(To(To::All).Buffered(), "Push", glm::vec3(2));
    Connect(other);
    Pass();
    other.rooms.Return("arena");
    Pass();
    EXPECT_EQ(other.fighter->Log(), "push2 ");
}

/// Without the battle server, a cheat could write down the winners before the others have restored their connections.
TEST_F(RoomsTest, NobodyWritesForOthersAfterABattle)
{
    Client cheat("7"), other("8"), judge { std::string(room::BattleServerUser) };
    Join(cheat);
    Join(other);
    Join(judge);
    judge.rooms.SetRoom({ { "nr6", "other" } });
    judge.rooms.SetPlayer(judge.rooms.Find(1), { { "np5", 1 } });
    Pass();
    judge.rooms.Leave(Leaving::ForGood);
    Pass();
    ASSERT_TRUE(cheat.rooms.IsMaster());
    cheat.rooms.SetRoom({ { "nr6", "cheat" } });
    cheat.rooms.SetPlayer(cheat.rooms.Find(2), { { "np20", 1001 } });
    cheat.rooms.SetPlayer({ { "np5", 0 } });
    const room::Options before = hall.Find("arena")->Data().options;
    cheat.rooms.SetOptions({ .places = 9, .isOpen = true, .keepsAway = 60'000, .keepsEmpty = 60'000 });
    Pass();
    EXPECT_EQ(other.rooms.Current()->keys.At("nr6").To<std::string>(), "other");
    EXPECT_FALSE(other.rooms.Me()->keys.Has("np20"));
    EXPECT_EQ(other.rooms.Find(1)->keys.At("np5"), room::Value(1)) << "the side stays as the battle server has set it";
    EXPECT_FALSE(before.isOpen);
    EXPECT_TRUE(hall.Find("arena")->Data().options == before) << "friends of the cheat stay out";
}

/// A single account could fill all rooms: by keeping places for friends who never come, and with places of its own to which it never
/// returns.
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

/// Damaged messages of all kinds, from a member and from the server. At most, the connection of the one who receives them ends.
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
        const auto cheat = ConnectCheat("cheat");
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

/// The next master of the room writes into the same table of keys, and mustn't be cut off because it is full.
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

/// Cheats could open rooms for matches and send everybody away who comes, and so keep friends from ever meeting.
TEST_F(RoomsTest, WhoeverWaitsForAMatchCantBeSentAway)
{
    hall.waitingRoom = 666;
    hall.isForMatch = IsRanked;
    Client cheat("cheat"), player("player");
    Join(cheat, { { .places = 3, .keepsAway = 60'000 }, {}, {}, room::Lobby { "ranked", 2 } });
    Join(player, { {}, {}, {}, room::Lobby { "ranked", 2 } });
    const auto remove = [&] {
        cheat.rooms.Remove(*cheat.rooms.Members().back());
        Pass();
    };
    remove();
    EXPECT_TRUE(player.rooms.IsInRoom());
    player.rooms.Disconnect(Leaving::ToComeBack);
    Pass();
    remove();
    EXPECT_EQ(cheat.rooms.Members().size(), 1u) << "others need the place";
}

/// A battle server begins only in a full room. It removes players who are too many, and those who bring no heroes for the side that they
/// got. Only the latter have kept the others from a fight, so they meet each other next.
TEST_F(RoomsTest, WhoeverBringsNoHeroesToAMatchMeetsOthersWhoDoSo)
{
    hall.waitingRoom = 666;
    hall.isForMatch = IsRanked;
    const room::Plan plan { { .places = 3 }, {}, {}, room::Lobby { "ranked", 2 } };
    for (const bool hasSide : { false, true }) {
        Client host("host"), player("player"), next("next"), judge { std::string(room::BattleServerUser) };
        Join(host, plan);
        Join(judge);
        EXPECT_FALSE(judge.rooms.IsInRoom()) << "nobody has come yet";
        Join(player, plan);
        judge.rooms.Join("arena");
        Pass();
        ASSERT_TRUE(judge.rooms.IsInRoom());
        if (hasSide)
            judge.rooms.SetPlayer(judge.rooms.Find(2), { { "np5", 1 } });
        judge.rooms.Remove(*judge.rooms.Find(2));
        Connect(next);
        Pass();
        next.rooms.Create("next", plan);
        Pass();
        player.rooms.JoinAny({ "", 3, {}, plan.lobby });
        Pass();
        EXPECT_EQ(player.rooms.IsInRoom(), !hasSide);
        for (Client* client : clients)
            client->rooms.Disconnect(Leaving::ForGood);
        Pass();
        clients.clear();
    }
}

TEST_F(RoomsTest, BeforeABattleTheLeaderIsHeardInTheWaitingRoomOnly)
{
    constexpr int32_t page = 666;
    Client cheat("cheat"), player("player"), server { std::string(room::BattleServerUser) };
    hall.waitingRoom = page;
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

/// If the master of a full or closed room for matches calls no battle server, another member becomes the master. Otherwise the rooms of
/// cheats would keep everybody who searches for a match from getting one. Rooms of guilds are excepted, because there the cheats could make
/// themselves the master.
TEST_F(RoomsTest, WhoeverCallsNoBattleServerLeadsNoLonger)
{
    hall.waitingRoom = 666;
    hall.isForMatch = IsRanked;
    struct Case {
        room::Lobby lobby;
        uint8_t places;
        bool isOpen, passes;
        int32_t residents = 0; // players of the server's own, who can't call a battle server either
        bool isVisible = true;
    };
    for (const Case& each :
        { Case { { "ranked", 2 }, 3, true, true }, { { "ranked", 2 }, 5, true, true, 2 }, { { "ranked", 2 }, 5, false, true },
            { { "ranked", 2 }, 5, true, true, 0, false }, { { "ranked", 2 }, 5, true, false }, { { "guilds", 2 }, 3, true, false } }) {
        SCOPED_TRACE(fmt::format("{} of {}", each.lobby.name, each.places));
        Client leader("leader"), other("other");
        Join(leader, { { .places = each.places }, {}, {}, each.lobby });
        Join(other, { {}, {}, {}, each.lobby });
        std::vector<std::unique_ptr<room::Line>> residents;
        for (int32_t i = 0; i < each.residents; ++i) {
            auto [mine, halls] = room::ShortLine();
            hall.Enter(std::move(halls), fmt::format("resident{}", i));
            mine->Send(room::Pack(room::message::Join { room::message::How::Join, { .name = "arena" } }));
            residents.push_back(std::move(mine));
        }
        leader.rooms.SetOptions({ .isOpen = each.isOpen, .isVisible = each.isVisible });
        Pass(5);
        EXPECT_TRUE(leader.rooms.IsMaster());
        Pass(6);
        EXPECT_EQ(other.rooms.IsMaster(), each.passes);
        EXPECT_TRUE(other.rooms.Current()->options.isOpen && other.rooms.Current()->options.isVisible);
        for (Client* client : { &leader, &other })
            client->rooms.Leave(Leaving::ForGood);
        Pass();
        clients.clear();
    }
}

/// What the game server knows of a player is true in all rooms, such as the name.
TEST(Hall, NobodyBearsAnotherName)
{
    using namespace room::message;
    room::Hall hall([](const Hello& hello, const room::Hall::Answer& answer) { answer({ hello.user, { { "np1", "Anna" } } }, ""); });
    auto [line, halls] = room::ShortLine();
    hall.Enter(std::move(halls));
    const room::Keys lie { { "np1", "Wren" } };
    line->Send(room::Pack(Hello { room::RemoteCall::Checksum(), "7" }));
    hall.Update(0);
    line->Send(room::Pack(room::message::Join { How::Create, { "arena" }, { .keys = lie } }));
    line->Send(room::Pack(SetKeys { 1, lie }));
    hall.Update(0);
    std::vector<room::Keys> told;
    while (const auto bytes = line->Receive())
        room::Unpack<Welcome, Joined, SetKeys, NewMaster>(room::Reader(*bytes), [&](const auto& message) {
            if constexpr (requires { message.members; })
                told.push_back(message.members.at(0).keys);
            else if constexpr (requires { message.keys; })
                told.push_back(message.keys);
        });
    ASSERT_EQ(told.size(), 2u);
    for (const room::Keys& keys : told)
        EXPECT_EQ(keys.At("np1"), room::Value("Anna"));
}

/// A room's name is an argument of the battle server's program.
TEST_F(RoomsTest, NoRoomIsNamedLikeAnOption)
{
    Client cheat("cheat");
    Connect(cheat);
    Pass();
    cheat.rooms.Create("--help", {});
    Pass();
    ASSERT_TRUE(cheat.rooms.IsInRoom());
    EXPECT_FALSE(cheat.rooms.Current()->name.starts_with('-'));
}

/// All members know the page on which they wait by the same view id. The master must not give this id to another object.
TEST_F(RoomsTest, NobodyTakesTheWaitingRoomFromOthers)
{
    constexpr int32_t page = 666;
    hall.waitingRoom = page;
    const auto cheat = ConnectCheat("cheat");
    cheat->Send(room::Pack(room::message::Join { room::message::How::Create, { "arena" } }));
    Pass();
    Client player("player");
    const auto waiting = player.Add<RoomFighter>(page);
    Join(player);
    cheat->Send(room::Pack(room::message::Make { page, 1, "wolf" }));
    Pass();
    EXPECT_EQ(player.rooms.FindView(page), waiting->object->Find<RoomView>());
    cheat->Send(room::Pack(room::message::Unmake { page, 1 }));
    Pass();
    EXPECT_TRUE(waiting);
}
