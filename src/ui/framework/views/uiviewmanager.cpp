#include "ui/framework/views/uiviewmanager.h"

#include "core/scenes.h"
#include "core/theworld.h"
#include "platform/motion/animator.h"
#include "platform/ui/ui.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewloader.h"
#include "ui/framework/views/uiviewnotouch.h"

DESCRIBE(UIViewManager, useFixedDeltaTime, showMainPanelInstantOnSceneLoad)

namespace {

Ref<UIViewManager> running;

bool IsFree(const Ref<UIView>& view) { return view && !view->object->IsEnding(); }

}

ViewState UIMovingView::GetToggleState() const
{
    return panel->viewState == targetState && toggleState != targetState ? toggleState : targetState;
}

UIViewManager& UIViewManager::instance()
{
    if (!running) {
        running = TheWorld().Create("UIViewManager")->Add<UIViewManager>();
        KeepOnLoad(*running->object);
    }
    return *running;
}

// ---- Finding views ----

std::vector<Ref<UIView>> UIViewManager::AddViews(GameObject& node)
{
    const auto views = node.FindAll<UIView>(Look::Everywhere);
    std::erase_if(managedViews, [](const auto& view) { return !view; });
    for (const auto& view : views) {
        managedViews.push_back(view);
        view->TakeData();
        view->DirectHide();
    }
    return views;
}

void UIViewManager::RemoveViews(GameObject& node)
{
    const auto gone = node.FindAll<UIView>(Look::Everywhere);
    std::erase_if(managedViews, [&](const auto& view) { return !view || std::ranges::find(gone, view) != gone.end(); });
}

void UIViewManager::SearchViews()
{
    for (const auto& canvas : { UIController::Canvas(), UIController::CanvasFront() })
        for (const auto& view : canvas ? canvas->FindAll<UIView>(Look::Everywhere) : std::vector<Ref<UIView>>())
            if (std::ranges::find(managedViews, view) == managedViews.end())
                managedViews.push_back(view);
}

Ref<UIView> UIViewManager::FindPanel(std::string_view name)
{
    if (!running)
        return nullptr;
    const auto& views = running->managedViews;
    for (auto view = views.rbegin(); view != views.rend(); ++view) // from the end, as a view that is closing may already have a successor
        if (IsFree(*view) && (*view)->object->name == name)
            return *view;
    return nullptr;
}

Ref<UIView> UIViewManager::FindStanding(std::string_view name)
{
    const Ref<UIView> view = FindPanel(name);
    return view && view->object->Active() && !instance().IsLeaving(*view) ? view : nullptr;
}

bool UIViewManager::HasPanelActiv(std::string_view name)
{
    const auto view = FindPanel(name);
    return view && view->object->ActiveInScene();
}

bool UIViewManager::IsLeaving(const UIView& view) const
{
    const auto last
        = std::ranges::find(movingViews.rbegin(), movingViews.rend(), &view, [](const auto& entry) { return entry->panel.Get(); });
    const auto destroyer = view.object->Find<UIViewDestroyer>();
    return last != movingViews.rend() && destroyer && (*last)->targetState == destroyer->state;
}

// ---- Requesting changes ----

Ptr<UIMovingView> UIViewManager::Queue(Ref<UIView> view, ViewState target, ViewMove how, size_t position)
{
    const auto entry = New<UIMovingView>();
    static_cast<ViewMove&>(*entry) = how;
    entry->panel = view;
    entry->targetState = target;
    entry->instant |= view->duration == 0;
    movingViews.insert(movingViews.begin() + ptrdiff_t(std::min(position, movingViews.size())), entry);
    return entry;
}

Ptr<UIMovingView> UIViewManager::DeleteAllMovingPanelsExceptCurrent(const Ref<UIView>& view)
{
    Ptr<UIMovingView> first;
    std::erase_if(movingViews, [&](const auto& entry) {
        if (entry->panel != view)
            return false;
        const bool isLater = first != nullptr;
        if (!isLater)
            first = entry;
        return isLater;
    });
    return first;
}

