#include "servers/tests/gametest.h"

TEST_F(GameServerTest, WhoeverPaysForANewStartInADungeonGetsOne)
{
    constexpr int32_t pier = 101; // a stage without a limit
    server::Player& anna = Enter("anna", 42);
    anna.Record("user")["vip"] = 5;
    anna.Record("user")["spar"] = 1000;
    anna.Row("user_copy", pier, "copyID")["num"] = 0;
    Ask("anna", "Copy.AddChallengeNum", { { "cid", pier } });
    EXPECT_GT(anna.Row("user_copy", pier, "copyID")["num"].to_number<int32_t>(), 0);

    const int64_t pearls = anna.Has("spar");
    anna.Record("user_flourish")["status"] = "1,1,2,1,1,1,1,1"; // nobody is left who could put on another mask
    EXPECT_TRUE(IsRefused("anna", "Flourish.refreshData"));
    EXPECT_EQ(anna.Has("spar"), pearls);
}
