#include "core/debugtools.h"
#include "core/extensions.h"
#include "core/func.h"
#include "core/gamevo.h"
#include "core/layermask.h"
#include "core/loadtest.h"
#include "core/scenodeextensions.h"
#include "core/testsocketprocess.h"
#include "core/uislidercontroller.h"
#include "core/util.h"
#include "net/socketcontroller.h"
#include "platform/ui/templates.h"
#include "testing/game.h"

TEST_F(GameTest, TheMetersTellHowFastTheGameRuns)
{
    const auto meters = templates.Make("DebugScreen", *client.ui);
    const auto labels = meters->FindAll<Label>();
    ASSERT_EQ(labels.size(), 3u);
    client.Pass(0.5);
    EXPECT_EQ(labels[0]->text, "fps: 0"); // nothing is known before the first second
    client.Pass(2);
    EXPECT_TRUE(labels[0]->text == "fps: 50" || labels[0]->text == "fps: 51") << labels[0]->text;
    EXPECT_TRUE(labels[1]->text.starts_with("fps : 50.0  ")) << labels[1]->text;
    EXPECT_EQ(labels[2]->text, "50.00fps");
}

TEST_F(GameTest, ATouchPassesWhatIsIgnored)
{
    if (!templates.Has("TestStick"))
        templates.LoadText("test stick", R"xml(<Box name="TestStick" at="fill" frame="film"><Button at="top left" w="100" h="100" text="hit"/></Box>)xml");
    const auto stick = templates.Make("TestStick", *client.ui);
    client.Pass(0.1);
    const auto button = stick->FindAll<Button>().front()->object;
    using M::Common::Util::IsOverDownUI;
    EXPECT_TRUE(IsOverDownUI({ 50, 50 }, *button));
    EXPECT_FALSE(IsOverDownUI({ 500, 50 }, *button));
    EXPECT_TRUE(IsOverDownUI({ 50, 50 }, { button })); // what lies behind it
    EXPECT_FALSE(IsOverDownUI({ 50, 50 }, { stick, nullptr, stick }));
    EXPECT_TRUE(IsOverDownUI({ 50, 50 }, std::vector<Ref<GameObject>>())); // as it was

    const auto place = TransformExtensions::TransformToCanvasLocalPosition(*button, *stick);
    const glm::vec2 middle = stick->Find<Widget>()->OnScreen().Middle();
    EXPECT_EQ(middle + place, glm::vec2(50, 50));
    stick->Find<Widget>()->shift = { 30, 0 }; // a canvas takes along what is on it
    EXPECT_EQ(TransformExtensions::TransformToCanvasLocalPosition(*button, *stick), place);
}

TEST_F(GameTest, PartsOfScreensAreMovedTurnedAndHiddenByName)
{
    const auto place = client.world.Create("place"), hero = client.world.Create("hero", place);
    place->transform->rotation = glm::angleAxis(glm::radians(30.f), glm::vec3(0, 1, 0));
    TransformExtensions::SetEulerAnglesY(*hero, 350);
    TransformExtensions::AddLocalEulerAnglesZ(*hero, 20);
    TransformExtensions::AddPositionY(*hero, 2);
    EXPECT_NEAR(TransformExtensions::EulerAngles(*hero).y, 350, 0.01f);
    EXPECT_NEAR(TransformExtensions::LocalEulerAngles(*hero).y, 320, 0.01f);
    EXPECT_NEAR(TransformExtensions::EulerAngles(*hero).z, 20, 0.01f);
    EXPECT_EQ(hero->transform->WorldPosition(), glm::vec3(0, 2, 0));

    const auto bar = client.ui->AddChild<UISliderController>();
    TransformExtensions::SetSize(*bar->object, 50, 10);
    TransformExtensions::AddLocalPositionX(*bar->object, 7);
    client.Pass(0.1);
    EXPECT_EQ(bar->OnScreen().w, 50);
    ScenodeExtensions::visableScale(*bar->object, false);
    EXPECT_EQ(bar->scale.x, 0);
    EXPECT_FALSE(ScenodeExtensions::GetVisableScale(*bar->object));
    EXPECT_TRUE(ScenodeExtensions::GetActive(*bar->object));

    Func::SetScenodeLayer(*place, LayerMask::NameToLayer("TopFX"));
    EXPECT_EQ(hero->layer, 12);
    EXPECT_THROW(KilnpartExtensions::SetLayerRecursively(*place, "Cellar"), std::out_of_range);
    EXPECT_EQ(LayerMaskExtensions::GetGetMaskNames().size(), 20u);
    EXPECT_EQ(LayerMaskExtensions::GetGetMaskNames()[15], " ");
}

TEST_F(GameTest, APartThatWasGreyedByItselfIsRestoredWithAll)
{
    const auto window = client.ui->AddChild<Box>();
    const auto button = window->AddChild<Button>();
    Func::SetGrey(button->object, true);
    Func::SetGrey(window->object, true);
    Func::SetGrey(window->object, false);
    EXPECT_FALSE(window->grey || button->grey);
}

TEST_F(GameTest, TheTalkWithTheServersGoesStepByStep)
{
    client.SignIn("known");
    const auto panel = templates.Make("TestNewSocketProcess", *client.ui)->Find<TestNewSocketProcess>();
    client.Pass(0.1);
    const auto after = [&](void (TestNewSocketProcess::*step)(), std::string_view said) {
        DebugTools::OutputString::Clear();
        (panel.Get()->*step)();
        EXPECT_TRUE(client.PassUntil([&] { return DebugTools::OutputString::strvalue().find(said) != std::string::npos; }, 5))
            << said << " and not " << DebugTools::OutputString::strvalue();
    };
    after(&TestNewSocketProcess::Open, "connected");
    after(&TestNewSocketProcess::Hello, "has no answer to World.hello");
    after(&TestNewSocketProcess::Servers, "World.servers: {");
    after(&TestNewSocketProcess::EnterZone, "World.enterZone: {\"uid\"");
    after(&TestNewSocketProcess::Open, "connected"); // to the game server now
    after(&TestNewSocketProcess::Login, "Main.login: ");
}

TEST_F(GameTest, TheLoadTestFloodsOnlyWhenItIsTurnedOn)
{
    EXPECT_FALSE(ST::T(""));
    ST::isOpen = true;
    GameVO::Port = client.servers.game.Port();
    bool isConnected = false;
    SocketController::connectGame([&](const json::object&) { isConnected = true; });
    ASSERT_TRUE(client.PassUntil([&] { return isConnected; }));
    EXPECT_THROW(ST::T("Mail.GetPrize"), std::invalid_argument);
    client.servers.asked.clear();
    EXPECT_TRUE(ST::T(""));
    EXPECT_TRUE(client.PassUntil([&] { return std::ranges::count(client.servers.asked, "Main.test") > 5; })) << "nobody waits for the answers";
}
