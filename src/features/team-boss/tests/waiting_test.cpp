#include "battle/modes/room/roombattle.h"
#include "battle/net/basenetconnection.h"
#include "core/constutility.h"
#include "data/base/rows.h"
#include "data/dungeons/challengerows.h"
#include "features/team-boss/screens/teamboss/teambossroomview.h"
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
    /// Opens the page of a boss's team, and joins the room "den" there, which the other player leads.
    void JoinTheDen(const room::Options& options = { .places = 5 })
    {
        ASSERT_NO_FATAL_FAILURE(GoToTeamBosses());
        ConnectOther("anna");
        other.Create("den", { options, {}, {}, mine.Lobby() });
        ASSERT_TRUE(Both([&] { return other.IsInRoom(); }));
        mine.Join("den");
        ASSERT_TRUE(AreTogether());
    }
    /// Returns a page of the other player, who can call the members' pages through it.
    Ref<RoomView> OthersPage()
    {
        const Ref<RoomView> page = elsewhere.Create("page")->Add<RoomView>();
        page->Id(ConstUtility::NETROOMMASTERVIEWID);
        return page;
    }
    Ref<TeamBossRoomView> Page() { return client.ui->object->FindAll<TeamBossRoomView>().at(0); }
};

/// Requests a battle server in each room, and counts how often none was free.
struct Caller : BaseNetConnection {
    void OnAfterFrame() override
    {
        BaseNetConnection::OnAfterFrame();
        if (rooms.IsInRoom())
            CallBattleServer(/*blocksAll=*/false);
    }
    void OnServersBusy() override { ++failures; }

    int32_t failures = 0;
};

}

DESCRIBE(Caller)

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

    const Ref<RoomView> leaders = OthersPage();
    const auto hold = [&] { leaders->Call(To::Others, "RumqRPC_OnEventCall", int16_t(1)); };
    const auto isHeld = [&] { return bool(client.world.Find("TipBlock")); };
    hold();
    ASSERT_TRUE(Both(isHeld));
    PassInRoom(46);
    EXPECT_FALSE(isHeld());
    hold();
    EXPECT_FALSE(Both(isHeld, 1));
    EXPECT_TRUE(mine.IsInRoom());
}

/// The same test for a team whose battle is about to begin, even if its leader has closed the room.
TEST_F(WaitingInRooms, WhoLeadsATeamHoldsNobodyForLong)
{
    ASSERT_NO_FATAL_FAILURE(JoinTheDen());

    const Ref<RoomView> leaders = OthersPage();
    leaders->Call(To::Others, "BattleStart");
    room::Options closed = other.Current()->options;
    closed.isOpen = false;
    other.SetOptions(closed);
    ASSERT_TRUE(Both([&] { return client.world.Find("TipBlock") && !mine.Current()->options.isOpen; }));
    PassInRoom(30);
    leaders->Call(To::Others, "BattleStart"); // once more, which brings no further time
    Both([] { return false; }, 0.5);
    PassInRoom(16);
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
    Page()->onClickCreate(); // The room will be opened when the server is reached.
    EXPECT_TRUE(Both([] { return UIViewManager::HasPanelActiv("TipSys"); }));
    client.Pass(11);
    ASSERT_EQ(client.ui->Find("btnCreate")->touch, Touchable::On) << "a fight beside robots needs no room server";
    client.ui->Find("btnCreate")->click();
    EXPECT_TRUE(Both([&] { return mine.IsOffline() && mine.IsInRoom(); }));
}

