#include "features/activities/screens/plans/activityyy.h"

#include "core/above/weaktip.h"
#include "data/activities/port.h"
#include "data/activities/sevenport.h"
#include "data/base/dataport.h"
#include "data/dots/redmessagev2.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/limitgiftport.h"
#include "data/texts/language.h"
#include "game/eachday.h"
#include "game/singleton.h"
#include "net/request.h"
#include "platform/ui/templates.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/countdown.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/uiviewmanager.h"

#include <fmt/format.h>

DESCRIBE(ActivityYYCell, img, imgStatus, txtTitle, txtTimeNum, timer, SetContent)
DESCRIBE(PageCell, txt_title)
DESCRIBE(ActivityYYController, trans_container, content, OnPick, CheckEnd)

using M::Language;

namespace {

Ref<ActivityYYController> openScreen;

int32_t StartOf(const Base_plan& plan) { return values::ParseInt(plan.time_s); }
int32_t EndOf(const Base_plan& plan) { return values::ParseInt(plan.time_e); }
int32_t Now() { return Singleton::Instance()->curServerTime(); }

/// Registers the gift packs, which the shop sells for a limited time, as a plan with a screen of its own.
const bool hasGifts = PlanView(PlanType::P17_LimitGift,
    { .view = "LimitGift", .isInside = true, .open = [](const PlanCall& call) {
         if (!DataPort::limitGift->IsOpen()) {
             TipPort::ViewSys(Language::DebugGet(9023)); // "This event isn't on right now."
             return false;
         }
         return UIViewManager::FindPanel("LimitGift") || MainController::OpenUI("LimitGift", { .parent = call.parent, .isAdd = true });
     } });

/// Returns whether the menu lists a plan. Other plans have buttons on the main screen, or belong to other screens.
bool IsInMenu(const Base_plan& plan)
{
    const auto type = PlanType(plan.type);
    return type != PlanType::P16_SevenDay && type != PlanType::P6_DaySign && type != PlanType::P17_LimitGift && type != PlanType::P11_Bank;
}

/// Returns whether the plan is a game that covers the menu. Such a plan is never opened automatically, as closing it would open it again.
bool IsGame(const Base_plan& plan) { return PlanType(plan.type) == PlanType::P12_Egg || PlanType(plan.type) == PlanType::P13_SpinGame; }

}

void PlansChanged()
{
    if (const auto screen = ActivityYYController::Instance())
        screen->RenewDots();
}

// ---- The menu ----

/// Shows a plan in the menu, with the time until it begins or ends.
void ActivityYYCell::UpdateUI()
{
    const Base_plan& plan = *data->baseVo;
    object->name = fmt::format("plan{}", plan.type); // the name by which tutorials find the entry
    const int32_t start = StartOf(plan), end = EndOf(plan);
    const bool isRunning = Now() >= start;
    constexpr int32_t endless = 43'200'000; // seconds (500 days); a plan with more time left counts as permanent
    img->src = fmt::format("plan/{}", plan.type);
    frame = data->isChosen ? "tabon" : "tab";
    txtTitle->text = plan.name;
    imgStatus->src = isRunning ? "ui/clock" : "ui/lock";
    grey = !isRunning;
    if (isRunning && end - Now() > endless) {
        timer->Stop();
        txtTimeNum->text = Language::DebugGet(2063); // "Permanent"
    } else if (Now() < end) {
        timer->pattern = Language::DebugGet(9024) + " {0}"; // "Time left"
        timer->Until(isRunning ? end : start);
    }
    dot = IsRed();
}

bool ActivityYYCell::IsRed() const
{
    const auto plan = DataPort::activity->listPlan.Find(data->baseVo->id);
    return plan && (plan->status == 1 || DataPort::redV2->GetPlanOneType(plan->id)); // 1: a prize can be collected
}

void PageCell::UpdateUI()
{
    txt_title->text = data->title;
    frame = data->isSelected ? "cardon" : "card";
    dot = data->isNews && data->isNews();
}

// ---- The screen ----

Ref<ActivityYYController> ActivityYYController::Instance() { return openScreen; }

