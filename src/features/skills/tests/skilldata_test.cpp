#include "data/fights/skilldata.h"
#include "data/skills/records.h"
#include "features/skills/model/skillputs.h"
#include "features/skills/model/spring.h"
#include "features/skills/screens/tips/tipwindows.h"
#include "testing/ports.h"

using SkillDataTest = PortsTest;

/// The cooldown counts physics steps, so that it is the same on all clients.
TEST_F(SkillDataTest, ASkillIsReadyWhenItsCooldownHasPassed)
{
    SkillData skill(New<User_skill>(1, 1002, 100201, 1));
    const float full = skill.cdMax;
    ASSERT_GT(full, 1);
    EXPECT_FLOAT_EQ(skill.cd(), full) << "it begins on cooldown";
    client.Pass(1);
    EXPECT_NEAR(skill.cd(), full - 1, .05);
    skill.Pause();
    client.Pass(2);
    EXPECT_NEAR(skill.cd(), full - 1, .05);
    skill.Resume();
    skill.AddCd(-.5f, 0);
    EXPECT_NEAR(skill.cd(), full / 2 - 1, .05);
    skill.AddCd(-1, 0);
    EXPECT_EQ(skill.cd(), 0);
    EXPECT_THROW(SkillData().bs(), NullReference);
}

/// The request must contain only the differences, and must not remove a skill that has moved to another button.
TEST(SkillPutsTest, ChangesTellWhatDiffers)
{
    const auto changes = [](const SkillPuts& before, const SkillPuts& now) { return json::serialize(SkillChanges(1, before, now)); };
    EXPECT_EQ(changes({ { 1, 7 } }, { { 3, 7 } }), R"({"career":1,"3":{"skillid":7}})") << "moved";
    EXPECT_EQ(changes({ { 1, 7 }, { 2, 8 } }, { { 1, 8 }, { 2, 7 } }), R"({"career":1,"1":{"skillid":8},"2":{"skillid":7}})") << "swapped";
    EXPECT_EQ(changes({ { 1, 7 } }, {}), R"({"career":1,"1":{"remove":"1"}})") << "taken off";
    EXPECT_EQ(changes({ { 1, 7 }, { 2, 8 } }, { { 2, 9 } }), R"({"career":1,"1":{"remove":"1"},"2":{"skillid":9}})") << "taken off first";
    EXPECT_EQ(changes({ { 1, 7 } }, { { 1, 7 } }), R"({"career":1})") << "put back";
}

using SpringTest = PortsTest;

TEST_F(SpringTest, PouringCostsWhatEachLevelOnItsWayCosts)
{
    const SpringCost one = CostOfPouring(1, 0, 1), ten = CostOfPouring(1, 190, 10);
    EXPECT_GT(one.reiki, 0);
    EXPECT_GT(ten.reiki, 10 * one.reiki) << "the next level costs more";
    EXPECT_EQ(CostOfPouring(100000, 0, 10).gold, 0) << "there is no further level";
    EXPECT_FLOAT_EQ(WayOfWater(1, 0, 2, 0), 1);
}

TEST(TipWindowsTest, BondsNameTheirAttributes)
{
    using TipWindows::fetterContent;
    EXPECT_EQ(fetterContent::starToChs(0), "零");
    EXPECT_EQ(fetterContent::starToChs(10), "");
    EXPECT_EQ(fetterContent::pre("$hp"), fetterContent::pre("hp"));
    EXPECT_EQ(fetterContent::pre("luck"), "基础");
}
