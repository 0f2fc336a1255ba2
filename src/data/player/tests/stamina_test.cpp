#include "platform/values/members.h"
#include "servers/tests/gametest.h"

TEST_F(GameServerTest, StaminaGrowsFromTheMomentItIsSpent)
{
    server::Player& anna = Enter("anna");
    const int64_t most = values::LongIn(anna.Record("baseInit"), "actionMax");
    anna.Record("user")["action"] = most;
    now += 10'000;
    anna.Take("action:6");
    Ask("anna", "Action.Renew");
    EXPECT_EQ(anna.Has("action"), most - 6);
    now += 3 * values::LongIn(anna.Record("baseInit"), "renewActionTime");
    Ask("anna", "Action.Renew");
    EXPECT_EQ(anna.Has("action"), most - 3);
}
