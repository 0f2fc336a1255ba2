#pragma once

#include "platform/any.h"
#include "ui/framework/views/uiviewloader.h"

/// Opens and closes views by name. As a component of a button it switches one view.
class UIViewSwitcher : public Component {
public:
    using Loaded = std::function<void(Ref<GameObject>)>;

    /// Changes the state of a view, which is loaded first if necessary. `loaded` is called with its object.
    static void LoadToState(Ref<GameObject> parent, const std::string& viewName, ViewState target, Any data = {}, ViewMove how = {},
        Loaded loaded = {}, bool isShowLoading = false);
    /// The same as LoadToState, but changes to `toggle` if the view already has the state `target`.
    static void LoadToggleState(Ref<GameObject> parent, const std::string& viewName, ViewState target, ViewState toggle, Any data = {},
        ViewMove how = {}, Loaded loaded = {}, bool isShowLoading = false);
    /// Changes the state of a view that exists or is being loaded. Otherwise does nothing.
    static void SetState(const std::string& viewName, ViewState target, Any data = {}, ViewMove how = {}, Loaded loaded = {});
    /// The same as SetState, but changes to `toggle` if the view already has the state `target`.
    static void ToggleState(
        const std::string& viewName, ViewState target, ViewState toggle, Any data = {}, ViewMove how = {}, Loaded loaded = {});

    void OnClick();

    std::string viewName;
    ViewState targetState = ViewState::Show, toggleState = ViewState::Show;
    bool toggle = false, additional = false, queued = true, instant = false;
    bool load = false; // loads the view if it doesn't exist yet
    Ref<GameObject> parent;

private:
    void OnCreate() override;
};