/// The list is empty until the room server has answered, which says nothing about other teams.
TEST_F(WaitingInRooms, WhoeverRefreshesAnUnknownListIsntToldThatNobodyWaits)
{
    ASSERT_NO_FATAL_FAILURE(GoToTeamBosses());
    const Ref<TeamBossRoomView> page = Page();
    const auto isTold = [&] { return client.ui->Find("noListObj") != nullptr; };
    EXPECT_TRUE(Both(isTold));
    UserVO::sessionkey = "of another version"; // so the server refuses this client from now on
    page->object->Active(false);
    mine.Disconnect(Leaving::ForGood);
    page->object->Active(true);
    page->onClickRefresh();
    client.Pass(5);
    EXPECT_FALSE(isTold());
    client.Pass(6);
    EXPECT_TRUE(isTold()) << "without the server, there are only bots";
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
    ASSERT_NO_FATAL_FAILURE(JoinTheDen());
    const Ref<RoomView> leaders = OthersPage();
    leaders->Call(To::Others, "BattleStart");
    ASSERT_TRUE(Both([&] { return bool(client.world.Find("TipBlock")); }));
    mine.Disconnect(Leaving::ToComeBack);
    other.Leave(Leaving::ForGood);
    EXPECT_TRUE(Both([&] { return !client.world.Find("TipBlock") && client.ui->Find("btnRefresh"); }, 20));
}

