#include "servers/tests/gametest.h"

/// Two others may help. Residents are quick, but don't take the place of somebody who has set out.
TEST_F(GameServerTest, AFriendOnTheWayKeepsThePlaceAtTheWorldBoss)
{
    const std::vector<std::string> names { "anna", "bob", "carl", "dora" };
    std::map<std::string, int32_t> uids;
    for (const std::string& name : names) {
        uids[name] = Enter(name, 42).Uid();
        Ask(name, "WorldBoss.init");
    }
    const auto help
        = [&](const std::string& name) { return Ask(name, "WorldBoss.endfight", { { "fid", uids["anna"] }, { "hurt", 1000 } }); };
    const auto damage = [&] { return Ask("anna", "WorldBoss.init").at("user_worldboss_ranking").at("total").to_number<int64_t>(); };
    EXPECT_FALSE(IsRefused("bob", "WorldBoss.accept", { { "fid", uids["anna"] } }));
    help("carl");
    help("dora");
    EXPECT_EQ(damage(), 1000);
    help("bob");
    EXPECT_EQ(damage(), 2000);
    EXPECT_TRUE(IsRefused("dora", "WorldBoss.accept", { { "fid", uids["anna"] } }));
}
