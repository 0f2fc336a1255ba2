#pragma once

#include "platform/any.h"
#include "platform/ui/widgets.h"

/// One screen in the history of the title bar.
struct TopVO {
    bool isView = true; // a screen of the manager; otherwise a panel that only takes part in the history
    std::string viewName;
    Ref<GameObject> view;
    std::string titleName;
    Ref<GameObject> contParent; // where it is opened again
    Any data;
    bool hasHelp = false;
};

/// Takes a screen out of the history. One that closed without the back button may stay as a place to return to.
struct MainTopBackVO {
    std::string viewName;
    bool isClickBack = true;
    bool isSave = true;
};

/// The title bar above opened screens: title, help, back, and back to town. It remembers the way here.
class MainTopBtn : public Component {
public:
    /// The live bar, or none.
    static Ref<MainTopBtn> instance();
    static const std::vector<Ptr<TopVO>>& History();
    /// Nothing there is a place to return to any more.
    static void ClearHistory();

    void AddHistory(TopVO entry);
    /// Makes a screen the one that "back" leads to from the top one.
    void AddHistory_Back(std::string viewName);
    void Remove(std::string_view name);
    void setTitleName(std::string viewName, const std::string& title);
    void RemoveViewHistory(MainTopBackVO vo);

    void OnClickBack();
    void OnClickHelp();
    /// Closes everything.
    void onClickCity();

    /// Something that must be finished or asked before the player may go, such as unsaved changes. It answers true when it
    /// takes over and calls `goOn` itself, perhaps much later.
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
    bool OnClickBackAfter(bool isClickTopBack);
    void setHelpBtn(const Ptr<TopVO>& entry);
    void setTitle(const std::string& title);
    void ShowTop(std::string_view besides = "");

    Ref<Label> txtTitle;
    Ref<Button> btnHelp;
};
