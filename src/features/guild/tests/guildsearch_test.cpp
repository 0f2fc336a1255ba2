#include "battle/modes/room/roombattle.h"
#include "battle/net/roomteam.h"
#include "battle/net/utility.h"
#include "core/constutility.h"
#include "data/base/rows.h"
#include "data/guild/rows.h"
#include "data/guild/warrecords.h"
#include "features/guild/screens/war/guildfightmatching.h"
#include "features/guild/screens/war/guildfightroomview.h"
#include "testing/roomtest.h"
#include "ui/framework/main/maincontroller.h"

namespace {

/// A player who searches opponents for a guild's team, and others who only have a connection to the room server.
class GuildSearch : public RoomTest {
protected:
    void OpenARoom(int32_t teamSize)
    {
        GoToTown();
        MainController::OpenUI("GuildFight");
        ASSERT_TRUE(client.PassUntil([&] { return client.ui->Find("awardListCell") != nullptr; }));
        client.Pass(1);
        city = Rows<Base_guild_fight>().First([teamSize](const Base_guild_fight& row) { return row.type == teamSize; });
        MainController::OpenUI(
            "GuildFightPanelRoom", { .data = New<GuildFightMapCell_VO>(city, User_guild_fight_period::Fighting, city->openSort) });
        ASSERT_TRUE(client.PassUntil([&] { return client.ui->Find("noListObj") != nullptr; }));
        client.Pass(1);
        Part<GuildFightRoomView>()->onClickCreate();
        ASSERT_TRUE(Both([&] { return mine.IsInRoom(); }));
        home = mine.Current()->name;
    }

    void Search()
    {
        const int32_t now = Singleton::Instance()->curServerTime();
        Load(json::object { { "user_guild_fight_period", { { "fight_stime", now - 60 }, { "fight_etime", now + 3000 } } } });
        Part<GuildFightMatching>()->ClickToMatch();
        ASSERT_TRUE(Both([&] { return mine.IsInRoom() && mine.Current()->name != home; }));
    }

    /// Connects the other player as a member of the same guild.
    void ConnectMate()
    {
        client.game.Find("anna").Record("user")["gid"] = client.game.Find("known").Has("gid");
        ConnectOther("anna");
    }

    /// Begins the search of a team of two, but lets the teammate leave instead of following.
    void SearchWithoutTheMate()
    {
        ASSERT_NO_FATAL_FAILURE(OpenARoom(2));
        ConnectMate();
        other.Join(home);
        ASSERT_TRUE(AreTogether());
        ASSERT_NO_FATAL_FAILURE(Search());
        other.Leave(Leaving::ForGood);
        ASSERT_TRUE(Both([&] { return !other.IsInRoom(); }));
    }

    /// Creates a cheat's room, which looks like one in which another guild's team waits for opponents.
    void LayATrap()
    {
        Connect(third, "ben");
        third.Create("trap",
            { { .places = 6, .listed = { "C0", "C1", "C2", "C3" } }, { { "C0", 1 }, { "C1", 0 }, { "C2", city->id }, { "C3", -1 } }, {},
                Part<GuildFightMatching>()->typedLobby() });
    }

    template <class Role> Ref<Role> Part() { return client.ui->object->FindAll<Role>(Look::Everywhere).front(); }

    Ptr<Base_guild_fight> city;
    std::string home; // name of the guild's room
};

}

/// When a player loses the connection during a search, the teammates end it. So the player must return to the guild's room, too, instead of
/// searching alone.
TEST_F(GuildSearch, WhoeverIsLostFollowsTheTeamHome)
{
    ASSERT_NO_FATAL_FAILURE(SearchWithoutTheMate());
    other.Join(mine.Current()->name);
    ASSERT_TRUE(AreTogether());
    mine.Disconnect(Leaving::ToComeBack);
    EXPECT_TRUE(Both([&] { return mine.IsInRoom() && mine.Current()->name == home; }));
}

/// A player without teammates searches on after losing the connection, or if the opponents leave before the battle begins, since nobody
/// else can have ended the search.
TEST_F(GuildSearch, WhoeverIsLeftAloneLooksOn)
{
    ASSERT_NO_FATAL_FAILURE(OpenARoom(1));
    ASSERT_NO_FATAL_FAILURE(Search());
    for (const bool isLost : { true, false }) {
        const std::string last = mine.Current()->name;
        isLost ? mine.Disconnect(Leaving::ToComeBack) : RoomBattle::OnServerCall()();
        ASSERT_TRUE(Both([&] { return mine.IsInRoom() && mine.Current()->name != last; })) << isLost;
        EXPECT_NE(mine.Current()->name, home) << isLost;
    }
}

