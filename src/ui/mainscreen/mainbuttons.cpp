#include "ui/mainscreen/mainbuttons.h"

#include "core/above/notices.h"
#include "core/prefs.h"
#include "core/theworld.h"
#include "data/activities/planrows.h"
#include "data/activities/port.h"
#include "data/base/dataport.h"
#include "data/heroes/port.h"
#include "data/missions/port.h"
#include "data/missions/records.h"
#include "data/missions/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/cardport.h"
#include "data/shop/records.h"
#include "data/texts/language.h"
#include "data/tutorials/teachstepmanage.h"
#include "data/unlocks/openfunc.h"
#include "game/singleton.h"
#include "platform/audio/mixer.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uicontroller.h"

#include <fmt/format.h>

#include <tuple>

DESCRIBE(BtnFuncCell, btnType, view)
DESCRIBE(MainMissionBtn, boxMission, imgTan, imgWen, txt)
DESCRIBE(MainMiddleBtn, particles)
DESCRIBE(MainHeroIcon)
DESCRIBE(MainMenuNpcTalkBtn, onClickNpcTalk)
DESCRIBE(MainActivityBtn, typeID, hasOpenFunc, type)
DESCRIBE(MainMenuList, ContParent, btnYueCard, onClick, OnClickPlan)
DESCRIBE(MainBtnAnimCtrl, time, mainBtn, btnDown, btnRight, onClickMain, Arrived)
DESCRIBE(MainFuncTrailer, txt_name, onClick)

// ---- A feature's button ----

void BtnFuncCell::OnStart()
{
    if (const auto rule = OpenFunc::OpenDB(btnType); rule && text.empty())
        text = rule->name2;
    if (!object->Find<OpenFunc>())
        object->Add<OpenFunc>()->btnType = btnType;
}

void BtnFuncCell::setIco(const Base_openFunc& rule)
{
    btnType = rule.typeID;
    text = rule.name2;
    const std::string picture = "icon/func/" + rule.ico;
    icon = rule.tipico == -1 ? icon : picture; // -1: the button keeps its picture
}

void BtnFuncCell::setIco(int32_t btnCellType)
{
    btnType = btnCellType;
    const auto& rules = OpenFunc::baseList();
    const auto rule = std::ranges::find_if(rules, [&](const auto& each) { return each->typeID == btnCellType && each->tip() == 1; });
    if (rule != rules.end())
        setIco(**rule);
}

void BtnFuncCell::moveTo(float x, float y, float time, float delay, std::function<void()> arrived)
{
    world.tweens.To(*this, &Widget::shift, glm::vec2(x, y), time).Delay(delay).Then(*this, [arrived = std::move(arrived)] {
        if (arrived)
            arrived();
    });
}

void BtnFuncCell::OnClick(const Touch&)
{
    if (!view.empty())
        MainController::OnClickFloorBtn(view);
}

// ---- The main mission ----

namespace {

Ptr<User_mission> MainMission()
{
    const auto missions = DataPort::mission->GetAllMissionBuyType(Base_mission::Story);
    return missions.empty() ? nullptr : missions.front();
}

}

MainMissionState MainMissionStatus()
{
    const auto mission = MainMission();
    const auto user = DataPort::user->GetUser();
    if (!mission || !user)
        return MainMissionState::None;
    if (user->lv < mission->BaseMission()->lv)
        return MainMissionState::LevelTooLow;
    if (!mission->isReceive)
        return MainMissionState::NotTaken;
    return mission->status == 0 ? MainMissionState::Doing : mission->IsDone() ? MainMissionState::Done : MainMissionState::Other;
}

void MainMissionBtn::OnCreate()
{
    DataPort::mission->onValueChanged.Add(*this, &MainMissionBtn::Refresh);
    DataPort::user->onValueChanged.Add(*this, &MainMissionBtn::Refresh);
}

void MainMissionBtn::Refresh()
{
    const MainMissionState state = MainMissionStatus();
    const bool isDone = state == MainMissionState::Done;
    const bool isShown = isDone || state == MainMissionState::NotTaken || state == MainMissionState::Doing;
    boxMission->Shown(isShown);
    if (!isShown)
        return;
    const auto mission = MainMission();
    const auto row = mission->BaseMission();
    const bool isTalk = row->c_id == Base_mission::Talk;
    imgTan->Shown(isDone && !isTalk);
    imgWen->Shown(!isDone || isTalk);
    const int32_t progress = isTalk ? 0 : mission->progress;
    txt->text = mission->Info() + (mission->Partner() ? "" : fmt::format(" ({}/{})", progress, row->C_Num()));
}

void MainMiddleBtn::OnCreate()
{
    DataPort::mission->onValueChanged.Add(*this, &MainMiddleBtn::Refresh);
    DataPort::user->onValueChanged.Add(*this, &MainMiddleBtn::Refresh);
}

/// Shows the light for the present state of the main mission. The first light belongs to a mission that can be accepted.
void MainMiddleBtn::Refresh()
{
    const int32_t lit = int32_t(MainMissionStatus()) - int32_t(MainMissionState::NotTaken);
    for (size_t i = 0; i < particles.size(); ++i)
        particles[i]->Shown(int32_t(i) == lit);
}

