#include "ui/framework/main/maincontroller.h"

#include "core/log.h"
#include "core/theworld.h"
#include "data/ports/dataport.h"
#include "data/ports/limitgift.h"
#include "features/town/model/localrolecreater.h"
#include "net/socketserver.h"
#include "ui/framework/main/openingrules.h"
#include "ui/framework/views/openfunc.h"
#include "ui/framework/views/screenlayers.h"
#include "ui/framework/views/uicontroller.h"
#include "ui/framework/views/uiviewloader.h"
#include "ui/framework/views/uiviewnotouch.h"

DESCRIBE(MainController, m_ContainerNormal, m_ContainerFarm, m_ContainerMiddle, m_ContainerTop, m_ContainerFrontTop, activBtnList,
    objBtnRankCharge, objBtnRankUse, obj_limitgift_btn, m_TeamBossRobotLV, OnClickOpenUI, OnClickMainMission, OnClickChargeBtn,
    OnClickActivBtn, OnClikShowRankCharge, PopViewNameHandle, DelayGuildHandel, delayWeaktip)

namespace {

Ref<MainController> running;
void ForgetNext()
{
    MainController::READY_OPEN_NAME.clear();
    MainController::READY_OPEN_DATA = {};
    MainController::inCityType = MainController::InCityType::NORMAL;
}
const bool registered = OnFreshStart([] {
    running = nullptr;
    ForgetNext();
}) && DataPort::AtReset(&ForgetNext); // the next account's town opens nothing of the last one's

std::map<std::string, MainController::Rule, std::less<>>& Rules()
{
    static std::map<std::string, MainController::Rule, std::less<>> rules;
    return rules;
}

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

void CloseAllIn(const Ref<GameObject>& layer, std::string_view besides)
{
    if (!layer)
        return;
    for (const auto& view : layer->FindAll<UIView>())
        if (view->object->name != "TipUp" && view->object->name != besides)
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
    TeamBossRobotLV = m_TeamBossRobotLV;
    activBtnList->Shown(false);
    DataPort::limitGift->OnValueChanged.Add(*this, &MainController::LimitGiftValueChanged);
    LimitGiftValueChanged();
}

void MainController::OnDestroy() { StopSound(); }

Ref<MainController> MainController::instance() { return running; }
Ref<GameObject> MainController::ContainerNormal() { return running ? ObjectOf(running->m_ContainerNormal) : nullptr; }
Ref<GameObject> MainController::ContainerFarm() { return running ? ObjectOf(running->m_ContainerFarm) : nullptr; }
Ref<GameObject> MainController::ContainerMiddle() { return running ? ObjectOf(running->m_ContainerMiddle) : nullptr; }
Ref<GameObject> MainController::ContainerTop() { return running ? ObjectOf(running->m_ContainerTop) : nullptr; }
Ref<GameObject> MainController::ContainerFrontTop() { return running ? ObjectOf(running->m_ContainerFrontTop) : nullptr; }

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
        if (running->openTime >= 0 && now - running->openTime < 0.1)
            return false;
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

bool MainController::Open(std::string& viewName, OpenOptions& options)
{
    if (!OpenFunc::IsOpen(viewName, options.data, true))
        return false;
    if (running)
        running->activBtnList->Shown(false);
    for (const auto& listener : Listeners())
        listener(viewName, false);
    Quorl2::Walk::LocalRoleCreater::stopUserRole(); // or it would begin to talk behind the screen
    if (const auto rule = Rules().find(viewName); rule != Rules().end() && !rule->second(viewName, options))
        return false;
    if (running && !UIViewLoader::CanMake(viewName)) // all screens are known in town; others stay open
        return false;
    const ScreenPlace place = PlaceOf(viewName);
    const auto layer = LayerObject(place.layer);
    const auto parent = options.parent ? options.parent : layer ? layer : UIController::CanvasFront();
    UIViewNoTouch::OnShow(UIController::CanvasFront());
    const bool isNormal = parent && parent == ContainerNormal();
    UIViewSwitcher::LoadToState(parent, viewName, ViewState::Show, std::move(options.data), { .additional = options.isAdd || place.isAdd },
        std::move(options.callBack), options.isShowLoading);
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
        std::move(options.data), { .additional = options.isAdd }, std::move(options.callBack));
}

void MainController::CloseUI(const std::string& viewName, bool isAdd)
{
    for (const auto& listener : Listeners())
        Guard(running.Get(), "closing " + viewName, [&] { listener(viewName, true); });
    CloseUIToView(viewName, { .additional = isAdd, .instant = true });
}

void MainController::CloseUIToView(const std::string& viewName, ViewMove how)
{
    UIViewSwitcher::SetState(viewName, ViewState::Hide, {}, how);
}
