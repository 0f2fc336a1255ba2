#include "servers/tests/gametest.h"

TEST_F(GameServerTest, ResidentsGrowWithTheWorld)
{
    const auto pass = [&](int64_t days) {
        now += days * 86'400;
        Ask("anna", "Main.socket_hold_link");
    };
    Enter("anna");
    server::Player &odalys = game->Named("Odalys"), &finch = game->Named("Finch");
    const int64_t power = odalys.Has("fight"), pieces = std::ssize(odalys.Rows("user_equip"));
    pass(10);
    game->Named("Odalys"); // residents are updated when they are looked up
    EXPECT_EQ(odalys.Has("lv"), 80);
    EXPECT_EQ(odalys.Row("user_pet", 1, "id").at("lv"), 80);
    EXPECT_GT(odalys.Has("fight"), power);
    EXPECT_EQ(std::ssize(odalys.Rows("user_equip")), pieces) << "new equipment takes the place of the old";
    pass(1000);
    game->Named("Odalys");
    EXPECT_EQ(odalys.Has("lv"), 90);
    EXPECT_EQ(finch.Has("lv"), 25) << "beginners still find somebody to beat";
}
