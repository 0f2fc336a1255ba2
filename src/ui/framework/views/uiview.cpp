#include "ui/framework/views/uiview.h"

#include "ui/framework/main/mainbarshowhide.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/main/maintopbtn.h"
#include "platform/motion/animator.h"
#include "ui/framework/views/uicache.h"
#include "ui/framework/views/uiviewloader.h"
#include "ui/framework/views/uiviewpipeline.h"

DESCRIBE(ViewStateSettings, state, pos, rot, scale, alpha, propertyname, FirstSelected, callBeforeEnterState, callAfterEnterState,
    callBeforeLeaveState, callAfterLeaveState)
DESCRIBE(UIView, isMainPanel, isBack, isBackSave, isTweenNoTouch, isClear, isKept, duration, curve, m_cacheType, m_cacheTimeAll, m_bg,
    title, evt, evtHelp)
DESCRIBE(UIViewDestroyer, state)

namespace {

/// Makes closed views slightly smaller and transparent, so that they seem to come forward when they open.
void SetUsualPose(ViewStateSettings& settings)
{
    if (settings.state != ViewState::Hide)
        return;
    settings.alpha = 0;
    settings.scale = glm::vec3(0.96f);
}

}

ViewStateSettings& UIView::stateTransform(ViewState state)
{
    auto& known = states_.at(size_t(state));
    if (known)
        return *known;
    for (const auto& written : object->FindAll<ViewStateSettings>(Look::Everywhere))
        if (written->object == object && written->state == state)
            return *(known = written);
    known = object->Add<ViewStateSettings>();
    known->state = state;
    SetUsualPose(*known);
    return *known;
}

Ref<motion::Animator> UIView::CachedAnimator() const { return object->Find<motion::Animator>(); }

void UIView::SetState(ViewState state)
{
    const auto& trigger = stateTransform(state).propertyname;
    if (const auto animator = CachedAnimator(); animator && !trigger.empty())
        animator->Trigger(trigger);
}

void UIView::DirectHide()
{
    object->Active(false);
    viewState = ViewState::Hide;
}

void UIView::CacheVo(const UICacheVo& policy)
{
    m_cacheType = policy.cacheType;
    m_cacheTimeAll = policy.cacheTime;
}

Signal<std::string>& UIView::HideEvent()
{
    static Signal<std::string> hidden;
    return hidden;
}

void UIView::TakeAssets()
{
    assets_ = Hold(*this, [name = object->name, isClear = isClear] { UIViewLoader::Unload(name, isClear); });
}

/// Enters the view into the history of the title bar, when it is created and again each time before it is shown. The history keeps one
/// entry for each name.
void UIView::EnterHistory()
{
    const auto bar = MainTopBtn::instance();
    if (!isBack || !bar)
        return;
    const std::string& name = object->name;
    bar->AddHistory({ /*isView=*/true, name, object, title, transform->Parent(), {}, !evtHelp.Bindings().empty() });
}

void UIView::OnCreate()
{
    EnterHistory();
    stateTransform(ViewState::Hide).callBeforeLeaveState.Add(*this, &UIView::OnBeforeShow);
    stateTransform(ViewState::Show).callAfterLeaveState.Add(*this, &UIView::OnBeforeHideDe);
}

void UIView::OnEnable()
{
    isHideBefor_ = false;
    isClickTopBack = false;
}

void UIView::TakeData()
{
    const uint64_t number = UIViewPipeline::Number(object->name);
    if (std::exchange(dataNumber_, number) != number)
        data_ = Hold(*this, [name = object->name, number] { UIViewPipeline::Remove(name, number); });
}

/// Called before a hidden view is shown. Updates the bars, the background and the cache.
void UIView::OnBeforeShow()
{
    EnterHistory();
    MainBarShowHide::SetStatus(object->name, /*isAwake=*/true, isBack);
    MainBarShowHide::SetBgPosition(object->name, /*isShow=*/true, m_bg, object);
    UICache::AddCache(*this);
}

/// Notifies the title bar and the bars of the main screen that the view is closing.
void UIView::LeaveBars()
{
    const std::string& name = object->name;
    if (const auto next = UIViewManager::FindStanding(name); next && next.Get() != this)
        return; // the view was opened again while it closed, and the bars are those of the new one
    if (const auto bar = MainTopBtn::instance(); bar && isBack)
        bar->RemoveViewHistory({ name, isClickTopBack, isBackSave });
    MainBarShowHide::SetStatus(name, /*isAwake=*/false, isBack);
}

/// Called when the view has left the state Show. Restores the bars and the background, and reports that the view has closed.
void UIView::OnBeforeHideDe()
{
    isHideBefor_ = true;
    LeaveBars();
    if (isBack)
        data_.Release(); // otherwise a page that is shown again would get the old argument
    MainBarShowHide::SetBgPosition(object->name, /*isShow=*/false, m_bg, object);
    UICache::CloseObj(*this);
    HideEvent()(object->name);
}

/// Returns false once the view is about to close, for example because the back key was pressed in the same frame. Otherwise a window that
/// the click opens would stay without the view.
bool UIView::LetsClick(const Widget&) const { return !UIViewManager::instance().IsLeaving(*this); }

void UIView::OnDestroy()
{
    if (isHideBefor_)
        return;
    LeaveBars();
    MainBarShowHide::SetBgPosition(
        object->name, /*isShow=*/false, m_bg, nullptr); // otherwise it would stay visible behind all other screens
}

void UIView::keyDownCheck()
{
    if (isMoving || !isBack)
        return;
    isClickTopBack = true;
    if (!evt.Bindings().empty())
        evt();
    else
        MainController::CloseUI(object->name);
}

void UIView::keyDownHelp()
{
    if (!isMoving && isBack && !evtHelp.Bindings().empty())
        evtHelp();
}

void UIViewDestroyer::OnCreate()
{
    if (const auto view = object->Find<UIView>())
        view->stateTransform(state).callAfterEnterState.Add(*this, &UIViewDestroyer::Remove);
}

void UIViewDestroyer::Remove() { object->Destroy(); }
