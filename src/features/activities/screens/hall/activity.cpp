#include "features/activities/screens/hall/activity.h"

#include "data/activities/port.h"
#include "data/activities/records.h"
#include "data/activities/signport.h"
#include "data/activities/signrecords.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dots/redmessagev2.h"
#include "data/missions/records.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "features/activities/model/achieveport.h"
#include "features/activities/model/activitytreasure.h"
#include "features/activities/model/puzzleport.h"
#include "features/activities/screens/panels.h"
#include "game/eachday.h"
#include "game/singleton.h"
#include "platform/ui/templates.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/main/maintopbtn.h"

#include <fmt/format.h>

#include <tuple>

DESCRIBE(ActivityTab, img, txtName)
DESCRIBE(Activity, tabs, panelView, txt_endTime, OnTab, updataTime)

using M::Language;

namespace {

/// The activities by the index with which other screens open the hall. Activities that are missing here have no index.
constexpr ActivityType byIndex[] { ActivityType::Recharge, ActivityType::Pay, ActivityType::Bank, ActivityType::SignWeek,
    ActivityType::SignDays, ActivityType::OneRMBGet, ActivityType::Action, ActivityType::Achieve, ActivityType::BuyTimer,
    ActivityType::MoneyBasin, ActivityType::Picture, ActivityType::RankList };

/// Returns for how many days the hall is still open for this player, today included.
int32_t DaysLeft() { return DataPort::activity->newActivDays - DataPort::user->GetUser()->CreateDay() + 1; }

/// Returns whether an activity has a prize to claim.
bool HasNews(ActivityType type)
{
    Port_Activity& activity = *DataPort::activity;
    switch (type) {
    case ActivityType::Recharge: return activity.tipRedPointForSum(/*isRecharge=*/true);
    case ActivityType::Pay: return activity.tipRedPointForSum(/*isRecharge=*/false);
    case ActivityType::Action: return activity.GetActionStatus();
    case ActivityType::Achieve:
        return std::ranges::any_of(DataPort::achieve->GetUserAll(), [](const auto& feat) { return feat->IsDone(); });
    case ActivityType::Picture: return DataPort::puzzle->IsRedTip();
    default: return DataPort::redV2->IsActivityNewRed(int32_t(type));
    }
}

/// Returns whether the player has used all throws into the pearl basin.
bool IsBasinEmpty()
{
    const auto record = DataPort::activityTreasure->GetUserOne();
    int32_t last = 0;
    for (const auto& row : Rows<Base_activityTreasure>().All())
        last = std::max(last, row->num);
    return !record || record->num >= last;
}

}

// ---- Tabs ----

ActivityControl::ActivityControl(ActivityType kind)
    : voID(kind)
    , data(DataPort::activity->baseActivList.Find(int32_t(kind)))
{
}

bool ActivityControl::isCloseOther() const
{
    if (!data || voID == ActivityType::SignDays || DaysLeft() <= 0 || data->HasEnded())
        return true;
    switch (voID) {
    case ActivityType::Bank: return DataPort::activity->bankTime == 0;
    case ActivityType::SignWeek: return !DataPort::sign->data || DataPort::sign->data->weekSignNum > 6; // all seven days are done
    case ActivityType::MoneyBasin: return IsBasinEmpty();
    default: return false;
    }
}

void ActivityTab::UpdateUI()
{
    img->src = fmt::format("activity/{}", int32_t(data->voID));
    const auto row = Rows<Base_activity>().Find(data->data->id); // the row with the title in the player's language
    txtName->text = row ? row->name : data->data->name;
    frame = isChosen ? "tabon" : "tab";
    dot = HasNews(data->voID);
}

// ---- The hall ----

/// Reads the screen's argument: the index of a tab, or the activity that was shown when the player left the hall.
void Activity::OnBeforeShow()
{
    const Any wanted = GetPinelineData();
    if (const int32_t* index = wanted.Value<int32_t>())
        tabIndex = *index;
    if (const ActivityType* left = wanted.Value<ActivityType>())
        shown_ = *left;
    if (wanted && !controls_.empty()) // OnStart(), which shows the first tab, has already run
        ShowFirst();
}

