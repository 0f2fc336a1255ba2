#pragma once

#include "platform/ui/widgets.h"

#include <map>

/// Decides from the open screens which bars of the main screen are visible, whether the town is drawn, and whether the player
/// can walk. It is notified whenever a view is shown or hidden.
class MainBarShowHide : public Component {
public:
    /// Called when a screen opens (`isAwake`) or closes. `isBack`: whether the screen has the title bar. SetStatusScene updates only the
    /// town.
    static void SetStatus(const std::string& viewName, bool isAwake, bool isBack);
    static void SetStatusScene(const std::string& viewName, bool isAwake, bool isBack);
    /// Moves a screen's background to the common container behind all screens, or back.
    static void SetBgPosition(const std::string& viewName, bool isShow, Ref<GameObject> bg, Ref<GameObject> oldParent);

    static Ref<MainBarShowHide> instance();
    void SetBarMainShowHide(bool isShow);
    /// Hides the title bar, or shows it if an open screen needs it.
    void TopBarShowHide(bool isShow);
    /// Shows the bars that no open screen hides.
    void updateUI();
    /// Returns whether the button of that screen in the bottom bar can be pressed, which isn't so while the screen is open.
    bool floorBtnStatus(const std::string& viewName) const;
    /// Draws the town only if the open screens leave it visible.
    void upDataSceneCTRL();
    bool IsTownHidden() const;
    /// Returns whether a screen with the title bar is open.
    bool HasOpenPage() const;
    /// Returns whether the title bar offers to filter and sort heroes, in place of the currencies.
    bool HasSorting() const;

private:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;
    void Note(const std::string& viewName, bool isAwake, uint32_t wishes);
    bool Wants(uint32_t any) const;
    void PlaceChat();
    void FadeCoverIn();

    Ref<Widget> bar_Main, bar_Menu, bar_Floor, bar_Top, commonBg, townCover, topBtnsObj, topBtnsSortObj;
    Ref<Widget> chatMain; // null without the feature chat-mail
    Ref<GameObject> chatHome_; // parent of the chat in the main screen, while the chat is above the screens
    std::map<std::string, uint32_t> open_; // the wishes of each open screen: see Wish
};