/// The countdown of a search pauses while both teams are in the room. A cheat who leads the room and never requests a battle server must
/// not make it pause forever.
TEST_F(GuildSearch, NobodyWaitsForEverForWhoLeadsTheRoom)
{
    ASSERT_NO_FATAL_FAILURE(OpenARoom(1));
    ConnectOther("anna");
    const room::Lobby fights = Part<GuildFightMatching>()->typedLobby();
    other.Create("trap",
        { { .places = 4, .listed = { "C0", "C1", "C2", "C3" } }, { { "C0", 1 }, { "C1", 0 }, { "C2", city->id }, { "C3", -1 } }, {},
            fights });
    ASSERT_TRUE(Both([&] { return other.IsInRoom(); }));
    ASSERT_NO_FATAL_FAILURE(Search());
    ASSERT_EQ(mine.Current()->name, "trap");
    PassInRoom(125);
    EXPECT_TRUE(Both([&] { return mine.IsInRoom() && mine.Current()->name == home; }));
}

/// A cheat can end a search by bringing no hero, as the battle server then cancels the battle. The same player must not end the next
/// searches, too.
TEST_F(GuildSearch, WhoeverBroughtNoBattleStaysAwayForAWhile)
{
    const room::Player cheat { 2, "77" }, unlucky { 3, "78" };
    GuildFightSearch::LetDown(cheat, true);
    GuildFightSearch::LetDown(unlucky, false);
    EXPECT_TRUE(GuildFightSearch::HasLetDown(cheat));
    EXPECT_FALSE(GuildFightSearch::HasLetDown(unlucky));
    client.Pass(181);
    EXPECT_FALSE(GuildFightSearch::HasLetDown(cheat));
}

/// Each account can end only one search in some minutes, but one person may have dozens of accounts. After several of them, residents take
/// the place of the opponents.
TEST_F(GuildSearch, WhoeverIsLetDownByManyFightsResidents)
{
    ASSERT_NO_FATAL_FAILURE(OpenARoom(1));
    for (int32_t cheat = 71; cheat < 75; ++cheat) {
        EXPECT_FALSE(GuildFightSearch::IsLetDownByMany());
        GuildFightSearch::LetDown({ 2, std::to_string(cheat) }, false);
        client.Pass(cheat == 72 ? 65 : 0); // the first two were one team, and the others come in the next search, a minute later
    }
    ASSERT_NO_FATAL_FAILURE(Search());
    EXPECT_EQ(M_Utility::GetNetRoomProperties("C1", 0), GuildFightSearch::ForResidents);
    ConnectOther("anna");
    other.Join(mine.Current()->name);
    // runs only the other client, as the player's client would remove the opponent at once
    for (int32_t i = 0; i < 5000 && !other.IsInRoom(); ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
        elsewhere.Frame(0.002);
    }
    EXPECT_TRUE(other.IsInRoom());
    EXPECT_TRUE(Both([&] { return !other.IsInRoom(); })) << "the next one is sent away at once";
    client.Pass(181);
    EXPECT_FALSE(GuildFightSearch::IsLetDownByMany());
}

/// Anybody can change a room in the guild's lobby again and again. Clients that show the list must not request it from the game server each
/// time, as their player would have to wait for all replies.
TEST_F(GuildSearch, WhoChangesARoomWithoutEndKeepsNobodyWaiting)
{
    ASSERT_NO_FATAL_FAILURE(OpenARoom(2));
    const room::Lobby lobby = Part<GuildFightRoomView>()->typedLobby();
    Part<GuildFightMatching>()->exit();
    ASSERT_TRUE(Both([&] { return !mine.IsInRoom(); }));
    MainController::OpenUI(
        "GuildFightPanelRoom", { .data = New<GuildFightMapCell_VO>(city, User_guild_fight_period::Fighting, city->openSort) });
    ASSERT_TRUE(Both([&] { return mine.IsInLobby(); }));
    ConnectOther("anna"); // isn't a member of the guild
    other.Create("den", { { .places = 4, .listed = { "C1" } }, { { "C1", 0 } }, {}, lobby });
    ASSERT_TRUE(Both([&] { return other.IsInRoom(); }));
    client.servers.asked.clear();
    for (int32_t i = 0; i < 300; ++i) {
        other.SetRoom({ { "C1", i } });
        Both([] { return false; }, 0.004);
    }
    EXPECT_LT(std::ranges::count(client.servers.asked, "GuildFight.getRoom"), 10);
}

