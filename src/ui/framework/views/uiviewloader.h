#pragma once

#include "ui/framework/views/uiviewmanager.h"

/// A screen on its way: what to do with it once it is there.
struct ViewLoad : ViewMove {
    bool IsAlone() const { return targetState == ViewState::Show && !additional && !toggle; }

    std::string viewName;
    Ref<GameObject> parent;
    ViewState targetState = ViewState::Show;
    ViewState toggleState = ViewState::Show;
    bool toggle = false;
    bool isShowLoading = false;
    std::function<void(Ref<GameObject>)> loaded; // gets the screen's object
};

/// Loads screens by name. A screen that is asked for while it is on its way is made once, as the last one asked.
class UIViewLoader : public Component {
public:
    static void Load(ViewLoad load);
    /// Forgets one that is on its way; false when there is none.
    static bool Cancel(std::string_view viewName);
    /// A screen that is there already shows alone in its place: the ones on their way there won't come any more.
    static void CancelBefore(const UIView& view);
    /// A screen whose feature doesn't exist yet can't be made, which the player is told.
    static bool CanMake(const std::string& viewName);
    static bool IsLoading();
    static bool IsLoading(std::string_view viewName);
    /// Releases the assets that were loaded for a view of this name.
    static void Unload(const std::string& viewName, bool isClear);

private:
    struct Pending {
        ViewLoad load;
        std::vector<std::function<void(Ref<GameObject>)>> loaded;
        bool hasPlace = false; // a parent was given; should it go meanwhile, the screen is no use any more
        bool isCancelled = false;
    };

    static UIViewLoader& instance();
    static void Begin(Ptr<Pending> pending);
    Routine LoadPacks(std::string viewName, Ptr<bool> isThere);
    Routine LoadRoutine(Ptr<Pending> pending);
    bool IsNext(const Ptr<Pending>& pending) const;
    void MakeView(const Pending& pending);
    static void SetStates(const ViewLoad& load, const std::vector<Ref<UIView>>& views);

    std::vector<Ptr<Pending>> pending_; // in the order of the last wishes
};
