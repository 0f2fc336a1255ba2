#include "features/activities/screens/sevendays/activitycrazy.h"

#include "core/awards.h"
#include "data/activities/planrows.h"
#include "data/activities/port.h"
#include "data/activities/rows.h"
#include "data/activities/sevenport.h"
#include "data/activities/signrecords.h"
#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/dots/redmessagev2.h"
#include "data/texts/language.h"
#include "features/activities/screens/plans/activityyy.h"
#include "features/activities/screens/sevendays/crazypanels.h"
#include "game/eachday.h"
#include "game/func.h"
#include "game/singleton.h"
#include "net/request.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/boxbar.h"
#include "ui/common/widgets/dialog.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/tabcontroller.h"
#include "ui/framework/views/uiviewmanager.h"
#include "ui/framework/views/whenclosed.h"

DESCRIBE(ActivityCrazyDayBtn, txtDay, btnGery)
DESCRIBE(ActivityCrazyController, window, days, panelTasks, tabController, sliderBoxsController, boxBar, dayBar, figure,
    activityCrazyPanelT, txtFlock, txtTime, txtInfo, img_RoleBg, hero, SelectTab, OnPickDay, OnClickCallback, ActivityTime)

using M::Language;

Ref<ActivityCrazyController> ActivityCrazyController::instances;

namespace {

constexpr char viewName[] = "ActivityCrazy";

/// The menu of the running plans, while it shows or awaits the small buttons for the days of a seven-day event.
struct WaitingMenu {
    int32_t pid = 0;
    std::function<void(std::vector<PlanPage>)> show;
    int32_t days = 0; // the number of days for which it has buttons
};
WaitingMenu menu;

/// Shows the event in the open screen, or opens the screen.
bool Open(const PlanCall& call)
{
    if (const auto open = ActivityCrazyController::instances) {
        open->OpenPlan(call.plan);
        return true;
    }
    return MainController::Reopen(viewName, { .parent = call.parent, .data = call.plan });
}

const bool registered = PlanView(PlanType::P16_SevenDay, { .view = viewName, .isInside = true, .open = Open })
    && PlanView(
        PlanType::P18_SevenDaySmall, { .view = viewName, .isInside = true, .open = Open, .pages = ActivityCrazyController::WaitForPages });

/// Returns the background picture of an event by its plan id.
const char* PictureOf(int32_t pid)
{
    constexpr std::array<std::pair<int32_t, const char*>, 3> own { std::pair(57, "quay"), std::pair(58, "hall"), std::pair(59, "town") };
    const auto* found = std::ranges::find(own, pid, &std::pair<int32_t, const char*>::first);
    return found == own.end() ? "dusk" : found->second;
}

/// Returns the seven-day event among the running plans that the client knows, or null.
Ptr<Base_plan> SevenDays()
{
    return First(DataPort::activity->listPlan, [](const Base_plan& plan) { return plan.type == int32_t(PlanType::P16_SevenDay); });
}

std::string TimeText(int32_t seconds)
{
    constexpr int32_t day = 86'400;
    return seconds <= day ? Func::dateFormat("h:m:s", seconds) : Func::dateFormatDay(seconds);
}

}

void ActivityCrazyDayBtn::UpdateUI()
{
    txtDay->text = Language::DebugGet(9025, { Data()->day }); // "Day {0}"
    btnGery->Shown(!Data()->isOpen);
    frame = isChosen ? "tabon" : "tab";
    dot = Data()->isOpen && Data()->isNews;
}

// ---- Opening ----

void ActivityCrazyController::OnCreate()
{
    UIViewController::OnCreate();
    instances = *this;
    boxBar->Shown(false);
    tabController->Shown(false);
    panelTasks->Shown(false);
    activityCrazyPanelT->Shown(false);
    isInside_ = !MainController::IsLayer(transform->Parent());
    if (!isInside_) // only inside another screen, the frame and the close button are removed
        return;
    view->frame = {};
    window->frame = {};
    window->isClosable = false;
    window->at = layout::Anchor::Read("fill");
    window->w = window->h = layout::Size();
    window->y = 0;
    window->pad = {};
    figure->w = 212;
}

