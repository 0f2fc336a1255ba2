#include "features/activities/screens/games/exchangeactivity.h"

#include "data/activities/planport.h"
#include "data/activities/planrecords.h"
#include "data/activities/planrows.h"
#include "data/activities/rows.h"
#include "data/gems-items/port.h"
#include "data/texts/language.h"
#include "features/activities/model/exchangeactivity.h"
#include "features/activities/model/exchangedata.h"
#include "game/func.h"
#include "game/singleton.h"
#include "net/playernews.h"
#include "net/request.h"
#include "platform/ui/above.h"
#include "platform/ui/templates.h"
#include "platform/values/lists.h"
#include "platform/values/numbers.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/widgets/countdown.h"
#include "ui/framework/cells/commoncell.h"

#include <fmt/format.h>

DESCRIBE(ExchangeActivityPieceCell, trans_cell, txt_num, txt_oper)
DESCRIBE(ExchangeActivityCell, obj_select, txt_least, trans_cells, btnExchange, OnClickSelectCell, OnClickExchange)
DESCRIBE(ExchangeActivityController, img_bg, timer, txt_leastTime, txt_info, tableView, OnEnd)

using M::Language;

static const bool registered = PlanPanel(PlanType::P27_ExchangeActivity, "ExchangeActivity");

namespace {

Port_ExchangeActivity& Offers() { return *DataPort::activityYY->exchangeActivity; }

/// Returns the text for a price: the name and amount of money, or "owned/needed" for items.
std::string CountText(const std::string& cost)
{
    const std::string key(values::EntryOfAll(cost, 0, ':'));
    if (key.find('_') == key.npos && ItemPort::getCoinByID(key) != -1) {
        const CommonCellData money(cost);
        return fmt::format("{}*{}", money.name, Func::Obj2StringNumber(money.num));
    }
    const std::string need(values::EntryOfAll(cost, 1, ':'));
    return fmt::format("{}/{}", Func::Obj2StringNumber(DataPort::item->GetUserHasNum(cost)), Func::Obj2StringNumber(need));
}

}

void ExchangeActivityPieceCell::UpdateUI()
{
    txt_num->Shown(data->isShowNum);
    txt_num->text = data->num;
    txt_oper->Shown(data->isShowOper);
    txt_oper->text = data->oper;
    const auto content = New<CommonCellData>(data->award);
    content->hideNum = !data->isShowCellNum;
    trans_cell->Data(content);
}

// ---- An offer ----

void ExchangeActivityCell::UpdateUI()
{
    const auto entry = Offers().GetUserPlanExchangeData(data->pid, data->index);
    obj_select->Shown(!entry || entry->status == 1); // offers are marked until the player changes it
    txt_least->Shown(data->times != -1); // -1: without a limit
    const int32_t left = data->times - (entry ? entry->num : 0);
    // "Left: {0}"
    txt_least->text = Language::DebugGet(9094, { fmt::format("{}/{}", Func::Obj2StringNumber(left), Func::Obj2StringNumber(data->times)) });
    btnExchange->grey = !Offers().IsMatEnough(*data) || !Offers().IsCanExchange(*data);
    ShowPieces();
}

/// Shows the exchange as a sum: all costs joined by "+", then "=" and the prize.
void ExchangeActivityCell::ShowPieces()
{
    std::vector<Ptr<ExchangeActivityPieceCellVo>> pieces;
    const std::vector<std::string> costs = values::Split(data->left);
    for (const std::string& cost : costs) // with the number below the item, and an operator behind it
        pieces.push_back(New<ExchangeActivityPieceCellVo>(
            /*isShowNum=*/true, CountText(cost), /*isShowOper=*/true, pieces.size() + 1 < costs.size() ? "+" : "=", cost));
    // the prize, whose cell shows the number itself
    pieces.push_back(
        New<ExchangeActivityPieceCellVo>(/*isShowNum=*/false, "", /*isShowOper=*/false, "", data->right, /*isShowCellNum=*/true));
    for (size_t i = 0; i < std::max(pieces.size(), listCells.size()); ++i) {
        if (i == listCells.size())
            listCells.push_back(templates.Make<ExchangeActivityPieceCell>("ExchangeActivityPieceCell", *trans_cells));
        listCells[i]->Shown(i < pieces.size());
        if (i < pieces.size())
            listCells[i]->Data(pieces[i]);
    }
}