// ---- The main hero ----

void MainHeroIcon::OnCreate()
{
    DataPort::pet->onValueChanged.Add(*this, &MainHeroIcon::Refresh);
    Refresh();
}

void MainHeroIcon::Refresh()
{
    const std::string head = DataPort::pet->getMainRoleHeadIconName();
    object->Find<Button>()->icon = head.empty() ? "head/face" : "icon/head/" + head;
}

// ---- The button for talking ----

namespace {

Ref<MainMenuNpcTalkBtn> talkButton;
Ref<MainBtnAnimCtrl> foldButton;
const bool registered = OnFreshStart([] {
    talkButton = nullptr;
    foldButton = nullptr;
});

}

void MainMenuNpcTalkBtn::OnCreate()
{
    talkButton = *this;
    object->Active(false);
}

void MainMenuNpcTalkBtn::setNpcTalkBtn(bool isShow, Any npc, std::function<void(Any)> talk)
{
    if (!talkButton)
        return;
    talkButton->npc_ = std::move(npc);
    talkButton->talk_ = std::move(talk);
    talkButton->currStatus = isShow;
    EnabledReset();
}

void MainMenuNpcTalkBtn::EnabledReset()
{
    if (talkButton)
        talkButton->object->Active(talkButton->currStatus);
}

void MainMenuNpcTalkBtn::Talk()
{
    if (!talkButton || !talkButton->object->ActiveInScene())
        return;
    // A touch reaches the button only if nothing covers it, such as a lesson that waits for something else.
    constexpr int key = 99; // a number that no finger has
    const Ref<Ui> ui = talkButton->world.Find<Ui>();
    const glm::vec2 place = MainPoints::changPoint(*talkButton->object->Find<Widget>());
    ui->Down(key, place);
    ui->Up(key, place);
    ui->Leave(key);
}

void MainMenuNpcTalkBtn::onClickNpcTalk()
{
    if (talk_)
        talk_(npc_);
}

// ---- Targets for flying awards ----

glm::vec2 MainPoints::changPoint(const Widget& target) { return target.OnScreen().Middle(); }

glm::vec2 MainPoints::getPoint(std::string_view name)
{
    const auto canvas = UIController::Canvas();
    if (!canvas || name.empty())
        return { 0, 0 };
    for (const auto& each : canvas->FindAll<Widget>())
        if (each->object->name.find(name) != std::string::npos)
            return changPoint(*each);
    return { 0, 0 };
}

glm::vec2 MainPoints::getPoint(const Base_openFunc& rule) { return getPoint(rule.tweenTo); }

// ---- Activities ----

void MainActivityBtn::OnStart()
{
    DataPort::activity->OnBasePlanGet.Add(*this, &MainActivityBtn::UpdateUI);
    UpdateUI();
}

namespace {

/// Returns the first plan (an activity for a limited time) of that type that the server runs, or null.
Ptr<Base_plan> PlanOf(int32_t type)
{
    const auto& plans = DataPort::activity->listPlan.All();
    const auto plan = std::ranges::find(plans, type, [](const auto& each) { return each->type; });
    return plan == plans.end() ? nullptr : *plan;
}

}

void MainActivityBtn::UpdateUI()
{
    const auto plan = PlanOf(typeID);
    const bool isRunning = plan && Singleton::Instance()->curServerTime() < values::ParseInt(plan->time_e);
    object->Active(isRunning && (!hasOpenFunc || OpenFunc::IsOpen(type)));
}

// ---- The panel of activities ----

/// This panel has a button for the monthly card while the player may buy one. The buttons of activities are updated here, since an activity
/// may have begun while they were hidden.
void MainMenuList::OnEnable()
{
    for (const auto& button : object->FindAll<MainActivityBtn>(Look::Everywhere))
        button->UpdateUI();
    const auto card = DataPort::chargeCard->userChargeCard;
    btnYueCard->Shown(card && card->daysNum < 1 && !card->isBuyExtreme);
}

/// Closes the panel if all its buttons are hidden.
void MainMenuList::OnAfterFrame()
{
    if (std::ranges::any_of(ContParent->Kids(), [](const Widget* button) { return button->Shown(); }))
        return;
    object->Active(false);
    above::notices->Say(M::Language::DebugGet(9)); // "Not open yet."
}

void MainMenuList::OnClickPlan(int32_t type)
{
    if (const auto plan = PlanOf(type))
        MainController::OpenUI("ActivityYY", { .data = plan->id });
}

// ---- The folding menu ----

namespace {

std::string StatusKey()
{
    const auto user = DataPort::user->GetUser();
    return fmt::format("MainBtnStatus{}", user ? user->uid : 0);
}

}

Ref<MainBtnAnimCtrl> MainBtnAnimCtrl::instance() { return foldButton; }

void MainBtnAnimCtrl::OnStart()
{
    foldButton = *this;
    show = Prefs().Get(StatusKey(), 1) == 0 ? 0 : 1;
    Pose(float(show));
    Arrived();
}

