#include "platform/stage/lights.h"

#include "platform/tests/screen.h"

using namespace stage;

namespace {

class EffectTest : public testing::Test {
protected:
    EffectTest()
    {
        text::Read(R"(effect Flash 0.5
  Glow size=1,2 color=gold end=0.5
  Ring begin=0.5
effect Aura 0.5 loop
  Motes count=3
  Bolt
  Dome
  Swirl
  Flames
  Sweep
  Blade
)",
            "effects.txt");
    }
    ~EffectTest() override { text::Clear(); }

    /// Returns how much light is drawn after so many seconds.
    size_t After(float seconds)
    {
        world.Frame(seconds);
        Cast cast(nullptr);
        Sparks sparks { Camera() };
        lights->Light(sparks, cast, 0);
        for (const SparkVertex& vertex : sparks.vertices)
            EXPECT_LT(glm::length(vertex.at), 20);
        return sparks.vertices.size();
    }

    World world;
    Ref<Lights> lights = world.Create("effect")->Add<Lights>();
};

}

TEST_F(EffectTest, LightsHaveTheirTimeInAnEffect)
{
    world.clock.LongestFrame(10);
    lights->Show("Flash");
    EXPECT_EQ(After(0.1f), 6u) << "a glow is a square that is divided at the ground";
    EXPECT_GT(After(0.2f), 40u) << "a ring has more corners";
    EXPECT_FALSE(lights->IsOver());
    EXPECT_EQ(After(0.3f), 0u);
    EXPECT_TRUE(lights->IsOver());
    lights->Show("Aura");
    const size_t first = After(0.1f);
    EXPECT_GT(first, 100u);
    EXPECT_EQ(After(5), first) << "it goes on until somebody takes it away";
    lights->Show("Unheard");
    EXPECT_TRUE(lights->IsOver());
    EXPECT_EQ(After(0.1f), 0u);
}

TEST_F(EffectTest, WrongLightsAreNamed)
{
    const auto wrong = [](const char* text) { return ErrorOf([&] { text::Read(text, "a.txt"); }); };
    EXPECT_EQ(wrong("effect A").substr(0, 8), "a.txt:1:");
    EXPECT_NE(wrong("effect A 0").find("longer than nothing"), std::string::npos);
    EXPECT_EQ(wrong("effect A 1\n  Rong").substr(0, 8), "a.txt:2:");
    EXPECT_NE(wrong("effect A 1\n  Ring radius=far").find("'far'"), std::string::npos);
}
