#include "platform/tests/roomstest.h"

// Tests of cheats who send messages or search without end, alone or by hundreds.

/// The list of rooms fits into one message, however much players write into their rooms.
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

/// Each time, the others are told, and the newcomer gets all that the room keeps.
TEST_F(RoomsTest, NobodyEntersWithoutEnd)
{
    Client master;
    Join(master);
    const auto cheat = ConnectCheat("cheat");
    for (int32_t i = 0; i < 500; ++i)
        cheat->Send(room::Pack(room::message::Join { room::message::How::Join, { "arena" } }));
    Pass(1);
    EXPECT_LT(std::ranges::count(master.diary->Log(), '+'), 100);
}

/// What a battle server tells depends on what its players do, so it is never cut off for that.
TEST_F(RoomsTest, ABattleGoesOnHoweverMuchIsTold)
{
    Client player("7"), judge { std::string(room::BattleServerUser) };
    Join(player);
    Join(judge);
    constexpr size_t each = 200'000;
    for (size_t told = 0; told <= room::KeptMessages::MostBytes; told += each) {
        judge.View().Call(To(To::Others).Buffered(), "Hurt", std::string(each, 'x'));
        Pass(1);
    }
    player.fighter->Log();
    judge.View().Call(To(To::Others).Buffered(), "Push", glm::vec3(1));
    Pass();
    EXPECT_EQ(player.fighter->Log(), "push1 ");
}

