#include "battle/net/roomteam.h"
#include "platform/room/rooms.h"
#include "platform/world.h"
#include "servers/roomguests.h"

#include <gtest/gtest.h>

namespace {

/// A room server with the player "7" and the resident Corvo. A second player can connect, too.
struct Meeting {
    Meeting() { Enter(rooms, "7"); }
    void Enter(Rooms& player, const char* user)
    {
        auto [mine, halls] = room::ShortLine();
        hall.Enter(std::move(halls));
        player.Connect(std::move(mine), { user });
        Pass(0.2);
    }
    void Pass(double seconds)
    {
        for (const double end = now + seconds; now < end; now += 0.05) {
            world.Frame(0.05);
            elsewhere.Frame(0.05);
            hall.Update(now);
            guests.Update(now);
        }
    }
    void Send(const char* stops, const char* caller = "7", const char* resident = "200001")
    {
        guests.Send({ { "user", resident }, { "caller", caller }, { "name", "Corvo" }, { "keys", json::object() },
            { "stops", json::parse(stops) } });
    }
    /// Calls the resident into the team's room, and then into a fight that this player leads.
    void SendToFight(const std::string& caller)
    {
        const std::string fight
            = fmt::format(R"({{ "filter": "C0 = {0}", "lobby": "fights", "host": "{0}", "places": 6, "patience": 60 }})", caller);
        Send((R"([{ "room": "team" }, )" + fight + "]").c_str(), caller.c_str());
    }
    /// The player goes from the team's room to the fight, as when a search for opponents begins. Residents then get time to follow.
    void GoToFight(Leaving how = Leaving::ForGood)
    {
        rooms.Leave(how);
        Pass(0.2);
        rooms.JoinOrCreate("fight", fight);
        Pass(8);
    }

    /// A room for a battle of the player's team, or one that pretends to be it.
    const room::Plan fight { { .places = 6, .listed = { "C0" } }, { { "C0", 7 } }, {}, room::Lobby { "fights", 2 } };
    room::Hall hall;
    server::RoomGuests guests { hall };
    World world, elsewhere;
    Rooms &rooms = world.Get<Rooms>(), &others = elsewhere.Get<Rooms>();
    double now = 0;
};

}

/// The game server's call for residents often reaches the rooms only after the player has left, as it takes another way.
TEST(RoomGuests, FollowAPlayerWhoHasAlreadyLeft)
{
    constexpr auto stops = R"([{ "room": "team" }, { "filter": "C0 = 7", "lobby": "fights", "places": 6, "patience": 60 }])";
    const struct {
        double late;
        bool isRoomLate = false; // the room of the fight comes even later
    } calls[] { { 0 }, { 1 }, { 5 }, { 5, true } };
    for (const auto& [late, isRoomLate] : calls) {
        Meeting meeting;
        meeting.rooms.JoinOrCreate("team", { { .places = 2 } });
        meeting.Send(stops);
        meeting.Pass(2);
        ASSERT_EQ(meeting.rooms.Members().size(), 2u);

        meeting.rooms.Leave(Leaving::ForGood);
        meeting.Pass(0.2);
        const auto open = [&meeting] {
            room::sharedNames.Set({ "wolf" }); // of the player's content; the servers don't load any
            meeting.rooms.JoinOrCreate("fight", meeting.fight);
            room::sharedNames.Set({});
        };
        if (!isRoomLate)
            open();
        meeting.Pass(late);
        meeting.Send(stops);
        if (isRoomLate)
            open();
        meeting.Pass(8);
        EXPECT_EQ(meeting.rooms.Members().size(), 2u) << late;
    }
}

/// A person with many accounts may call residents into rooms for all of them. Other players must still get theirs.
TEST(RoomGuests, ComeToWhoeverHasCalledFew)
{
    Meeting meeting;
    meeting.rooms.JoinOrCreate("team", { { .places = 2 } });
    for (int account = 100; account < 600; ++account)
        meeting.Send(R"([{ "filter": "C0 = 1", "lobby": "fights", "patience": 900 }])", std::to_string(account).c_str());
    meeting.Send(R"([{ "room": "team" }])");
    meeting.Pass(2);
    EXPECT_EQ(meeting.rooms.Members().size(), 2u);
}