Ref<UIView> UIViewManager::MoveTo(Ref<UIView> view, ViewState target, ViewMove how)
{
    if (!IsFree(view))
        return nullptr;
    if (target == ViewState::Show && !how.additional)
        CloseRivals(*view);
    how.instant |= target == ViewState::Hide; // a view that is closed disappears at once; one that makes room for another may be animated
    Replace(view, target, how);
    return view;
}

/// Cancels views with the same parent that were requested earlier and aren't visible yet, as they would close this one or appear beside it.
void UIViewManager::CloseRivals(const UIView& view)
{
    UIViewLoader::CancelBefore(view);
    for (const auto& entry : std::vector(movingViews)) {
        const auto other = entry->panel;
        if (IsFree(other) && other.Get() != &view && other->transform->Parent() == view.transform->Parent()
            && other->viewState == ViewState::Hide && entry->targetState == ViewState::Show)
            MoveTo(other, ViewState::Hide);
    }
}

void UIViewManager::Replace(Ref<UIView> view, ViewState target, ViewMove how, size_t position)
{
    const auto earlier = DeleteAllMovingPanelsExceptCurrent(view);
    if ((earlier ? earlier->targetState : view->viewState) == target)
        return;
    how.queued |= earlier != nullptr;
    if (earlier && how.instant)
        Hurry(*earlier);
    Queue(view, target, how, position);
}

/// Ends a change in the next frame, as another one is waiting for it.
void UIViewManager::Hurry(UIMovingView& entry)
{
    if (entry.isAnimating)
        entry.panel->time = entry.panel->duration;
    else
        entry.instant = entry.additional = true;
}

void UIViewManager::SetFirstState(Ref<UIView> view, ViewState target, ViewMove how)
{
    if (view->viewState != target)
        Queue(view, target, how);
}

void UIViewManager::Toggle(Ref<UIView> view, ViewState target, ViewState toggle, ViewMove how)
{
    const auto earlier = DeleteAllMovingPanelsExceptCurrent(view);
    if (earlier && earlier->targetState == earlier->GetToggleState())
        return; // the view is still on its way to the state that was asked for first, and another press doesn't turn it round
    how.queued |= earlier != nullptr;
    const auto entry = Queue(view, target, how);
    entry->toggle = true;
    entry->toggleState = toggle;
}

void UIViewManager::Pause(std::string_view name)
{
    for (const auto& entry : instance().movingViews)
        entry->pausing |= name.empty() || (entry->panel && entry->panel->object->name == name);
}

void UIViewManager::Continue()
{
    for (const auto& entry : instance().movingViews)
        entry->pausing = false;
}

void UIViewManager::Stop(std::string_view name)
{
    auto& manager = instance();
    for (const auto& entry : std::vector(manager.movingViews)) {
        const auto view = entry->panel;
        if (view && !name.empty() && view->object->name != name)
            continue;
        manager.Drop(entry);
        if (!view)
            continue;
        manager.SetViewToState(*view, view->viewState);
        view->isMoving = false;
        view->time = 0;
        if (!name.empty())
            return;
    }
}

void UIViewManager::ShowMainView(const std::vector<Ref<UIView>>& views)
{
    for (const auto& view : views)
        view->DirectHide();
    bool isFirst = true;
    for (const auto& view : views)
        if (view->isMainPanel)
            SetFirstState(view, ViewState::Show,
                { .additional = true, .queued = std::exchange(isFirst, false), .instant = showMainPanelInstantOnSceneLoad });
}

// ---- Playing the changes ----

void UIViewManager::Drop(const Ptr<UIMovingView>& entry) { std::erase(movingViews, entry); }

/// Blocks touches while a view moves or a screen is being loaded.
void UIViewManager::HoldTouches() const
{
    const bool isMoving = std::ranges::any_of(
        movingViews, [](const auto& entry) { return !entry->pausing && entry->panel && entry->panel->isTweenNoTouch; });
    if (isMoving || UIViewLoader::IsLoading())
        UIViewNoTouch::OnShow(UIController::CanvasFront());
    else
        UIViewNoTouch::OnHide();
}

