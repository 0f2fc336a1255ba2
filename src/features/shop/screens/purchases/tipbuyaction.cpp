#include "features/shop/screens/purchases/tipbuyaction.h"

#include "core/awards.h"
#include "data/activities/records.h"
#include "data/activities/rows.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/dots/redmessagev2.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/player/rows.h"
#include "data/player/settings.h"
#include "data/shop/afford.h"
#include "data/shop/prompts.h"
#include "data/shop/vipport.h"
#include "data/texts/language.h"
#include "features/shop/model/actionget.h"
#include "features/shop/model/renewaction.h"
#include "net/request.h"
#include "platform/values/convert.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(UserBuyActionCell, OnClickCell, txt_time, txt_act, txt_cost, GetAct, ActResign, Getted, txtNoGet, getEff, OnClickGetAction,
    OnClickReSign)
DESCRIBE(TipBuyActionController, cells, txt_cost, txt_action, txt_vipleast, objCan, objNon, OnClickBuyAction, OnClickHelp, OnClickOpenVIPUI,
    OnClickBuyTimeAction)

using M::Language;

namespace {

/// The values of `status` for a time at which stamina is given away.
enum Status : int32_t { Open, Missed, Taken, Coming };

/// Returns the times of the day at which stamina is given away, and whether the player has claimed it.
std::vector<Ptr<UserActionGet>> Windows()
{
    const auto& record = DataPort::actionGet->userActivityAction;
    std::vector<Ptr<UserActionGet>> windows;
    if (!record || !DataPort::BaseInit)
        return windows;
    Base_actionGet settings;
    settings.property = DataPort::BaseInit->actionPro;
    const json::object& all = settings.propertyData();
    for (int32_t i = 0; i < std::ssize(record->status); ++i) {
        const json::value* times = all.if_contains(std::to_string(i));
        if (!times)
            break;
        const json::object& window = times->as_object();
        const auto made = windows.emplace_back(New<UserActionGet>());
        made->id = i + 1;
        made->status = values::ParseInt(record->status[i]);
        made->award = values::TextForm(window.at("awards"));
        made->actionNum = AmountOf(made->award);
        made->repickSpar = AmountOf(values::TextForm(all.at("cost")));
        // "{0}:00 to {1}:00"
        made->titleStr
            = Language::DebugGet(10014, { values::ParsedInt(window.at("timeS")) / 3600, values::ParsedInt(window.at("timeE")) / 3600 });
    }
    return windows;
}

}

// ---- A time at which stamina is given away ----

void UserBuyActionCell::SetData(const Ptr<UserActionGet>& window)
{
    uaa = window;
    txt_time->text = uaa->titleStr;
    txt_act->text = std::to_string(uaa->actionNum);
    txt_cost->text = std::to_string(uaa->repickSpar);
    GetAct->Shown(uaa->status == Open);
    getEff->Shown(uaa->status == Open);
    ActResign->Shown(uaa->status == Missed);
    Getted->Shown(uaa->status == Taken);
    txtNoGet->Shown(uaa->status == Coming);
}

void UserBuyActionCell::OnClickGetAction()
{
    if (guard_.Takes())
        OnClickCell();
}

/// Called for stamina that the player has missed, which costs pearls.
void UserBuyActionCell::OnClickReSign()
{
    if (DataPort::user->data->spar < uaa->repickSpar)
        return TipPort::ViewSys(Language::DebugGet(345)); // "Not enough pearls."
    OnClickGetAction();
}

// ---- The screen ----

void TipBuyActionController::OnCreate()
{
    UIViewController::OnCreate();
    ReNewBuyAction::OnServerCallBack().Add(*this, &TipBuyActionController::SetGetActionUI);
    // the limits can change, such as with a higher VIP level
    DataPort::user->OnValueChanged.Add(*this, &TipBuyActionController::UpdateBuyActionUI);
    SetGetActionUI();
}

void TipBuyActionController::OnBeforeShow() { Request("ActionGet.getActionData").Send(*this, &TipBuyActionController::SetGetActionUI); }

/// Updates the times at which stamina is given away, their red dots, and the offer below them.
void TipBuyActionController::SetGetActionUI()
{
    userAction = Windows();
    for (size_t i = 0; i < cells.size(); ++i) {
        cells[i]->Shown(i < userAction.size());
        if (i < userAction.size())
            cells[i]->SetData(userAction[i]);
    }
    DataPort::redV2->UpdateAllNode("root/actionGet");
    UpdateBuyActionUI();
}

/// Updates the offer to buy stamina for pearls.
void TipBuyActionController::UpdateBuyActionUI()
{
    const User& user = *DataPort::user->data;
    const auto row = DataPort::vip->SelectFirstBase(user.vip);
    leastTime = (row ? row->buyPhyT : 0) - user.numAddAction;
    const auto step = leastTime < 1 ? nullptr : AddAction::StepOf(user.numAddAction + 1);
    objCan->Shown(bool(step));
    objNon->Shown(!step);
    // "VIP {0}: no more today", "VIP {0}: {1} more today"
    txt_vipleast->text = leastTime < 1 ? Language::DebugGet(10016, { user.vip }) : Language::DebugGet(10015, { user.vip, leastTime });
    if (!step)
        return;
    sparCostGet = step->cost;
    txt_cost->text = std::to_string(step->cost);
    txt_action->text = std::to_string(step->get);
}

/// Collects the free stamina of the current period, or offers that of a missed one for pearls.
void TipBuyActionController::OnClickBuyTimeAction(int32_t index)
{
    const UserActionGet& window = *userAction.at(size_t(index));
    if (window.status == Open)
        return Collect(index, "ActionGet.getActionAwards");
    if (window.status != Missed)
        return;
    // "Pay {0} pearls for the {1} stamina that you missed?"
    TipPort::ViewAnswer(
        Language::DebugGet(10017, { window.repickSpar, window.actionNum }), [self = Ref<TipBuyActionController>(*this), index] {
            if (self)
                self->Collect(index, "ActionGet.repick");
        });
}

/// Requests the stamina of a period, and shows it as an award.
void TipBuyActionController::Collect(int32_t index, const char* request)
{
    Request(request, { { "id", index } })
        .Locks(cells.at(size_t(index)))
        .Quietly()
        .Send(*this, [award = userAction.at(size_t(index))->award](TipBuyActionController& screen) {
            TipPort::ViewAwardList(award);
            screen.SetGetActionUI();
        });
}

void TipBuyActionController::OnClickBuyAction()
{
    if (!Afford("spar", sparCostGet))
        return;
    if (leastTime < 1)
        // "That's all for today at your VIP level.", "See VIP"
        return TipPort::ViewAnswerGo(Language::DebugGet(10018), Language::DebugGet(9128), [] { MainController::OpenUI("VIP"); });
    const auto bought = [](TipBuyActionController& screen) {
        if (const auto step = AddAction::StepOf(DataPort::user->data->numAddAction))
            TipPort::ViewAwardList(fmt::format("action:{}", step->get));
        screen.UpdateBuyActionUI();
    };
    Request("Main.addAction").Send(*this, bought);
}

void TipBuyActionController::OnClickHelp() { TipPort::ViewExplain(34); } // the explanation of stamina

void TipBuyActionController::OnClickOpenVIPUI()
{
    OnBackKey();
    MainController::OpenUI("VIP");
}
