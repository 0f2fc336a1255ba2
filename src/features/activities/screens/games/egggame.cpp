#include "features/activities/screens/games/egggame.h"

#include "assets/packs/assetbundletrack.h"
#include "data/activities/egggame.h"
#include "data/activities/eggport.h"
#include "data/activities/planport.h"
#include "data/activities/planrecords.h"
#include "data/activities/planrows.h"
#include "data/base/dbhandle.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/texts/language.h"
#include "data/things/commoncelldata.h"
#include "features/activities/model/eggbreak.h"
#include "features/activities/screens/games/eggcell.h"
#include "features/activities/screens/panels.h"
#include "game/func.h"
#include "game/singleton.h"
#include "game/uiviewname.h"
#include "net/request.h"
#include "platform/values/convert.h"
#include "platform/values/numbers.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/main/maintopbtn.h"
#include "ui/framework/views/whenclosed.h"

#include <fmt/format.h>

DESCRIBE(EggGameQuestion, container)
DESCRIBE(EggGameController, txt_leastTime, txt_RefreshTime, txt_foot, img_foot, eggs, listCells, question, red, objGobj, btnExchange,
    refreshTime, OnClickExChange, OnClickOpenQuesition, OnClickCloseQuestion, OnClickClose)

using M::Language;

static bool OpenEggs(const PlanCall& call)
{
    return MainController::Reopen(
        UIViewName::ACTIVITYYY_EGG_GAME, { .parent = call.parent, .data = New<EggGameVo>(call.onClosed, call.plan) });
}
static const bool registered = PlanView(PlanType::P12_Egg, { .view = UIViewName::ACTIVITYYY_EGG_GAME, .isInside = true, .open = OpenEggs });

namespace {

/// The types of rows in the game's table. Rates are for collected items, which can be sold for gold or pearls.
enum RowType : int32_t { Egg, Exchange, FirstRate, SecondRate };

/// Returns the collected items that the exchange needs, which the screen shows with their numbers.
std::vector<Ptr<Base_plan_egg_item>> Counted() { return DBH().SelectDB<Base_plan_egg_item>("base_plan_egg_item", "type==1", "id"); }

}

void EggGameQuestion::SetData(const std::vector<Ptr<Base_plan_egg>>& rates)
{
    std::vector<Ptr<EggGameExchangeVo>> rows;
    for (const auto& rate : rates)
        rows.push_back(New<EggGameExchangeVo>(rate->cost1, rate->award1));
    container->Rows(rows);
}

// ---- The screen ----

void EggGameController::OnCreate()
{
    UIViewController::OnCreate();
    txt_leastTime->text = txt_RefreshTime->text = "";
    objGobj->Shown(false);
    question->Shown(false);
    for (const auto& egg : eggs)
        egg->OnClickBtn = [self = Ref<EggGameController>(*this)](const Ptr<EggGameCellVo>& vo) {
            if (self)
                self->OnClickBtnEgg(vo);
        };
}

void EggGameController::UpdateUI()
{
    isActivityYYEnd = false;
    Request("Plan.eggInit", { { "pid", data->planData->id } }).Send(*this, &EggGameController::InitData);
}

/// Shows the eggs and the collected items that the server has sent.
void EggGameController::InitData()
{
    const auto& rows = DataPort::activityYY->gameEgg->GetGameData(data->planData->id)->listBaseData;
    SetEggData(rows);
    SetCatNum(rows);
    nextRefresh_ = Singleton::Instance()->curServerTime() + 8; // seconds before the eggs may be requested again
    CancelLater("refreshTime");
    Repeat(1, 1, "refreshTime");
    refreshTime();
    objGobj->Shown(true);
}

/// Shows the eggs, those with the lowest quality first.
void EggGameController::SetEggData(const std::vector<Ptr<Base_plan_egg>>& rows)
{
    std::vector<Ptr<Base_plan_egg>> list;
    std::ranges::copy_if(rows, std::back_inserter(list), [](const auto& row) { return row->type == Egg; });
    std::ranges::stable_sort(list, {}, [](const auto& row) { return row->quality; });
    for (size_t i = 0; i < std::min(eggs.size(), list.size()); ++i)
        eggs[i]->Data(New<EggGameCellVo>(list[i], data->planData->id));
}

/// Shows how many of the needed items the player has, and whether they suffice for the exchange.
void EggGameController::SetCatNum(const std::vector<Ptr<Base_plan_egg>>& rows)
{
    const auto found = std::ranges::find_if(rows, [](const auto& row) { return row->type == Exchange; });
    exchangeBase = found == rows.end() ? nullptr : *found;
    isExchangeEnough = bool(exchangeBase);
    listCells->setData(exchangeBase ? exchangeBase->award1 : "");
    const auto counted = Counted();
    for (size_t i = 0; i < txt_foot.size(); ++i) {
        const bool isThere = exchangeBase && i < counted.size();
        txt_foot[i]->Shown(isThere);
        img_foot.at(i)->Shown(isThere);
        if (!isThere)
            continue;
        const auto record = DataPort::activityYY->gameEgg->GetUserEggItem(data->planData->id, counted[i]->id);
        const int32_t owned = record ? record->num : 0, need = EggItemNeed(exchangeBase->cost1, counted[i]->id);
        txt_foot[i]->text = fmt::format("{}/{}", owned, need);
        isExchangeEnough = isExchangeEnough && owned >= need;
        const CommonCellData item { Any(counted[i]) };
        AssetBundleTrack::GetSetImageSprite(img_foot[i], item.urlPicBundle, item.urlPic);
    }
    red->Shown(isExchangeEnough);
    btnExchange->grey = !isExchangeEnough;
}

