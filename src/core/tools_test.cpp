#include "core/extensions.h"
#include "core/framemeters.h"
#include "core/gamevo.h"
#include "core/loadtest.h"
#include "core/util.h"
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
    EXPECT_EQ(labels[0]->text, "fps: 0"); // nothing is known before the first second
    client.Pass(2);
    EXPECT_TRUE(labels[0]->text == "fps: 50" || labels[0]->text == "fps: 51") << labels[0]->text;
    EXPECT_TRUE(labels[1]->text.starts_with("fps : 50.0  ")) << labels[1]->text;
    EXPECT_EQ(labels[2]->text, "50.00fps");
    EXPECT_NEAR(measured->f_Fps, 50, 0.1);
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
