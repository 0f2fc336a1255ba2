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