void ActivityYYController::OnCreate()
{
    UIViewController::OnCreate();
    openScreen = *this;
    trans_container->cellFor = [](const Any& row) { return row.Record<PageCellVo>() ? "PageCell" : "ActivityYYCell"; };
    // The red dots are updated when the player buys or spends pearls in a window above this screen, since that may complete steps of
    // several plans.
    DataPort::user->GetUser()->OnSparChange.Add(*this, &ActivityYYController::RenewDots);
    Repeat(1, 1, "CheckEnd");
}

void ActivityYYController::OnStart()
{
    EachDay::Call(*this, [screen = Ref<ActivityYYController>(*this)] { screen->RenewPanel(); });
}

void ActivityYYController::OnDestroy() { CloseAllPanel(); }

/// Reads the screen's argument, a plan's id or a keyword, and requests the running plans.
void ActivityYYController::OnBeforeShow()
{
    const Any asked = GetPinelineData();
    if (const int32_t* id = asked.Value<int32_t>())
        OpenID = *id;
    if (const std::string* keyword = asked.Value<std::string>())
        keyword_ = *keyword;
    DataPort::redV2->OnOpenPlan();
    GetData(/*isGameOver=*/false);
}

/// Requests the running plans and shows them. `isGameOver` is true after a game was closed or a plan has ended.
void ActivityYYController::GetData(bool isGameOver)
{
    CallForBasePlan([self = Ref<ActivityYYController>(*this), isGameOver] {
        if (self)
            self->SetData(isGameOver);
    });
}

void ActivityYYController::CallForBasePlan(std::function<void()> AfterCall)
{
    Request("Plan.getData").Finishes().Send(*this, [AfterCall = std::move(AfterCall)](ActivityYYController&, const json::object& reply) {
        if (const json::value* list = reply.if_contains("list"))
            DataPort::activity->LoadBasePlan(*list);
        AfterCall();
    });
}

void ActivityYYController::RenewDots()
{
    CallForBasePlan([screen = Ref<ActivityYYController>(*this)] {
        if (screen)
            screen->trans_container->Refresh();
    });
}

/// Requests the tasks of the seven-day event, on which its red dot depends. They are missing until its screen is opened.
void ActivityYYController::LoadSevenDays()
{
    for (const auto& plan : DataPort::activity->listPlan)
        if (PlanType(plan->type) == PlanType::P16_SevenDay)
            Request("PlanSevenAct.open", { { "pid", plan->id } })
                .Quietly()
                .Send(*this, [](ActivityYYController&, const json::object& reply) {
                    DataPort::seven->LoadPlan(reply);
                    DataPort::redV2->UpdateAllNode("root/seven");
                });
}

/// Fills the menu with the received plans, and opens the first one or the one that was asked for. After a game, no game is opened.
void ActivityYYController::SetData(bool isGameOver)
{
    LoadSevenDays();
    CellArray.clear();
    PageCellArray.clear();
    FillMenu();
    if (CellArray.empty()) {
        CloseAllPanel();
        return TipPort::ViewSys(Language::DebugGet(9069)); // "This event has ended."
    }
    if (const auto vo = FirstChoice(isGameOver))
        OnClickPanel(vo, By::Itself);
}

/// Fills the menu with the running plans. Plans that were in it keep their entries, including the small buttons below them.
void ActivityYYController::FillMenu()
{
    const auto before = std::exchange(CellArray, {});
    for (const auto& plan : DataPort::activity->listPlan) {
        if (!IsInMenu(*plan))
            continue;
        const auto known = std::ranges::find(before, plan, [](const auto& vo) { return vo->baseVo; });
        CellArray.push_back(known == before.end() ? New<ActivityYYCellVO>(plan) : *known);
    }
    std::ranges::stable_sort(CellArray, {}, [](const Ptr<ActivityYYCellVO>& vo) { return vo->baseVo->o; }); // the plan's place in the menu
    SetListing();
}