void Activity::OnStart()
{
    for (const ActivityType type : HallPanels())
        if (const auto control = New<ActivityControl>(type); !control->isCloseOther())
            controls_.push_back(control);
    SortTabs();
    for (Signal<>* changed : { &DataPort::redV2->onUpdated, &DataPort::activity->onValueChanged, &DataPort::activity->onActionChanged,
             &DataPort::achieve->onValueChanged, &DataPort::puzzle->onValueChanged })
        changed->Add(*this, &Activity::RefreshDots);
    Repeat(0, 20, "updataTime");
    EachDay::Call(*this, [hall = Ref<Activity>(*this)] {
        hall->RenewPanel();
        hall->updataTime();
    });
    ShowFirst();
}

void Activity::OnAfterShow()
{
    if (!controls_.empty())
        SortTabs();
}

/// Sorts the tabs, those with a red dot first, and keeps the chosen one.
void Activity::SortTabs()
{
    const int32_t chosen = tabs->Chosen();
    const auto selected = chosen >= 0 && size_t(chosen) < controls_.size() ? controls_[size_t(chosen)] : nullptr;
    std::ranges::stable_sort(controls_, {}, [](const Ptr<ActivityControl>& tab) {
        return std::tuple(!DataPort::redV2->IsActivityNewRed(int32_t(tab->voID)), tab->data->sort);
    });
    tabs->Rows(controls_);
    if (!selected)
        return;
    ChooseRow(int32_t(std::ranges::find(controls_, selected) - controls_.begin()));
}

/// Chooses a tab, and scrolls the list so that up to three others are visible above it.
void Activity::ChooseRow(int32_t row)
{
    constexpr int32_t above = 3;
    tabs->Chosen(row);
    tabs->BeginAt(std::max(0, row - above));
}

/// Selects the tab that was asked for, else the one shown last, else the first.
void Activity::ShowFirst()
{
    if (tabIndex >= 0 && size_t(tabIndex) < std::size(byIndex)) {
        if (std::ranges::find(controls_, byIndex[tabIndex], &ActivityControl::voID) != controls_.end())
            return Select(byIndex[tabIndex]);
        TipPort::ViewSys(Language::DebugGet(9013)); // "This activity isn't on right now."
    }
    if (std::ranges::find(controls_, shown_, &ActivityControl::voID) != controls_.end())
        return Select(shown_);
    if (!controls_.empty())
        return Select(controls_.front()->voID);
    if (tabIndex != -1)
        return;
    MainTopBtn::instance()->OnClickBack();
    TipPort::ViewSys(Language::DebugGet(9014)); // "No activity is on right now."
}

void Activity::Select(ActivityType type)
{
    ChooseRow(int32_t(std::ranges::find(controls_, type, &ActivityControl::voID) - controls_.begin()));
    onClickTopTab(type);
}

/// Shows the panel of the tab that the player has pressed, unless it is shown already.
void Activity::OnTab(int32_t row)
{
    if (!currPanel || controls_[size_t(row)]->voID != shown_)
        onClickTopTab(controls_[size_t(row)]->voID);
}

/// Shows the panel of an activity. Activities with the same template share their panel.
void Activity::onClickTopTab(ActivityType type)
{
    shown_ = type;
    const std::string& name = FindHallPanel(type);
    if (!currPanel || currPanel->object->name != name) {
        destroyCurrPanel();
        currPanel = templates.Make<ActivityPanel>(name, *panelView);
    }
    currPanel->OpenActivity(type);
}

/// Creates the panel again when a new day begins, since some panels request their data only when they are created.
void Activity::RenewPanel()
{
    if (!currPanel)
        return;
    destroyCurrPanel();
    OnTab(tabs->Chosen());
}

void Activity::destroyCurrPanel()
{
    if (!currPanel)
        return;
    currPanel->Close();
    currPanel->object->Destroy();
    currPanel = nullptr;
}

/// Shows how many days the hall is open, and closes it at the end. -1 means that the server hasn't sent the number of days yet.
void Activity::updataTime()
{
    RefreshDots(); // a supper may have begun, which has a red dot
    if (DataPort::activity->newActivDays == -1)
        return;
    const int32_t days = DaysLeft();
    txt_endTime->text = days > 0 ? Language::DebugGet(9016, { days }) : Language::DebugGet(9015); // "Days left: {0}", "The gifts for…"
    if (days > 0)
        return;
    TipPort::ViewSys(Language::DebugGet(9015)); // "The gifts for newcomers have ended."
    MainController::CloseUI(object->name);
}
