#pragma once

#include "ui/framework/views/uiviewmanager.h"

/// A screen that is being loaded, and how it is shown afterwards.
struct ViewLoad : ViewMove {
    bool IsAlone() const { return targetState == ViewState::Show && !additional && !toggle; }

    std::string viewName;
    Ref<GameObject> parent;
    ViewState targetState = ViewState::Show;
    ViewState toggleState = ViewState::Show;
    bool toggle = false;
    bool isShowLoading = false;
    std::function<void(Ref<GameObject>)> loaded; // called with the screen's object
};

/// Loads screens by name. A screen that is requested again while it is being loaded is created once, with the options of the
/// last request.
class UIViewLoader : public Component {
public:
    /// Loads a screen, and then calls the callbacks of all requests for it.
    static void Load(ViewLoad load);
    /// Cancels a request. Returns false if there is none.
    static bool Cancel(std::string_view viewName);
    /// Cancels all earlier requests for the same parent, because a screen that exists already is shown there alone.
    static void CancelBefore(const UIView& view);
    /// Returns whether a screen can be created. If its feature doesn't exist yet, a notice tells the player.
    static bool CanMake(const std::string& viewName);
    static bool IsLoading();
    static bool IsLoading(std::string_view viewName);
    /// Returns whether a screen other than `besides` is being loaded that will be shown alone.
    static bool IsLoadingPage(std::string_view besides);
    /// Releases the assets that were loaded for a view of this name.
    static void Unload(const std::string& viewName, bool isClear);

private:
    struct Pending {
        ViewLoad load;
        std::vector<std::function<void(Ref<GameObject>)>> loaded;
        bool hasPlace = false; // a parent was given; if it is destroyed meanwhile, the screen is no longer needed
        bool isCancelled = false;
    };

    static UIViewLoader& instance();
    static void Begin(Ptr<Pending> pending);
    Routine LoadPacks(std::string viewName, Ptr<bool> isThere);
    Routine LoadRoutine(Ptr<Pending> pending);
    bool IsNext(const Ptr<Pending>& pending) const;
    void MakeView(const Pending& pending);
    static void SetStates(const ViewLoad& load, const std::vector<Ref<UIView>>& views);

    std::vector<Ptr<Pending>> pending_; // in the order of the latest requests
};
