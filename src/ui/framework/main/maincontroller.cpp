#include "ui/framework/main/maincontroller.h"

#include "core/above/town.h"
#include "core/log.h"
#include "core/theworld.h"
#include "data/base/dataport.h"
#include "data/player/port.h"
#include "data/shop/limitgiftport.h"
#include "data/unlocks/openfunc.h"
#include "data/unlocks/switches.h"
#include "game/uiviewname.h"
#include "net/socketserver.h"
#include "platform/ui/templates.h"
#include "platform/ui/ui.h"
#include "ui/framework/main/openingrules.h"
#include "ui/framework/main/townontop.h"
#include "ui/framework/views/screenlayers.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewloader.h"
#include "ui/framework/views/uiviewnotouch.h"

DESCRIBE(MainController, m_ContainerNormal, m_ContainerFarm, m_ContainerMiddle, m_ContainerTop, m_ContainerFrontTop, activBtnList,
    objBtnRankCharge, objBtnRankUse, obj_limitgift_btn, m_TeamBossRobotLV, OnClickOpenUI, OnClickMainMission, OnClickChargeBtn,
    OnClickActivBtn, OnClikShowRankCharge, PopViewNameHandle, DelayGuildHandel, delayWeaktip)

namespace {

Ref<MainController> running;
/// The screens that were open when the player last pressed something.
std::vector<Ref<UIView>> pressedIn;

const bool registered = OnFreshStart([] {
    running = nullptr;
    pressedIn.clear();
});
/// When the account changes, the screen that was to open in town isn't needed any more.
const bool forgets = DataPort::OfAccount([] {
    MainController::READY_OPEN_NAME.clear();
    MainController::READY_OPEN_DATA = {};
    MainController::inCityType = MainController::InCityType::NORMAL;
});

std::map<std::string, MainController::Rule, std::less<>>& Rules()
{
    static std::map<std::string, MainController::Rule, std::less<>> rules;
    return rules;
}

/// Returns the callbacks for screens that are about to open or close (see OnSwitching).
std::vector<std::function<void(const std::string&, bool)>>& Listeners()
{
    static std::vector<std::function<void(const std::string&, bool)>> listeners;
    return listeners;
}

Ref<GameObject> ObjectOf(const Ref<Box>& box) { return box ? box->object : Ref<GameObject>(); }

Ref<GameObject> LayerObject(ScreenLayer layer)
{
    switch (layer) {
    case ScreenLayer::Farm: return MainController::ContainerFarm();
    case ScreenLayer::Middle: return MainController::ContainerMiddle();
    case ScreenLayer::Top: return MainController::ContainerTop();
    case ScreenLayer::FrontTop: return MainController::ContainerFrontTop();
    case ScreenLayer::Front: return UIController::CanvasFront();
    default: return MainController::ContainerNormal();
    }
}

/// Closes all screens in a layer except `besides` and TipUp, whose lines show what the player has just got.
void CloseAllIn(const Ref<GameObject>& layer, std::string_view besides)
{
    if (!layer)
        return;
    for (const auto& view : layer->FindAll<UIView>())
        if (view->object->name != "TipUp" && view->object->name != besides)
            UIViewSwitcher::SetState(view->object->name, ViewState::Hide);
}

/// Returns the layers for screens, from back to front.
std::array<Ref<GameObject>, 6> AllLayers()
{
    return { MainController::ContainerNormal(), MainController::ContainerFarm(), MainController::ContainerMiddle(),
        MainController::ContainerTop(), MainController::ContainerFrontTop(), UIController::CanvasFront() };
}

/// Returns the open screens and windows of a layer. Notices that let touches through aren't included.
std::vector<Ref<UIView>> StandingIn(const Ref<GameObject>& layer)
{
    std::vector<Ref<UIView>> views;
    for (size_t i = 0; layer && i < layer->transform->ChildCount(); ++i) {
        const Ref<GameObject> child = layer->transform->Child(i);
        const Ref<UIView> view = child->ActiveInScene() ? child->Find<UIView>() : nullptr;
        if (view && view->viewState == ViewState::Show && view->touch == Touchable::On && !UIViewManager::instance().IsLeaving(*view))
            views.push_back(view);
    }
    return views;
}

/// Returns whether a view is the question dialog, which stays open whatever else opens.
bool IsQuestion(const Ref<UIView>& view) { return view->object->name == UIViewName::TIP_DIALOG; }

/// Returns whether a screen is a page, which has the title bar with the back button above it. All other screens are windows.
bool IsPage(const std::string& viewName)
{
    const auto* isBack = templates.Setting<bool>(viewName, Class::Of<UIView>(), "isBack");
    return isBack && *isBack;
}

/// Closes the windows in the layers above a page that is about to open, as they would cover it. Windows that have opened by themselves
/// since the player's last press stay, such as a celebration.
void MakeWay(const Ref<GameObject>& layer)
{
    const auto layers = AllLayers();
    const auto own = std::ranges::find(layers, layer);
    if (!layer || own == layers.end())
        return;
    // The search begins at the layer Top; Open handles the layers below.
    for (auto above = std::max(own + 1, layers.begin() + 3); above != layers.end(); ++above)
        for (const Ref<UIView>& view : StandingIn(*above))
            if (!IsQuestion(view) && std::ranges::find(pressedIn, view) != pressedIn.end())
                UIViewSwitcher::SetState(view->object->name, ViewState::Hide);
}

}