void ActivityCrazyController::OnStart()
{
    EachDay::Call(*this, [screen = Ref<ActivityCrazyController>(*this)] {
        if (screen->plan_)
            screen->GetUpdateData();
    });
}

/// If this screen is a part of the screen of the running plans, the back key closes that one.
void ActivityCrazyController::OnBackKey()
{
    const auto plans = ActivityYYController::Instance();
    if (isInside_ && plans)
        plans->OnBackKey();
    else
        UIViewController::OnBackKey();
}

void ActivityCrazyController::OnDestroy() { menu = {}; }

void ActivityCrazyController::OnBeforeShow()
{
    if (const auto plan = GetPinelineData().Record<Base_plan>())
        OpenPlan(plan);
    else
        FindPlan();
}

/// Shows the seven-day event. If the client knows none that is on, requests the running plans first.
void ActivityCrazyController::FindPlan()
{
    if (const auto known = SevenDays(); known && values::ParseInt(known->time_e) > Singleton::Instance()->curServerTime())
        return OpenPlan(known);
    Request("Plan.getData").Send(*this, [](ActivityCrazyController& screen, const json::object& reply) {
        if (const json::value* plans = reply.if_contains("list"))
            DataPort::activity->LoadBasePlan(*plans);
        if (const auto plan = SevenDays())
            return screen.OpenPlan(plan);
        TipPort::ViewSys(Language::DebugGet(9023)); // "This event isn't on right now."
        screen.OnBackKey();
    });
}

void ActivityCrazyController::OpenPlan(const Ptr<Base_plan>& plan)
{
    if (!plan_ || plan_->id != plan->id) {
        pageInt_ = -1;
        selectTabIndex_ = 0;
        hasBoxes_ = false;
    }
    plan_ = plan;
    window->title = isInside_ ? "" : plan->name;
    wasOver_ = Time().isOver;
    daysLeft_ = 0;
    CancelLater("ActivityTime");
    Repeat(0, 1, "ActivityTime");
    GetUpdateData();
}

void ActivityCrazyController::WaitForPages(const Ptr<Base_plan>& plan, std::function<void(std::vector<PlanPage>)> show)
{
    menu = { plan->id, std::move(show) };
    if (const auto open = instances; open && open->plan_ && open->plan_->id == plan->id && open->openDay_ > 0)
        open->ShowPages();
}

/// Gives the menu of the running plans a button for each day that has begun, unless it has them already. Events without boxes have no such
/// buttons.
void ActivityCrazyController::ShowPages()
{
    if (menu.pid != plan_->id || std::exchange(menu.days, openDay_) == openDay_)
        return;
    std::vector<PlanPage> pages;
    for (int32_t day = 1; hasBoxes_ && day <= openDay_; ++day)
        pages.push_back({ .title = Language::DebugGet(9025, { day }), // "Day {0}"
            .choose =
                [day, plan = plan_] {
                    if (instances)
                        instances->OnClickChangePage(day, plan);
                },
            .isNews = [day, pid = plan_->id] { return DataPort::seven->IsCanGetDay(day, pid); } });
    const auto show = menu.show;
    show(std::move(pages));
}

// ---- Loading ----

// For an event with reward boxes, the list of plans is loaded first, because it tells whether the event has a red dot.
void ActivityCrazyController::GetUpdateData()
{
    if (!hasBoxes_)
        return LoadPlan();
    Request("Plan.getData")
        .Quietly()
        .Send(
            *this,
            [](ActivityCrazyController& screen, const json::object& reply) {
                if (const json::value* plans = reply.if_contains("list"))
                    DataPort::activity->LoadBasePlan(*plans);
                DataPort::redV2->UpdateAllNode("root/seven");
                screen.LoadPlan();
            },
            &ActivityCrazyController::ShowEvent);
}

/// Requests the pages of the event and the player's progress.
void ActivityCrazyController::LoadPlan()
{
    Request("PlanSevenAct.open", { { "pid", plan_->id } })
        .Send(
            *this,
            [](ActivityCrazyController& screen, const json::object& reply) {
                DataPort::seven->LoadPlan(reply);
                PlansChanged();
                screen.LoadBoxes();
            },
            &ActivityCrazyController::ShowEvent);
}

