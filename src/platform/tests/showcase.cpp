#include "platform/stage/showcase.h"

#include "platform/tests/screen.h"

TEST_F(Screens, AFigureInAScreenTurnsWithTheFinger)
{
    templates.LoadText("showcase.xml", R"(<View name="Heroes"><stage.Showcase id="hero" at="center" w="300" h="400" spin="90"/></View>)");
    const auto hero = ui.Open("Heroes")->FindAll<stage::Showcase>().front();
    const auto first = hero->Show("archer");
    EXPECT_TRUE(hero->Show("mage", "horse"));
    EXPECT_FALSE(first);
    Pass(1);
    EXPECT_NEAR(hero->angle, 90, 3);
    const float before = hero->angle;
    ui.Down(1, { 640, 360 });
    Pass(0.02);
    ui.Move(1, { 740, 360 });
    Pass(0.5); // while it is held, it doesn't rotate by itself
    EXPECT_NEAR(hero->angle - before, 60, 5);
    ui.Up(1, { 740, 360 });
    hero->Put(nullptr);
    EXPECT_TRUE(hero->object->FindAll<stage::Body>().empty());
}