/// Returns whether a closing view must stay until the page or window that is opening is visible. Otherwise, the player would see for a
/// moment what lies behind both. A view doesn't wait for notices, which cover nothing, and never longer than a second. A view that is to
/// open again doesn't wait either, as it must close first.
bool UIViewManager::WaitsForNext(UIMovingView& entry) const
{
    constexpr float longest = 1;
    if (!entry.instant || entry.targetState != ViewState::Hide || entry.toggle || entry.waited > longest)
        return false;
    const std::string& name = entry.panel->object->name;
    const auto isSame = [&entry](const Ptr<UIMovingView>& other) { return other->panel == entry.panel; };
    const auto comes = [&name](const Ptr<UIMovingView>& other) {
        return other->targetState == ViewState::Show && !other->pausing && IsFree(other->panel) && other->panel->touch == Touchable::On
            && (!other->isAnimating || other->panel->alpha < 1) && other->panel->object->name != name;
    };
    entry.waited += world.clock.RealDelta();
    return std::ranges::count_if(movingViews, isSame) == 1
        && (UIViewLoader::IsLoadingPage(name) || std::ranges::any_of(movingViews, comes));
}

/// Continues the changes of all views. At most one change ends in each frame.
void UIViewManager::MovePanels()
{
    HoldTouches();
    bool wasHandled = false;
    for (size_t i = 0; i < movingViews.size();) {
        const auto entry = movingViews[i];
        if (!IsFree(entry->panel)) {
            Drop(entry);
            continue;
        }
        if (!entry->pausing && !(entry->queued && wasHandled) && !WaitsForNext(*entry)) {
            if (Handle(entry) == Turn::EndsFrame)
                return;
            wasHandled = true;
        }
        const auto place = std::ranges::find(movingViews, entry); // handlers may have changed the list
        i = place == movingViews.end() ? i : size_t(place - movingViews.begin()) + 1;
    }
}

/// Continues one change: at once, with the view's own animator, or by moving the whole view.
auto UIViewManager::Handle(const Ptr<UIMovingView>& entry) -> Turn
{
    if (entry->instant)
        return Complete(entry);
    return entry->panel->CachedAnimator() ? Animate(entry) : Tween(entry);
}

/// Plays the animation clip for the new state.
auto UIViewManager::Animate(const Ptr<UIMovingView>& entry) -> Turn
{
    const auto view = entry->panel;
    const auto animator = view->CachedAnimator();
    if (entry->isAnimating)
        return animator->Turns() > 1 /* played once */ && !animator->Fading() ? Complete(entry) : Turn::GoesOn;
    if (view->isMoving)
        return Turn::GoesOn;
    if (entry->targetState == view->viewState) {
        Drop(entry);
        return Turn::EndsFrame;
    }
    if (!entry->additional && entry->targetState != ViewState::Hide)
        return HideAllPanels(entry);
    view->object->Active(true);
    view->stateTransform(view->viewState).callBeforeLeaveState();
    if (view) // the last call may have destroyed it
        view->stateTransform(entry->targetState).callBeforeEnterState();
    if (view)
        view->SetState(entry->toggle ? entry->GetToggleState() : entry->targetState);
    entry->isAnimating = true;
    if (view)
        view->isMoving = true;
    return Turn::GoesOn;
}

/// Moves the view from the pose of its old state to that of the new one.
auto UIViewManager::Tween(const Ptr<UIMovingView>& entry) -> Turn
{
    const auto view = entry->panel;
    if (view->HasFinishedAnimation())
        return Complete(entry);
    if (!entry->additional && entry->targetState != ViewState::Hide)
        return HideAllPanels(entry);
    if (!entry->isAnimating)
        Begin(*entry);
    if (view)
        Pose(*entry);
    return Turn::GoesOn;
}

/// Begins a movement, and calls the handlers for the old and the new state.
void UIViewManager::Begin(UIMovingView& entry)
{
    const auto view = entry.panel;
    view->object->Active(true);
    entry.isAnimating = true;
    view->stateTransform(view->viewState).callBeforeLeaveState();
    if (!view)
        return;
    const ViewState resolved = entry.GetToggleState();
    view->stateTransform(resolved).callBeforeEnterState();
    if (view && resolved != entry.targetState)
        view->stateTransform(entry.targetState).callAfterLeaveState();
}

