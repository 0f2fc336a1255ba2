#pragma once

#include "ui/framework/views/uiview.h"

/// Options for changing the state of a view.
struct ViewMove {
    bool additional = false; // keeps the other views of the same parent open
    bool queued = false; // waits until earlier changes have ended
    bool instant = false;
};

/// A change of state that is waiting or in progress.
struct UIMovingView : ViewMove {
    /// Returns the other state if the view already is in the requested one.
    ViewState GetToggleState() const;

    Ref<UIView> panel;
    ViewState targetState = ViewState::Show;
    ViewState toggleState = ViewState::Show;
    bool toggle = false;
    bool pausing = false;
    bool isAnimating = false;
};

/// Knows all views and animates their changes of state. At most one of them ends in each frame. Nothing moves during the call
/// that requests it.
class UIViewManager : public Component {
public:
    static UIViewManager& instance();

    /// Registers all views of a tree that was just created. They are hidden at first.
    std::vector<Ref<UIView>> AddViews(GameObject& node);
    void RemoveViews(GameObject& node);
    /// Registers views that were added to the canvases in other ways.
    void SearchViews();
    /// Returns a view by name, or null. Views that are being destroyed aren't found.
    static Ref<UIView> FindPanel(std::string_view name);
    static bool HasPanelActiv(std::string_view name);

    /// Changes the state of a view, whatever it is doing. Does nothing if the view is already changing to that state.
    Ref<UIView> MoveTo(Ref<UIView> view, ViewState target, ViewMove how = {});

    /// Changes the state of a view unless its current state is that one already, even if it is about to leave it. MoveTo also
    /// considers changes in progress.
    static Ref<UIView> SetPanelState(std::string_view name, ViewState target, ViewMove how = {});
    Ref<UIView> SetPanelStateInst(Ref<UIView> view, ViewState target, ViewMove how = {});
    static Ref<UIView> TogglePanelState(std::string_view name, ViewState target, ViewState toggle, ViewMove how = {});
    Ref<UIView> TogglePanelStateInst(Ref<UIView> view, ViewState target, ViewState toggle, ViewMove how = {});
    static void ShowPanel(std::string_view name, ViewMove how = {});
    static void HidePanel(std::string_view name, ViewMove how = {});

    /// Pauses the animation of one view, or of all if `name` is empty.
    static void Pause(std::string_view name = "");
    static void Continue();
    static void Stop(std::string_view name = "");
    /// Hides all these views and then shows the main ones among them.
    void ShowMainView(const std::vector<Ref<UIView>>& views);
    void SetViewToState(UIView& view, ViewState state);
    bool IsMoving() const { return !movingViews.empty(); }
    /// Returns whether the view is about to be hidden and then destroyed.
    bool IsLeaving(const UIView& view) const;

    bool useFixedDeltaTime = false;
    bool showMainPanelInstantOnSceneLoad = true;

private:
    enum class Turn : uint8_t { GoesOn, EndsFrame };

    void OnFrame() override { MovePanels(); }
    void MovePanels();
    void HoldTouches() const;
    Turn Handle(const Ptr<UIMovingView>& entry);
    Turn Animate(const Ptr<UIMovingView>& entry);
    Turn Tween(const Ptr<UIMovingView>& entry);
    void Begin(UIMovingView& entry);
    void Pose(UIMovingView& entry) const;
    Turn Complete(const Ptr<UIMovingView>& entry);
    Turn CompleteAnimation(const Ptr<UIMovingView>& entry);
    void Enter(const Ptr<UIMovingView>& entry);
    bool WaitsToShow(const Ref<UIView>& view) const;
    Turn HideAllPanels(const Ptr<UIMovingView>& entry);
    void HidePanelInst(Ref<UIView> view, ViewMove how, size_t position);

    void Queue(Ref<UIView> view, ViewState target, ViewMove how, size_t position = SIZE_MAX);
    /// Removes all changes of the view except the earliest, and returns that one.
    Ptr<UIMovingView> DeleteAllMovingPanelsExceptCurrent(const Ref<UIView>& view);
    static void Hurry(UIMovingView& entry);
    void Drop(const Ptr<UIMovingView>& entry);

    std::vector<Ref<UIView>> managedViews;
    std::vector<Ptr<UIMovingView>> movingViews; // shared, because handlers may queue, stop and remove while one is played
};
