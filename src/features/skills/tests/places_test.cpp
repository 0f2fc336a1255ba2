#include "servers/tests/gametest.h"

using PlacesTest = GameServerTest;

/// Every request names the player's language, so one without places isn't empty.
TEST_F(PlacesTest, ARequestWithoutPlacesTakesAllSkillsOff)
{
    server::Player& anna = Enter("anna");
    const auto known = [&] { return anna.Row("user_pet", 1001, "pid")["skillnormal"].as_string(); };
    ASSERT_TRUE(known().starts_with("1:1,1,0,0#0,1,2,3"));
    Ask("anna", "Skill.ChangeSkill", { { "lang", 1 } });
    EXPECT_TRUE(known().starts_with("1:1,1,0,0#0,0,0,0"));
}

/// All heroes share some points, and the main role has its own. Whoever has used up one of them can buy more.
TEST_F(PlacesTest, PointsAreSoldWhenOneKindIsUsedUp)
{
    server::Player& anna = Enter("anna");
    anna.Record("user")["vip"] = 10;
    anna.Give("spar:1000");
    ASSERT_GT(anna.Has("skillCount"), 0);
    anna.Record("user")["skillNum2"] = "3";
    EXPECT_TRUE(IsRefused("anna", "Skill.BuyNum"));
    anna.Record("user")["skillNum2"] = "0";
    EXPECT_FALSE(IsRefused("anna", "Skill.BuyNum"));
    EXPECT_NE(anna.Record("user")["skillNum2"], "0");
}

/// The page lists the skills that have awoken, too.
TEST_F(PlacesTest, AllPointsComeBack)
{
    server::Player& anna = Enter("anna", 20);
    json::object& role = anna.Row("user_pet", 1001, "pid");
    anna.Record("user")["skillNum2"] = "9";
    role["skillawake"] = "1:2,0,0#0,0,0|2:2,0,0#0,0,0|3:2,0,0#0,0,0";
    const json::value before = role["skillnormal"];
    const auto raise = [&](int32_t skill) { return !IsRefused("anna", "Skill.UpdateSkillLv", { { "pid", 1001 }, { "skillid", skill } }); };
    anna.Give("spar:1000");
    ASSERT_TRUE(raise(100101) && raise(100191) && raise(100191));
    EXPECT_TRUE(role["skillawake"].as_string().ends_with("|3:4,0,0#0,0,0")) << "in all careers";
    EXPECT_FALSE(IsRefused("anna", "Skill.ResetSkillNum"));
    EXPECT_EQ(anna.Record("user")["skillNum2"], "9");
    EXPECT_EQ(role["skillnormal"], before);
    EXPECT_TRUE(role["skillawake"].as_string().starts_with("1:2,0,0#"));

    anna.Record("user")["vip"] = 10;
    ASSERT_TRUE(raise(100191));
    role["wh"] = 0;
    EXPECT_FALSE(IsRefused("anna", "Skill.ResetAwakeSkillNum", { { "pid", 1001 } }));
    EXPECT_EQ(anna.Record("user")["skillNum2"], "9");
    EXPECT_EQ(role["wh"], 2) << "what two levels had cost";

    const int64_t pearls = anna.Has("spar");
    EXPECT_TRUE(IsRefused("anna", "Skill.ResetAwakeSkillNum", { { "pid", 1001 } })) << "nothing is awake any more";
    EXPECT_EQ(anna.Has("spar"), pearls);
}