/// Places the view between the poses of its old and its new state.
void UIViewManager::Pose(UIMovingView& entry) const
{
    UIView& view = *entry.panel;
    const auto& from = view.stateTransform(view.viewState);
    const auto& to = view.stateTransform(entry.GetToggleState());
    const float weight = Eased(view.curve, 3 * view.time / view.duration); // the view arrives after a third of the duration, and then rests
    view.shift = glm::mix(from.pos, to.pos, weight);
    view.scale = glm::mix(glm::vec2(from.scale), glm::vec2(to.scale), weight);
    view.turn = glm::mix(from.rot.z, to.rot.z, weight);
    view.alpha = glm::mix(from.alpha, to.alpha, weight);
    // In real time, as screens also open while the game is paused.
    view.time += useFixedDeltaTime ? world.clock.StepLength() : world.clock.RealDelta();
}

void UIViewManager::SetViewToState(UIView& view, ViewState state)
{
    if (state == ViewState::Hide)
        view.object->Active(false);
    const auto& pose = view.stateTransform(state);
    view.shift = pose.pos;
    view.scale = glm::vec2(pose.scale);
    view.turn = pose.rot.z;
    view.alpha = pose.alpha;
    view.viewState = state;
}

/// Ends a change of state, and calls the handlers for it.
auto UIViewManager::Complete(const Ptr<UIMovingView>& entry) -> Turn
{
    if (entry->instant && !entry->additional && entry->targetState != ViewState::Hide)
        return HideAllPanels(entry);
    const Keep<UIView> view(entry->panel.Get()); // keeps the memory valid, as its handlers may destroy the view
    view->object->Active(true);
    const ViewState before = view->viewState;
    if (entry->instant)
        view->stateTransform(before).callBeforeLeaveState();
    if (view.Alive())
        view->stateTransform(before).callAfterLeaveState();
    if (view.Alive())
        Enter(entry);
    view->isMoving = false;
    view->time = 0;
    Drop(entry);
    return Turn::EndsFrame;
}

/// Gives the view its new state, and calls the handlers for that.
void UIViewManager::Enter(const Ptr<UIMovingView>& entry)
{
    const auto view = entry->panel;
    if (!entry->instant && view->CachedAnimator()) { // the animation clip has already moved the view to its place
        view->viewState = entry->GetToggleState();
        view->object->Active(view->viewState != ViewState::Hide);
    } else {
        SetViewToState(*view, entry->GetToggleState());
    }
    ViewStateSettings& now = view->stateTransform(view->viewState);
    if (entry->instant)
        now.callBeforeEnterState();
    if (view)
        now.callAfterEnterState();
    if (view && !now.FirstSelected.empty())
        UIController::Focus(now.FirstSelected);
}

/// Returns whether a view is queued and hasn't begun to show. When its turn comes, it closes the others itself.
bool UIViewManager::WaitsToShow(const Ref<UIView>& view) const
{
    const auto first = std::ranges::find(movingViews, view, [](const auto& entry) { return entry->panel; });
    return view->viewState == ViewState::Hide && first != movingViews.end() && !(*first)->isAnimating
        && (*first)->targetState == ViewState::Show;
}

/// Closes the other views with the same parent before this one is shown.
auto UIViewManager::HideAllPanels(const Ptr<UIMovingView>& entry) -> Turn
{
    const auto parent = entry->panel->transform->Parent();
    for (const auto& other : std::vector(managedViews)) {
        if (!IsFree(other) || other == entry->panel || other->transform->Parent() != parent || WaitsToShow(other))
            continue;
        const auto place = std::ranges::find(movingViews, entry);
        Replace(other, ViewState::Hide, { .queued = entry->queued, .instant = entry->instant }, size_t(place - movingViews.begin()));
    }
    entry->additional = true;
    return Turn::EndsFrame;
}
