#include "ui/framework/views/uiviewswitcher.h"

#include "ui/framework/views/uiviewpipeline.h"

DESCRIBE(UIViewSwitcher, viewName, targetState, toggleState, toggle, additional, queued, instant, load, parent)

namespace {

/// Stores the argument for a view, if there is one.
void Give(const std::string& viewName, Any data)
{
    if (data)
        UIViewPipeline::Add(viewName, std::move(data));
}

/// Returns the view of that name, or null if there is none or it is closing for good: then a new one has to be loaded.
Ref<UIView> FindUsable(const std::string& viewName)
{
    const auto view = UIViewManager::FindPanel(viewName);
    return view && !UIViewManager::instance().IsLeaving(*view) ? view : nullptr;
}

}

void UIViewSwitcher::LoadToState(
    Ref<GameObject> parent, const std::string& viewName, ViewState target, Any data, ViewMove how, Loaded loaded, bool isShowLoading)
{
    Give(viewName, std::move(data));
    const auto view = FindUsable(viewName);
    if (!view)
        return UIViewLoader::Load({ how, viewName, parent, target, ViewState::Show, /*toggle=*/false, isShowLoading, std::move(loaded) });
    view->TakeData();
    if (loaded)
        loaded(view->object);
    if (parent && view->transform->Parent() != parent)
        view->transform->Parent(parent, Placement::KeepLocal);
    UIViewManager::instance().MoveTo(view, target, how);
}

void UIViewSwitcher::LoadToggleState(Ref<GameObject> parent, const std::string& viewName, ViewState target, ViewState toggle, Any data,
    ViewMove how, Loaded loaded, bool isShowLoading)
{
    Give(viewName, std::move(data));
    const auto view = FindUsable(viewName);
    if (!view)
        return UIViewLoader::Load({ how, viewName, parent, target, toggle, /*toggle=*/true, isShowLoading, std::move(loaded) });
    view->TakeData();
    if (loaded)
        loaded(view->object);
    UIViewManager::instance().Toggle(view, target, toggle, how);
}

void UIViewSwitcher::SetState(const std::string& viewName, ViewState target, Any data, ViewMove how, Loaded loaded)
{
    if (target == ViewState::Hide && UIViewLoader::Cancel(viewName))
        return;
    if (!UIViewManager::FindPanel(viewName) && !UIViewLoader::IsLoading(viewName))
        return;
    Give(viewName, std::move(data));
    const auto view = UIViewManager::instance().MoveTo(UIViewManager::FindPanel(viewName), target, how);
    if (!view)
        return;
    view->TakeData();
    if (loaded)
        loaded(view->object);
}

void UIViewSwitcher::ToggleState(const std::string& viewName, ViewState target, ViewState toggle, Any data, ViewMove how, Loaded loaded)
{
    const auto view = UIViewManager::FindPanel(viewName);
    if (!view)
        return;
    Give(viewName, std::move(data));
    UIViewManager::instance().Toggle(view, target, toggle, how);
    if (loaded)
        loaded(view->object);
}

void UIViewSwitcher::OnCreate()
{
    if (const auto button = object->Find<Widget>())
        button->click.Add(*this, &UIViewSwitcher::OnClick);
}

void UIViewSwitcher::OnClick()
{
    if (viewName.empty())
        return;
    const ViewMove how { additional, queued, instant };
    const auto view = UIViewManager::FindPanel(viewName);
    auto& manager = UIViewManager::instance();
    if (!view && load)
        UIViewLoader::Load({ how, viewName, parent, targetState, toggleState, toggle, /*isShowLoading=*/false, {} });
    else if (view && toggle)
        manager.Toggle(view, targetState, toggleState, how);
    else if (view)
        manager.MoveTo(view, targetState, how);
}
