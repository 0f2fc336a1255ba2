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
    const auto accepts = [&](const std::string& name) { return !IsRefused(name, "WorldBoss.accept", { { "fid", uids["anna"] } }); };
    EXPECT_FALSE(accepts("bob")) << "nobody has called";
    for (const char* name : { "bob", "carl", "dora" })
        Ask("anna", "WorldBoss.invite", { { "fid", uids[name] } });
    EXPECT_TRUE(accepts("bob"));
    help("carl");
    EXPECT_EQ(damage(), 0) << "who hasn't accepted takes no place";
    EXPECT_TRUE(accepts("carl"));
    EXPECT_FALSE(accepts("dora"));
    for (const char* name : { "carl", "carl", "dora" })
        help(name);
    EXPECT_EQ(damage(), 1000) << "once for each call";
    help("bob");
    EXPECT_EQ(damage(), 2000);

    now += 86'400;
    Ask("anna", "WorldBoss.invite", { { "fid", uids["dora"] } });
    EXPECT_TRUE(accepts("dora"));
    now += 86'400;
    EXPECT_EQ(damage(), 0);
    help("dora");
    EXPECT_EQ(damage(), 1000) << "her fight went on over midnight";
}

TEST_F(GameServerTest, AFightAgainstTheWorldBossIsUsedUpWhenItBegins)
{
    Enter("anna", 42);
    const auto begins = [this] { return !IsRefused("anna", "WorldBoss.accept_self"); };
    const auto ends = [this] { return !IsRefused("anna", "WorldBoss.endfight", { { "fid", 0 }, { "hurt", 1000 } }); };
    EXPECT_FALSE(ends()) << "nothing was begun";
    EXPECT_TRUE(begins()); // and the program is closed
    EXPECT_TRUE(begins());
    EXPECT_TRUE(ends());
    EXPECT_FALSE(ends()) << "once";
    EXPECT_TRUE(begins());
    EXPECT_FALSE(begins()) << "three a day";
    now += 86'400;
    EXPECT_TRUE(ends()) << "it went on over midnight";
    EXPECT_EQ(Ask("anna", "WorldBoss.init").at("user_worldboss_ranking").at("times"), 0);
}