/// Updates both countdowns each second. When free tries are due, requests the eggs again.
void EggGameController::refreshTime()
{
    if (isActivityYYEnd)
        return;
    const int32_t now = Singleton::Instance()->curServerTime(), left = values::ParseInt(data->planData->time_e) - now;
    isActivityYYEnd = left < 0;
    txt_leastTime->text = Language::DebugGet(9076, { Func::dateFormat("d h:m:s", std::max(left, 0)) }); // "Ends in {0}"
    if (isActivityYYEnd)
        return;
    const int32_t untilNext = DataPort::activityYY->gameEgg->refreshTime - now;
    txt_RefreshTime->text = Language::DebugGet(9077, { Func::dateFormat("d h:m:s", std::max(untilNext, 0)) }); // "More free eggs in {0}"
    if (untilNext < 1 && now >= nextRefresh_)
        CallRefresh(now);
}

/// Requests the eggs again, without a loading curtain.
void EggGameController::CallRefresh(int32_t now)
{
    nextRefresh_ = now + 8; // seconds before the eggs may be requested again
    Request("Plan.eggInit", { { "pid", data->planData->id } }).Quietly().Send(*this, &EggGameController::InitData);
}

/// Returns whether the event is over, and tells the player if it is.
bool EggGameController::IsEnded() const
{
    if (isActivityYYEnd)
        TipPort::ViewSys(Language::DebugGet(9069)); // "This event has ended."
    return isActivityYYEnd;
}

// ---- Breaking eggs ----

/// Asks the server to break an egg. The request doesn't say how the player pays: the server chooses the free break, items or pearls.
void EggGameController::OnClickBtnEgg(const Ptr<EggGameCellVo>& vo)
{
    if (IsEnded())
        return;
    const auto user = DataPort::activityYY->gameEgg->GetUserData(vo->pid);
    const EggBreak now(*vo->baseData, user.get(), Singleton::Instance()->curServerTime());
    if (!now.isKnown)
        return;
    if (!now.isOpen && DataPort::user->GetUser()->spar < now.price)
        return OpenTipGetSpar();
    CallAPI(vo->baseData->id, vo->baseData->pid);
}

/// Asks the server to break an egg, or to make the exchange, which is a row of the same table.
void EggGameController::CallAPI(int32_t id, int32_t pid)
{
    Request("Plan.breakEgg", { { "id", id }, { "pid", pid } })
        .Finishes()
        .Send(*this, [id](EggGameController& screen, const json::object& reply) { screen.OnClickBreakEgg(reply, id); });
}

/// Plays the animation of the egg, then shows the prizes.
void EggGameController::OnClickBreakEgg(const json::object& reply, int32_t id)
{
    const json::value* awards = reply.if_contains("show_awards"); // what to show, if it differs from what was given ("addWards")
    if (!awards)
        awards = reply.if_contains("addWards");
    const auto tell = [text = awards ? values::TextForm(*awards) : ""] {
        if (!text.empty())
            TipPort::ViewAwardList(text);
    };
    PlansChanged();
    if (!object || !object->ActiveInScene()) // the player has left the screen before the reply came
        return tell();
    const auto egg = std::ranges::find_if(eggs, [id](const auto& each) { return each->Data() && each->Data()->baseData->id == id; });
    if (egg == eggs.end()) {
        InitData();
        return tell();
    }
    (*egg)->Break();
    TipPort::ViewBlock(*this);
    const Ref<EggGameController> self(*this);
    // The screen waits until the egg has broken.
    world.tweens.Value(*this, 0, 1, EggGameCell::BreakSeconds, [](float) {}).Then(*this, [self, tell] {
        TipPort::ViewUnblock(self);
        self->InitData();
        tell();
    });
}

/// Tells the player that there are too few pearls, and offers to get more.
void EggGameController::OpenTipGetSpar()
{
    // "You don't have enough pearls. Get more?", "Get more"
    TipPort::ViewAnswerGo(Language::DebugGet(8), Language::DebugGet(4), [self = Ref<EggGameController>(*this)] {
        if (!MainController::OpenUI("VIP"))
            return;
        WhenClosed("VIP", [self] {
            if (self)
                self->InitData();
        });
    });
}

void EggGameController::OnClickExChange()
{
    if (IsEnded() || !exchangeBase)
        return;
    if (!isExchangeEnough)
        return TipPort::ViewDialog(Language::DebugGet(9078)); // "You don't have enough shells yet."
    CallAPI(exchangeBase->id, exchangeBase->pid);
}

// ---- Other buttons ----

/// Opens the panel that lists for how much gold or pearls the collected items can be sold.
void EggGameController::OnClickOpenQuesition()
{
    std::vector<Ptr<Base_plan_egg>> rates;
    for (const auto& row : DataPort::activityYY->gameEgg->GetGameData(data->planData->id)->listBaseData)
        if (row->type == FirstRate || row->type == SecondRate)
            rates.push_back(row);
    std::ranges::stable_sort(rates, {}, [](const auto& row) { return row->id; });
    question->Shown(true);
    question->SetData(rates);
}

/// The back key closes the panel with the exchange rates if it is open, otherwise the screen of the running plans, which contains this one.
void EggGameController::OnBackKey()
{
    if (question->Shown())
        return OnClickCloseQuestion();
    if (const auto bar = MainTopBtn::instance())
        bar->OnClickBack();
}

/// Called when the player closes the screen. When another plan is chosen, the screen is closed without this callback.
void EggGameController::OnClickClose()
{
    MainController::CloseUI(UIViewName::ACTIVITYYY_EGG_GAME);
    if (data && data->callBack)
        std::exchange(data->callBack, {})();
}
