#pragma once

#include "core/messagebus.h"
#include "ui/framework/views/uiviewcontroller.h"
#include "ui/framework/views/uiviewswitcher.h"

struct Base_pet;

/// How a screen is opened; most need nothing.
struct OpenOptions {
    Ref<GameObject> parent; // none: the layer that belongs to the screen
    Any data; // what the screen's controller gets
    bool isAdd = false; // the other screens of the layer stay open
    bool isShowLoading = false;
    UIViewSwitcher::Loaded callBack; // gets the screen's object once it is there
};

/// The town's main screen, and the way to all others: they are opened and closed by name.
/// `MainController::OpenUI(UIViewName::MAIL)`, `MainController::OpenUI("TipItem", { .data = item, .isAdd = true })`.
class MainController : public UIViewController<> {
public:
    /// False when the screen is refused: locked, or asked for within a tenth of a second after another.
    static bool OpenUI(const std::string& viewName, OpenOptions options = {});
    /// The same, and then closes what lies in the layers above.
    static bool OpenUI_Jump(const std::string& viewName, OpenOptions options = {});
    /// For the way back, which must not fail because the last screen is only just closing.
    static bool Reopen(const std::string& viewName, OpenOptions options);
    /// No check at all.
    static void directOpen(const std::string& viewName, OpenOptions options = {});
    static void CloseUI(const std::string& viewName, bool isAdd = false);
    static void CloseUIToView(const std::string& viewName, ViewMove how = { .instant = true });

    /// The live main screen, or none: there is none before login and in battles.
    static Ref<MainController> instance();
    static Ref<GameObject> ContainerNormal();
    static Ref<GameObject> ContainerFarm();
    static Ref<GameObject> ContainerMiddle();
    static Ref<GameObject> ContainerTop();
    static Ref<GameObject> ContainerFrontTop();
    /// Whether screens go there: one of the five above.
    static bool IsLayer(const Ref<GameObject>& object);
    static void setShowCont(bool isShow);
    /// Whether the main screen, and all in its layers, is drawn. Moments that belong to the world alone hide it.
    static void OpenUICamera(bool isShow);

    /// A feature's own rule for one screen, registered beside its code. It may change the request, or refuse it:
    /// `static const bool known = MainController::OnOpening("GuildMember", [](std::string& name, OpenOptions& options) { ... });`
    using Rule = std::function<bool(std::string& viewName, OpenOptions& options)>;
    static bool OnOpening(std::string_view viewName, Rule rule);
    /// Told of every screen that is about to open or close, such as the guide for new players.
    static bool OnSwitching(std::function<void(const std::string& viewName, bool isClosing)> listener);

    /// What a feature does when the player arrives in town, at its place in the order of mainstart.cpp.
    static bool OnArrival(std::string_view step, std::function<void()> work);

    // Screens that pop up one after the other: each calls PopViewNameHandle when it closes.
    /// False when it waits already. Without `isAdd` it only answers whether it does.
    bool AddPopViewNameHandle(const std::string& viewName, bool isAdd);
    void PopViewNameHandle();

    // The town is loaded anew, and that screen opens there.
    enum class InCityType : int32_t { NORMAL, FIGHT };
    static void loadMainScene(const std::string& viewName = "", Any data = {}, InCityType type = InCityType::NORMAL);
    /// From a battle or another scene. In a tutorial no screen opens; "GulfTreasureBack" leads back to the chest hunt.
    static void loadMainSceneF(const std::string& viewName = "", Any data = {}, InCityType type = InCityType::NORMAL);
    /// The same without a screen.
    static void OnClickBackCity() { loadMainScene(); }
    static inline std::string READY_OPEN_NAME;
    static inline Any READY_OPEN_DATA;
    static inline InCityType inCityType = InCityType::NORMAL;

    /// A floor button, or whatever else opens a function's screen. A locked one says so.
    static void OnClickFloorBtn(const std::string& viewName);
    /// Opens a screen of the guild a moment later. The last wish within that moment counts.
    static void GuildEvent(const std::string& viewName, Any data);
    /// Celebrates a hero that has just joined.
    static void _CompositeHero_Temporary(Ptr<Base_pet> hero);
    /// Leads on in the main mission; the missions say how.
    static std::function<void()> toMainMission;
    static void PlayBGSound();
    /// A voice, from a pack that is loaded if need be. A new one doesn't end the last.
    static void PlaySound(const std::string& pack, const std::string& clip);
    /// The same, if it is loaded: true when it isn't.
    static bool AudioPlay(const std::string& pack, const std::string& clip);
    static void StopSound();

    void OnBackKey() override { OpenUI("Options"); }

    static inline bool IsShowRankCharge = false, IsShowRankUseSpar = false;
    /// Players up to this level fight team bosses beside robots, without a network. The main screen's template says it.
    static inline int32_t TeamBossRobotLV = 1;

protected:
    void OnCreate() override;
    void OnStart() override;
    void OnDestroy() override;

private:
    static bool Open(std::string& viewName, OpenOptions& options);
    void OnClickOpenUI(const std::string& viewName) { OpenUI(viewName); }
    void OnClickMainMission();
    void OnClickChargeBtn();
    void OnClickActivBtn();
    void OnClikShowRankCharge(bool isCharge);
    void PlayBG(const Message& message);
    void LimitGiftValueChanged();
    /// The soft guide for new functions begins anew from the main screen.
    void delayWeaktip();
    void DelayGuildHandel() { Reopen(_viewname, { .data = _data }); }
    void FirstLogin();
    Routine Arrive();

    Ref<Box> m_ContainerNormal, m_ContainerFarm, m_ContainerMiddle, m_ContainerTop, m_ContainerFrontTop;
    Ref<Widget> activBtnList, objBtnRankCharge, objBtnRankUse, obj_limitgift_btn;
    int32_t m_TeamBossRobotLV = 1;
    std::vector<std::string> PopViewName;
    std::string _viewname; // of the guild, and what it gets
    Any _data;
    double openTime = -1, missionTime = -1;
};