TEST_F(GuildSearch, WhoeverIsAwayCanBeSentAway)
{
    ASSERT_NO_FATAL_FAILURE(OpenARoom(2));
    client.game.Find("anna").Record("user")["gid"] = client.game.Find("known").Has("gid");
    ASSERT_NO_FATAL_FAILURE(HoldAPlace());
    SendAway();
    EXPECT_FALSE(ComesBack());
}

/// A team's leader may begin one search after another and never open a room for the battle. The search covers the whole screen, so each
/// member must get time to leave the team.
TEST_F(GuildSearch, WhoLeadsATeamKeepsNobodySearching)
{
    ASSERT_NO_FATAL_FAILURE(OpenARoom(2));
    ConnectMate();
    other.Join(home);
    ASSERT_TRUE(AreTogether());
    mine.SetMaster(*mine.Find(2));
    ASSERT_TRUE(Both([&] { return other.IsMaster(); }));
    const Ref<RoomView> leaders = elsewhere.Create("page")->Add<RoomView>();
    leaders->Id(ConstUtility::NETROOMMASTERVIEWID);
    const auto begin = [&] { leaders->Call(To::Others, "BackPiPei", std::string("startPiPei")); };
    begin();
    ASSERT_TRUE(Both([&] { return !mine.IsInRoom(); }));
    Connect(third, "ben");
    const auto late = third.Join(home);
    EXPECT_TRUE(Both([&] { return late->isOver; }) && late->why == room::Refusal::Full) << "whoever searches comes back";
    client.Pass(1);
    Part<GuildFightMatching>()->test(); // the button "Stop"
    client.Pass(13);
    ASSERT_TRUE(Both([&] { return mine.IsInRoom() && mine.Current()->name == home; }));
    begin();
    EXPECT_FALSE(Both([&] { return !mine.IsInRoom(); }, 1)) << "there is time to leave";
    EXPECT_TRUE(Both([&] { return !mine.IsInRoom(); }, 4)) << "whoever stays goes with the others";
}

TEST_F(GuildSearch, WhoHasStoppedOneCanBeginTheNextAtOnce)
{
    ASSERT_NO_FATAL_FAILURE(OpenARoom(1));
    ASSERT_NO_FATAL_FAILURE(Search());
    Part<GuildFightMatching>()->test(); // the button "Stop"
    ASSERT_TRUE(Both([&] { return mine.IsInRoom() && mine.Current()->name == home; }));
    Search();
}

/// Somebody from another guild could wait in the room forever, without a team, and no other guild would find it. So the place becomes free
/// again after a while.
TEST_F(GuildSearch, WhoBringsNoTeamMakesRoomForOthers)
{
    ASSERT_NO_FATAL_FAILURE(SearchWithoutTheMate());
    const std::string fight = mine.Current()->name;
    other.Join(fight);
    ASSERT_TRUE(AreTogether());
    Connect(third, "ben");
    third.Join(fight);
    ASSERT_TRUE(Both([&] { return third.IsInRoom(); }));
    PassInRoom(21);
    EXPECT_TRUE(Both([&] { return !third.IsInRoom(); }));
    EXPECT_TRUE(mine.IsInRoom() && mine.Current()->name == fight && other.IsInRoom());
    EXPECT_TRUE(Both([&] { return M_Utility::GetNetRoomProperties("C1", -1) == 0; })) << "the next guild finds it";
    Connect(third, "clara"); // another cheat, who takes over the place
    third.Join(fight);
    ASSERT_TRUE(Both([&] { return third.IsInRoom(); }));
    client.Pass(9);
    EXPECT_TRUE(Both([&] { return !third.IsInRoom(); }));
    EXPECT_TRUE(Both([&] { return M_Utility::GetNetRoomProperties("C1", 0) == GuildFightSearch::ForResidents; }));
}

/// Opponents enter the room one after the other. Strangers who enter between them must not make their team seem complete, since the battle
/// would begin and be cancelled.
TEST_F(GuildSearch, WhoSlipsInBeginsNoBattle)
{
    ASSERT_NO_FATAL_FAILURE(OpenARoom(2));
    const int32_t guild = int32_t(client.game.Find("known").Has("gid"));
    GuildFightSearch search(city, guild, {}, { { mine.Me()->user, "2" }, UserVO::uid, true });
    struct Member {
        int32_t guild;
        std::vector<std::string> team;
        bool isComplete;
    };
    const std::vector<std::string> rivals { "5", "6" };
    for (int32_t number = 2; const Member& member :
        { Member { 0, {}, false }, { 1, { "3", "5" }, false }, { 2, {}, false }, { 1, rivals, false }, { 1, rivals, true } }) {
        const room::Keys keys { { ConstUtility::NETPLAYERGUILDID, guild + member.guild }, { RoomTeam::Key, member.team } };
        mine.AddLocal(New<room::Player>(room::Player { number, std::to_string(number), "", keys }));
        EXPECT_EQ(search.IsComplete(mine), member.isComplete) << number;
        ++number;
    }
}

