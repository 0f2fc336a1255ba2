#include "data/ports/dataport.h"
#include "features/pvp/model/teambossport.h"
#include "testing/ports.h"

TEST_F(PortsTest, MoreFightsAgainstATeamBossCanBeBought)
{
    using enum TeamBossPort::Buy;
    const auto status = [](int32_t fought, int32_t bought) {
        Load(json::object { { "user_teamboss", { { "id", 1 }, { "cid", 11 }, { "num", fought }, { "buynum", bought } } } });
        return DataPort::teamboss->GetBuyStatus(false, 11);
    };
    EXPECT_EQ(status(9, 0), NotNeeded) << "the server hasn't said how many there are";
    Load(R"({ "base_copyactivity_num": { "id": 1, "type": "TeamBoss", "num": 3 } })");
    EXPECT_EQ(status(2, 0), NotNeeded);
    EXPECT_EQ(status(3, 0), Possible); // two for this VIP level
    EXPECT_EQ(status(3, 2), UsedUp);
}

TEST(TeamBoss, RoomsTravelAsOneWord)
{
    for (const char* type : { "7", "12" }) {
        const auto [room, boss] = TeamBossPort::GetRoomMessage(TeamBossPort::GenRoomMessage("Anna1", type));
        EXPECT_EQ(room, "Anna1");
        EXPECT_EQ(boss, type);
    }
}
