#pragma once

#include "ui/framework/views/uiview.h"

/// How a view is moved.
struct ViewMove {
    bool additional = false; // the other views in the same place stay open
    bool queued = false; // waits while an earlier move goes on
    bool instant = false;
};

/// One change of state that waits for its turn or is under way.
struct UIMovingView : ViewMove {
    /// A view that already stands where a toggle leads goes to the other state instead.
    ViewState GetToggleState() const;

    Ref<UIView> panel;
    ViewState targetState = ViewState::Show;
    ViewState toggleState = ViewState::Show;
    bool toggle = false;
    bool pausing = false;
    bool isAnimating = false;
};

/// Knows all views and plays their changes of state, at most one of which ends in a frame. Nothing moves within the
/// call that asks for it.
class UIViewManager : public Component {
public:
    static UIViewManager& instance();

    /// Registers all views in a tree that was just made. They begin hidden.
    std::vector<Ref<UIView>> AddViews(GameObject& node);
    void RemoveViews(GameObject& node);
    /// Registers whatever views have come to stand on the canvases by other ways.
    void SearchViews();
    /// One that is just ending is not found.
    static Ref<UIView> FindPanel(std::string_view name);
    static bool HasPanelActiv(std::string_view name);

    /// Leads the view there, whatever it is doing now. Nothing happens if it is on its way already.
    Ref<UIView> MoveTo(Ref<UIView> view, ViewState target, ViewMove how = {});

    /// Ignored when the view is recorded in that state, even if it is about to leave it; MoveTo looks ahead.
    static Ref<UIView> SetPanelState(std::string_view name, ViewState target, ViewMove how = {});
    Ref<UIView> SetPanelStateInst(Ref<UIView> view, ViewState target, ViewMove how = {});
    static Ref<UIView> TogglePanelState(std::string_view name, ViewState target, ViewState toggle, ViewMove how = {});
    Ref<UIView> TogglePanelStateInst(Ref<UIView> view, ViewState target, ViewState toggle, ViewMove how = {});
    static void ShowPanel(std::string_view name, ViewMove how = {});
    static void HidePanel(std::string_view name, ViewMove how = {});

    /// Of one view, or of all without a name.
    static void Pause(std::string_view name = "");
    static void Continue();
    static void Stop(std::string_view name = "");
    /// Hides the views and then shows the main ones among them.
    void ShowMainView(const std::vector<Ref<UIView>>& views);
    void SetViewToState(UIView& view, ViewState state);
    bool IsMoving() const { return !movingViews.empty(); }
    /// Its last move leads away, and it won't be kept then.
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
    /// Keeps only the earliest of the view's moves, and answers it.
    Ptr<UIMovingView> DeleteAllMovingPanelsExceptCurrent(const Ref<UIView>& view);
    static void Hurry(UIMovingView& entry);
    void Drop(const Ptr<UIMovingView>& entry);

    std::vector<Ref<UIView>> managedViews;
    std::vector<Ptr<UIMovingView>> movingViews; // shared: handlers may queue, stop and remove while one is played
};
