#include "core/globaldata.h"
#include "features/pvp/screens/seasons/matchingflow.h"
#include "net/replyloader.h"
#include "testing/roomtest.h"
#include "ui/framework/main/maincontroller.h"

namespace {

/// A player who searches for a ranked match, and another one who has only a connection to the room server.
class MatchingTest : public RoomTest {
protected:
    void LookForAMatch(const char* kind = "1v1")
    {
        GoToTown();
        MainController::OpenUI("RankingCompetition");
        ASSERT_TRUE(client.PassUntil([&] { return client.ui->Find("btn_GoFight") != nullptr; }));
        client.Pass(1);
        for (const Ref<MatchingFlow>& search : client.ui->object->FindAll<MatchingFlow>(Look::Everywhere))
            search->PVPType = kind;
        client.ui->Find("btn_GoFight")->click();
    }

    void Join(const std::string& account, int32_t teamSize = 1)
    {
        ConnectOther(account);
        other.JoinAny({ fmt::format("C1 = {}", teamSize), uint8_t(2 * teamSize + 1), { "-99999" }, room::Lobby { "Matching", 2 } });
    }
};

}

TEST_F(MatchingTest, WhoeverLooksAtTheSameTimeIsMetInARoom)
{
    LookForAMatch();
    ASSERT_TRUE(Both([&] { return mine.IsInRoom() && !mine.IsOffline(); }));
    Join("anna");
    ASSERT_TRUE(AreTogether());
    EXPECT_EQ(other.Members().front()->keys.At("np1").To<int32_t>(), UserVO::uid);
    // No battle server can be started in this test. The players wait together, and no robot is added.
    PassInRoom(20);
    EXPECT_FALSE(mine.IsOffline());
    EXPECT_EQ(mine.Members().size(), 2);
    // When the other player has left, the search continues in another room.
    const std::string room = mine.Current()->name;
    other.Leave(Leaving::ForGood);
    EXPECT_TRUE(Both([&] { return mine.IsInRoom() && mine.Current()->name != room; }));
}

TEST_F(MatchingTest, ResidentsCompleteTheTeamsOfPlayersWhoWaitTogether)
{
    LookForAMatch("2v2");
    ASSERT_TRUE(Both([&] { return mine.IsInRoom() && !mine.IsOffline(); }));
    Join("anna", 2);
    ASSERT_TRUE(AreTogether());
    EXPECT_TRUE(Both([&] { return mine.Members().size() == 4; }, 25));
    EXPECT_FALSE(mine.IsOffline());
    // No battle server can be started in this test.
    PassInRoom(45);
    EXPECT_TRUE(mine.IsOffline());
    EXPECT_EQ(mine.Members().size(), 4);
}

/// A player who cancels the search must leave the room. A missing hero would harm the team.
TEST_F(MatchingTest, WhoeverStopsGivesUpThePlace)
{
    LookForAMatch("2v2");
    ASSERT_TRUE(Both([&] { return mine.IsInRoom() && !mine.IsOffline(); }));
    Join("anna", 2);
    ASSERT_TRUE(AreTogether());
    for (const Ref<MatchingFlow>& search : client.ui->object->FindAll<MatchingFlow>(Look::Everywhere)) {
        search->Cancel();
        search->object->Active(false); // the screen does this after cancelling
    }
    const auto isThere = [](const Ptr<room::Player>& player) { return player->user == std::to_string(UserVO::uid); };
    // The player must not be kept as an absent member, either.
    EXPECT_TRUE(Both([&] { return std::ranges::none_of(other.Members(), isThere); }, 5));
}

/// After the player has cancelled, the panel stays open while its screen asks a question. No other room may be joined then.
TEST_F(MatchingTest, WhoeverHasStoppedIsLedIntoNoOtherRoom)
{
    LookForAMatch();
    ASSERT_TRUE(Both([&] { return mine.IsInRoom() && !mine.IsOffline(); }));
    client.ui->object->FindAll<MatchingFlow>().front()->Cancel();
    ASSERT_TRUE(Both([&] { return !mine.IsInRoom(); }));
    EXPECT_FALSE(Both([&] { return mine.IsInRoom(); }, 3));
}