void ExchangeActivityCell::OnClickSelectCell()
{
    if (const auto panel = Above<ExchangeActivityController>(*this))
        panel->OnClickSelectCell(data);
}

void ExchangeActivityCell::OnClickExchange()
{
    if (const auto panel = Above<ExchangeActivityController>(*this))
        panel->OnClickExchange(data);
}

// ---- The panel ----

/// Opens the panel for a plan, unless it has ended.
void ExchangeActivityController::SetData(const Ptr<Base_plan>& plan)
{
    img_bg->Shown(false);
    txt_leastTime->text = txt_info->text = "";
    if (values::ParseInt(plan->time_e) < Singleton::Instance()->curServerTime())
        return TipPort::ViewSys(Language::DebugGet(9069)); // "This event has ended."
    bp = plan;
    Offers().LoadBaseData(bp);
    CallForData();
}

/// The offers are redrawn whenever the player's records change, because the needed items may come from anywhere in the game.
void ExchangeActivityController::OnCreate() { world.Get<PlayerNews>().changed.Add(*this, &ExchangeActivityController::ShowOffers); }

void ExchangeActivityController::ShowOffers()
{
    if (bp)
        tableView->Rows(Offers().GetListBaseExchangeData(bp->id));
}

void ExchangeActivityController::CallForData()
{
    Request("PlanExchange.open", { { "pid", bp->id } }).Send(*this, [](ExchangeActivityController& panel) {
        panel.DataCallBack();
        PlansChanged();
    });
}

/// Shows the offers when they have been received.
void ExchangeActivityController::DataCallBack()
{
    const auto offers = Offers().GetExchangeActivitData(bp->id);
    const int32_t end = values::ParseInt(bp->time_e);
    if (!isEnded_ && Singleton::Instance()->curServerTime() < end) {
        timer->pattern = Language::DebugGet(9068); // "Time left: {0}"
        timer->Until(end);
    } else if (!isEnded_) {
        OnEnd();
    }
    img_bg->src = "icon/exchangeactivity/" + offers->loadPic;
    img_bg->Shown(!offers->loadPic.empty());
    txt_info->text = offers->info;
    ShowOffers();
}

/// Called when the time is over: requests the data a last time and shows that the plan has ended.
void ExchangeActivityController::OnEnd()
{
    if (!std::exchange(isEnded_, true))
        CallForData();
    timer->Stop();
    txt_leastTime->text = Language::DebugGet(9069); // "This event has ended."
}

void ExchangeActivityController::OnClickSelectCell(const Ptr<Base_ExchangeActivity>& offer)
{
    const std::string marks = Offers().SetRedStatus(offer->pid, offer->index);
    Request("PlanExchange.setStatus", { { "status", marks }, { "pid", offer->pid } }).Send(*this, [](ExchangeActivityController& panel) {
        panel.DataCallBack();
        PlansChanged();
    });
}

void ExchangeActivityController::OnClickExchange(const Ptr<Base_ExchangeActivity>& offer)
{
    constexpr int32_t noMaterials = 348, noneLeft = 392; // "Not enough materials.", "You have reached the limit for this exchange."
    if (!DataPort::item->GetUserIsHasNum(offer->left, /*isTip=*/false))
        return TipPort::ViewSys(Language::DebugGet(noMaterials));
    if (!Offers().IsCanExchange(*offer))
        return TipPort::ViewSys(Language::DebugGet(noneLeft));
    Request("PlanExchange.getAward", { { "index", offer->index }, { "pid", offer->pid } })
        .Finishes()
        .Send(*this, [](ExchangeActivityController& panel, const json::object& reply) {
            TipPort::ShowAwards(reply);
            if (panel.object)
                panel.DataCallBack();
            PlansChanged();
        });
}
