#include "core/constutility.h"
#include "features/rooms/model/basenetconnection.h"
#include "testing/roomtest.h"

using M::Network::BaseNetConnection;

/// A cheat who leads the room could say for ever that the battle is about to begin.
TEST_F(RoomTest, WhoLeadsARoomHoldsNobodyForLong)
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
