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
    float waited = 0; // how long a view that closes has waited for the next one, in seconds of real time
};

/// Stores all views, and animates their changes of state. At most one change ends in each frame. The call that requests a change doesn't
/// move anything yet.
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
    /// Returns whether a view of this name is visible.
    static bool HasPanelActiv(std::string_view name);
    /// Returns a view by name if it is visible and isn't about to close, or null. A view that is closing can't take new data.
    static Ref<UIView> FindStanding(std::string_view name);

    /// Changes the state of a view, and cancels earlier requests for it. A view that opens without `additional` also cancels others
    /// that are still about to open under the same parent.
    Ref<UIView> MoveTo(Ref<UIView> view, ViewState target, ViewMove how = {});
    /// The same as MoveTo, but changes to `toggle` if the view already has the state `target`. Does nothing while the view is still
    /// changing to a state that was requested as `target`.
    void Toggle(Ref<UIView> view, ViewState target, ViewState toggle, ViewMove how = {});
    /// Sets the first state of a view that was just registered. Later requests for other views stay as they are.
    void SetFirstState(Ref<UIView> view, ViewState target, ViewMove how = {});

    /// Pauses the animation of one view, or of all if `name` is empty.
    static void Pause(std::string_view name = "");
    static void Continue();
    /// Cancels the change of a view, which returns to its last state. An empty name means all views.
    static void Stop(std::string_view name = "");
    /// Hides all these views and then shows the main ones among them.
    void ShowMainView(const std::vector<Ref<UIView>>& views);
    /// Gives a view the pose of a state without an animation.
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
    bool WaitsForNext(UIMovingView& entry) const;
    Turn Handle(const Ptr<UIMovingView>& entry);
    Turn Animate(const Ptr<UIMovingView>& entry);
    Turn Tween(const Ptr<UIMovingView>& entry);
    void Begin(UIMovingView& entry);
    void Pose(UIMovingView& entry) const;
    Turn Complete(const Ptr<UIMovingView>& entry);
    void Enter(const Ptr<UIMovingView>& entry);
    bool WaitsToShow(const Ref<UIView>& view) const;
    Turn HideAllPanels(const Ptr<UIMovingView>& entry);

    /// Adds a change at the end of the queue, or at a position.
    Ptr<UIMovingView> Queue(Ref<UIView> view, ViewState target, ViewMove how, size_t position = SIZE_MAX);
    /// Adds a change in place of all changes of the view that haven't begun. Does nothing if the view then has that state anyway.
    void Replace(Ref<UIView> view, ViewState target, ViewMove how, size_t position = SIZE_MAX);
    void CloseRivals(const UIView& view);
    /// Removes all changes of the view except the earliest, and returns that one.
    Ptr<UIMovingView> DeleteAllMovingPanelsExceptCurrent(const Ref<UIView>& view);
    static void Hurry(UIMovingView& entry);
    void Drop(const Ptr<UIMovingView>& entry);

    std::vector<Ref<UIView>> managedViews;
    std::vector<Ptr<UIMovingView>> movingViews; // shared, because handlers may queue, stop and remove while one is played
};
