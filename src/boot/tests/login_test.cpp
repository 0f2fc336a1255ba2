#include "servers/tests/gametest.h"

/// The client warns of costumes that expire at the first login of a day. Whoever plays over midnight logs in later on that day.
TEST_F(GameServerTest, TheFirstLoginOfEachDaySaysSo)
{
    const server::Player& anna = Enter("anna");
    const auto isFirst = [this] { return Ask("anna", "Main.test").contains("fisrtEveryTime"); };
    EXPECT_FALSE(isFirst());
    now = anna.DayZero() + 86'400;
    EXPECT_TRUE(Ask("anna", "Main.socket_hold_link").contains("fisrtEveryTime"));
    EXPECT_TRUE(isFirst());
    EXPECT_FALSE(isFirst());
}
