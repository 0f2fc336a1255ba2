#include "core/constutility.h"
#include "features/rooms/model/basenetconnection.h"
#include "features/rooms/screens/teamboss/teambossroomview.h"
#include "testing/roomtest.h"
#include "ui/framework/views/uiviewmanager.h"

using M::Network::BaseNetConnection;

namespace {

class WaitingInRooms : public RoomTest {
protected:
    void GoToTeamBosses()
    {
        GoToTown();
        UIViewSwitcher::LoadToState(UIController::Canvas(), "TeamBoss", ViewState::Show);
        ASSERT_TRUE(client.PassUntil([&] { return client.ui->Find("btnIn") != nullptr; }));
        client.Pass(1);
        client.ui->Find("btnIn")->click();
        ASSERT_TRUE(Both([&] { return mine.IsInLobby(); }));
    }
    Ref<TeamBossRoomView> Page()
    {
        for (Ref<GameObject> above = client.ui->Find("btnCreate")->object; above; above = above->transform->Parent())
            if (const Ref<TeamBossRoomView> page = above->Find<TeamBossRoomView>())
                return page;
        return nullptr;
    }
};

}

/// A cheat who leads the room could say for ever that the battle is about to begin.
TEST_F(WaitingInRooms, WhoLeadsARoomHoldsNobodyForLong)
{
    GoToTown();
    ConnectOther("anna");
    other.Create("den", { { .places = 4 } });
    const Ref<BaseNetConnection> page = client.world.Create("page")->Add<BaseNetConnection>();
    page->SetNetRoomViewID();
    ASSERT_TRUE(Both([&] { return mine.IsInLobby() && other.IsInRoom(); }));
    mine.Join("den");
    ASSERT_TRUE(AreTogether());

    const Ref<RoomView> leaders = elsewhere.Create("page")->Add<RoomView>();
    leaders->Id(ConstUtility::NETROOMMASTERVIEWID);
    const auto hold = [&] { leaders->Call(To::Others, "RumqRPC_OnEventCall", int16_t(1)); };
    const auto isHeld = [&] { return bool(client.world.Find("TipBlock")); };
    hold();
    ASSERT_TRUE(Both(isHeld));
    client.Pass(46);
    EXPECT_FALSE(isHeld());
    hold();
    EXPECT_FALSE(Both(isHeld, 1));
    EXPECT_TRUE(mine.IsInRoom());
}

/// The same while a team is about to set out, also in a room that its leader has closed.
TEST_F(WaitingInRooms, WhoLeadsATeamHoldsNobodyForLong)
{
    ASSERT_NO_FATAL_FAILURE(GoToTeamBosses());
    ConnectOther("anna");
    other.Create("den", { { .places = 5 }, {}, {}, mine.Lobby() });
    ASSERT_TRUE(Both([&] { return other.IsInRoom(); }));
    mine.Join("den");
    ASSERT_TRUE(AreTogether());

    const Ref<RoomView> leaders = elsewhere.Create("page")->Add<RoomView>();
    leaders->Id(ConstUtility::NETROOMMASTERVIEWID);
    leaders->Call(To::Others, "BattleStart");
    room::Options closed = other.Current()->options;
    closed.isOpen = false;
    other.SetOptions(closed);
    ASSERT_TRUE(Both([&] { return client.world.Find("TipBlock") && !mine.Current()->options.isOpen; }));
    client.Pass(46);
    EXPECT_FALSE(client.world.Find("TipBlock"));
    EXPECT_TRUE(Both([&] { return !mine.IsInRoom(); }));
}

/// Each change of a member makes the leader tell the others. Two who change as often as anybody may would get the leader cut off for
/// sending too much.
TEST_F(WaitingInRooms, WhoChangesWithoutEndThrowsNobodyOut)
{
    ASSERT_NO_FATAL_FAILURE(GoToTeamBosses());
    client.ui->Find("btnCreate")->click();
    ASSERT_TRUE(Both([&] { return mine.IsInRoom(); }));
    for (const auto& [cheat, account] : { std::pair(&other, "anna"), { &third, "ben" } }) {
        Connect(*cheat, account);
        cheat->Join(mine.Current()->name);
        ASSERT_TRUE(Both([&] { return cheat->IsInRoom(); }));
    }
    for (int32_t hero = 0; hero < 950; ++hero) {
        other.SetPlayer({ { ConstUtility::NETPLAYERHEROID, std::vector { hero } } });
        third.SetPlayer({ { ConstUtility::NETPLAYERHEROID, std::vector { hero } } });
    }
    Both([] { return false; }, 0.5);
    EXPECT_TRUE(mine.IsInRoom() && mine.IsMaster());
    EXPECT_TRUE(other.IsInRoom() && third.IsInRoom());
}

