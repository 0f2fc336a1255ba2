#include "ui/framework/main/popups.h"

#include "boot/loading/loader.h"
#include "platform/ui/ui.h"
#include "platform/world.h"
#include "ui/framework/main/attention.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uiview.h"
#include "ui/framework/views/uiviewmanager.h"

bool IsTownCovered(World& world)
{
    const Ref<Ui> ui = world.Find<Ui>();
    const auto covers = [&](const Ref<UIView>& view) { return view->Hit(ui->OnScreen().Middle()) != nullptr; };
    return ui && (world.Get<Attention>().IsTaken() || std::ranges::any_of(MainController::OpenScreens(), covers));
}

bool IsTownOnTop(World& world)
{
    const Ref<Ui> ui = world.Find<Ui>();
    const auto views = ui ? ui->object->FindAll<UIView>() : std::vector<Ref<UIView>>();
    return !views.empty() && views.back()->object->name == "Main" && !UIViewManager::instance().IsMoving() && !Loader::isloading()
        && !world.Get<Attention>().IsTaken();
}
