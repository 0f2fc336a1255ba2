#include "features/activities/screens/hall/sumpanel.h"

#include "data/activities/port.h"
#include "data/activities/records.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/dots/redmessage.h"
#include "data/texts/language.h"
#include "features/activities/screens/goalrow.h"
#include "net/request.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(ActivCellSum, goal, OnClickBtn)
DESCRIBE(ActivityPanelSum, view, img, txt_title, txt_time, txt_num, btnCharge, setTimerUI, onClickRecharge)

using M::Language;

static const bool registered = HallPanel(ActivityType::Recharge, "ActivityPanelSum") && HallPanel(ActivityType::Pay, "ActivityPanelSum");

namespace {

constexpr int32_t recharge = 1; // the value of base_activity_sum.aid for bought pearls; others are for spent ones

Ptr<Base_activity> ActivityOf(bool isRecharge)
{
    return DataPort::activity->baseActivList.Find(int32_t(isRecharge ? ActivityType::Recharge : ActivityType::Pay));
}

}

// ---- One amount ----

void ActivCellSum::UpdateUI()
{
    const auto user = DataPort::activity->GetDataBuyType(data->aid == recharge);
    const int32_t sum = user ? user->sum : 0;
    const bool isClaimed = user && user->isGet(data->id), isClaimable = !isClaimed && user && sum >= data->sum;
    using enum GoalRow::State;
    // "Pearls bought: {0}", "Pearls spent: {0}"
    goal->Show(Language::DebugGet(data->aid == recharge ? 9159 : 9160, { data->sum }), sum, data->sum, data->awards,
        isClaimed         ? Claimed
            : isClaimable ? Claimable
                          : Open);
}

void ActivCellSum::OnClickBtn()
{
    const auto user = DataPort::activity->GetDataBuyType(data->aid == recharge);
    if (!user)
        return;
    Request("Activity.getAwards", { { "id", user->id }, { "otherid", data->id } })
        .Send(*this, [](ActivCellSum&, const json::object& reply) { TipPort::ShowAwards(reply); });
}

// ---- The panel ----

void ActivityPanelSum::OnCreate()
{
    DataPort::activity->onValueChanged.Add(*this, &ActivityPanelSum::changData);
    Request("Activity.getData").Send(*this);
    Repeat(1, 1, "setTimerUI");
}

void ActivityPanelSum::OpenActivity(ActivityType type)
{
    isRech = type == ActivityType::Recharge;
    setData();
}

/// Called when the player has bought or spent pearls, or has claimed a prize.
void ActivityPanelSum::changData()
{
    for (const char* key : { "activity/new/addCharge", "activity/new", "activity" })
        DataPort::redMessage->UpdateMessageByName(key);
    setData();
}

/// Updates the list of prizes; claimed ones are at the end.
void ActivityPanelSum::setData()
{
    img->src = isRech ? "activity/1" : "activity/2";
    txt_title->text = Language::DebugGet(isRech ? "activities/bought" : "activities/spent");
    btnCharge->Shown(isRech);
    setTimerUI();
    const auto user = DataPort::activity->GetDataBuyType(isRech);
    if (!user)
        return;
    txt_num->text = std::to_string(user->sum);
    std::vector<Ptr<Base_activitySum>> rows;
    std::ranges::copy_if(
        Rows<Base_activitySum>().All(), std::back_inserter(rows), [this](const auto& row) { return (row->aid == recharge) == isRech; });
    std::ranges::stable_sort(rows, {}, [&user](const auto& row) { return std::pair(user->isGet(row->id), row->sum); });
    view->Rows(rows);
    view->ReloadData(-2); // -2: keeps the scroll position
}

/// Shows how many days are left. When the activity has ended, the panel disappears.
void ActivityPanelSum::setTimerUI()
{
    const auto activity = ActivityOf(isRech);
    if (activity && !activity->HasEnded()) {
        txt_time->Shown(activity->days > 0);
        txt_time->text = Language::DebugGet(9158, { std::max(0, activity->HowDay()) }); // "Days left after today: {0}"
        return;
    }
    TipPort::ViewSys(Language::DebugGet(9069)); // "This event has ended."
    object->Destroy();
}

void ActivityPanelSum::onClickRecharge() { MainController::OpenUI("Charge"); }