/// The host's bandwidth is needed for all battles, so short requests must not fill it with long answers.
TEST_F(RoomsTest, NobodyIsToldWithoutEnd)
{
    using namespace room::message;
    Client master("master");
    Join(master, { { .listed = { "C1", "C2" } }, { { "C1", 1 }, { "C2", std::string(900, 'x') }, { "long", std::string(5000, 'x') } } });
    constexpr int32_t seconds = 20, each = 150;
    const auto bytesOf = [&](const std::string& first, const std::string& question) {
        const auto mine = ConnectCheat("cheat");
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

/// Incomplete messages stay in memory until they are complete. Hundreds of accounts could leave such messages there for ever.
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

/// Messages that are forwarded to all members of a room use as much of the host's bandwidth as answers.
TEST_F(RoomsTest, ManyCheatsHaveNoMoreSentThanOne)
{
    using namespace room::message;
    Client player("player");
    Join(player);
    constexpr int32_t seconds = 20, cheats = 15;
    const room::RemoteCall& call = room::RemoteCall::Of("Hurt", std::vector { room::Kind::Text });
    std::vector<std::unique_ptr<room::Line>> lines;
    for (int32_t i = 0; i < cheats; ++i) {
        lines.push_back(ConnectCheat(fmt::format("cheat{}", i)));
        lines.back()->Send(room::Pack(room::message::Join { How::JoinOrCreate, { .name = "den", .options = { .places = 16 } } }));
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

/// On one server, a hundred new accounts can be created at once. If all their messages were forwarded, that would be 2 MB a second.
TEST_F(RoomsTest, AHundredAccountsDontFillTheLine)
{
    using namespace room::message;
    Client player("player");
    Join(player);
    constexpr int32_t begins = 20, seconds = 40, cheats = 100, inRoom = 16;
    const room::RemoteCall& call = room::RemoteCall::Of("Hurt", std::vector { room::Kind::Text });
    const std::string shout
        = room::Pack(room::message::Call { 998, call.number, room::To::All, false, 0, (room::Writer() & std::string(1500, 'x')).bytes });
    std::vector<std::unique_ptr<room::Line>> lines(cheats);
    size_t bytes = 0;
    for (int32_t second = 0; second < begins + seconds; ++second) {
        for (int32_t i = 0; i < cheats; ++i) {
            if (!lines[i] || !lines[i]->IsOpen()) { // a cheat who was cut off connects again at once
                lines[i] = ConnectCheat(fmt::format("cheat{}", i));
                lines[i]->Send(room::Pack(room::message::Join {
                    How::JoinOrCreate, { .name = fmt::format("den{}", i / inRoom), .options = { .places = inRoom } } }));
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
    EXPECT_LT(bytes / seconds, 1u << 20);
}

/// A hall that many clients enter at the same time.
struct CrowdedHall : room::Hall {
    CrowdedHall()
        : Hall([](const room::message::Hello& hello, const Answer& answer) { answer({ hello.user }, ""); })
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

/// Hundreds of cheats search without end. An honest player has searched among their rooms, too, and so has used as much time as they have,
/// but is in a battle now.
TEST(Hall, ThrowsNobodyOutOfABattleWhileItsThreadIsBusy)
{
    using namespace room::message;
    using room::Pack;
    constexpr int32_t rooms = 100, searches = 80;
    CrowdedHall hall;
    hall.threadTime = [] {
        static double time = 0;
        return time += 0.01; // so each message seems to take a hundredth of a second
    };
    const auto open = [](const std::string& name) { return Pack(room::message::Join { How::JoinOrCreate, { .name = name } }); };
    const std::string search = Pack(room::message::Join { .how = How::Any, .filter = "C0 = 1" });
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
    ASSERT_TRUE(searcher->IsOpen());
    for (const auto& cheat : cheats)
        cheat->Send(search);
    hall.Settle();
    for (const auto& line : { &player, &searcher })
        (*line)->Send(Pack(Ping {}));
    hall.Settle();
    EXPECT_TRUE(player->IsOpen());
    EXPECT_FALSE(searcher->IsOpen());
}

/// Each cheat saves up some searches, and then all of them search through hundreds of rooms at the same moment.
TEST(Hall, HearsBattlesWhileHundredsSearch)
{
    using namespace room::message;
    using room::Pack;
    constexpr int32_t rooms = 400, searches = 10;
    CrowdedHall hall;
    hall.threadTime = [] {
        static double time = 0;
        return time += 0.0004; // so three messages of a guest are handled in a turn, however busy this machine is
    };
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

/// Leaving costs a cheat nothing. A dozen such accounts would be in every match that honest players look for.
TEST(Hall, LeadsWhoeverLeavesMatchesAtOnceToOthersWhoDoSo)
{
    using namespace room::message;
    CrowdedHall hall;
    hall.waitingRoom = 666;
    hall.isForMatch = IsRanked;
    const auto open = [&](const std::string& user, const std::string& name, const char* lobby = "ranked") {
        auto line = hall.Enter(user);
        line->Send(room::Pack(room::message::Join { How::Create, { name, { lobby, 2 }, { .places = 3 } } }));
        hall.Settle();
        return line;
    };
    // returns the name of the room that the user gets into, or an empty text
    const auto enters = [&](room::Line& line, How how, const std::string& name, const char* lobby = "ranked") {
        line.Send(room::Pack(room::message::Join { how, { name, { lobby, 2 }, { 3 } }, {}, { std::string(room::BattleServerUser) } }));
        hall.Settle();
        std::string found;
        while (const auto bytes = line.Receive())
            if (room::Op(bytes->at(0)) == room::Op::Joined)
                room::Unpack<Joined>(room::Reader(*bytes), [&](const Joined& joined) { found = joined.room.name; });
        return found;
    };
    const auto searches = [&](room::Line& line) { return enters(line, How::Any, ""); };
    const auto leave = [&](room::Line& line) {
        line.Send(room::Pack(room::message::Leave { false }));
        hall.Settle();
    };
    const auto player = open("player", "first"), cheat = hall.Enter("cheat"), mate = hall.Enter("mate");
    EXPECT_EQ(searches(*cheat), "first");
    const auto server = hall.BringServer("first");
    hall.now += 0.9;
    leave(*cheat);
    leave(*player); // the other player, who was left alone, isn't a deserter
    const auto next = open("next", "second");
    EXPECT_EQ(searches(*cheat) + enters(*cheat, How::Join, "second"), "");
    EXPECT_EQ(searches(*player), "second");
    leave(*player);
    hall.now += 21;
    EXPECT_EQ(searches(*cheat), "second") << "not for ever";
    leave(*cheat);
    EXPECT_EQ(searches(*mate), "second");

    hall.BringServer("second")->Close();
    hall.Settle();
    leave(*mate);
    leave(*next);
    const auto other = open("other", "third");
    EXPECT_EQ(searches(*mate), "third") << "the battle server has failed, not the player";

    const auto guild = open("guild", "war", "guilds");
    EXPECT_EQ(enters(*mate, How::Join, "war", "guilds"), "war");
    const auto judge = hall.BringServer("war");
    leave(*mate);
    EXPECT_EQ(searches(*mate), "third") << "who leaves the guild's room wasn't in a match";
    leave(*mate);

    EXPECT_EQ(searches(*cheat), "third");
    const auto last = hall.BringServer("third");
    leave(*cheat);
    EXPECT_EQ(enters(*cheat, How::Create, "lure"), "lure");
    hall.now += 21;
    const auto fourth = open("patient", "fourth");
    EXPECT_EQ(searches(*mate), "fourth") << "the cheat's room keeps nobody from others";
    leave(*mate);
    EXPECT_EQ(searches(*cheat), "") << "the second time, it lasts longer";
}

/// The code with which a battle server was called opens no other room. Its host could decide the battles of others there.
TEST(Hall, LetsABattleServerIntoItsOwnRoomOnly)
{
    using namespace room::message;
    CrowdedHall hall;
    const auto join = [](How how, const char* name) { return room::Pack(room::message::Join { how, { .name = name } }); };
    const auto player = hall.Enter("player");
    player->Send(join(How::Create, "theirs"));
    const auto server = hall.BringServer("own");
    EXPECT_TRUE(server->IsOpen());
    server->Send(join(How::Join, "theirs"));
    hall.Settle();
    EXPECT_FALSE(server->IsOpen());
    EXPECT_EQ(hall.Find("theirs")->Users().size(), 1u);
}

/// Cheats could also wait a little before they leave, or close the connection instead. But players who give up a fight now and then do no
/// harm.
TEST(Hall, LeadsWhoeverOftenLeavesMatchesBeforeTheirEndToOthersWhoDoSo)
{
    using namespace room::message;
    CrowdedHall hall;
    bool isDecided = false;
    hall.waitingRoom = 666;
    hall.isForMatch = IsRanked;
    hall.mayLeave = [&](const room::HallRoom&, int32_t) { return isDecided; };
    int32_t rooms = 0;
    const auto fights = [&](const std::string& user, bool hangsUp) { // returns false if the search doesn't lead to the waiting player
        const room::Lobby lobby { "ranked", 2 };
        const std::string name = fmt::format("room {}", ++rooms);
        const auto player = hall.Enter(name), other = hall.Enter(user);
        player->Send(room::Pack(room::message::Join { How::Create, { name, lobby, { .places = 3, .keepsAway = 60'000 } } }));
        hall.Settle();
        other->Send(room::Pack(room::message::Join { How::Any, { "", lobby, { 3 } } }));
        hall.Settle();
        if (!hall.Find(name)->Users().contains(user))
            return false;
        const auto server = hall.BringServer(name);
        hall.now += 30;
        hall.Settle();
        if (hangsUp)
            other->Close();
        else
            other->Send(room::Pack(room::message::Leave { false }));
        hall.Settle();
        for (const auto& line : { &player, &server }) // the winner and the battle server leave, so the room closes
            (*line)->Close();
        hall.Settle();
        return true;
    };
    for (const bool hangsUp : { false, true }) {
        const std::string cheat = hangsUp ? "absent" : "cheat";
        EXPECT_TRUE(fights(cheat, hangsUp));
        hall.now += 600;
        EXPECT_TRUE(fights(cheat, hangsUp));
        EXPECT_TRUE(fights(cheat, hangsUp)) << "once in ten minutes is no harm";
        for (int32_t pause = 0; pause < 3; ++pause) {
            EXPECT_FALSE(fights(cheat, hangsUp));
            hall.now += 20;
            EXPECT_TRUE(fights(cheat, hangsUp)) << "friends who give up meet again soon";
        }
    }
    isDecided = true;
    for (int32_t match = 0; match < 5; ++match)
        EXPECT_TRUE(fights("loser", false)) << "after the result everybody may go";
}

/// Lasting messages are stored for absent members, and a cheat may have accounts in many rooms.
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
    EXPECT_GT(bytes, 6000u) << "there is more room for whoever leads than for the others";
    EXPECT_LT(bytes, 3 * room::KeptMessages::MostBytesOfWaiting);
}

/// The room lists are long because of the cheats. All players together are sent so much that the bandwidth runs short.
TEST_F(RoomsTest, WhoeverLooksAtCheatsRoomsStaysAndFindsFriends)
{
    using namespace room::message;
    std::vector<std::unique_ptr<room::Line>> lines;
    for (int32_t i = 0; i < 150; ++i) {
        lines.push_back(ConnectCheat(fmt::format("cheat{}", i)));
        lines.back()->Send(room::Pack(room::message::Join {
            How::Create, { fmt::format("den{}", i), {}, { .places = 4, .listed = { "C1" } }, { { "C1", std::string(900, 'x') } } } }));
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

/// A player who enters a room is sent everything that the room stores, and is charged for it. While cheats have used up the bandwidth,
/// players who have used more than their share would be cut off.
TEST_F(RoomsTest, WhoeverPassesThroughRoomsOfCheatsStaysConnected)
{
    using namespace room::message;
    using room::HallRoom;
    constexpr int32_t page = 666;
    hall.waitingRoom = page;
    std::vector<std::unique_ptr<room::Line>> lines;
    const auto enter = [&](const std::string& room, const room::Keys& keys, const room::Keys& own) -> room::Line& {
        lines.push_back(ConnectCheat(fmt::format("cheat{}", lines.size())));
        const room::Options options { .places = uint8_t(room == "den" ? 16 : 8), .forgetsLeavers = false };
        lines.back()->Send(
            room::Pack(room::message::Join { How::JoinOrCreate, { .name = room, .options = options, .keys = keys }, { .keys = own } }));
        return *lines.back();
    };
    const auto call = [](size_t length, bool isBuffered) {
        const room::RemoteCall& hurt = room::RemoteCall::Of("Hurt", std::vector { room::Kind::Text });
        return room::Pack(
            room::message::Call { page, hurt.number, room::To::All, isBuffered, 0, (room::Writer() & std::string(length, 'x')).bytes });
    };
    const auto junk = [](size_t most) { return room::Keys { { "junk", std::string(most * 3 / 4 - 50, 'x') } }; };
    const auto shout = [&] { // makes the hall send 5 MB to the other members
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

/// An attacker may open connections without end and say nothing. Clients that have sent a greeting only wait for the game server, and must
/// not be cut off for them.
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
