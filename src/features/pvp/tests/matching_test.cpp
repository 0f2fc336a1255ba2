#include "features/pvp/screens/seasons/matchingflow.h"
#include "net/replyloader.h"
#include "testing/roomtest.h"
#include "ui/framework/main/maincontroller.h"

namespace {

/// A player who looks for a ranked match, and another one who has only a line to the rooms.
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
    // There is no host of battle servers here. They wait together, and no robot comes.
    client.Pass(20);
    EXPECT_FALSE(mine.IsOffline());
    EXPECT_EQ(mine.Members().size(), 2);
    // When the other one has gone, the search goes on in another room.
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
    // There is no host of battle servers here.
    client.Pass(45);
    EXPECT_TRUE(mine.IsOffline());
    EXPECT_EQ(mine.Members().size(), 4);
}

/// An absent hero would let the others down, who wait for the rest of their teams.
TEST_F(MatchingTest, WhoeverStopsGivesUpThePlace)
{
    LookForAMatch("2v2");
    ASSERT_TRUE(Both([&] { return mine.IsInRoom() && !mine.IsOffline(); }));
    Join("anna", 2);
    ASSERT_TRUE(AreTogether());
    for (const Ref<MatchingFlow>& search : client.ui->object->FindAll<MatchingFlow>(Look::Everywhere)) {
        search->Cancel();
        search->object->Active(false); // as the screen does
    }
    const auto isThere = [](const Ptr<room::Player>& player) { return player->user == std::to_string(UserVO::uid); };
    EXPECT_TRUE(Both([&] { return std::ranges::none_of(other.Members(), isThere); }, 5)); // not even as somebody who is away
}

/// Its screen may still ask something, and the panel stays open meanwhile.
TEST_F(MatchingTest, WhoeverHasStoppedIsLedIntoNoOtherRoom)
{
    LookForAMatch();
    ASSERT_TRUE(Both([&] { return mine.IsInRoom() && !mine.IsOffline(); }));
    client.ui->object->FindAll<MatchingFlow>().front()->Cancel();
    ASSERT_TRUE(Both([&] { return !mine.IsInRoom(); }));
    EXPECT_FALSE(Both([&] { return mine.IsInRoom(); }, 3));
}

/// The device that was played before would come back into its room, and throw out the one that is played now.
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

/// The line is silent, so the player stops and tries again. Then both answers come.
TEST_F(MatchingTest, AStoppedSearchBringsNoSecondOpponent)
{
    LookForAMatch();
    client.servers.game.holdsBack = true;
    const auto isAsking = [&] { return mine.IsOffline() && mine.IsInRoom(); };
    ASSERT_TRUE(client.PassUntil(isAsking, 60));
    client.Pass(1);
    const Ref<MatchingFlow> search = client.ui->object->FindAll<MatchingFlow>().front();
    search->Cancel();
    search->object->Active(false); // as the screen does
    client.Pass(1);
    search->object->Active(true);
    ASSERT_TRUE(client.PassUntil(isAsking, 60));
    client.Pass(1);
    client.servers.game.LetGo();
    client.Pass(0.5);
    EXPECT_EQ(mine.Members().size(), 2);
}
