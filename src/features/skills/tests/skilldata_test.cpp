#include "core/theworld.h"
#include "data/records/skill.h"
#include "features/skills/model/skilldata.h"
#include "testing/ports.h"

using SkillDataTest = PortsTest;

/// Its cooldown goes by steps, so that every machine sees the same one.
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
