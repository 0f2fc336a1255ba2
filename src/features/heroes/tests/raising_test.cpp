#include "servers/tests/gametest.h"

using RaisingTest = GameServerTest;

/// A hero's new level gives the player experience. If the player reaches a new level with it, the hero can use further potions of the same
/// request.
TEST_F(RaisingTest, AHeroGrowsOnWhenThePlayerGrowsWithIt)
{
    server::Player& anna = Enter("anna", 5);
    anna.Record("user")["exp"] = 769; // one point less than the next level needs
    json::object& hero = anna.Row("user_pet", 1002, "pid");
    hero["lv"] = 4;
    hero["exp"] = 0;
    anna.Give("i_1000:1,i_1001:3");
    ASSERT_FALSE(IsRefused("anna", "Pet.UpPetLv", { { "id", hero["id"] }, { "iid", "1000,1001" }, { "num", "1,3" } }));
    EXPECT_EQ(anna.Has("lv"), 6);
    EXPECT_EQ(hero["lv"], 6);
    EXPECT_EQ(hero["exp"], 960 - 390 - 530);
}

TEST_F(RaisingTest, PotionsThatCanTeachNothingAnyMoreStay)
{
    server::Player& anna = Enter("anna", 5);
    json::object& hero = anna.Row("user_pet", 1002, "pid");
    hero["lv"] = 5;
    hero["exp"] = 530 - 1 - 70; // one potion and one point below the limit that the player's level sets
    anna.Give("i_1000:5");
    const int64_t potions = anna.Has("i_1000");
    for (int i = 0; i < 2; ++i) {
        EXPECT_FALSE(IsRefused("anna", "Pet.UpPetLv", { { "id", hero["id"] }, { "iid", "1000" }, { "num", "5" } }));
        EXPECT_EQ(anna.Has("i_1000"), potions - 2);
    }
}
