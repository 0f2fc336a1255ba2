#include "platform/tests/roomstest.h"

// Tests of lost connections, and of places that are kept for players who return.

TEST_F(RoomsTest, ALaptopThatHasSleptLearnsTheHallsTimeAnew)
{
    Client anna("anna");
    Join(anna);
    Pass(3);
    EXPECT_NEAR(anna.rooms.Time(), now, 0.1);
    anna.world.Frame(600); // as after ten minutes of sleep; the hall runs on the same machine, and its clock doesn't count them
    Pass(0.2);
    EXPECT_NEAR(anna.rooms.Time(), now, 0.1);
}

/// The players' pings are shown to all. While a battle is being loaded, messages wait in the client, however quick the line is.
TEST_F(RoomsTest, ThePingGrowsWhileTheHallIsSilentButNotWhileASceneIsLoaded)
{
    Client anna("anna");
    Join(anna);
    Pass(2);
    const int32_t usual = anna.rooms.RoundTrip();
    Hold pause = anna.rooms.Pause(*anna.diary);
    Pass(9.5);
    EXPECT_EQ(anna.rooms.RoundTrip(), usual);
    pause.Release();
    Pass(0.1);
    EXPECT_NEAR(anna.rooms.RoundTrip(), usual, 100);
    for (int i = 0; i < 50; ++i)
        anna.world.Frame(0.1);
    EXPECT_GT(anna.rooms.RoundTrip(), 3'000);
}

/// A player who was removed from a room for matches while disconnected may enter it again at once. Otherwise friends who look for a match
/// together couldn't meet again.
TEST_F(RoomsTest, WhoeverLostTheConnectionFindsTheSameRoomAgain)
{
    const room::Wanted wanted { "", 5, {}, room::Lobby { "ranked", 2 } };
    Client host("host"), player("player");
    Join(host, { { .places = 5, .keepsAway = 60'000 }, {}, {}, wanted.lobby });
    Join(player);
    player.rooms.Disconnect(Leaving::ToComeBack);
    Pass();
    host.rooms.Remove(*host.rooms.Members().back()); // the others need the place, so the absent member is removed
    Connect(player);
    Pass();
    player.rooms.JoinAny(wanted);
    Pass();
    EXPECT_TRUE(player.rooms.IsInRoom());
}

/// The leader of a team becomes the master again on returning. Otherwise a member could take over a team's room and lock the others out,
/// whenever the leader's connection is interrupted.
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

/// All members leave a team's room for a search. The first to return must not become its leader.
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
    mate.rooms.SetMaster(*mate.rooms.Members().back());
    mate.rooms.Leave(Leaving::ForGood);
    Pass();
    leader.rooms.SetOptions({ .isOpen = false });
    Pass();
    EXPECT_FALSE(hall.Find("arena")->Data().options.isOpen) << "it was handed over, with all rights";
}

/// The connections of a whole team are lost, and only one member returns.
TEST_F(RoomsTest, ATeamGoesOnWithoutItsLeader)
{
    using namespace room::message;
    hall.waitingRoom = 666;
    const auto leader = ConnectCheat("leader");
    leader->Send(room::Pack(room::message::Join { How::Create, { "arena", {}, { .keepsAway = 60'000, .keepsEmpty = 180'000 } } }));
    Client mate("mate");
    Join(mate);
    mate.rooms.Disconnect(Leaving::ToComeBack);
    Pass();
    leader->Close();
    Pass();
    Join(mate);
    EXPECT_TRUE(mate.rooms.IsMaster());
    Pass(61);
    mate.rooms.SetOptions({ .isOpen = false });
    Pass();
    EXPECT_FALSE(hall.Find("arena")->Data().options.isOpen) << "the leader's place isn't kept any longer";
}

/// The room keeps the places of all who have left it to look for a match with their team. Otherwise another member of the guild could take
/// the place of a player who returns a little later, or a member who has stayed could remove the others.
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
    for (Client* client : { &master, &player })
        Join(*client, { .options = { .keepsAway = 60'000 } });
    const auto make = [&master](const char* what) { return master.rooms.Make(what, {}, { 1, 0, 0, 0 }); };
    const auto wolf = make("wolf"), crab = make("crab");
    master.View().Call(To(To::All).Buffered(), "Push", glm::vec3(1));
    Pass();
    EXPECT_EQ(player.fighter->Log(), "push1 ");
    const int32_t wolfs = wolf->Find<RoomView>()->Id(), crabs = crab->Find<RoomView>()->Id();
    const Ref<GameObject> there = player.rooms.FindView(crabs)->object;
    Pass(2); // the player confirms the messages that it has received

    clients.pop_back(); // the connection has failed, but neither side knows it yet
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
    EXPECT_EQ(player.rooms.FindView(crabs)->object, there); // the object wasn't created a second time

    Client cheat("3"); // after a restart of the servers, somebody else may have a room of this name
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

/// However a player leaves for good, no place is kept.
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
                EXPECT_EQ(client->diary->Log(), "server "); // the player never entered the room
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

/// Values that the battle server has set meanwhile are newer than what the player last knew.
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

/// Several members set the same keys at the same moment. In the end all have the same values.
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
    player.rooms.SetPlayer({ { "np26", 3 } }); // set while the request to return is on its way
    hall.Update(now);
    judge.rooms.SetPlayer(judge.rooms.Find(1), { { "np24", 2 } }); // set before this client knows that the player has returned
    Pass();
    for (const Client* client : { &player, &judge }) {
        EXPECT_EQ(client->rooms.Find(1)->keys.At("np24"), room::Value(2));
        EXPECT_EQ(client->rooms.Find(1)->keys.At("np26"), room::Value(3));
    }
    judge.rooms.SetRoom({ { "nr1", "duel" } });
    Pass();
    judge.rooms.Leave(Leaving::ForGood);
    Pass();
    player.rooms.SetRoom({ { "nr1", "walk" } }); // refused, because only the battle server may set the room's keys now
    Pass();
    EXPECT_EQ(player.rooms.Current()->keys.At("nr1"), room::Value("duel"));
}

/// When the second connection is accepted, both have sent messages that haven't been handled yet.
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
