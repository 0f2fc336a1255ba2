#include "controllerscene.h"

#include "core/func.h"
#include "core/theworld.h"
#include "localrolecreater.h"
#include "ui/framework/mainbarshowhide.h"

DESCRIBE(ControllerScene)

namespace {

Ref<ControllerScene> running;
const bool known = OnFreshStart([] { running = nullptr; });

}

Ref<ControllerScene> ControllerScene::instance() { return running; }

void ControllerScene::OnCreate()
{
    running = *this;
    MainBarShowHide::SceneShown().Add(*this, &ControllerScene::OnScreens);
    Func::SceneBG().Add(*this, &ControllerScene::OnBackground);
}

void ControllerScene::setShowHideScene(bool isShow, bool isSetRolePos)
{
    if (!isShow && isSetRolePos)
        Quorl2::Walk::LocalRoleCreater::SavePos(false);
    object->Active(isShow);
}

/// From these the figure comes back to where it left the town.
void ControllerScene::OnScreens(bool isShown, const std::string& viewName)
{
    setShowHideScene(isShown, viewName == "ReadyFightV2" || viewName == "CopySelectV2" || viewName == "ChapterList");
}
