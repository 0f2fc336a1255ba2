#include "features/activities/screens/hall/actionpanel.h"

#include "data/activities/port.h"
#include "data/activities/records.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/shop/afford.h"
#include "data/texts/language.h"
#include "game/func.h"
#include "game/singleton.h"
#include "net/request.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"

#include <fmt/format.h>

DESCRIBE(ActivityCellAction, titleTxt, actionNum, repickSparTxt, BtnGetPrize, BtnRepickPrizeSpar, getPrizeImg, getAction, getRepickAction)
DESCRIBE(ActivityPanelAction, tbView, CheckTime)

using M::Language;

static const bool registered = HallPanel(ActivityType::Action, "ActivityPanelAction");

namespace {

/// Returns the amount in an award or a price such as "spar:10".
int32_t Count(const json::value& award) { return values::ParseInt(values::Entry(values::TextForm(award), 1, ':')); }

}

// ---- One supper, at which players get stamina ----

void ActivityCellAction::UpdateUI()
{
    const bool isClaimed = data->status == Claimed, isMissed = data->status == Missed;
    const bool isOpen = data->status == Open;
    titleTxt->text = data->titleStr;
    actionNum->text = fmt::format("×{}", data->actionNum);
    repickSparTxt->text = std::to_string(data->repickSpar);
    getPrizeImg->Shown(isClaimed);
    BtnRepickPrizeSpar->Shown(isMissed);
    BtnGetPrize->Shown(!isClaimed && !isMissed);
    BtnGetPrize->grey = !isOpen;
    BtnGetPrize->touch = isOpen ? Touchable::On : Touchable::Off;
    frame = isOpen ? "cardon" : "card";
}

void ActivityCellAction::getAction() { Get("Activity.getActionAwards"); }

/// Asks whether to buy the stamina of a supper that the player has missed.
void ActivityCellAction::getRepickAction()
{
    // "Pay {0} pearls for the {1} stamina that you missed?"
    TipPort::ViewAnswer(Language::DebugGet(10017, { data->repickSpar, data->actionNum }), [self = Ref<ActivityCellAction>(*this)] {
        if (self && Afford("spar", self->data->repickSpar))
            self->Get("Activity.repick");
    });
}

/// Claims the stamina. The list needs no update here, because it is redrawn when the player's record changes.
void ActivityCellAction::Get(const char* request)
{
    Request(request, { { "id", data->id - 1 } })
        .Locks(BtnGetPrize)
        .Locks(BtnRepickPrizeSpar)
        .Quietly()
        .Finishes()
        .Send(*this, [award = data->award](ActivityCellAction&) { TipPort::ViewAwardList(award); });
}

// ---- The panel ----

void ActivityPanelAction::OnCreate()
{
    baseAcitvity = Rows<Base_activity>().Find(int32_t(ActivityType::Action));
    DataPort::activity->onActionChanged.Add(*this, &ActivityPanelAction::setUserActivityAction);
    Repeat(1, 1, "CheckTime");
}

void ActivityPanelAction::OpenActivity(ActivityType)
{
    Request("Activity.getActionData").Quietly().Send(*this, &ActivityPanelAction::setUserActivityAction);
}

void ActivityPanelAction::CheckTime()
{
    constexpr int32_t retry = 60; // seconds until the next request, in case no reply comes
    const int32_t now = Singleton::Instance()->curServerTime();
    if (now <= nextChange_) // the server's clock may be a moment behind
        return;
    nextChange_ = now + retry;
    OpenActivity(ActivityType::Action);
}

/// Lists the prizes that can be collected at certain hours of the day, and stores when the next of these periods begins or ends.
void ActivityPanelAction::setUserActivityAction()
{
    constexpr int32_t day = 86'400;
    const auto midnight = int32_t(Func::GetServerUnixTimestamp());
    const int32_t now = Singleton::Instance()->curServerTime();
    nextChange_ = midnight + day;
    const auto& user = DataPort::activity->userActivityAction;
    const json::object* settings = baseAcitvity ? baseAcitvity->propertyDataSeven().if_object() : nullptr;
    std::vector<Ptr<UserActivityAction>> rows;
    for (size_t i = 0; user && settings && i < user->status.size(); ++i) {
        const json::value* supper = settings->if_contains(std::to_string(i));
        if (!supper)
            continue;
        const auto hour = [&](const char* name) {
            const int32_t time = values::ParsedInt(supper->at(name));
            if (midnight + time >= now)
                nextChange_ = std::min(nextChange_, midnight + time);
            return Func::dateFormat("h:m", time);
        };
        rows.push_back(New<UserActivityAction>(UserActionGet { int32_t(i) + 1, values::ParseInt(user->status[i]),
            Count(supper->at("awards")), fmt::format("{}{}-{}", Language::DebugGet(19078), hour("timeS"), hour("timeE")), // "Open "
            Count(settings->at("cost")), values::TextForm(supper->at("awards")) }));
    }
    tbView->Rows(rows);
    tbView->ReloadData(-2); // -2: keeps the scroll position
}
