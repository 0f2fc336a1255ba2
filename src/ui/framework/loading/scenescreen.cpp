#include "ui/framework/loading/scenescreen.h"

#include "platform/gameobject.h"
#include "platform/ui/templates.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewmanager.h"

DESCRIBE(SceneScreen, screen, isFront)

/// Creates the screen. Without a user interface, it does nothing.
void SceneScreen::OnCreate()
{
    const Ref<GameObject> canvas = isFront ? UIController::CanvasFront() : UIController::Canvas();
    if (!canvas)
        return;
    made_ = templates.Make(screen, world, canvas);
    for (const auto& view : UIViewManager::instance().AddViews(*made_))
        if (view->isMainPanel || view->object == made_)
            UIViewManager::instance().SetFirstState(view, ViewState::Show, { .additional = true, .instant = true });
}

void SceneScreen::OnDestroy()
{
    if (!made_)
        return;
    UIViewManager::instance().RemoveViews(*made_);
    made_->Destroy(When::Now);
}