bool MainController::OnOpening(std::string_view viewName, Rule rule) { return Rules().emplace(viewName, std::move(rule)).second; }

bool HasOpeningRule(std::string_view viewName) { return Rules().contains(viewName); }

bool MainController::OnSwitching(std::function<void(const std::string&, bool)> listener)
{
    Listeners().push_back(std::move(listener));
    return true;
}

void MainController::OnCreate()
{
    UIViewController::OnCreate();
    running = *this;
    SwitchOffWithoutScreen([](const std::string& view) { return templates.Has(view) || HasOpeningRule(view); });
    TeamBossRobotLV = m_TeamBossRobotLV;
    activBtnList->Shown(false);
    DataPort::limitGift->OnValueChanged.Add(*this, &MainController::LimitGiftValueChanged);
    DataPort::user->onValueChanged.Add(*this, &MainController::LimitGiftValueChanged);
    LimitGiftValueChanged();
    if (const Ref<Ui> ui = world.Find<Ui>())
        ui->pressEnded.Add(*this, &MainController::OnPressed);
}

void MainController::OnPressed() { pressedIn = OpenScreens(); }

void MainController::OnDestroy()
{
    StopSound();
    world.Get<Popups>().hasArrived = false;
}

Ref<MainController> MainController::instance() { return running; }
Ref<GameObject> MainController::ContainerNormal() { return running ? ObjectOf(running->m_ContainerNormal) : nullptr; }
Ref<GameObject> MainController::ContainerFarm() { return running ? ObjectOf(running->m_ContainerFarm) : nullptr; }
Ref<GameObject> MainController::ContainerMiddle() { return running ? ObjectOf(running->m_ContainerMiddle) : nullptr; }
Ref<GameObject> MainController::ContainerTop() { return running ? ObjectOf(running->m_ContainerTop) : nullptr; }
Ref<GameObject> MainController::ContainerFrontTop() { return running ? ObjectOf(running->m_ContainerFrontTop) : nullptr; }

Ref<GameObject> MainController::TopLayer(const Ref<GameObject>& usual)
{
    const auto layers = AllLayers();
    const auto own = std::ranges::find(layers, usual);
    if (!usual || own == layers.end() || usual == ContainerFarm())
        return usual; // a parent inside another screen, or the layer of the treasure hunt, which pages and windows cover
    const auto top = std::find_if(
        layers.rbegin(), std::reverse_iterator(own), [](const auto& layer) { return !std::ranges::all_of(StandingIn(layer), IsQuestion); });
    return top == std::reverse_iterator(own) ? usual : *top;
}

std::vector<Ref<UIView>> MainController::OpenScreens()
{
    std::vector<Ref<UIView>> open;
    for (const auto& layer : AllLayers())
        std::ranges::copy(StandingIn(layer), std::back_inserter(open));
    return open;
}

bool MainController::IsLayer(const Ref<GameObject>& object)
{
    const auto layers = { ContainerNormal(), ContainerFarm(), ContainerMiddle(), ContainerTop(), ContainerFrontTop() };
    return object && std::ranges::find(layers, object) != layers.end();
}

