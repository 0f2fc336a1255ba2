#pragma once

#include "platform/any.h"
#include "ui/framework/views/uiviewloader.h"

/// Opens and closes views by name. On a button of a template it switches one by itself.
class UIViewSwitcher : public Component {
public:
    using Loaded = std::function<void(Ref<GameObject>)>;

    /// Brings a view into a state and loads it first if need be. `loaded` gets its object.
    static void LoadToState(Ref<GameObject> parent, const std::string& viewName, ViewState target, Any data = {}, ViewMove how = {},
        Loaded loaded = {}, bool isShowLoading = false);
    static void LoadToggleState(Ref<GameObject> parent, const std::string& viewName, ViewState target, ViewState toggle, Any data = {},
        ViewMove how = {}, Loaded loaded = {}, bool isShowLoading = false);
    /// The same for a view that is there or on its way; nothing happens without one.
    static void SetState(const std::string& viewName, ViewState target, Any data = {}, ViewMove how = {}, Loaded loaded = {});
    static void ToggleState(
        const std::string& viewName, ViewState target, ViewState toggle, Any data = {}, ViewMove how = {}, Loaded loaded = {});

    void OnClick();

    std::string viewName;
    ViewState targetState = ViewState::Show, toggleState = ViewState::Show;
    bool toggle = false, additional = false, queued = true, instant = false;
    bool load = false; // when it isn't there yet
    Ref<GameObject> parent;

private:
    void OnCreate() override;
};
