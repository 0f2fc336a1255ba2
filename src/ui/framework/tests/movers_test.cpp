/*
 * Runs components that move, turn, resize or listen to touches in a game world, and checks the
 * state they leave behind. Time advances through client.Pass, so the expected values follow from
 * the seconds passed so far in a test. Touch handlers are named in template text and end in
 * ControlsPanel, which collects their words in one string. Several checks hold a Ref to an object
 * and expect it to turn empty once the object is gone.
 */
#include "ui/framework/effects/inputs.h"
#include "ui/framework/cells/smallcells.h"
#include "platform/stage/set.h"
#include "ui/framework/effects/effects.h"
#include "ui/framework/effects/followobj.h"
#include "ui/framework/effects/movers.h"
#include "ui/framework/lists/itemslist.h"
#include "ui/framework/views/sceneutils.h"
#include "platform/ui/templates.h"
#include "testing/game.h"
#include "ui/framework/views/uicontroller.h"

class MoversTest : public GameTest { };

TEST_F(MoversTest, MoveTurnAndEnd)
{
    const auto parent = world.Create("parent"), thing = world.Create("thing");
    thing->transform->Parent(parent, Placement::KeepLocal);
    // The parent is turned so that its z axis points along world x; the position checked below is
    // therefore the local one.
    parent->transform->rotation = glm::angleAxis(glm::radians(90.f), glm::vec3(0, 1, 0));
    const auto mover = thing->Add<Transformer>();
    mover->moveSpeed = { 0, 0, 2 };
    mover->delay = 1;
    mover->life = 3;
    client.Pass(0.5);
    EXPECT_FALSE(thing->Active());
    // 2 s have passed, 1 of them as delay, so the thing has moved for 1 s at speed 2.
    client.Pass(1.5);
    EXPECT_NEAR(thing->transform->position.z, 2, 0.1);

    const auto lamp = world.Create("lamp");
    lamp->transform->position = { 50, 9, 0 };
    const auto look = thing->Add<LookAt>();
    look->target = lamp;
    // The lamp is 9 higher; without the lock the front would tilt up by about 0.18 and miss the
    // tolerance.
    look->lockY = true;
    client.Pass(0.1);
    // The 0 in the last place makes this a direction, free of the position. Facing the lamp means
    // world x; a world turn stored as a local one would have the parent's 90 degrees added and
    // give -z.
    const glm::vec3 front = glm::vec3(thing->transform->Matrix() * glm::vec4(0, 0, 1, 0));
    EXPECT_NEAR(front.x, 1, 0.01) << "whatever way its parent is turned";
    EXPECT_NEAR(front.y, 0, 0.01);
    // 3.6 s have passed in all. The life of 3 thus includes the delay; counted after it, the thing
    // would last until 4.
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
// The template gives handlers as text, so a method named there has to be listed here too.
DESCRIBE(ControlsPanel, OnInside, OnLong, OnOutside, OnSwitch, OnDouble, OnLeft, OnRight)

TEST_F(MoversTest, FingersAreToldApart)
{
    templates.LoadText("test controls", controls);
    const auto panel = templates.Make("TestControls", world, UIController::Canvas())->Find<ControlsPanel>();
    client.Pass(0.1);
    const Ref<Ui> ui = client.ui;
    // Empties the record while reading it, so each check sees only what came since the last one.
    const auto told = [&] { return std::exchange(panel->told, ""); };
    const glm::vec2 at = ui->Find("btnHold")->OnScreen().Middle();
    // Presses the middle of the button, waits, and lets go at another point. How long it is held
    // tells a tap from a hold, and where it ends tells inside from outside: the button is 60 high,
    // so 200 lower is well out.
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
    // This is not the sign of the toggle, so nothing may be told.
    choice->setIsOn("b");
    EXPECT_EQ(told(), "");

    const auto hero = world.Create("hero");
    ui->Find("area")->object->Find<TouchModule>()->setTarget(hero);
    // A drag towards the right tells toLeft, and one towards the left tells toRight.
    ui->Drag("area", { 60, 0 });
    client.Pass(0.1);
    EXPECT_EQ(told(), "left ");
    EXPECT_GT(glm::angle(hero->transform->rotation), 0.05);
    ui->Drag("area", { -120, 0 });
    client.Pass(0.1);
    // The second press follows the first so closely that it also counts as a double click, which
    // is told before the direction.
    EXPECT_EQ(told(), "double right ");
    // The angle is the size of the turn in radians, whichever way it goes. This drag is twice as
    // long as the first; if the turn grew with distance, the hero would end as far round on the
    // other side.
    EXPECT_LT(glm::angle(hero->transform->rotation), 0.06) << "back again but for a step, however far";
}

namespace {

constexpr const char* pieces = R"xml(<Templates>
  <View name="TestPieces"><Row at="center" gap="20">
    <Box id="grows" w="40" h="40"><UIAutoResize initSize="40,40" endSize="90,60"/></Box>
    <OneStar id="halfStar" size="30"/><RichButton id="price" w="140"/><Image id="coin" src="ui/coin" size="30"/>
    <ScrollView id="scroll" w="200" h="80"><Column><DragNone id="stays" w="200" h="70" frame="slot"/><Box w="200" h="200"/></Column></ScrollView>
    <ItemsList id="awards" cell="ItemListCell" w="200" h="110"/>
  </Row></View>
</Templates>)xml";

}

