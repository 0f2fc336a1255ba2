#include "testing/ports.h"
#include "town/scene/controllerscene.h"
#include "ui/framework/loading/uisceneloader.h"
#include "ui/framework/main/maincontroller.h"

/// Somebody presses the back key and taps a mission in the same moment. Both lead to a town.
TEST_F(PortsTest, TheLastOfSeveralChangesOfScenesCounts)
{
    AnswerRequestsOf("anna");
    for (const char* scene : { "scene_2", "scene_gulftreasure", "scene_1" }) {
        UISceneLoader::CreateWithMain(scene);
        client.Pass(0.03);
    }
    EXPECT_TRUE(client.PassUntil([this] { return bool(client.ui->Find("Main")); }));
    client.Pass(3);
    EXPECT_EQ(client.ui->object->FindAll<MainController>().size(), 1u);
    EXPECT_EQ(ControllerScene::instance()->curScene, "scene_1");
    EXPECT_FALSE(client.ui->Find("LoadScene"));
}
