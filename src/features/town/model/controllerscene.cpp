#include "features/town/model/controllerscene.h"

#include "core/game/func.h"
#include "core/theworld.h"
#include "features/town/model/localrolecreater.h"

DESCRIBE(ControllerScene)

namespace {

Ref<ControllerScene> running;
const bool known = OnFreshStart([] { running = nullptr; });

}

Ref<ControllerScene> ControllerScene::instance() { return running; }

void ControllerScene::OnCreate()
{
    running = *this;
    Func::SceneBG().Add(*this, &ControllerScene::OnBackground);
}

void ControllerScene::setShowHideScene(bool isShow, bool isSetRolePos)
{
    if (!isShow && isSetRolePos)
        Quorl2::Walk::LocalRoleCreater::SavePos(false);
    object->Active(isShow);
}
