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