/// Draws the menu between closed (0) and open (1). When it is closed, its groups are hidden behind the round button, which is turned.
void MainBtnAnimCtrl::Pose(float open)
{
    btnRight->shift.x = (1 - open) * btnRight->Place().w;
    btnDown->shift.y = (1 - open) * btnDown->Place().h;
    btnRight->alpha = btnDown->alpha = open;
    mainBtn->turn = 45 * (1 - open);
}

/// Opens or closes the menu, and remembers which.
void MainBtnAnimCtrl::onClickMain()
{
    if (TeachStepManage::IsTeach() || !std::exchange(isCandClick, false))
        return;
    show = show == 1 ? 0 : 1;
    Prefs().Set(StatusKey(), show);
    btnRight->Shown(true);
    btnDown->Shown(true);
    world.Get<audio::Mixer>().Play(show == 1 ? "MenuOpen" : "MenuClose");
    const float from = 1 - float(show);
    world.tweens.Value(*this, from, float(show), time, [this](float open) { Pose(open); }).Then(*this, &MainBtnAnimCtrl::Arrived);
}

/// Called when the menu has opened or closed. In a closed menu, the buttons are hidden.
void MainBtnAnimCtrl::Arrived()
{
    isCandClick = true;
    btnRight->Shown(show == 1);
    btnDown->Shown(show == 1);
}

void MainBtnAnimCtrl::ShowDirect()
{
    world.tweens.Kill(*this);
    show = 1;
    Pose(1);
    Arrived();
}

// ---- The next features to be unlocked ----

namespace {

/// Adds the features that the next mission with such a condition unlocks. There may be several. `mission` is the player's current mission
/// of the story; `state` is 0 while the player does it, and 1 when it is complete.
void AddNextOfMission(std::vector<Ptr<Base_openFunc>>& to, const std::vector<Ptr<Base_openFunc>>& candidates, int32_t openType,
    int32_t state, int32_t mission)
{
    if (openType == Base_openFunc::OnClaim && state != 0 && state != 1) // The game's own server never sends another state.
        return;
    int32_t next = -1;
    for (const auto& rule : candidates) {
        const bool isAhead = state == 0 ? rule->mid >= mission : rule->mid > mission;
        if (rule->openType != openType || (next >= 0 ? rule->mid != next : !isAhead))
            continue;
        next = rule->mid;
        to.push_back(rule);
    }
}

}

std::vector<Ptr<Base_openFunc>> MainFuncTrailer::OpenListNextLv()
{
    const auto user = DataPort::user->GetUser();
    if (!user)
        return {};
    std::vector<Ptr<Base_openFunc>> next, ofMissions;
    for (const auto& rule : OpenFunc::baseList())
        if (rule->tipNext() == 1 && rule->lv == user->lv + 1)
            (rule->openType == Base_openFunc::ByLevel ? next : ofMissions).push_back(rule);
    const auto order = [](const Ptr<Base_openFunc>& rule) { return std::tuple(rule->lv, rule->mid, rule->id); };
    std::ranges::stable_sort(ofMissions, {}, [](const auto& rule) { return std::tuple(rule->mid, rule->lv, rule->id); });
    // "1|205": the state of the current mission of the story, and its id
    const auto marker = user->mid.empty() ? std::vector<std::string>() : values::Split(user->mid.front(), '|');
    if (marker.size() > 1)
        for (const int32_t openType : { Base_openFunc::OnAccept, Base_openFunc::OnClaim })
            AddNextOfMission(next, ofMissions, openType, values::ParseInt(marker[0]), values::ParseInt(marker[1]));
    std::ranges::stable_sort(next, {}, order);
    return next;
}

void MainFuncTrailer::OnStart()
{
    DataPort::user->onValueChanged.Add(*this, &MainFuncTrailer::OnChangeLv);
    DataPort::mission->onValueChanged.Add(*this, &MainFuncTrailer::updateUI);
    OnChangeLv();
}

/// Looks for the next features when the player's level or VIP level has changed.
void MainFuncTrailer::OnChangeLv()
{
    const auto user = DataPort::user->GetUser();
    const int32_t lv = user ? user->lv : 0, vip = user ? user->vip : 0;
    const bool isSame = std::exchange(ulv, lv) == lv && std::exchange(vipLV, vip) == vip;
    if (!isSame || listBaseAll.empty())
        updateUI();
}

void MainFuncTrailer::updateUI()
{
    listBaseAll = OpenListNextLv();
    std::ranges::stable_sort(listBaseAll, {}, [](const auto& rule) { return std::tuple(rule->lv, rule->id); });
    object->Active(!listBaseAll.empty());
    if (!listBaseAll.empty())
        txt_name->text = M::Language::DebugGet("main/trailer", { listBaseAll.front()->name2, listBaseAll.front()->OpenInfoTipMain() });
}

void MainFuncTrailer::onClick()
{
    if (!listBaseAll.empty())
        above::notices->Preview(listBaseAll.front());
}
