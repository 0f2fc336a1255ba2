#include "testing/game.h"

TEST_F(GameTest, StepsTheClientAndItsServersByOneClock)
{
    const int64_t start = client.game.Ask("anna", "Test.unknown", {}).reply.at("serverTime").as_int64();
    client.Pass(90);
    EXPECT_EQ(client.game.Ask("anna", "Test.unknown", {}).reply.at("serverTime").as_int64(), start + 90);
}
