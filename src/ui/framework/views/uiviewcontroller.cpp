#include "ui/framework/views/uiviewcontroller.h"

#include "net/playernews.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/main/maintopbtn.h"
#include "platform/guid.h"
#include "ui/framework/views/uiviewpipeline.h"
#include "ui/framework/views/uiviewswitcher.h"

/// Binds the callbacks such as OnBeforeShow to the changes of the view's state.
void UIViewController<>::SetUpCallback()
{
    view = object->Find<UIView>();
    if (!view)
        return;
    ViewStateSettings& show = view->stateTransform(ViewState::Show);
    ViewStateSettings& hide = view->stateTransform(ViewState::Hide);
    show.callBeforeEnterState.Add(*this, &UIViewController::OnBeforeShow);
    show.callAfterEnterState.Add(*this, &UIViewController::OnAfterShow);
    hide.callBeforeEnterState.Add(*this, &UIViewController::OnBeforeHide);
    hide.callAfterEnterState.Add(*this, &UIViewController::OnAfterHide);
    world.Get<PlayerNews>().changed.Add(*this, &UIViewController::HearNews);
}

/// Called when a reply or push of the server has changed the player's records.
void UIViewController<>::HearNews()
{
    if (view && view->object->ActiveInScene())
        OnRecordsChanged();
}

void UIViewController<>::OnBackKey()
{
    const auto bar = MainTopBtn::instance();
    if (!bar || !view || !view->isBack)
        MainController::CloseUI(object->name);
    else if (!UIViewManager::instance().IsLeaving(*view)) // otherwise this would close the page that has taken its place
        bar->OnClickBack();
}

Any UIViewController<>::GetPinelineData() const { return UIViewPipeline::Get(object->name); }

/// Calls `take`, and closes the screen if that throws, because the window would be empty.
void UIViewController<>::TakeOrClose(const std::function<void()>& take)
{
    if (!Guard(this, "taking its data", take))
        UIViewSwitcher::SetState(object->name, ViewState::Hide);
}

const std::string& AssetId::operator()()
{
    if (id_.empty())
        id_ = NewGuid();
    return id_;
}
