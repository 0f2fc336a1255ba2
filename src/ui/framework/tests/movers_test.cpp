#include "ui/framework/effects/inputs.h"
#include "ui/framework/effects/movers.h"
#include "platform/ui/templates.h"
#include "testing/game.h"
#include "ui/framework/views/uicontroller.h"

class MoversTest : public GameTest { };

TEST_F(MoversTest, MoveTurnAndEnd)
{
    const auto parent = world.Create("parent"), thing = world.Create("thing");
    thing->transform->Parent(parent, Placement::KeepLocal);
    parent->transform->rotation = glm::angleAxis(glm::radians(90.f), glm::vec3(0, 1, 0));
    const auto mover = thing->Add<Transformer>();
    mover->moveSpeed = { 0, 0, 2 };
    mover->delay = 1;
    mover->life = 3;
    client.Pass(0.5);
    EXPECT_FALSE(thing->Active());
    client.Pass(1.5);
    EXPECT_NEAR(thing->transform->position.z, 2, 0.1);

    const auto lamp = world.Create("lamp");
    lamp->transform->position = { 50, 9, 0 };
    const auto look = thing->Add<LookAt>();
    look->target = lamp;
    look->lockY = true;
    client.Pass(0.1);
    const glm::vec3 front = glm::vec3(thing->transform->Matrix() * glm::vec4(0, 0, 1, 0));
    EXPECT_NEAR(front.x, 1, 0.01) << "whatever way its parent is turned";
    EXPECT_NEAR(front.y, 0, 0.01);
    client.Pass(1.5);
    EXPECT_FALSE(thing);
}

namespace {

constexpr const char* controls = R"xml(<Templates>
  <View name="TestControls" class="ControlsPanel"><Row at="center" gap="80">
    <Button id="btnHold" text="Hold" w="90" h="60"><PointerAction inside="OnInside" heldInside="OnLong" outside="OnOutside"/></Button>
    <Toggle id="choiceA"><Toggle_ex sign="a" onSwitch="OnSwitch"/><Image id="choose" src="ui/check"/><Space id="unChoose"/></Toggle>
    <Box id="area" frame="slot" w="200" h="60"><TouchModule doubleClickEvt="OnDouble"/><TouchMove toLeft="OnLeft" toRight="OnRight"/></Box>
  </Row></View>
</Templates>)xml";

class ControlsPanel : public Component {
public:
    void OnInside() { told += "tap "; }
    void OnLong() { told += "held "; }
    void OnOutside() { told += "outside "; }
    void OnSwitch(std::string sign) { told += sign + " "; }
    void OnDouble() { told += "double "; }
    void OnLeft() { told += "left "; }
    void OnRight() { told += "right "; }

    std::string told;
};

}
DESCRIBE(ControlsPanel, OnInside, OnLong, OnOutside, OnSwitch, OnDouble, OnLeft, OnRight)

TEST_F(MoversTest, FingersAreToldApart)
{
    templates.LoadText("test controls", controls);
    const auto panel = templates.Make("TestControls", world, UIController::Canvas())->Find<ControlsPanel>();
    client.Pass(0.1);
    const Ref<Ui> ui = client.ui;
    const auto told = [&] { return std::exchange(panel->told, ""); };
    const glm::vec2 at = ui->Find("btnHold")->OnScreen().Middle();
    const auto press = [&](double seconds, glm::vec2 to) {
        ui->Down(0, at);
        client.Pass(seconds);
        ui->Move(0, to);
        ui->Up(0, to);
        client.Pass(0.1);
        return told();
    };
    EXPECT_EQ(press(0.4, at), "tap ");
    EXPECT_EQ(press(1.2, at), "held ");
    EXPECT_EQ(press(0.2, at + glm::vec2(0, 200)), "outside ");
    EXPECT_EQ(press(0.2, at), "tap ") << "the next one begins clean";

    const auto choice = ui->Find("choiceA")->object->Find<Toggle_ex>();
    choice->setIsOn("a");
    choice->setIsOn("a");
    EXPECT_EQ(told(), "a ") << "only when it comes on";
    choice->setIsOn("b");
    EXPECT_EQ(told(), "");

    const auto hero = world.Create("hero");
    ui->Find("area")->object->Find<TouchModule>()->setTarget(hero);
    ui->Drag("area", { 60, 0 });
    client.Pass(0.1);
    EXPECT_EQ(told(), "left ");
    EXPECT_GT(glm::angle(hero->transform->rotation), 0.05);
    ui->Drag("area", { -120, 0 });
    client.Pass(0.1);
    EXPECT_EQ(told(), "double right ");
    EXPECT_LT(glm::angle(hero->transform->rotation), 0.06) << "back again but for a step, however far";
}
