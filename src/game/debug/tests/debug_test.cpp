#include "core/gamevo.h"
#include "game/debug/debugtools.h"
#include "game/debug/framemeters.h"
#include "game/debug/loadtest.h"
#include "game/debug/testsocketprocess.h"
#include "net/socketcontroller.h"
#include "platform/ui/templates.h"
#include "testing/game.h"

TEST_F(GameTest, TheMetersTellHowFastTheGameRuns)
{
    const auto meters = templates.Make("DebugScreen", *client.ui);
    const auto labels = meters->FindAll<Label>();
    ASSERT_EQ(labels.size(), 3u);
    const Ref<GameFrameRate> measured = GameFrameRate::CreateInstance();
    client.Pass(0.5);
    EXPECT_EQ(labels[0]->text, "fps: 0"); // the rate is measured once a second
    client.Pass(2);
    EXPECT_TRUE(labels[0]->text == "fps: 50" || labels[0]->text == "fps: 51") << labels[0]->text;
    EXPECT_TRUE(labels[1]->text.starts_with("fps : 50.0  ")) << labels[1]->text;
    EXPECT_EQ(labels[2]->text, "50.00fps");
    EXPECT_NEAR(measured->f_Fps, 50, 0.1);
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
    after(&TestNewSocketProcess::Open, "connected"); // connects to the game server this time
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
    EXPECT_TRUE(client.PassUntil([&] { return std::ranges::count(client.servers.asked, "Main.test") > 5; }))
        << "nobody waits for the answers";
}
