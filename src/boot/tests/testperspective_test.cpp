#include "boot/role/perspective.h"
#include "boot/role/testperspective.h"
#include "platform/ui/templates.h"
#include "platform/ui/widgets.h"
#include "testing/game.h"

TEST_F(GameTest, TheCoverIsTunedAllAtOnceOrNotAtAll)
{
    const auto picture = world.Create("picture")->Add<Perspective>();
    const auto panel = templates.Make("TestPerspective", *client.ui)->Find<TestPerspective>();
    client.Pass(0.1);
    const auto type = [&](std::string_view id, const char* text) { client.ui->Find(id)->object->Find<Input>()->text = text; };
    type("txtXMax", "0.9");
    panel->UpdateD();
    EXPECT_EQ(picture->rangePosX, glm::vec2(-0.4f, 0.9f));
    EXPECT_EQ(picture->rangePosY, glm::vec2(-0.12f, 0.12f));
    type("txtXMax", "0.5");
    type("txtDis", "far");
    EXPECT_ANY_THROW(panel->UpdateD());
    EXPECT_EQ(picture->rangePosX.y, 0.9f);
    client.ui->Click("togMouse");
    EXPECT_FALSE(picture->isInput);
}
