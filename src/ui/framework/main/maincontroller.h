#pragma once

#include "core/messagebus.h"
#include "ui/framework/views/uiviewcontroller.h"
#include "ui/framework/views/uiviewswitcher.h"

struct Base_pet;

/// Options for opening a screen. The defaults suit most screens.
struct OpenOptions {
    Ref<GameObject> parent; // if null, the layer that belongs to the screen
    Any data; // the argument for the screen's controller
    bool isAdd = false; // if it is a page, the other screens of the layer stay open
    bool isShowLoading = false;
    UIViewSwitcher::Loaded callBack; // called with the screen's object when it is open
};

/// The main screen of the town. It opens and closes all other screens by name: `MainController::OpenUI(UIViewName::MAIL)`,
/// `MainController::OpenUI("TipItem", { .data = item })`. There are two kinds. A window opens in front of everything, and closing it shows
/// what was there before. A page has the title bar above it; it replaces the page before it, and closes the windows in front.
class MainController : public UIViewController<> {
public:
    /// Opens a screen. Returns false if it is refused: because it is locked, or because another one was requested less than a
    /// tenth of a second ago.
    static bool OpenUI(const std::string& viewName, OpenOptions options = {});
    /// Opens a screen, and closes all others in the layers Middle, Top and Front but the notice "TipUp".
    static bool OpenUI_Jump(const std::string& viewName, OpenOptions options = {});
    /// Opens a screen without the delay between two requests, as for "back". Errors are reported to the server.
    static bool Reopen(const std::string& viewName, OpenOptions options);
    /// Opens a screen without any check.
    static void directOpen(const std::string& viewName, OpenOptions options = {});
    static void CloseUI(const std::string& viewName, bool isAdd = false);
    static void CloseUIToView(const std::string& viewName, ViewMove how = { .instant = true });

    /// Returns the main screen, or null before login and in battles.
    static Ref<MainController> instance();
    static Ref<GameObject> ContainerNormal();
    static Ref<GameObject> ContainerFarm();
    static Ref<GameObject> ContainerMiddle();
    static Ref<GameObject> ContainerTop();
    static Ref<GameObject> ContainerFrontTop();
    /// Returns the open screens and windows in all layers, from back to front.
    static std::vector<Ref<UIView>> OpenScreens();
    /// Returns the layer in which a window is in front of all open screens: its usual one, or one above that.
    static Ref<GameObject> TopLayer(const Ref<GameObject>& usual);
    /// Returns whether an object is one of the layers for screens.
    static bool IsLayer(const Ref<GameObject>& object);
    /// Shows or hides the layers in which most screens lie.
    static void setShowCont(bool isShow);
    /// Sets whether the main screen and its layers are drawn. They are hidden while only the 3D world should be visible.
    static void OpenUICamera(bool isShow);

    /// Registers a rule of a feature for one of its screens. It is called before the screen opens, and may change the request or
    /// refuse it: `static const bool registered = MainController::OnOpening("GuildMember", [](std::string& name, OpenOptions&
    /// options) { ... });`
    using Rule = std::function<bool(std::string& viewName, OpenOptions& options)>;
    static bool OnOpening(std::string_view viewName, Rule rule);
    /// Registers a callback for every screen that is about to open or close, such as the guide for new players.
    static bool OnSwitching(std::function<void(const std::string& viewName, bool isClosing)> listener);

    /// Registers work of a feature for the player's arrival in town (see game/arrival.h).
    static bool OnArrival(std::string_view step, std::function<void()> work);

    // A queue of screens that open by themselves, one after the other, whenever the player has nothing but the town before them.
    /// Adds a screen to the queue of those that open by themselves, and returns whether it is new there. Without `isAdd`, only returns
    /// whether the screen is in the queue.
    bool AddPopViewNameHandle(const std::string& viewName, bool isAdd);
    /// Opens the next of the screens that appear by themselves, and begins to offer new things to the player.
    void PopViewNameHandle();

    // Functions that load the town and open a screen there.
    enum class InCityType : int32_t { NORMAL, FIGHT };
    static void loadMainScene(const std::string& viewName = "", Any data = {}, InCityType type = InCityType::NORMAL);
    /// Returns from a battle or another scene. During a tutorial no screen is opened. "GulfTreasureBack" returns to the treasure
    /// hunt.
    static void loadMainSceneF(const std::string& viewName = "", Any data = {}, InCityType type = InCityType::NORMAL);
    /// Returns to the town without opening a screen.
    static void OnClickBackCity() { loadMainScene(); }
    static std::string READY_OPEN_NAME;
    static Any READY_OPEN_DATA;
    static inline InCityType inCityType = InCityType::NORMAL;

    /// Handles a click on a button of the bottom bar, or on anything else that opens a feature's screen. If the feature is locked, a notice
    /// says so.
    static void OnClickFloorBtn(const std::string& viewName);
    /// Opens a screen of the guild after a short delay. A later call within that time replaces the first.
    static void GuildEvent(const std::string& viewName, Any data);
    /// Shows the celebration for a new hero.
    static void _CompositeHero_Temporary(Ptr<Base_pet> hero);
    /// Continues the main mission. The feature `missions` sets it.
    static std::function<void()> toMainMission;
    static void PlayBGSound();
    /// Plays a voice recording and loads its pack if necessary. It doesn't stop the previous one.
    static void PlaySound(const std::string& pack, const std::string& clip);
    /// Plays a recording only if its pack is loaded. Returns true if it isn't.
    static bool AudioPlay(const std::string& pack, const std::string& clip);
    static void StopSound();

    void OnBackKey() override { OpenUI("Options"); }

    /// Whether the buttons for the rankings of purchases and of spent pearls are visible. The server decides that.
    static inline bool IsShowRankCharge = false, IsShowRankUseSpar = false;
    /// Up to this level, team bosses are fought together with robots, without a network. The main screen's template sets it.
    static inline int32_t TeamBossRobotLV = 1;

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    static bool Open(std::string& viewName, OpenOptions& options);
    void OnPressed();
    void OnClickOpenUI(const std::string& viewName) { OpenUI(viewName); }
    void OnClickMainMission();
    void OnClickChargeBtn();
    void OnClickActivBtn();
    void OnClikShowRankCharge(bool isCharge);
    void LimitGiftValueChanged();
    /// Reports to the guides that the main screen is open, so that one which waits for this begins.
    void delayWeaktip();
    void DelayGuildHandel() { Reopen(_viewname, { .data = _data }); }
    void FirstLogin();
    Routine Arrive();

    Ref<Box> m_ContainerNormal, m_ContainerFarm, m_ContainerMiddle, m_ContainerTop, m_ContainerFrontTop;
    Ref<Widget> activBtnList, objBtnRankCharge, objBtnRankUse, obj_limitgift_btn;
    int32_t m_TeamBossRobotLV = 1;
    std::vector<std::string> PopViewName;
    std::string _viewname; // the delayed screen of the guild and its argument
    Any _data;
    double openTime = -1, missionTime = -1;
};