/// The leader has begun the battle and closed the room while the player's connection was lost.
TEST_F(WaitingInRooms, WhoeverComesBackLateFollowsTheTeam)
{
    ASSERT_NO_FATAL_FAILURE(JoinTheDen({ .places = 5, .keepsAway = 60'000 }));
    mine.Disconnect(Leaving::ToComeBack); // The page connects again by itself.
    EXPECT_TRUE(Both([&] { return client.ui->Find("btnRefresh") != nullptr; }, 1)) << "meanwhile, it shows the list";
    const Ref<RoomView> leaders = OthersPage();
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

/// What becomes of the player depends on what the others do, and the page shows it.
TEST_F(WaitingInRooms, WhoeverIsLeftOrRemovedSeesTheListAgain)
{
    ASSERT_NO_FATAL_FAILURE(GoToTeamBosses());
    const auto isListed = [&] { return client.ui->Find("btnRefresh") && !mine.IsInRoom(); };
    const auto isTold = [] { return UIViewManager::HasPanelActiv("TipSys"); };
    const auto meet = [&](const char* room, int32_t state) {
        other.Create(room, { { .places = 5 }, { { ConstUtility::NETROOMGAMESTATE, state } }, {}, mine.Lobby() });
        ASSERT_TRUE(Both([&] { return other.IsInRoom(); }));
        mine.Join(room);
    };
    ConnectOther("anna");
    ASSERT_NO_FATAL_FAILURE(meet("den", 0));
    ASSERT_TRUE(AreTogether());
    ASSERT_TRUE(Both([&] { return !isListed() && !isTold(); }));
    other.Remove(*other.Members().back());
    EXPECT_TRUE(Both([&] { return isListed() && isTold(); }));

    other.Leave(Leaving::ForGood);
    client.Pass(5);
    ASSERT_TRUE(Both([&] { return !other.IsInRoom() && !isTold(); }));
    ASSERT_NO_FATAL_FAILURE(meet("cave", -1));
    EXPECT_TRUE(Both([&] { return isTold() && isListed(); })) << "that team's battle is over";

    other.Leave(Leaving::ForGood);
    ASSERT_TRUE(Both([&] { return !other.IsInRoom(); }));
    ASSERT_NO_FATAL_FAILURE(meet("hall", 0));
    ASSERT_TRUE(AreTogether());
    const Ref<RoomView> leaders = OthersPage();
    leaders->Call(To::Others, "BattleStart");
    ASSERT_TRUE(Both([&] { return bool(client.world.Find("TipBlock")); }));
    other.Leave(Leaving::ForGood);
    EXPECT_TRUE(Both([&] { return isListed() && !client.world.Find("TipBlock"); })) << "nobody waits for a team that has gone";
}

/// On a slow line, there is time to press "Refresh" after "Join". Then the room server's answer about the lobby comes when the player is in
/// the room already.
TEST_F(WaitingInRooms, WhoeverRefreshesTheListWhileJoiningATeamSetsOutWithIt)
{
    ASSERT_NO_FATAL_FAILURE(GoToTeamBosses());
    ConnectOther("anna");
    other.Create("den", { { .places = 5 }, {}, {}, mine.Lobby() });
    ASSERT_TRUE(Both([&] { return other.IsInRoom(); }));
    mine.Join("den");
    Page()->onClickRefresh();
    ASSERT_TRUE(AreTogether() && Both([&] { return mine.IsInLobby(); }));
    EXPECT_FALSE(client.ui->Find("btnRefresh")) << "the player sees the team";
    OthersPage()->Call(To::Others, "BattleStart");
    EXPECT_TRUE(Both([&] { return bool(client.world.Find("TipBlock")); }));
}

/// The leader's call may arrive while the player's client is leaving the room. That player must not be held, or read about a removal.
TEST_F(WaitingInRooms, WhoeverLeavesAsTheTeamSetsOutStaysBehind)
{
    ASSERT_NO_FATAL_FAILURE(JoinTheDen());
    const Ref<TeamBossRoomView> page = Page();
    const Ref<RoomView> leaders = OthersPage();
    leaders->Call(To::Others, "BattleStart");
    elsewhere.Frame(0.002);
    std::this_thread::sleep_for(std::chrono::milliseconds(100)); // until the call has reached this client's connection
    page->ClossRoomInfoView();
    const auto isTroubled = [&] { return client.world.Find("TipBlock") || UIViewManager::HasPanelActiv("TipSys"); };
    EXPECT_TRUE(Both([&] { return isTroubled() || mine.IsInLobby(); }) && !isTroubled());
    EXPECT_TRUE(mine.IsInLobby() && client.ui->Find("btnRefresh"));
}

/// A room of robots exists only on this client. The way there and back looks to the player as if it were one of the others.
TEST_F(WaitingInRooms, WhoeverLeavesTheRobotsMeetsOthersAgain)
{
    ASSERT_NO_FATAL_FAILURE(GoToTeamBosses());
    const Ref<TeamBossRoomView> page = Page();
    client.ui->Find("btnCreate")->click();
    ASSERT_TRUE(Both([&] { return mine.IsInRoom(); }));
    page->OfflineModeModel();
    ASSERT_TRUE(Both([&] { return mine.IsOffline() && mine.IsInRoom(); }));
    EXPECT_FALSE(client.ui->Find("btnRefresh") || UIViewManager::HasPanelActiv("TipSys"));
    page->ClossRoomInfoView();
    EXPECT_TRUE(Both([&] { return !mine.IsOffline() && mine.IsInLobby(); }));
}

/// The change to a team of robots takes half a second, in which the player can leave the room.
TEST_F(WaitingInRooms, WhoeverLeavesBeforeTheRobotsComeMeetsOthersAgain)
{
    ASSERT_NO_FATAL_FAILURE(GoToTeamBosses());
    const Ref<TeamBossRoomView> page = Page();
    client.ui->Find("btnCreate")->click();
    ASSERT_TRUE(Both([&] { return mine.IsInRoom() && client.ui->Find("btnRobots"); }));
    client.ui->Find("btnRobots")->click();
    ASSERT_TRUE(!mine.IsConnected() && !mine.IsOffline());
    page->ClossRoomInfoView();
    EXPECT_TRUE(Both([&] { return mine.IsInLobby(); }));
}

/// Otherwise the game server would refuse the fight only when the whole team has set out.
TEST_F(WaitingInRooms, WhoeverHasNoFightsLeftFollowsNoInvitation)
{
    ASSERT_NO_FATAL_FAILURE(GoToTeamBosses());
    const Ref<TeamBossRoomView> page = Page();
    ConnectOther("anna");
    other.Create("den", { { .places = 5 }, {}, {}, mine.Lobby() });
    ASSERT_TRUE(Both([&] { return other.IsInRoom(); }));
    server::Player& known = client.game.Find("known");
    known.Add("user_teamboss", { { "cid", page->vo->vo->id }, { "num", 3 }, { "buynum", 0 } });
    Load(json::object { { "user_teamboss", known.All().at("user_teamboss") } });
    page->AutoJoinRoom("den", page->vo);
    EXPECT_FALSE(Both([&] { return mine.IsInRoom(); }, 2));
    client.ui->Click("btnRichEnter"); // buys another one
    EXPECT_TRUE(Both([&] { return mine.IsInRoom(); }));
}

/// A battle server may call when the others have lost the connection, or in a room whose leader had chosen another boss.
TEST_F(WaitingInRooms, NobodySetsOutAloneOrAgainstAnotherBoss)
{
    ASSERT_NO_FATAL_FAILURE(GoToTeamBosses());
    const int32_t boss = Page()->vo->vo->id;
    ConnectOther("anna");
    for (const bool isAlone : { false, true }) {
        const std::string room = isAlone ? "den" : "cave", chosen = std::to_string(isAlone ? boss : boss + 1);
        other.Create(room, { { .places = 5, .keepsAway = 60'000 }, { { ConstUtility::NETROOMSCENEDATA, chosen } }, {}, mine.Lobby() });
        ASSERT_TRUE(Both([&] { return other.IsInRoom(); }));
        mine.Join(room);
        ASSERT_TRUE(AreTogether());
        if (isAlone)
            other.Disconnect(Leaving::ToComeBack);
        const auto isAway = [&] { return std::ranges::any_of(mine.Members(), &room::Player::isAway); };
        ASSERT_TRUE(Both([&] { return isAway() == isAlone; }));
        RoomBattle::OnServerCall()();
        PassInRoom(50);
        EXPECT_TRUE(Both([&] { return !mine.IsInRoom(); })) << isAlone;
        EXPECT_FALSE(client.game.Find("known").HasRow("user_teamboss", boss, "cid")) << "no fight is used up";
        other.Leave(Leaving::ForGood);
        ASSERT_TRUE(Both([&] { return !other.IsInRoom() && mine.IsInLobby(); }));
    }
}

/// The pauses between requests for a battle server grow while none is free, but the next team begins with short ones again.
TEST_F(WaitingInRooms, NoTeamPaysForTheWaitOfAnEarlierOne)
{
    GoToTown();
    const Ref<Caller> page = client.world.Create("page")->Add<Caller>();
    page->SetNetRoomViewID();
    for (const char* room : { "den", "cave" }) {
        ASSERT_TRUE(Both([&] { return mine.IsInLobby(); }));
        page->failures = 0;
        mine.Create(room, { { .places = 4 } });
        for (const int32_t pause : { 1, 2, 4 }) {
            const int32_t before = page->failures;
            ASSERT_TRUE(Both([&] { return page->failures > before; }, 0.9)) << room << ", before the pause of " << pause << " s";
            client.Pass(pause);
        }
        mine.Leave(Leaving::ForGood);
    }
}

/// If all battle servers are busy, the leader's client asks again, and the team stays together.
TEST_F(WaitingInRooms, ATeamWaitsWhileBattleServersAreBusy)
{
    ASSERT_NO_FATAL_FAILURE(JoinTheDen());
    const Ref<RoomView> leaders = OthersPage();
    leaders->Call(To::Others, "BattleStart");
    ASSERT_TRUE(Both([&] { return bool(client.world.Find("TipBlock")); }));
    PassInRoom(30);
    leaders->Call(To::Others, "RumqRPC_OnEventCall", int16_t(2)); // none was free
    ASSERT_TRUE(Both([&] { return !client.world.Find("TipBlock"); }));
    PassInRoom(30);
    Both([] { return false; }, 0.5);
    EXPECT_TRUE(mine.IsInRoom());
}

TEST_F(WaitingInRooms, RoomsAreListedForTheChosenBossOnly)
{
    ASSERT_NO_FATAL_FAILURE(GoToTeamBosses());
    const Ref<TeamBossRoomView> page = Page();
    const int32_t boss = page->vo->vo->id;
    ConnectOther("anna");
    room::Plan plan { { .places = 5, .listed = { ConstUtility::NETROOMSCENEDATA } } };
    plan.keys = { { ConstUtility::NETROOMSCENEDATA, std::to_string(boss) } };
    plan.lobby = mine.Lobby();
    other.Create("den", plan);
    const auto listed = [&] { return client.ui->Find("tbView")->object->Find<List>()->Rows().size(); };
    ASSERT_TRUE(Both([&] { return listed() == 1; }));
    page->setData(New<TeamBossSelectCellVO>(Rows<Base_teamboss>().Find(boss + 1)));
    EXPECT_EQ(listed(), 0u);
}
