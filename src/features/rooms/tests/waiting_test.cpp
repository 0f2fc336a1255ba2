#include "core/constutility.h"
#include "data/tables/challenges.h"
#include "features/rooms/model/basenetconnection.h"
#include "features/rooms/model/roombattle.h"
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

/// A cheat who leads the room could claim forever that the battle is about to begin. The other players' screens must be unblocked after
/// some time.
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

/// The same test for a team whose battle is about to begin, even if its leader has closed the room.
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

/// Whenever a member changes something, the room's leader notifies the others. Two members who do that as often as possible must not make
/// the leader send so much that the room server disconnects the leader.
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

/// The room server refuses clients of another version, for example. The player must see the reason, as otherwise it would be unclear why
/// there are no other players.
TEST_F(WaitingInRooms, WhoeverTheRoomsRefuseIsTold)
{
    ASSERT_NO_FATAL_FAILURE(GoToTeamBosses());
    EXPECT_FALSE(UIViewManager::HasPanelActiv("TipSys"));
    UserVO::sessionkey = "of another version";
    mine.Disconnect(Leaving::ForGood); // The page connects again by itself.
    EXPECT_TRUE(Both([] { return UIViewManager::HasPanelActiv("TipSys"); }));
}

/// A player who interrupts the connection again and again could keep a friend's place forever, so the leader must be able to remove absent
/// members.
TEST_F(WaitingInRooms, WhoeverIsAwayCanBeSentAway)
{
    ASSERT_NO_FATAL_FAILURE(GoToTeamBosses());
    client.ui->Find("btnCreate")->click();
    ASSERT_TRUE(Both([&] { return mine.IsInRoom(); }));
    ASSERT_NO_FATAL_FAILURE(HoldAPlace());
    SendAway();
    EXPECT_FALSE(ComesBack());
}

/// A cheat whose card couldn't be shown would have no button for sending it away, and keep the place from friends in each room.
TEST_F(WaitingInRooms, WhoeverSendsStrangeNumbersCanBeSentAway)
{
    using Const = ConstUtility;
    ASSERT_NO_FATAL_FAILURE(GoToTeamBosses());
    client.ui->Find("btnCreate")->click();
    ASSERT_TRUE(Both([&] { return mine.IsInRoom(); }));
    struct Strange {
        const char *account, *level, *power;
        int32_t stars, upgrade;
    };
    for (const Strange& cheat : { Strange { "anna", "99999999999", "1", 1, 0 }, { "ben", "1", "99999999999", 1, 0 },
             { "cleo", "2147483647", "0", INT32_MAX, INT32_MAX }, { "dora", "-1", "-1", INT32_MIN, INT32_MIN } }) {
        ConnectOther(cheat.account);
        other.SetPlayer({ { Const::NETPLAYERLV, cheat.level }, { Const::NETPLAYERPOWER, cheat.power }, { Const::NETPLAYERPID, 1001 },
            { Const::NETPLAYERGROW, cheat.stars }, { Const::NETPLAYERUPGRADE, cheat.upgrade } });
        other.Join(mine.Current()->name);
        ASSERT_TRUE(AreTogether()) << cheat.account;
        Both([] { return false; }, 1); // until the page shows the cheat
        SendAway();
        ASSERT_EQ(mine.Members().size(), 1) << cheat.account;
    }
}

/// The leader has begun the battle and left while the player's connection was lost.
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

/// The leader has begun the battle and closed the room while the player's connection was lost.
TEST_F(WaitingInRooms, WhoeverComesBackLateFollowsTheTeam)
{
    ASSERT_NO_FATAL_FAILURE(GoToTeamBosses());
    ConnectOther("anna");
    other.Create("den", { { .places = 5, .keepsAway = 60'000 }, {}, {}, mine.Lobby() });
    ASSERT_TRUE(Both([&] { return other.IsInRoom(); }));
    mine.Join("den");
    ASSERT_TRUE(AreTogether());
    mine.Disconnect(Leaving::ToComeBack); // The page connects again by itself.
    const Ref<RoomView> leaders = elsewhere.Create("page")->Add<RoomView>();
    leaders->Id(ConstUtility::NETROOMMASTERVIEWID);
    leaders->Call(To(To::Others).Buffered(), "BattleStart");
    room::Options closed = other.Current()->options;
    closed.isOpen = false;
    other.SetOptions(closed);
    EXPECT_TRUE(Both([&] { return mine.IsInRoom() && !mine.Current()->options.isOpen && client.world.Find("TipBlock"); }, 20));
}

/// The game server may refuse the fight, for example if the player has used up the attempts on another device. That closes the connection.
TEST_F(WaitingInRooms, WhoeverIsRefusedTheFightMeetsOthersAgain)
{
    ASSERT_NO_FATAL_FAILURE(GoToTeamBosses());
    const Ref<Widget> open = client.ui->Find("btnCreate");
    const int32_t boss = Page()->vo->vo->id;
    open->click();
    ASSERT_TRUE(Both([&] { return mine.IsInRoom(); }));
    ConnectOther("anna");
    other.Join(mine.Current()->name);
    ASSERT_TRUE(AreTogether());
    client.game.Find("known").Add("user_teamboss", { { "cid", boss }, { "roomid", 0 }, { "lead", 0 }, { "num", 3 }, { "buynum", 0 } });
    RoomBattle::OnServerCall()();
    ASSERT_TRUE(Both([&] { return !mine.IsInRoom(); }));
    EXPECT_TRUE(Both([&] { return mine.IsInLobby() && open->touch == Touchable::On; }));
    EXPECT_FALSE(client.world.Find("TipBlock"));
}

/// An absent player is removed only after a while. Pressing the button several times must not remove anybody else.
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

/// A cheat with many accounts takes each free place before a friend can. After removing several of them, the player's next room must be
/// hidden.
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
