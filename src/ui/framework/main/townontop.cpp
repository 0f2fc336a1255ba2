#include "ui/framework/main/townontop.h"

#include "assets/loading/loader.h"
#include "core/above/battles.h"
#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/tutorials/teachstepmanage.h"
#include "data/unlocks/btnfunccelltype.h"
#include "data/unlocks/openfunc.h"
#include "game/attention.h"
#include "platform/ui/ui.h"
#include "platform/world.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiview.h"
#include "ui/framework/views/uiviewloader.h"
#include "ui/framework/views/uiviewmanager.h"

bool IsOfferDue()
{
    return !TheWorld().Get<Popups>().areOff && DataPort::isFirstLoginImpulse && DataPort::user->data->totalCharge == 0
        && OpenFunc::IsOpen(s首充) && !TeachStepManage::IsTeach();
}

bool IsTownCovered(World& world)
{
    const Ref<UIController> root = UIController::instance(); // called in each frame, so it doesn't search the whole world
    const auto covers = [&](const Ref<UIView>& view) { return view->Hit(root->object->Find<Ui>()->OnScreen().Middle()) != nullptr; };
    return root && (world.Get<Attention>().IsTaken() || std::ranges::any_of(MainController::OpenScreens(), covers));
}

bool IsTownOnTop(World& world, InFront allowed)
{
    const Ref<Ui> ui = world.Find<Ui>();
    auto views = ui ? ui->object->FindAll<UIView>() : std::vector<Ref<UIView>>();
    if (allowed == InFront::Notices)
        std::erase_if(views, [](const auto& view) { return view->touch == Touchable::Through; });
    // stories make it transparent
    const bool isMainOnTop = !views.empty() && views.back()->object->name == "Main" && views.back()->alpha > 0;
    return isMainOnTop && world.Get<Popups>().hasArrived && !UIViewManager::instance().IsMoving() && !UIViewLoader::IsLoading()
        && !Loader::isloading() && !world.Get<Attention>().IsTaken() && !above::battles->IsRunning();
}
