#include "servers/tests/gametest.h"

using PlacesTest = GameServerTest;

/// Each request contains the player's language. So a request without any button isn't empty, and must still remove all skills.
TEST_F(PlacesTest, ARequestWithoutPlacesTakesAllSkillsOff)
{
    server::Player& anna = Enter("anna");
    const auto known = [&] { return anna.Row("user_pet", 1001, "pid")["skillnormal"].as_string(); };
    ASSERT_TRUE(known().starts_with("1:1,1,0,0#0,1,2,3"));
    Ask("anna", "Skill.ChangeSkill", { { "lang", 1 } });
    EXPECT_TRUE(known().starts_with("1:1,1,0,0#0,0,0,0"));
}

/// All heroes share some skill points, and the main hero has separate ones. The player can buy more when one kind is used up.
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

/// Resetting returns the points of awakening skills, too.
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

/// Skill points can raise a skill up to level 20. The gold for higher levels must be returned, so that the player doesn't pay for them
/// twice.
TEST_F(PlacesTest, ForgettingPointsPaysForTheLevelsAboveThem)
{
    server::Player& anna = Enter("anna", 42);
    const auto role = [&]() -> json::object& { return anna.Row("user_pet", 1001, "pid"); };
    role()["skillnormal"] = "1:1,1,1,1#0,1,2,3|2:1,1,1,1#0,1,2,3|3:1,1,1,1#0,1,2,3";
    anna.Record("user")["skillNum2"] = "20";
    anna.Give("spar:1000,gold:10000000");
    const int64_t gold = anna.Has("gold");
    const json::object byPoint { { "pid", 1001 }, { "skillid", 100101 } };
    json::object byGold = byPoint;
    byGold["career"] = 1;
    for (int i = 0; i < 19; ++i)
        ASSERT_FALSE(IsRefused("anna", "Skill.UpdateSkillLv", byPoint));
    EXPECT_TRUE(IsRefused("anna", "Skill.UpdateSkillLv", byPoint)) << "points raise no skill above 20";
    for (int i = 0; i < 10; ++i)
        ASSERT_FALSE(IsRefused("anna", "Skill.UpdateSkillLv", byGold));
    ASSERT_TRUE(role()["skillnormal"].as_string().starts_with("1:1,30,"));
    EXPECT_LT(anna.Has("gold"), gold);
    EXPECT_FALSE(IsRefused("anna", "Skill.ResetSkillNum"));
    EXPECT_TRUE(role()["skillnormal"].as_string().starts_with("1:1,1,"));
    EXPECT_EQ(anna.Record("user")["skillNum2"], "20");
    EXPECT_EQ(anna.Has("gold"), gold);
}

TEST_F(PlacesTest, AwakenedSkillsGiveBackWhatTheyWereFed)
{
    server::Player& anna = Enter("anna", 42);
    anna.Record("user")["vip"] = 10;
    anna.Record("user")["skillCount"] = 10;
    anna.Give("spar:1000,gold:10000000");
    const auto hero = [&]() -> json::object& { return anna.Row("user_pet", 1002, "pid"); };
    hero()["lv"] = 42;
    hero()["wh"] = 200;
    const json::object byPoint { { "pid", 1002 }, { "skillid", 100291 } };
    json::object fed = byPoint;
    fed["career"] = 1;
    fed["type"] = 2;
    ASSERT_FALSE(IsRefused("anna", "Skill.UpdateSkillLv", fed));
    for (int i = 0; i < 10; ++i)
        ASSERT_FALSE(IsRefused("anna", "Skill.UpdateSkillLv", byPoint));
    ASSERT_FALSE(IsRefused("anna", "Skill.UpdateSkillLv", fed));
    EXPECT_LT(hero()["wh"].to_number<int64_t>(), 199);
    EXPECT_FALSE(IsRefused("anna", "Skill.ResetAwakeSkillNum", { { "pid", 1002 } }));
    EXPECT_EQ(hero()["wh"], 200);
}

/// Six heroes are nobody's master. Once their own ultimate skill is unlocked, an apprenticeship would have no effect, so it must be
/// refused.
TEST_F(PlacesTest, NobodyPaysForALessonThatTeachesNothing)
{
    server::Player& anna = Enter("anna", 42);
    anna.Give("i_1022:100,i_1010:100");
    struct Case {
        int32_t pid;
        const char* ultimate;
        bool isRefused;
    };
    for (const auto& [pid, ultimate, isRefused] : { Case { 1005, "1:1#1", true }, { 1005, "1:0#0", false }, { 1002, "1:1#1", false } }) {
        json::object& hero = anna.Row("user_pet", pid, "pid");
        hero["skillaoyi"] = ultimate;
        hero["aoyistatus"] = 0;
        const int64_t scrolls = anna.Has("i_1022");
        EXPECT_EQ(IsRefused("anna", "Pet.Apprentice", { { "pid", pid } }), isRefused) << pid << " " << ultimate;
        EXPECT_EQ(anna.Has("i_1022") == scrolls, isRefused);
    }
}