/// Each resident who looks for a room takes time of the thread that serves all battles.
TEST(RoomGuests, LookForOneCallerInSmallNumbers)
{
    Meeting meeting;
    for (int resident = 1; resident <= 40; ++resident)
        meeting.Send(R"([{ "filter": "C0 = 7", "lobby": "fights", "places": 6 }])", "7", std::to_string(200'000 + resident).c_str());
    meeting.Send(R"([{ "room": "team" }])", "7", "200041");
    meeting.rooms.JoinOrCreate("team", { { .places = 2 } });
    meeting.Pass(2);
    EXPECT_EQ(meeting.rooms.Members().size(), 1u);
}

/// A player who opens another room at once invites everybody again. Those who are still on the way to the first one must come, too.
TEST(RoomGuests, ComeWhereTheyWereCalledLast)
{
    Meeting meeting;
    for (const char* room : { "first", "second" }) {
        meeting.rooms.Leave(Leaving::ForGood);
        meeting.Pass(0.2);
        meeting.rooms.JoinOrCreate(room, { { .places = 16 } });
        for (int resident = 1; resident <= 15; ++resident)
            meeting.Send(
                fmt::format(R"([{{ "room": "{}", "hesitation": 3 }}])", room).c_str(), "7", std::to_string(200'000 + resident).c_str());
        meeting.Pass(1);
    }
    meeting.Pass(5);
    EXPECT_EQ(meeting.rooms.Members().size(), 16u);
}

TEST(RoomGuests, ComeAsSoonAsTheEarliestCallSays)
{
    Meeting meeting;
    meeting.rooms.JoinOrCreate("team", { { .places = 2 } });
    meeting.Send(R"([{ "room": "team", "hesitation": 3 }])");
    meeting.Pass(1);
    meeting.Send(R"([{ "room": "team", "hesitation": 40 }])");
    meeting.Pass(5);
    EXPECT_EQ(meeting.rooms.Members().size(), 2u);
}

/// A player who ends a search at once returns before the resident has left the team's room.
TEST(RoomGuests, LetPlayersLeadWhoComeBack)
{
    Meeting meeting;
    meeting.rooms.JoinOrCreate("team", { { .places = 2 } });
    meeting.Send(R"([{ "room": "team" }])");
    meeting.Pass(2);
    meeting.rooms.Leave(Leaving::ForGood);
    meeting.Pass(1);
    meeting.rooms.Join("team");
    meeting.Pass(1);
    ASSERT_EQ(meeting.rooms.Members().size(), 2u);
    EXPECT_TRUE(meeting.rooms.IsMaster());
}

/// Any player can call residents and name any room, so residents check to which lobby it belongs.
TEST(RoomGuests, StayOutOfRoomsForOtherBattles)
{
    for (const auto& [lobby, members] : { std::pair("fights", 2u), std::pair("bosses", 1u) }) {
        Meeting meeting;
        meeting.rooms.JoinOrCreate("team", { { .places = 4 }, {}, {}, room::Lobby { lobby, 0 } });
        meeting.Send(R"([{ "room": "team", "lobby": "fights" }])");
        meeting.Pass(2);
        EXPECT_EQ(meeting.rooms.Members().size(), members) << lobby;
    }
}

/// If residents left at once, a battle would end and count for nobody whenever its only player loses the connection for some seconds.
TEST(RoomGuests, WaitForAPlayerWhoMayComeBack)
{
    for (const Leaving how : { Leaving::ToComeBack, Leaving::ForGood }) {
        Meeting meeting;
        meeting.rooms.JoinOrCreate("fight", { { .places = 2, .keepsAway = 60'000 } });
        meeting.Send(R"([{ "room": "fight" }])");
        meeting.Pass(2);
        const auto isThere = [&] { return meeting.hall.Find("fight") && !meeting.hall.Find("fight")->IsDeserted(); };
        meeting.rooms.Leave(how);
        meeting.Pass(10);
        EXPECT_EQ(isThere(), how == Leaving::ToComeBack);
        meeting.Pass(10);
        EXPECT_FALSE(isThere());
    }
}

/// If residents left with the first player, the opponent would win against nobody.
TEST(RoomGuests, WaitForOneThoughAnotherHasGone)
{
    Meeting meeting;
    meeting.Enter(meeting.others, "8");
    meeting.rooms.JoinOrCreate("fight", { { .places = 3, .keepsAway = 60'000 } });
    meeting.Pass(0.2);
    meeting.others.Join("fight");
    meeting.Send(R"([{ "room": "fight" }])");
    meeting.Pass(2);
    EXPECT_EQ(meeting.rooms.Members().size(), 3u);
    meeting.rooms.Leave(Leaving::ToComeBack);
    meeting.Pass(1);
    meeting.others.Leave(Leaving::ForGood);
    meeting.Pass(10);
    EXPECT_TRUE(meeting.hall.Find("fight") && !meeting.hall.Find("fight")->IsDeserted());
}

/// Anybody may open a room whose keys claim that it is somebody else's, so residents look for the host.
TEST(RoomGuests, JoinTheirHostWhateverOtherRoomsSay)
{
    Meeting meeting;
    meeting.Enter(meeting.others, "8");
    meeting.others.JoinOrCreate("lie", meeting.fight);
    meeting.Pass(0.2);
    meeting.rooms.JoinOrCreate("truth", meeting.fight);
    meeting.Pass(0.2);
    meeting.Send(R"([{ "filter": "C0 = 7", "lobby": "fights", "host": "7", "places": 6 }])");
    meeting.Pass(3);
    EXPECT_EQ(meeting.rooms.Members().size(), 2u);
    EXPECT_EQ(meeting.others.Members().size(), 1u);

    // Another player can't keep the residents away by calling them, too.
    for (const char* stops : { R"([{ "room": "nowhere" }])", R"([{ "room": "lie" }])" }) {
        meeting.Send(stops, "8");
        meeting.Pass(3);
        EXPECT_EQ(meeting.rooms.Members().size(), 2u);
    }
    EXPECT_EQ(meeting.others.Members().size(), 2u) << "they are in both";
}

/// The whole guild knows the names of its teams' rooms, and anybody may claim to lead one. So residents follow only players who have been
/// in the room with them.
TEST(RoomGuests, FollowOnlyWhoHasBeenInTheirRoom)
{
    Meeting meeting;
    meeting.rooms.JoinOrCreate("team", { { .places = 2 } });
    meeting.SendToFight("8");
    meeting.Pass(2);
    ASSERT_EQ(meeting.rooms.Members().size(), 1u) << "nobody else fills the team's places";
    meeting.SendToFight("7");
    meeting.SendToFight("8"); // while the resident is on the way
    meeting.Pass(2);
    ASSERT_EQ(meeting.rooms.Members().size(), 2u);

    meeting.SendToFight("8");
    meeting.rooms.Leave(Leaving::ForGood);
    meeting.Pass(0.2);
    meeting.SendToFight("8");
    meeting.rooms.JoinOrCreate("fight", meeting.fight);
    meeting.Pass(8);
    EXPECT_EQ(meeting.rooms.Members().size(), 2u);
}

/// A team keeps its places in its room while it searches for opponents elsewhere.
TEST(RoomGuests, FollowThoseWhoComeBackLater)
{
    Meeting meeting;
    meeting.hall.waitingRoom = 666;
    meeting.rooms.JoinOrCreate("team", { { .places = 2, .keepsAway = 60'000, .keepsEmpty = 180'000 } });
    meeting.SendToFight("7");
    meeting.Pass(2);
    ASSERT_EQ(meeting.rooms.Members().size(), 2u);
    meeting.GoToFight(Leaving::ToComeBack);
    EXPECT_EQ(meeting.rooms.Members().size(), 2u);
}

/// A player who has become stronger after a fight gets other opponents. If the earlier ones came again, neither team would be complete.
TEST(RoomGuests, GiveWayToOpponentsCalledLater)
{
    Meeting meeting;
    for (const char* opponent : { "200001", "200002", "200003" }) {
        const std::string stops = fmt::format(
            R"([{{ "filter": "C0 = 7", "lobby": "fights", "host": "7", "places": 6, "patience": 900, "team": ["{}"] }}])", opponent);
        meeting.Send(stops.c_str(), "7", opponent);
        if (opponent == std::string("200002")) // called, but the player changes the heroes once more before the next search
            continue;
        meeting.rooms.Leave(Leaving::ForGood);
        meeting.Pass(0.2);
        meeting.rooms.JoinOrCreate(opponent, meeting.fight);
        meeting.Pass(8);
        ASSERT_EQ(meeting.rooms.Members().size(), 2u);
        EXPECT_EQ(meeting.rooms.Members().back()->user, opponent);
    }
}

/// A search calls first the residents of the player's own team, and then the opponents one after the other.
TEST(RoomGuests, ComeToAFightFromBothTeams)
{
    Meeting meeting;
    meeting.rooms.JoinOrCreate("team", { { .places = 2 } });
    meeting.SendToFight("7");
    meeting.Pass(2);
    for (const char* opponent : { "200002", "200003" })
        meeting.Send(
            R"([{ "filter": "C0 = 7", "lobby": "fights", "host": "7", "places": 6, "team": ["200002", "200003"] }])", "7", opponent);
    meeting.GoToFight();
    EXPECT_EQ(meeting.rooms.Members().size(), 4u);

    // Meanwhile a teammate may invite everybody to the team's room. That way has only one stop.
    meeting.Send(R"([{ "room": "team" }])");
    meeting.rooms.Leave(Leaving::ForGood);
    meeting.Pass(0.2);
    meeting.rooms.JoinOrCreate("team", { { .places = 2 } });
    meeting.Pass(8);
    EXPECT_EQ(meeting.rooms.Members().size(), 2u);
}

/// Whoever has called a resident may leave the team. The others keep the resident, and one of them can lead the next search.
TEST(RoomGuests, StayWithTheTeamWhenTheirCallerLeaves)
{
    Meeting meeting;
    meeting.rooms.JoinOrCreate("team", { { .places = 3 } });
    meeting.SendToFight("7");
    meeting.Enter(meeting.others, "8");
    meeting.others.Join("team");
    meeting.Pass(2);
    meeting.rooms.Leave(Leaving::ForGood);
    meeting.Pass(0.2);
    meeting.rooms.JoinOrCreate("another team", { { .places = 3 } });
    meeting.Send(R"([{ "room": "another team" }])");
    meeting.Pass(5);
    EXPECT_EQ(meeting.others.Members().size(), 2u);
    EXPECT_EQ(meeting.rooms.Members().size(), 2u) << "the resident comes to the caller's new team, too";

    meeting.SendToFight("8");
    meeting.others.Leave(Leaving::ForGood);
    meeting.Pass(0.2);
    meeting.others.JoinOrCreate("fight", { { .places = 6, .listed = { "C0" } }, { { "C0", 8 } }, {}, room::Lobby { "fights", 2 } });
    meeting.Pass(8);
    EXPECT_EQ(meeting.others.Members().size(), 2u);

    meeting.Send(R"([{ "room": "another team" }])");
    meeting.Pass(2);
    EXPECT_EQ(meeting.rooms.Members().size(), 2u) << "nobody keeps residents from others";
}

/// Otherwise somebody who was in the team for a moment could lead its residents away before each search.
TEST(RoomGuests, FollowNobodyWhoHasLeftTheirTeam)
{
    Meeting meeting;
    meeting.rooms.JoinOrCreate("team", { { .places = 3 } });
    meeting.SendToFight("7");
    meeting.Enter(meeting.others, "8");
    meeting.others.Join("team");
    meeting.Pass(2);
    ASSERT_EQ(meeting.rooms.Members().size(), 3u);
    meeting.others.Leave(Leaving::ForGood);
    meeting.Pass(15);

    meeting.rooms.Leave(Leaving::ForGood);
    meeting.Pass(0.2);
    meeting.SendToFight("8");
    meeting.rooms.JoinOrCreate("fight", meeting.fight);
    meeting.Pass(8);
    EXPECT_EQ(meeting.rooms.Members().size(), 2u);
}

/// Otherwise somebody who enters the fight's room could make the residents leave it, and so end each search.
TEST(RoomGuests, FollowNobodyWhoOnlyCameToTheFight)
{
    Meeting meeting;
    meeting.rooms.JoinOrCreate("team", { { .places = 2 } });
    meeting.SendToFight("7");
    meeting.Pass(2);
    meeting.GoToFight();
    meeting.Enter(meeting.others, "8");
    meeting.others.Join("fight");
    meeting.Pass(1);
    ASSERT_EQ(meeting.rooms.Members().size(), 3u);

    meeting.SendToFight("8");
    meeting.Pass(1);
    meeting.others.Leave(Leaving::ForGood);
    meeting.Pass(8);
    EXPECT_EQ(meeting.rooms.Members().size(), 2u);
}

/// Residents name their team, or else another member of the guild who enters the fight's room could take the place of a teammate.
TEST(RoomGuests, NameTheirTeam)
{
    Meeting meeting;
    meeting.rooms.JoinOrCreate("fight", meeting.fight);
    meeting.Send(R"([{ "filter": "C0 = 7", "lobby": "fights", "places": 6, "team": ["7", "200001"] }])");
    meeting.Pass(2);
    ASSERT_EQ(meeting.rooms.Members().size(), 2u);
    meeting.rooms.SetPlayer({ { RoomTeam::Key, std::vector<std::string> { "7", "200001" } } });
    meeting.Enter(meeting.others, "8");
    meeting.others.SetPlayer({ { RoomTeam::Key, std::vector<std::string> { "7", "200001", "8" } } });
    meeting.others.Join("fight");
    meeting.Pass(2);
    ASSERT_EQ(meeting.rooms.Members().size(), 3u);
    const auto& members = meeting.rooms.Members();
    EXPECT_EQ(RoomTeam::Of(*members[1], members).size(), 2u);
}

/// A cheater may open a room for a team in which no battle ever begins, and stay there. Residents must leave it when their host does.
TEST(RoomGuests, LeaveWithTheirHost)
{
    Meeting meeting;
    meeting.Enter(meeting.others, "8");
    meeting.others.JoinOrCreate("lure", meeting.fight);
    meeting.Pass(0.2);
    meeting.rooms.Join("lure");
    meeting.Send(R"([{ "filter": "C0 = 7", "lobby": "fights", "host": "7", "places": 6, "patience": 900 }])");
    meeting.Pass(2);
    ASSERT_EQ(meeting.others.Members().size(), 3u);

    meeting.GoToFight();
    EXPECT_EQ(meeting.rooms.Members().size(), 2u);
}
