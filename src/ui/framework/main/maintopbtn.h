#pragma once

#include "platform/any.h"
#include "platform/ui/widgets.h"

#include <map>

/// One screen in the history of the title bar.
struct TopVO {
    bool isView = true; // a screen of UIViewManager; otherwise a panel that only takes part in the history
    std::string viewName;
    Ref<GameObject> view;
    std::string titleName;
    Ref<GameObject> contParent; // parent for opening it again
    Any data; // the argument for opening it again; see UIViewController::LeftWith
    bool hasHelp = false;
    std::map<std::string, int32_t> tabs; // the selected tabs, by the path of their TabController in the screen
    std::map<std::string, float> lists; // the scroll positions of its lists, by their path in the screen
};

/// A screen or panel that has just closed, for `MainTopBtn::RemoveViewHistory`. `isClickBack` says whether "back" has closed it. Otherwise
/// a screen stays in the history if `isSave` is true, so that "back" can return to it; a panel never stays.
struct MainTopBackVO {
    std::string viewName;
    bool isClickBack = true;
    bool isSave = true;
};

/// The title bar above open screens: title, help, "back", and "back to town". It keeps the history of screens.
class MainTopBtn : public Component {
public:
    /// Returns the current title bar, or null.
    static Ref<MainTopBtn> instance();
    static const std::vector<Ptr<TopVO>>& History();
    /// Removes screens that are closed for good from the history, so that "back" doesn't open them. If no other screen is visible, the
    /// player is in town again, and the history is cleared.
    static void Forget(const std::vector<std::string_view>& closing);

    /// Adds a screen to the history, through which "back" leads. A screen that is in it already moves to the end.
    void AddHistory(TopVO entry);
    /// Inserts a screen to which "back" returns from the current one.
    void AddHistory_Back(std::string viewName);
    void Remove(std::string_view name);
    void setTitleName(std::string viewName, const std::string& title);
    /// Called when a screen or panel has closed. A screen that "back" hasn't closed may stay in the history, with the state in which it
    /// was left.
    void RemoveViewHistory(MainTopBackVO vo);

    void OnClickBack();
    void OnClickHelp();
    /// Closes all screens and returns to the town.
    void onClickCity();

    /// A check that runs before the player leaves a screen, such as for unsaved changes. It returns true if it takes over; then
    /// it must call `goOn` itself, possibly much later.
    enum class Way : uint8_t { Back, City };
    using Holdup = std::function<bool(Way way, std::function<void()> goOn)>;
    static bool OnLeaving(Holdup holdup);

private:
    void OnCreate() override;
    void OnDestroy() override;
    void Leave(Way way, void (MainTopBtn::*goOn)());
    void GoBack();
    void GoBackFrom(size_t index);
    void OnClickCityAfter();
    bool Reopen(const TopVO& entry);
    void setHelpBtn(const Ptr<TopVO>& entry);
    void setTitle(const std::string& title);
    void ShowTop(std::string_view besides = "");

    Ref<Label> txtTitle;
    Ref<Button> btnHelp;
    RoutineHandle restoring_; // restores the state of the screen that was opened again last
    bool isGoingHome_ = false;
};