/// Requests the reward boxes and the group points that open them.
void ActivityCrazyController::LoadBoxes()
{
    Request("Plan.get", { { "pid", plan_->id } })
        .Quietly()
        .Send(*this, &ActivityCrazyController::ShowBoxes, &ActivityCrazyController::ShowEvent);
}

/// Shows the bar of boxes. The plan's property has a line "points#award" for each box.
void ActivityCrazyController::ShowBoxes(const json::object& reply)
{
    const json::value* given = reply.if_contains("user_plan");
    const json::object* record = given ? given->if_object() : nullptr;
    const auto text = [&](std::string_view key) { return record ? values::TextIn(*record, key) : ""; };
    if (const std::string info = text("info"); !info.empty())
        txtInfo->text = info;
    std::vector<std::string> awards, points;
    for (const std::string& line : values::Split(text("property"), '\n')) {
        awards.emplace_back(values::Entry(line, 1, '#'));
        points.emplace_back(values::Entry(line, 0, '#'));
    }
    hasBoxes_ = !awards.empty();
    boxBar->Shown(hasBoxes_);
    const auto box = DataPort::seven->UserPlanSevenBox.Find(plan_->id);
    if (hasBoxes_) {
        std::vector<std::string> states = values::SplitAll(box ? box->gets : "");
        states.resize(awards.size(), "0");
        std::ranges::replace(states, "", "0");
        sliderBoxsController->SetData(awards, points, states, box ? box->num : 0);
    }
    txtFlock->text = Language::DebugGet(9084, { box ? box->num : 0 }); // "Points: {0}"
    ShowEvent();
}

// ---- The event ----

SevenTime ActivityCrazyController::Time() const
{
    return { openDay_, plan_ && values::ParseInt(plan_->time_e) < Singleton::Instance()->curServerTime() };
}

/// Returns how many days have begun, according to the loaded pages. The large event (P16_SevenDay) has four pages for each day; in the
/// smaller ones, the last page contains the number of its day.
int32_t ActivityCrazyController::CountDays() const
{
    constexpr int32_t pagesOfDay = 4;
    const auto rows = DataPort::seven->RowsOf(/*day=*/0, plan_->id);
    if (plan_->type == int32_t(PlanType::P16_SevenDay))
        return int32_t(rows.size()) / pagesOfDay;
    return rows.empty() ? 0 : rows.back()->days;
}

/// Shows the day that was shown before, or else the latest one that has begun.
void ActivityCrazyController::ShowEvent()
{
    openDay_ = CountDays();
    dayBar->Shown(!isInside_);
    if (openDay_ == 0)
        return;
    SelectDay(pageInt_ == -1 ? openDay_ : pageInt_);
    ShowPages();
}

/// Updates the countdown each second. Loads the event again when a new day begins.
void ActivityCrazyController::ActivityTime()
{
    const int32_t left = values::ParseInt(plan_->time_e) - Singleton::Instance()->curServerTime();
    // "Time left: {0}", "This event has ended."
    txtTime->text = left > 0 ? Language::DebugGet(9085, { TimeText(left) }) : Language::DebugGet(9069);
    constexpr int32_t day = 86'400;
    if (left > 0 && std::exchange(daysLeft_, left / day) > left / day)
        GetUpdateData(); // the next day has begun
    if (std::exchange(wasOver_, left < 0) != wasOver_ && pageInt_ != -1)
        SelectTab(selectTabIndex_); // the event is over, so no task can be completed any more
}

/// Shows the day whose button was pressed, if it has begun.
void ActivityCrazyController::OnPickDay(int32_t index)
{
    if (index < openDay_)
        return SelectDay(index + 1);
    TipPort::ViewSys(Language::DebugGet(159)); // "This day hasn't begun yet."
    days->Chosen(pageInt_ - 1);
}

void ActivityCrazyController::OnClickChangePage(int32_t day, const Ptr<Base_plan>& plan)
{
    if (!plan_ || plan_->id != plan->id)
        OpenPlan(plan);
    else
        GetUpdateData(); // the player may have completed tasks since the last request
    pageInt_ = day;
    SelectDay(day);
}