/// Returns the plan with which the screen was opened, or else the first one. If the wanted plan isn't running, a notice says so: "This
/// event hasn't begun yet." (9022) or "This event isn't on right now." (9023).
Ptr<ActivityYYCellVO> ActivityYYController::FirstChoice(bool isGameOver)
{
    const int32_t id = std::exchange(OpenID, -1);
    const std::string keyword = std::exchange(keyword_, "");
    const auto asked = std::ranges::find_if(CellArray, [id](const auto& vo) { return vo->baseVo->id == id; });
    if (asked != CellArray.end())
        return *asked;
    if (!keyword.empty()) {
        const auto found = FindByKeyword(keyword);
        if (found && Now() >= StartOf(*found->baseVo))
            return found;
        // "This event hasn't begun yet.", "This event isn't on right now." The first is also said of the games if they have no plan.
        TipPort::ViewSys(Language::DebugGet(found || keyword == "luckyGame" || keyword == "TurnDisc" ? 9022 : 9023));
    }
    const auto first = std::ranges::find_if(CellArray, [isGameOver](const auto& vo) { return !isGameOver || !IsGame(*vo->baseVo); });
    return first == CellArray.end() ? nullptr : *first;
}

/// Returns the first plan of the kind that a keyword names, or null.
Ptr<ActivityYYCellVO> ActivityYYController::FindByKeyword(const std::string& keyword) const
{
    constexpr std::pair<std::string_view, PlanType> keywords[] { { "luckyGame", PlanType::P8_LuckySpin },
        { "TurnDisc", PlanType::P13_SpinGame }, { "snatch", PlanType::P4_GetPrize }, { "limitShop", PlanType::P5_LimitShop },
        { "logins", PlanType::P3_LoginIn } };
    for (const auto& [word, type] : keywords)
        for (const auto& vo : CellArray)
            if (word == keyword && PlanType(vo->baseVo->type) == type)
                return vo;
    return nullptr;
}

// ---- Choosing a plan ----

/// Called for a click in the menu: opens a plan that has begun, or one of the pages below a plan.
void ActivityYYController::OnPick(int32_t row)
{
    const Any picked = trans_container->Rows()[size_t(row)];
    if (const auto page = picked.Record<PageCellVo>())
        return PageCellSelectHandle(page);
    const auto vo = picked.Record<ActivityYYCellVO>();
    if (Now() < StartOf(*vo->baseVo))
        return;
    WeakTip::onClickBtnNext(object, fmt::format("ActivityYYCell{}", vo->baseVo->type));
    OnClickPanel(vo, By::Player);
}

/// Opens the panel of a plan and unfolds its pages in the menu. Choosing the same plan again folds them.
void ActivityYYController::OnClickPanel(const Ptr<ActivityYYCellVO>& vo, By by)
{
    // The second click of a double click would fold the pages again.
    if (by == By::Player && !guard_.Takes() && vo->isChosen)
        return;
    const PlanScreen* screen = FindPlanView(PlanType(vo->baseVo->type));
    CloseOthers(screen ? screen->view : "");
    const bool isOpen = vo->isSelect;
    for (const auto& each : CellArray) {
        each->isChosen = each == vo;
        each->isSelect = each == vo && !isOpen;
    }
    PageCellArray.clear();
    Route(vo->baseVo, by);
    if (vo->isSelect)
        ShowPages(vo);
    DataPort::redV2->OnClickPlanOnceTimes(vo->baseVo->id);
    DataPort::redV2->UpdateAllNode("root/plan");
    SetListing();
    if (by == By::Itself)
        trans_container->BeginAt(int32_t(std::ranges::find(CellArray, vo) - CellArray.begin()));
}

/// Opens the plan's own screen if it has one, otherwise its panel.
void ActivityYYController::Route(const Ptr<Base_plan>& plan, By by)
{
    const PlanScreen* screen = FindPlanView(PlanType(plan->type));
    shown_ = plan;
    if (!screen && by == By::Itself && panel_ && panelPlan_ == plan)
        return; // the panel was below a game
    if (!screen)
        return ShowPanel(plan);
    // if another screen has opened the game directly, the player hasn't seen the menu and doesn't return to it
    const bool returns = screen->isInside || by == By::Player;
    const auto onClosed = [self = Ref<ActivityYYController>(*this), returns] {
        if (self)
            returns ? self->ReturnToPlans() : self->OnBackKey();
    };
    const bool isOpen = screen->open({ plan, content->object, onClosed });
    view->isBackSave = returns || !isOpen;
    if (isOpen && screen->isInside)
        CloseAllPanel();
}

