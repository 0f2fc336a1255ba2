#include "uicontroller.h"

#include "core/scenes.h"
#include "core/theworld.h"
#include "maincontroller.h"
#include "platform/ui/templates.h"

DESCRIBE(UIController, canvasMain, canvasFront)
DESCRIBE(ScreensOfScene)

namespace {

Ref<UIController> running;
const bool known = OnFreshStart([] { running = nullptr; });

}

Ref<Ui> UIController::Make(World& world, float width)
{
    const auto ui = templates.Make("UIRoot", world)->Find<Ui>();
    ui->w = width;
    ui->h = 720;
    return ui;
}

void UIController::OnCreate()
{
    running = *this;
    KeepOnLoad(*object);
    world.Get<Scenes>().loaded.Add(*this, &UIController::WatchScene);
    WatchScene();
}

void UIController::WatchScene() { world.Create("Screens of the scene")->Add<ScreensOfScene>(); }

void ScreensOfScene::OnDestroy()
{
    if (running)
        running->Clear();
}

void UIController::Clear()
{
    for (const auto& canvas : { canvasMain, canvasFront })
        for (size_t i = canvas->transform->ChildCount(); i-- > 0;)
            if (i < canvas->transform->ChildCount()) // one may take others along
                canvas->transform->Child(i)->Destroy(When::Now);
}

Ref<UIController> UIController::instance() { return running; }
Ref<GameObject> UIController::Canvas() { return running ? running->canvasMain->object : Ref<GameObject>(); }
Ref<GameObject> UIController::CanvasFront() { return running ? running->canvasFront->object : Ref<GameObject>(); }

void UIController::Focus(std::string_view id)
{
    if (const auto ui = running ? running->object->Find<Ui>() : Ref<Ui>())
        ui->GiveKeys(ui->Find(id).Get());
}

void UIController::SetUICameraActive(bool show)
{
    canvasMain->alpha = canvasFront->alpha = show ? 1 : 0;
    canvasMain->touch = canvasFront->touch = show ? Touchable::On : Touchable::Through;
    MainController::setShowCont(show);
}
