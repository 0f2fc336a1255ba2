#include "testing/game.h"

#include "assets/update/updatetestingui.h"
#include "boot/cover/cover.h"
#include "boot/role/perspective.h"
#include "platform/motion/animator.h"
#include "platform/stage/set.h"
#include "platform/ui/templates.h"
#include "boot/cover/startscene.h"

struct CoverTest : GameTest { };

TEST_F(CoverTest, TheLogoCanBeSkippedOnceTheAssetsAreThere)
{
    UpdateTestingUI::showLoad = false;
    StartScene::Open();
    ASSERT_TRUE(client.PassUntil([&] { return bool(client.ui->Find("btnSkip")); }, 8));
    EXPECT_FALSE(Cover::isLogoPlayed);
    client.ui->Click("btnSkip");
    client.Pass(0.2);
    EXPECT_TRUE(Cover::isLogoPlayed);
    EXPECT_FALSE(client.ui->Find("btnSkip"));
}

TEST_F(CoverTest, AnAnimationCanShowTheCoverAtItsEnd)
{
    if (!motion::animators.Has("TestCurtain"))
        text::Read("animator TestCurtain\n  state Fall 0.2 cue=OnComplete/1\n", "test curtain");
    templates.LoadText(
        "test curtain", R"(<Templates><Box name="TestCurtain"><CoverSceneAnimation/><motion.Animator controller="TestCurtain"/>
        <Label id="cover" text="The harbour" hidden="true"/></Box></Templates>)");
    templates.Make("TestCurtain", *client.ui);
    client.Pass(0.1);
    EXPECT_FALSE(client.ui->Find("cover"));
    client.Pass(0.3);
    EXPECT_TRUE(client.ui->Find("cover"));
}

TEST_F(CoverTest, ThePictureTurnsWithTheDeviceAndBack)
{
    StartScene::Open();
    client.Pass(0.5);
    const auto perspective = client.world.Find<Perspective>();
    const auto eye = client.world.Find<stage::Eye>();
    ASSERT_TRUE(perspective && eye);
    const glm::vec3 target = eye->target;
    perspective->isInput = false;
    const auto turned = [&](glm::vec3 acceleration) {
        perspective->acceleration = acceleration;
        client.Pass(2);
        return glm::distance(eye->target, target);
    };
    EXPECT_GT(turned({ 0.15f, -0.8f, 0 }), 0.1f);
    EXPECT_NEAR(turned({ 0, -0.85f, 0 }), 0, 0.01f);
}

TEST_F(CoverTest, AStartWithoutServersIsToldAndCanBeTriedAgain)
{
    const auto isAsked = [&] { return client.PassUntil([&] { return bool(client.ui->Find("TipDialogTop/btnEnter")); }, 90); };
    client.servers.web.faults["/report"] = http::Fault::Failing;
    client.servers.world.Shut();
    StartScene::Open();
    ASSERT_TRUE(isAsked());
    client.servers.web.faults.clear();
    client.ui->Click("TipDialogTop/btnEnter");
    client.Pass(1);
    ASSERT_TRUE(isAsked()); // the web server answers again, but the world server is still off
    client.servers.world.Open();
    client.ui->Click("TipDialogTop/btnEnter");
    EXPECT_TRUE(client.PassUntil([&] { return bool(client.ui->Find("btnLogin")); }));
}
