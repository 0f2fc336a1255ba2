#include "features/activities/screens/markets/snatchpanel.h"

#include "data/activities/planport.h"
#include "data/activities/planrecords.h"
#include "data/activities/planrows.h"
#include "data/base/dataport.h"
#include "data/base/rows.h"
#include "data/base/search.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/afford.h"
#include "data/texts/language.h"
#include "features/activities/model/activitysnatch.h"
#include "features/activities/model/activitysnatchlog.h"
#include "features/activities/model/plansnatch.h"
#include "features/activities/screens/markets/pointshop.h"
#include "game/func.h"
#include "net/request.h"
#include "platform/ui/above.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/cells/commoncell.h"

#include <spdlog/spdlog.h>

DESCRIBE(SnatchPanel, view, txt_top, txt_info, txt_title, txt_today_point, txt_total_point, txt_myPoint, btnAll, btnMy, points, Treasure,
    pointShop, _PointShopController, OnClickLog, OnClickGoToPointShop, OnClickReturn, OnClickQuestion)
DESCRIBE(SnatchCell, cell, txt_title, txt_info, txtVip, slide, btnBuy, OnClickBuy)
DESCRIBE(ActivitySingleSnatchController, snatch)

using M::Language;

static const bool registered
    = HallPanel(ActivityType::OneRMBGet, "ActivityPanelSnatch") && PlanPanel(PlanType::P4_GetPrize, "ActivityPanelSnatch");

// ---- Prizes ----

void SnatchCell::UpdateUI()
{
    const auto thing = New<CommonCellData>(Data()->award);
    cell->Data(thing);
    txt_title->text = thing->name;
    txt_info->text = Language::DebugGet(9046, { Data()->period, values::ToWhole(Data()->Ratio() * 100) }); // "Draw {0} · {1}% of the…"
    slide->value = Data()->Ratio();
    btnBuy->text = std::to_string(Data()->price);
    txtVip->text = Language::DebugGet(16) + std::to_string(Data()->vip); // "VIP "
    txtVip->Shown(Data()->vip > 0);
}

void SnatchCell::OnClickBuy()
{
    if (const auto panel = Above<SnatchPanel>(*this))
        panel->Buy(*Data());
}

// ---- The panel ----

void SnatchPanel::OnCreate()
{
    DataPort::activitySnatch->onValueChanged.Add(*this, &SnatchPanel::ShowGoods);
    DataPort::activitySnatchLog->onValueChanged.Add(*this, &SnatchPanel::ShowLog);
    DataPort::activityYY->planSnatch->onValueChanged.Add(*this, &SnatchPanel::ShowGoods);
    DataPort::activityYY->planSnatchLog->onValueChanged.Add(*this, &SnatchPanel::ShowLog);
    DataPort::user->OnValueChanged.Add(*this, &SnatchPanel::ShowPoints);
    txt_info->text = "";
    txt_today_point->text = Language::DebugGet(16036); // "Loading…"
    OnClickReturn();
}

void SnatchPanel::Open(Snatch snatch)
{
    snatch_ = std::move(snatch);
    points->Shown(snatch_.IsPlan());
    txt_top->Shown(snatch_.IsPlan());
    txt_top->text = snatch_.IsPlan() ? snatch_.Plan()->name : "";
    OnClickLog(/*isMine=*/false);
    Request(snatch_.InitRequest(), snatch_.Parameters()).Quietly().Send(*this, [](SnatchPanel& panel) {
        panel.ShowGoods();
        panel.hasLog_ = true;
        panel.ShowLog();
    });
}

void SnatchPanel::ShowGoods()
{
    view->Rows(snatch_.Goods());
    ShowPoints();
}

void SnatchPanel::ShowLog()
{
    btnAll->Shown(isMyLog_);
    btnMy->Shown(!isMyLog_);
    txt_title->text = Language::DebugGet(isMyLog_ ? 9028 : 9027); // "My shares", "Latest draws"
    const std::string log = snatch_.LogText(isMyLog_);
    txt_info->text = log.empty() && hasLog_ ? Language::DebugGet("activities/nomine", {}) : log;
}

void SnatchPanel::OnClickLog(bool isMine)
{
    isMyLog_ = isMine;
    ShowLog();
}

void SnatchPanel::Buy(const SnatchGoods& goods)
{
    if (DataPort::user->data->vip < goods.vip)
        return TipPort::ViewSys(Language::DebugGet(9047, { goods.vip })); // "This prize needs VIP {0}."
    if (!Afford("spar", goods.price))
        return;
    static int32_t snum = 0, bnum = 0; // numbers of requests and replies since the program started
    spdlog::debug("一元夺宝请求次数{}", ++snum);
    Request(snatch_.BuyRequest(), snatch_.Parameters(goods.id)).Send(*this, [](SnatchPanel& panel, const json::object& reply) {
        spdlog::debug("一元夺宝返回次数----{}", ++bnum);
        if (reply.contains(panel.snatch_.BoughtKey()))
            TipPort::ViewSys(Language::DebugGet(17)); // "Bought."
    });
}

// ---- Points ----

/// Returns a text about the number of shares that gives points next, or that there are no more points to get. `type` is 1 for the shares of
/// today, and 2 for all shares that the player has bought.
std::string SnatchPanel::PointText(int32_t type, int32_t times, int32_t text, int32_t textOver) const
{
    const auto next = First(
        Rows<Base_point_exchange, "id">().All(), [&](const Base_point_exchange& row) { return row.type == type && row.num > times; });
    return next ? Language::DebugGet(text, { times, next->num, next->exchange }) : Language::DebugGet(textOver);
}

/// Shows how many points the player has, and how many more shares bring the next ones.
void SnatchPanel::ShowPoints()
{
    const auto bought = DataPort::activityYY->planSnatch->userSnatch;
    if (!snatch_.IsPlan() || !bought)
        return;
    // "Shares today: {0} of {1}, +{2} points", "Today's points are all yours."
    txt_today_point->text = PointText(1, bought->today_times, 9043, 9042);
    // "Total shares: {0} of {1}, +{2} points", "All these points are yours."
    txt_total_point->text = PointText(2, bought->total_times, 9045, 9044);
    txt_myPoint->text = Language::DebugGet(9029, { Func::NumAddUint(DataPort::user->data->point) }); // "My points: {0}"
}

/// Shows the point shop in place of the raffle.
void SnatchPanel::OnClickGoToPointShop()
{
    if (!guard_.Takes())
        return;
    Treasure->Shown(false);
    pointShop->Shown(true);
    _PointShopController->newOnBeforeShow();
}

/// Shows the raffle in place of the point shop.
void SnatchPanel::OnClickReturn()
{
    pointShop->Shown(false);
    Treasure->Shown(true);
    ShowPoints();
}

void SnatchPanel::OnClickQuestion() { TipPort::ViewExplain(12); }

// ---- The screen ----

void ActivitySingleSnatchController::UpdateUI() { snatch->OpenPlan(Data()); }