TEST_F(MoversTest, ALabelStaysAboveWhatItNames)
{
    world.Create("set")->Add<stage::Set>()->scenery = "Pick";
    const auto eye = world.Create("eye");
    eye->transform->position = { 0, 2, 10 };
    eye->Add<stage::Eye>()->target = { 0, 1, 0 };
    const auto boat = world.Create("boat");
    const auto label = client.ui->AddChild<Label>();
    label->text = "Boat";
    // Starting in the corner, the label can only reach the middle if the overlay moves it there.
    label->at = layout::Anchor::Read("top left");
    label->object->Add<RectOverlay>()->setTarget(boat);
    // Lets the overlay follow first, then gives the distance of the label from the middle of the
    // screen, positive to the right.
    const auto middle = [&] {
        client.Pass(0.2);
        return label->OnScreen().Middle().x - client.ui->OnScreen().Middle().x;
    };
    EXPECT_NEAR(middle(), 0, 2);
    boat->transform->position.x = 2;
    EXPECT_GT(middle(), 50);
    // The eye stands at z 10 and looks towards z 0, so 30 is behind it. The call below is made
    // only to let time pass.
    boat->transform->position.z = 30;
    middle();
    EXPECT_EQ(label->alpha, 0) << "it is behind the camera";
}

TEST_F(MoversTest, SmallPiecesDoTheirWork)
{
    templates.LoadText("test fragments", pieces);
    const auto panel = SystemOpen::SelectType("Templets/TestPieces", UIController::Canvas());
    const auto ui = client.ui;
    const auto part = [&](const char* id) { return ui->Find(id); };
    client.Pass(1.5);
    EXPECT_NEAR(part("grows")->OnScreen().w, 90, 1);
    panel->FindAll<OneStar>().at(0)->setStarType(OneStar::TYPE_SILVER, 1);
    EXPECT_NEAR(part("halfStar")->alpha, 0.6f, 0.01f);
    // The third text is put before the first, which brings its own leading space.
    panel->FindAll<RichButton>().at(0)->initData(" a day", "", "50");
    EXPECT_EQ(ui->TextOf("price"), "50 a day");
    const float before = part("stays")->OnScreen().y;
    // The column is 270 high in a view of 80, so there is room to scroll, and only DragNone keeps
    // the drag from the list.
    ui->Drag("stays", { 0, -50 });
    client.Pass(0.3);
    EXPECT_EQ(part("stays")->OnScreen().y, before) << "the list behind keeps its place";
    const auto awards = panel->FindAll<ItemsList>().at(0);
    awards->SetData({ .awards = { "i_1301:5", "i_1302:7" } });
    awards->UpdateList();
    client.Pass(0.1);
    EXPECT_EQ(awards->Kids().size(), 2u);

    bool isThere = false;
    // Held as a Ref so that it can be asked after the flight, when the coin itself must be gone.
    const Ref<Widget> coin = part("coin");
    coin->object->Add<FlyingObject>()->Fly(part("price")->object, 400, 1, [&] { isThere = true; });
    client.Pass(2);
    EXPECT_TRUE(isThere && !coin);
    int ticks = 0;
    UpdateTimer timer(0.2f, [&] { ++ticks; });
    // 15 frames make 0.3 s, longer than the interval of 0.2, so a tick is due.
    for (int i = 0; i < 15; ++i) { // frames of 0.02 s
        client.Pass(0.02);
        timer.Update();
    }
    EXPECT_GT(ticks, 0);
    // Opened above with a folder before the name; both forms must mean the same panel for the old
    // one to be replaced.
    EXPECT_TRUE(SystemOpen::SelectType("TestPieces", UIController::Canvas()));
    client.Pass(0.1);
    EXPECT_FALSE(panel) << "only one of them is open";
}
