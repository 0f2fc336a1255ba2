#include "ui/framework/views/uicontroller.h"

#include "assets/loading/loader.h"
#include "core/above/town.h"
#include "core/scenes.h"
#include "core/theworld.h"
#include "core/util.h"
#include "game/func.h"
#include "ui/framework/main/maincontroller.h"
#include "platform/ui/templates.h"

DESCRIBE(UIController, canvasMain, canvasFront)
DESCRIBE(ScreensOfScene)

namespace {

Ref<UIController> running;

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
    Func::SceneBG().Add(*this, &UIController::ShowBehind);
    const auto ui = object->Find<Ui>();
    ui->back.Add(*this, &UIController::OnBackKey);
    ui->hotkey.Add(*this, &UIController::OnHotkey);
}

/// Returns the topmost window that takes touches, so notices that float by don't count.
Ref<Component> UIController::TopWindow() const
{
    const auto parts = object->FindAll<Component>();
    const auto top = std::find_if(parts.rbegin(), parts.rend(), [](const auto& part) {
        const auto* view = dynamic_cast<const UIView*>(part.Get());
        return view ? view->touch == Touchable::On : dynamic_cast<const ClosesOnBack*>(part.Get()) != nullptr;
    });
    return top == parts.rend() ? nullptr : *top;
}

Ref<GameObject> UIController::TopScreen() const
{
    const auto top = TopWindow();
    return top ? top->object : Ref<GameObject>();
}

/// Closes the topmost window. Does nothing while the client waits for the server, when touches are blocked, too.
void UIController::OnBackKey()
{
    if (Loader::isloading())
        return;
    const auto top = UIViewManager::instance().IsMoving() ? nullptr : TopScreen();
    if (const auto window = top ? top->Find<ClosesOnBack>() : nullptr)
        window->OnBackKey();
    else if (const auto screen = top ? top->Find<UIViewController<>>() : nullptr)
        screen->OnBackKey();
    else if (top)
        MainController::CloseUI(top->name);
}

/// Handles keys that have an effect only while the player sees the town.
void UIController::OnHotkey(Key key)
{
    const auto main = MainController::instance();
    if (!main || Loader::isloading() || TopScreen() != main->object)
        return;
    if (key == Key::F2)
        MainController::OpenUI("HeroPetPropertyV2");
    else if (key == Key::Space)
        above::town->TalkToNeighbour();
}

/// Creates an object in the present scene that destroys all screens together with the scene.
void UIController::WatchScene() { world.Create("Screens of the scene")->Add<ScreensOfScene>(); }

void ScreensOfScene::OnDestroy()
{
    if (running)
        running->Clear();
    M::Common::EventSystemManager::Clear();
}

void M::Common::EventSystemManager::Clear()
{
    if (running)
        running->object->Find<Ui>()->LetGo();
}

void UIController::Clear()
{
    const Scenes& scenes = world.Get<Scenes>();
    for (const auto& canvas : { canvasMain, canvasFront })
        for (size_t i = canvas->transform->ChildCount(); i-- > 0;)
            if (i < canvas->transform->ChildCount() && !scenes.IsKept(*canvas->transform->Child(i))) // destroying one may destroy others
                canvas->transform->Child(i)->Destroy(When::Now);
}

/// Shows or hides the main canvas. Screens that ask for this lie in the front canvas.
void UIController::ShowBehind(bool isShown) { canvasMain->Shown(isShown); }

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

bool UIController::CheckGuiRaycastObjects(glm::vec2 at, std::string_view excludeTag) const
{
    std::vector<Ref<GameObject>> excluded;
    if (!excludeTag.empty())
        for (const auto& element : canvasMain->object->FindAll<Widget>())
            if (element->object->tag == excludeTag)
                excluded.push_back(element->object);
    return M::Common::Util::IsOverDownUI(at, excluded);
}

bool UIController::CheckGuiRaycastByObject(const GameObject& element, glm::vec2 at)
{
    const auto widget = element.Find<Widget>();
    return !element.ActiveInScene() || (widget && widget->OnScreen().Has(at));
}
