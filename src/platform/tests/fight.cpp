#include "platform/tests/screen.h"

#include "platform/sample/fight.h"

namespace {

/// Runs a fight until one side has fallen, and returns a record of everything that happened in it.
std::string Diary(double frame)
{
    World world;
    templates.Make("WolfFight", world);
    const Ref<Arena> arena = world.Find<Arena>();
    while (world.clock.Now() < 60)
        world.Frame(frame);
    std::string diary = arena->diary + arena->Winner();
    for (const auto& fighter : arena->fighters)
        diary += fmt::format("\n{} {:a} {:a}", fighter->object->name, fighter->transform->position.x, fighter->transform->position.z);
    return diary;
}

}

TEST_F(Screens, AFightIsTheSameEachTimeAtAnyFrameRate)
{
    const std::string diary = Diary(1 / 30.);
    EXPECT_EQ(diary, Diary(1 / 30.));
    EXPECT_EQ(diary, Diary(1 / 60.)) << "on a fast phone";
    EXPECT_EQ(diary, Diary(0.09)) << "on a slow one";
    EXPECT_TRUE(diary.find("\nHero\n") != diary.npos || diary.find("\nWolf\n") != diary.npos) << diary;
    if (std::getenv("SHOW"))
        fmt::print("{}\n", diary);
}
