#include "features/gamemaster/screens/testtools.h"

#include "core/scenes.h"
#include "platform/ui/templates.h"
#include "platform/world.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(TestLoadScene, LoadScene)
DESCRIBE(TestTools, OpenCommands, Show)

void TestLoadScene::LoadScene(const std::string& scene) { world.Get<Scenes>().Load(scene); }

void TestTools::OpenCommands() { MainController::OpenUI("GM_Manage"); }

void TestTools::Show(const std::string& panel)
{
    if (panel_)
        panel_->Destroy();
    shown_ = panel == shown_ ? "" : panel;
    panel_ = shown_.empty() ? Ref<GameObject>() : templates.Make(shown_, *this);
}
