#include "platform/ui/lights.h"
#include "platform/ui/window.h"
#include "platform/tests/screen.h"

/// Sparks disappear after their lifetime, are limited in number, receive no touches, and don't use the random numbers of the game's rules.
TEST_F(Screens, SparksFlyAndGo)
{
    templates.LoadText("lights", R"(<Templates><View name="Lights">
        <Button id="below" at="center" text="Press" w="200" h="80"/>
        <Box at="center" w="200" h="200"><Rays tint="gold"/><Glow tint="gold"/><Shine tint="white"/></Box>
        <Sparks id="sparks" at="center" w="100" h="100" burst="30" rate="10" life="1" speed="0"/>
    </View></Templates>)");
    ui.Open("Lights");
    const auto sparks = ui.Find("sparks")->object->Find<Sparks>();
    EXPECT_EQ(sparks->Count(), 30);
    Pass(0.55);
    EXPECT_EQ(sparks->Count(), 35);
    Pass(2);
    EXPECT_LE(sparks->Count(), 10);
    sparks->Burst(1'000'000);
    EXPECT_EQ(sparks->Count(), Sparks::Most);

    EXPECT_NO_THROW(ui.Click("below"));
    Window(ui, Screen::Plain).Draw();
    EXPECT_EQ(world.random.Below(1000), Random(1).Below(1000));

    sparks->Shown(false);
    EXPECT_EQ(sparks->Count(), 0);
}
