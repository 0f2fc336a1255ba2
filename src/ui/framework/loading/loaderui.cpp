#include "ui/framework/loading/loaderui.h"

#include "assets/packs/assetbundletrack.h"
#include "assets/loading/loadmanager.h"
#include "assets/update/updatetestingui.h"
#include "core/theworld.h"
#include "game/uiviewname.h"
#include "platform/guid.h"
#include "platform/ui/templates.h"
#include "ui/framework/views/uicontroller.h"

#include <cmath>

DESCRIBE(LoadingMoveFairy, fairyObj, updateMove)

namespace {

Ref<GameObject> overlay, view;
bool isWanted = false, isLoading = false;
const bool registered = OnFreshStart([] {
    overlay = view = nullptr;
    isWanted = isLoading = false;
});

/// Creates the loading view when its pack is loaded, unless it isn't wanted any more.
void Make(Ref<GameObject> parent, const std::string& group, const std::function<void()>& loadAfter)
{
    isLoading = false;
    if (!isWanted || !parent || !templates.Has(UIViewName::LOADER))
        return LoadManager::UnloadAssetBundleGroup(group, /*unloadAllLoadedObjects=*/true);
    view = templates.Make(UIViewName::LOADER, parent->world, parent);
    if (loadAfter)
        loadAfter();
}

}

void LoaderUI::SetLoaderUIShowHide(bool isShown)
{
    static const Action<> makeWay = [] { SetLoaderUIShowHide(false); }; // hides the cover when the download window appears
    if (!overlay && isShown && UIController::CanvasFront()) {
        overlay = templates.Make("LoaderUI", TheWorld(), UIController::CanvasFront());
        overlay->Active(false);
        UpdateTestingUI::onShowHideChanged.Remove(makeWay);
        UpdateTestingUI::onShowHideChanged.Add(makeWay);
    }
    if (!overlay || overlay->Active() == isShown)
        return;
    overlay->Active(isShown);
    const auto curtain = overlay->Find<Widget>();
    TheWorld().tweens.Kill(*curtain);
    curtain->alpha = 0;
    if (isShown) // delayed, so that it isn't visible if the screen opens quickly
        TheWorld().tweens.To(*curtain, &Widget::alpha, 1.f, 0.2).Delay(0.3).Real();
}

void LoaderController::Show(Ref<GameObject> parent, std::function<void()> loadAfter)
{
    isWanted = true;
    if (view || std::exchange(isLoading, true))
        return;
    const std::string group = NewGuid();
    LoadManager::LoadAssetBundle(UIViewName::BUNDLE_DIR, group, [=] { Make(parent, group, loadAfter); }, /*runInBackground=*/true);
}

void LoaderController::Hide()
{
    isWanted = false;
    if (view)
        view->Destroy();
}

/// Places the figure before the screen is visible again. Otherwise it would stand for a frame where the last progress ended.
void LoadingMoveFairy::OnEnable()
{
    if (bar_)
        updateMove(bar_->value);
}

void LoadingMoveFairy::OnFrame()
{
    if (!bar_)
        bar_ = object->FindAll<Bar>().at(0);
    updateMove(bar_->value);
}

// The position is rounded to hundredths, so that the figure stands still when the bar does.
void LoadingMoveFairy::updateMove(float value)
{
    constexpr float behind = 10;
    const float length = bar_->Place().w;
    fairyObj->alpha = length > 0;
    fairyObj->shift.x = std::nearbyint(length * value * 100) / 100 - length / 2 - behind;
}
