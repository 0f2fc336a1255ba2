#include "features/activities/screens/hall/actionpanel.h"

#include "core/game/func.h"
#include "core/game/singleton.h"
#include "data/base/rows.h"
#include "data/ports/activity.h"
#include "data/ports/dataport.h"
#include "data/records/activity.h"
#include "data/tables/language.h"
#include "features/shop/model/afford.h"
#include "net/request.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"

DESCRIBE(ActivityCellAction, titleTxt, actionNum, repickSparTxt, BtnGetPrize, BtnRepickPrizeSpar, getPrizeImg, getAction, getRepickAction)
DESCRIBE(ActivityPanelAction, tbView, Ask)

using M::Language;

static const bool registered = HallPanel(ActivityType::Action, "ActivityPanelAction");

namespace {

int32_t Count(const json::value& award) { return values::ParseInt(values::Entry(values::TextForm(award), 1, ':')); }

}

// ---- One supper ----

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

void ActivityCellAction::getRepickAction()
{
    TipPort::ViewAnswer(Language::DebugGet(10017, { data->repickSpar, data->actionNum }), [self = Ref<ActivityCellAction>(*this)] {
        if (self && Afford("spar", self->data->repickSpar))
            self->Get("Activity.repick");
    });
}

/// The list follows the player's record by itself.
void ActivityCellAction::Get(const char* request)
{
    Request(request, { { "id", data->id - 1 } })
        .Locks(BtnGetPrize)
        .Locks(BtnRepickPrizeSpar)
        .Quietly()
        .Send(*this, [award = data->award](ActivityCellAction&) { TipPort::ViewAwardList(award); });
}

// ---- The panel ----

void ActivityPanelAction::OnCreate()
{
    baseAcitvity = Rows<Base_activity>().Find(int32_t(ActivityType::Action));
    DataPort::activity->onActionChanged.Add(*this, &ActivityPanelAction::setUserActivityAction);
}

void ActivityPanelAction::OpenActivity(ActivityType) { Ask(); }

void ActivityPanelAction::Ask() { Request("Activity.getActionData").Quietly().Send(*this, &ActivityPanelAction::setUserActivityAction); }

/// The kitchen opens and closes while the player waits for it.
void ActivityPanelAction::AskAtNextHour(const json::object& settings)
{
    const int64_t now = Singleton::Instance()->curServerTime() - Func::GetServerUnixTimestamp();
    int64_t next = 86'400;
    for (const auto& [name, supper] : settings)
        if (const json::object* times = supper.if_object())
            for (const int64_t time : { values::ParsedLong(times->at("timeS")), values::ParsedLong(times->at("timeE")) })
                next = time > now ? std::min(next, time) : next;
    CancelLater("Ask");
    Later(double(next - now) + 1, "Ask");
}

void ActivityPanelAction::setUserActivityAction()
{
    const auto& user = DataPort::activity->userActivityAction;
    const json::object* settings = baseAcitvity ? baseAcitvity->propertyDataSeven().if_object() : nullptr;
    std::vector<Ptr<UserActivityAction>> rows;
    for (size_t i = 0; user && settings && i < user->status.size(); ++i) {
        const json::value* supper = settings->if_contains(std::to_string(i));
        if (!supper)
            continue;
        const auto hour = [supper](const char* name) { return Func::dateFormat("h:m", values::ParsedInt(supper->at(name))); };
        rows.push_back(New<UserActivityAction>(UserActionGet { int32_t(i) + 1, values::ParseInt(user->status[i]),
            Count(supper->at("awards")), fmt::format("{}{}-{}", Language::DebugGet(19078), hour("timeS"), hour("timeE")),
            Count(settings->at("cost")), values::TextForm(supper->at("awards")) }));
    }
    tbView->Rows(rows);
    tbView->ReloadData(-2);
    if (settings)
        AskAtNextHour(*settings);
}