/// Such as with another version of the game than the host's: nothing else would say why nobody is met.
TEST_F(WaitingInRooms, WhoeverTheRoomsRefuseIsTold)
{
    ASSERT_NO_FATAL_FAILURE(GoToTeamBosses());
    EXPECT_FALSE(UIViewManager::HasPanelActiv("TipSys"));
    UserVO::sessionkey = "of another version";
    mine.Disconnect(Leaving::ForGood); // the page dials anew
    EXPECT_TRUE(Both([] { return UIViewManager::HasPanelActiv("TipSys"); }));
}

/// Who cuts the line again and again holds a friend's place for ever, unless the leader can free it.
TEST_F(WaitingInRooms, WhoeverIsAwayCanBeSentAway)
{
    ASSERT_NO_FATAL_FAILURE(GoToTeamBosses());
    client.ui->Find("btnCreate")->click();
    ASSERT_TRUE(Both([&] { return mine.IsInRoom(); }));
    ASSERT_NO_FATAL_FAILURE(HoldAPlace());
    SendAway();
    EXPECT_FALSE(ComesBack());
}

/// The leader has begun and left while the own line was lost.
TEST_F(WaitingInRooms, WhoeverFindsTheTeamGoneSeesTheListAgain)
{
    ASSERT_NO_FATAL_FAILURE(GoToTeamBosses());
    ConnectOther("anna");
    other.Create("den", { { .places = 5 }, {}, {}, mine.Lobby() });
    ASSERT_TRUE(Both([&] { return other.IsInRoom(); }));
    mine.Join("den");
    ASSERT_TRUE(AreTogether());
    const Ref<RoomView> leaders = elsewhere.Create("page")->Add<RoomView>();
    leaders->Id(ConstUtility::NETROOMMASTERVIEWID);
    leaders->Call(To::Others, "BattleStart");
    ASSERT_TRUE(Both([&] { return bool(client.world.Find("TipBlock")); }));
    mine.Disconnect(Leaving::ToComeBack);
    other.Leave(Leaving::ForGood);
    EXPECT_TRUE(Both([&] { return !client.world.Find("TipBlock") && client.ui->Find("btnRefresh"); }, 20));
}

/// One who has lost the line may stay there for a while.
TEST_F(WaitingInRooms, SeveralPressesSendOnePlayerAway)
{
    ASSERT_NO_FATAL_FAILURE(GoToTeamBosses());
    const Ref<Widget> open = client.ui->Find("btnCreate");
    const Ref<TeamBossRoomView> page = Page();
    open->click();
    ASSERT_TRUE(Both([&] { return mine.IsInRoom(); }));
    ConnectOther("anna");
    other.Join(mine.Current()->name);
    ASSERT_TRUE(AreTogether());
    for (int i = 0; i < 4; ++i)
        page->KictOut(client.game.Find("anna").Uid());
    page->ClossRoomInfoView();
    ASSERT_TRUE(Both([&] { return mine.IsInLobby(); }));
    open->click();
    ASSERT_TRUE(Both([&] { return mine.IsInRoom(); }));
    EXPECT_TRUE(mine.Current()->options.isVisible);
}

/// Somebody with many accounts takes each place that becomes free before a friend can come.
TEST_F(WaitingInRooms, WhoeverIsCrowdedOutOpensARoomForFriends)
{
    ASSERT_NO_FATAL_FAILURE(GoToTeamBosses());
    const Ref<Widget> open = client.ui->Find("btnCreate");
    const Ref<TeamBossRoomView> page = Page();
    open->click();
    ASSERT_TRUE(Both([&] { return mine.IsInRoom(); }));
    EXPECT_TRUE(mine.Current()->options.isVisible);
    for (const char* cheat : { "anna", "ben", "cleo" }) {
        ConnectOther(cheat);
        other.Join(mine.Current()->name);
        ASSERT_TRUE(AreTogether());
        page->KictOut(client.game.Find(cheat).Uid());
        ASSERT_TRUE(Both([&] { return !other.IsInRoom(); }));
        other.Disconnect(Leaving::ForGood);
    }
    page->ClossRoomInfoView();
    ASSERT_TRUE(Both([&] { return mine.IsInLobby(); }));
    open->click();
    ASSERT_TRUE(Both([&] { return mine.IsInRoom(); }));
    EXPECT_FALSE(mine.Current()->options.isVisible);
    ConnectOther("dora");
    other.Join(mine.Current()->name);
    EXPECT_TRUE(AreTogether());
}