/// If the player logs in on another device, the old device must not return to its room, as that would remove the new one.
TEST_F(MatchingTest, WhoeverPlaysOnAnotherDeviceIsNotThrownOut)
{
    LookForAMatch();
    ASSERT_TRUE(Both([&] { return mine.IsInRoom() && !mine.IsOffline(); }));
    Join("anna");
    ASSERT_TRUE(AreTogether());
    TakeBroadcast({ { "sigType", "unline" }, { "info", "" } });
    third.Connect(room::Dial({ "127.0.0.1", client.servers.rooms.RoomPort(), client.servers.rooms.Certificate() }), RoomLogin());
    ASSERT_TRUE(Both([&] { return third.IsConnected(); }));
    EXPECT_FALSE(Both([&] { return !third.IsConnected(); }, 3));
}

/// The server doesn't answer, so the player cancels the search and starts another one. Then both replies arrive, but only one opponent may
/// be added.
TEST_F(MatchingTest, AStoppedSearchBringsNoSecondOpponent)
{
    LookForAMatch();
    client.servers.game.holdsBack = true;
    const auto isAsking = [&] { return mine.IsOffline() && mine.IsInRoom(); };
    ASSERT_TRUE(client.PassUntil(isAsking, 60));
    client.Pass(1);
    const Ref<MatchingFlow> search = client.ui->object->FindAll<MatchingFlow>().front();
    search->Cancel();
    search->object->Active(false); // the screen does this after cancelling
    client.Pass(1);
    search->object->Active(true);
    ASSERT_TRUE(client.PassUntil(isAsking, 60));
    client.Pass(1);
    client.servers.game.SendHeldBack();
    client.Pass(0.5);
    EXPECT_EQ(mine.Members().size(), 2);
}

/// Timers run in game time, which is slower than the clock on a slow device. That of a cancelled search must not count on.
TEST_F(MatchingTest, TheWaitIsCountedInSecondsAndAnewInEachSearch)
{
    const auto counted = [&] {
        const std::string text = client.ui->TextOf("txtTime");
        return text.empty() ? -1 : std::atoi(text.c_str() + text.find(": ") + 2);
    };
    LookForAMatch();
    client.world.clock.LongestFrame(client.world.clock.StepLength()); // as after a battle
    ASSERT_TRUE(client.PassUntil([&] { return counted() == 0; }));
    client.Pass(4, 0.25);
    EXPECT_NEAR(counted(), 4, 1);
    client.servers.game.holdsBack = true;
    ASSERT_TRUE(client.PassUntil([&] { return mine.IsOffline() && mine.IsInRoom(); }, 60));
    client.Pass(0.1);
    EXPECT_GE(counted(), 4) << "the same search, although robots take the places";
    const Ref<MatchingFlow> search = client.ui->object->FindAll<MatchingFlow>().front();
    search->Cancel();
    search->object->Active(false); // the screen does this after cancelling
    client.Pass(4);
    GlobalData::I()->roomnetPort(1); // so that connecting takes a while
    search->object->Active(true);
    EXPECT_FALSE(client.PassUntil([&] { return counted() > 3; }, 3));
}

/// As with a tunnel to the servers that carries no UDP.
TEST_F(MatchingTest, WhoeverCannotReachOthersReadsSoBeforeARobotComes)
{
    GlobalData::I()->roomnetPort(1);
    LookForAMatch();
    const auto isTold
        = [&] { return client.ui->Find("txtContent") && client.ui->TextOf("txtContent").starts_with("Other players can't be reached"); };
    EXPECT_TRUE(client.PassUntil(isTold, 30));
}