void ActivityCrazyController::SelectDay(int32_t day)
{
    pageInt_ = day;
    const auto pages = DataPort::seven->RowsOf(day, plan_->id);
    size_t index = 0;
    for (Widget* tab : tabController->Kids()) {
        auto& button = dynamic_cast<Button&>(*tab);
        button.Shown(index < pages.size());
        if (index < pages.size())
            button.text = pages[index]->name;
        ++index;
    }
    tabController->Shown(hasBoxes_ && pages.size() > 1);
    tabController->OnSwitchTab(size_t(selectTabIndex_) < pages.size() ? selectTabIndex_ : 0);
}

void ActivityCrazyController::SelectTab(int32_t index)
{
    selectTabIndex_ = index;
    img_RoleBg->src = PictureOf(hasBoxes_ ? 0 : plan_->id);
    const auto pages = DataPort::seven->RowsOf(pageInt_, plan_->id);
    panelTasks->Shown(false);
    activityCrazyPanelT->Shown(false);
    if (size_t(index) < pages.size())
        ShowPage(pages[size_t(index)]);
    ShowFigure();
    UpdateRedMessage();
}

void ActivityCrazyController::ShowPage(const Ptr<Base_seven>& page)
{
    if (page->type == int32_t(SevenPage::Offer)) {
        activityCrazyPanelT->Shown(true);
        activityCrazyPanelT->SetContent(page);
        return;
    }
    panelTasks->Shown(true);
    panelTasks->Rows(ReadSevenTasks(*page, DataPort::seven->GetUserSeven(page->id), Time()));
    panelTasks->BeginAt(0);
}

/// Shows the hero that is part of the day's offer. If there is none, the figure doesn't change.
void ActivityCrazyController::ShowFigure()
{
    for (const auto& page : DataPort::seven->RowsOf(pageInt_, plan_->id)) {
        if (page->type != int32_t(SevenPage::Offer))
            continue;
        for (const Award& award : ReadAwards(SevenOffer(page->property).award, "the offer of a day"))
            if (award.code == "p" || award.code == "pf" || award.code == "wh")
                return hero->ShowHero(award.id);
    }
    if (!hero->person)
        hero->ShowHero(1005); // any hero, as long as no offer has named one
}

/// Updates the red dots at the days and at the tabs.
void ActivityCrazyController::UpdateRedMessage()
{
    const Port_Seven& port = *DataPort::seven;
    std::vector<Ptr<SevenDayVo>> rows;
    for (int32_t day = 1; day <= 7; ++day)
        rows.push_back(New<SevenDayVo>(day, day <= openDay_, port.IsCanGetDay(day, plan_->id)));
    days->Rows(rows);
    days->Chosen(pageInt_ - 1);
    int32_t index = 0;
    for (Widget* tab : tabController->Kids()) {
        tab->dot = tab->object->Active() && port.IsCanGetDayTab(pageInt_, index, plan_->id);
        ++index;
    }
}

// ---- Claiming ----

void ActivityCrazyController::Claim(int32_t sid, int32_t index)
{
    const auto record = DataPort::seven->GetUserSeven(sid);
    if (!record)
        return;
    Request("PlanSevenAct.getAward", { { "id", sid }, { "index", index }, { "pid", record->id } })
        .Finishes()
        .Send(
            *this,
            [](ActivityCrazyController&, const json::object& reply) {
                TipPort::ShowAwards(reply);
                PlansChanged();
                if (!instances)
                    return;
                instances->ShowEvent(); // the reply has brought the new state of the task, but not all that depends on it
                instances->GetUpdateData();
            },
            [](ActivityCrazyController&) { // the server refuses if other players have bought the last one
                if (instances)
                    instances->GetUpdateData();
            });
}

/// Claims the prize of a box on the bar.
void ActivityCrazyController::OnClickCallback(int32_t box)
{
    Request("PlanSevenAct.getFlockAward", { { "id", plan_->id }, { "index", box }, { "pid", plan_->id } })
        .Finishes()
        .Send(*this, [](ActivityCrazyController&, const json::object& reply) {
            TipPort::ShowAwards(reply);
            if (instances)
                instances->GetUpdateData();
        });
}

void ActivityCrazyController::GoToCharge()
{
    MainController::OpenUI("Charge");
    WhenClosed("Charge", [] {
        if (instances)
            instances->GetUpdateData();
    });
}
