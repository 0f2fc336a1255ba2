#pragma once

#include "platform/ui/widgets.h"

#include <set>

/// Decides from the screens that are open which bars of the main screen show, whether the town is drawn behind them, and
/// whether the player can walk. Each view tells it when it comes and goes.
class MainBarShowHide : public Component {
public:
    static void SetStatus(const std::string& viewName, bool isAwake, bool isBack);
    static void SetStatusScene(const std::string& viewName, bool isAwake, bool isBack);
    /// Lends a screen's background to the common holder behind all screens, and gives it back.
    static void SetBgPosition(const std::string& viewName, bool isShow, Ref<GameObject> bg, Ref<GameObject> oldParent);

    static Ref<MainBarShowHide> instance();
    void SetBarMainShowHide(bool isShow);
    void TopBarShowHide(bool isShow);
    void updateUI();
    /// Whether the floor button of that screen can be pressed: not while the screen is open.
    bool floorBtnStatus(const std::string& viewName) const { return !dictBtnFloors.contains(viewName); }
    bool IsTownHidden() const { return !dictScene.empty(); }

    /// The player's profile shows the figure in town from near: others go, and the camera looks at it.
    static Signal<bool>& RolePreview();
    void setTownRoler(bool isShow);

private:
    using Names = std::set<std::string>;
    bool isPreview_ = false;

    void OnCreate() override;
    void OnStart() override { updateUI(); }
    void OnDestroy() override;
    void setStatus(const std::string& viewName, bool isAwake, bool isBack);
    void setStatusScene(const std::string& viewName, bool isAwake, bool isBack);
    void upDataSceneCTRL();
    void PlaceChat();

    Ref<Widget> bar_Main, bar_Menu, bar_Floor, bar_Top, commonBg, townCover, topBtnsObj, topBtnsSortObj, chatMain;
    Ref<GameObject> chatHome_; // while the chat lies above the screens
    Names dictTop, dictAll, dictMenu, dictFloor, dictTopBtns, dictTopBtnsSort, dictChat, dictBtnFloors, dictScene, dictDirCtrl;
};