/// Shows the first plan after a game was closed. The menu is updated when the server has sent the running plans.
void ActivityYYController::ReturnToPlans()
{
    if (Now() > EndOf(*shown_)) // the game has closed because it is over, and so may be the other plans that the client knows
        return CheckEnd();
    SetData(/*isGameOver=*/true);
    CallForBasePlan([self = Ref<ActivityYYController>(*this)] {
        if (self)
            self->FillMenu();
    });
}

/// Closes the plans' own screens that are shown inside this one, except `view`.
void ActivityYYController::CloseOthers(const std::string& view) const
{
    for (const PlanScreen* each : InsidePlanViews())
        if (each->view != view && UIViewManager::FindPanel(each->view))
            MainController::CloseUI(each->view);
}

/// Creates the panel for a plan. Plans without a registered panel give prizes for reaching a sum.
void ActivityYYController::ShowPanel(const Ptr<Base_plan>& plan)
{
    CloseAllPanel();
    panelPlan_ = plan;
    const std::string& name = FindPlanPanel(PlanType(plan->type));
    panel_ = templates.Make<ActivityPanel>(name.empty() ? "ActivityYYPanelSum" : name, *content);
    panel_->OpenPlan(plan);
}

/// Destroys the panel, after it was notified.
void ActivityYYController::CloseAllPanel()
{
    if (!panel_)
        return;
    panel_->Close();
    panel_->object->Destroy();
    panel_ = nullptr;
}

/// Adds the small buttons of a plan to the menu, such as one for each day, and chooses the first.
void ActivityYYController::ShowPages(const Ptr<ActivityYYCellVO>& vo)
{
    const PlanScreen* screen = FindPlanView(PlanType(vo->baseVo->type));
    if (!screen || !screen->pages)
        return;
    screen->pages(vo->baseVo, [self = Ref<ActivityYYController>(*this), vo](std::vector<PlanPage> pages) {
        if (!self || !vo->isSelect)
            return; // the player has chosen another plan before the buttons were ready
        self->PageCellArray.clear();
        for (PlanPage& page : pages)
            self->PageCellArray.push_back(New<PageCellVo>(std::move(page)));
        self->SetListing();
        if (!pages.empty())
            self->PageCellSelectHandle(self->PageCellArray.front());
    });
}

/// Chooses one of the small buttons below a plan.
void ActivityYYController::PageCellSelectHandle(const Ptr<PageCellVo>& page)
{
    for (const auto& each : PageCellArray)
        each->isSelected = each == page;
    trans_container->Refresh();
    page->choose();
}

/// Fills the list with the plans, and with the small buttons below the selected one.
void ActivityYYController::SetListing()
{
    std::vector<Any> rows;
    for (const auto& vo : CellArray) {
        rows.emplace_back(vo);
        if (vo->isSelect)
            rows.insert(rows.end(), PageCellArray.begin(), PageCellArray.end());
    }
    trans_container->Rows(rows);
}

/// When the plan that is shown has ended, requests the others. This happens one second late, since the server's clock may be a moment
/// behind.
void ActivityYYController::CheckEnd()
{
    if (!shown_ || Now() <= EndOf(*shown_) || shown_->id == endedId_)
        return;
    endedId_ = shown_->id;
    TipPort::ViewSys(Language::DebugGet(9069)); // "This event has ended."
    GetData(/*isGameOver=*/true);
}

/// Updates the menu and the panel when a new day begins: plans may have begun or ended, and counters and free tries start again.
void ActivityYYController::RenewPanel()
{
    CallForBasePlan([screen = Ref<ActivityYYController>(*this)] {
        if (!screen)
            return;
        screen->FillMenu();
        // not if the plan has ended: CheckEnd then shows another one
        if (screen->panel_ && DataPort::activity->listPlan.Find(screen->shown_->id))
            screen->ShowPanel(screen->shown_);
    });
}