void MainController::setShowCont(bool isShow)
{
    for (const auto& layer : { ContainerMiddle(), ContainerNormal(), ContainerTop() })
        if (layer)
            layer->Active(isShow);
}

void MainController::OpenUICamera(bool isShow)
{
    if (running)
        running->object->Find<UIView>()->alpha = isShow ? 1 : 0;
}

bool MainController::OpenUI(const std::string& viewName, OpenOptions options)
{
    if (running) {
        const double now = running->world.clock.RealNow();
        if (running->openTime >= 0 && now - running->openTime < 0.1) {
            spdlog::warn("{} doesn't open: another screen has just done so", viewName);
            return false;
        }
        running->openTime = now;
    }
    return Reopen(viewName, std::move(options));
}

bool MainController::Reopen(const std::string& viewName, OpenOptions options)
{
    std::string name = viewName;
    bool isOpen = false;
    const bool worked = Guard(running.Get(), "OpenUI " + viewName, [&] { isOpen = Open(name, options); });
    if (!worked && name != "NpcTalkV2")
        SocketServer::ReportErr(lastFailure.cause + "   viewName:" + name);
    return worked && isOpen;
}

/// Opens a screen if it is unlocked and no rule of a feature refuses it. A page closes the windows in front of it.
bool MainController::Open(std::string& viewName, OpenOptions& options)
{
    if (!OpenFunc::IsOpen(viewName, options.data, /*isOpenTip=*/true))
        return false;
    if (running)
        running->activBtnList->Shown(false);
    for (const auto& listener : Listeners())
        listener(viewName, /*isClosing=*/false);
    // otherwise the player's figure could arrive somewhere and begin to talk behind the screen
    above::town->StopPlayer();
    if (const auto rule = Rules().find(viewName); rule != Rules().end() && !rule->second(viewName, options))
        return false;
    if (running && !UIViewLoader::CanMake(viewName)) // a screen without a template can't open, and the others must stay
        return false;
    const ScreenPlace place = PlaceOf(viewName);
    const auto layer = LayerObject(place.layer);
    const auto usual = options.parent ? options.parent : layer ? layer : UIController::CanvasFront();
    const bool isPage = IsPage(viewName);
    if (isPage)
        MakeWay(usual);
    const auto parent = isPage ? usual : TopLayer(usual);
    UIViewNoTouch::OnShow(UIController::CanvasFront());
    const bool isNormal = parent && parent == ContainerNormal();
    const Ref<UIView> standing = UIViewManager::FindStanding(viewName);
    const bool hasNews = standing && options.data;
    const ViewMove how { .additional = !isPage || options.isAdd || place.isAdd };
    UIViewSwitcher::LoadToState(
        parent, viewName, ViewState::Show, std::move(options.data), how, std::move(options.callBack), options.isShowLoading);
    if (standing)
        standing->transform->Index(SIZE_MAX);
    if (hasNews) // a screen that is open already must be told to read its new data
        standing->stateTransform(ViewState::Show).callBeforeEnterState();
    // A screen in the layer Normal replaces those in the layer Middle.
    if (isNormal)
        for (const auto& view : ContainerMiddle()->FindAll<UIView>())
            view->object->Destroy();
    return true;
}

bool MainController::OpenUI_Jump(const std::string& viewName, OpenOptions options)
{
    if (!OpenUI(viewName, std::move(options)))
        return false;
    if (running)
        for (const auto& layer : { ContainerMiddle(), ContainerTop(), UIController::CanvasFront() })
            CloseAllIn(layer, viewName);
    return true;
}

void MainController::directOpen(const std::string& viewName, OpenOptions options)
{
    UIViewSwitcher::LoadToState(options.parent ? options.parent : UIController::Canvas(), viewName, ViewState::Show,
        std::move(options.data), { .additional = options.isAdd || !IsPage(viewName) }, std::move(options.callBack));
}

void MainController::CloseUI(const std::string& viewName, bool isAdd)
{
    for (const auto& listener : Listeners())
        Guard(running.Get(), "closing " + viewName, [&] { listener(viewName, /*isClosing=*/true); });
    CloseUIToView(viewName, { .additional = isAdd, .instant = true });
}

void MainController::CloseUIToView(const std::string& viewName, ViewMove how)
{
    UIViewSwitcher::SetState(viewName, ViewState::Hide, {}, how);
}
