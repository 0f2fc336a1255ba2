#include "scenescreen.h"

#include "platform/gameobject.h"
#include "platform/ui/templates.h"
#include "ui/framework/uicontroller.h"
#include "ui/framework/uiviewmanager.h"

DESCRIBE(SceneScreen, screen)

/// Without an interface there is no screen either.
void SceneScreen::OnCreate()
{
    const Ref<GameObject> canvas = UIController::Canvas();
    if (!canvas)
        return;
    made_ = templates.Make(screen, world, canvas);
    UIViewManager::instance().AddViews(*made_);
}

void SceneScreen::OnDestroy()
{
    if (!made_)
        return;
    UIViewManager::instance().RemoveViews(*made_);
    made_->Destroy(When::Now);
}