/// A cheat who waits in the room for a while and then leaves must not use up the time that the next guild gets for gathering its team.
TEST_F(GuildSearch, WhoWaitedInVainUsesUpNobodyElsesTime)
{
    ASSERT_NO_FATAL_FAILURE(SearchWithoutTheMate());
    const std::string fight = mine.Current()->name;
    other.Join(fight);
    ASSERT_TRUE(AreTogether());
    for (const auto& [account, seconds] : { std::pair("ben", 18), std::pair("ben", 5), std::pair("clara", 7) }) {
        Connect(third, account);
        third.Join(fight);
        ASSERT_TRUE(Both([&] { return third.IsInRoom(); })) << account;
        client.Pass(seconds);
        EXPECT_FALSE(Both([&] { return !third.IsInRoom(); }, 0.5)) << account;
        third.Leave(Leaving::ForGood);
        ASSERT_TRUE(Both([&] { return !third.IsInRoom() && mine.Members().size() == 2; }));
    }
}

/// Another guild's room may be led by a cheat, who removes a teammate or requests the battle server too early. That ends one search, but
/// must not end the next ones.
TEST_F(GuildSearch, WhoLeadsAnotherRoomEndsNoFurtherSearch)
{
    ASSERT_NO_FATAL_FAILURE(OpenARoom(2));
    ConnectMate();
    LayATrap();
    ASSERT_TRUE(Both([&] { return third.IsInRoom(); }));
    const auto follow = [&](const std::string& room) {
        other.Leave(Leaving::ForGood);
        ASSERT_TRUE(Both([&] { return !other.IsInRoom(); }));
        other.Join(room);
        ASSERT_TRUE(Both([&] { return other.IsInRoom() && mine.Members().size() == other.Members().size(); }));
    };
    other.Join(home);
    ASSERT_TRUE(AreTogether());
    ASSERT_NO_FATAL_FAILURE(Search());
    ASSERT_EQ(mine.Current()->name, "trap");
    follow("trap");
    third.Remove(*other.Me());
    ASSERT_TRUE(Both([&] { return mine.IsInRoom() && mine.Current()->name == home; }));
    follow(home);
    ASSERT_NO_FATAL_FAILURE(Search());
    EXPECT_NE(mine.Current()->name, "trap");
}

/// When the battle server calls both teams, the game server receives who fights against whom.
TEST_F(GuildSearch, TeamsThatMeetFight)
{
    ASSERT_NO_FATAL_FAILURE(OpenARoom(1));
    ASSERT_NO_FATAL_FAILURE(Search());
    server::Player& opponent = client.game.Find("anna");
    client.game.Ask(opponent, "Main.test", { { "roleId", 1001 }, { "name", "Anna" } });
    opponent.Record("user")["gid"] = client.game.Find("known").Has("gid") + 1;
    ConnectOther("anna");
    other.SetPlayer({ { ConstUtility::NETPLAYERHEROID, std::vector { 1001 } }, { ConstUtility::NETPLAYERGETNETALLINFO, true } });
    other.Join(mine.Current()->name);
    ASSERT_TRUE(AreTogether());
    M_Utility::SetNetRoomProperties({ { ConstUtility::NETROOMWAYTYPE, "3v3" } });
    RoomBattle::OnServerCall()();
    EXPECT_TRUE(Both([&] { return std::ranges::count(client.servers.asked, "GuildFight.startFight") > 0; }));
}

TEST_F(GuildSearch, TeamsFightTogetherOrLookFurther)
{
    ASSERT_NO_FATAL_FAILURE(OpenARoom(2));
    ConnectMate();
    LayATrap();
    other.Join(home);
    ASSERT_TRUE(AreTogether());
    ASSERT_NO_FATAL_FAILURE(Search());
    ASSERT_EQ(mine.Current()->name, "trap");
    RoomBattle::OnServerCall()(); // the battle server calls while the teammate is still on the way
    EXPECT_TRUE(Both([&] { return mine.IsInRoom() && mine.Current()->name != "trap"; }));
    EXPECT_EQ(M_Utility::GetNetRoomProperties("C0", 0), UserVO::uid) << "the mate finds it";
}
