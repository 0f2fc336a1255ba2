#include "features/activities/screens/markets/pointshop.h"

#include "data/activities/planrows.h"
#include "data/activities/port.h"
#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/rows.h"
#include "data/shop/tipbuyvo.h"
#include "data/texts/language.h"
#include "data/things/getwayport.h"
#include "features/activities/model/activitytypes.h"
#include "game/singleton.h"
#include "net/request.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/shopcell.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(PointShopController, isEmbedded, list, txt_point, btn_point, btnBuy, OnClickSelectItem, OnClickPointShopCell, OnClickGoToSnatch)
DESCRIBE(PointShopPage, shop)

using M::Language;

namespace {

/// Returns what is sold as an entry of an award text. In the table the count may be missing, which means one.
std::string AwardOf(const Base_point_shop& goods) { return goods.award.find(':') != std::string::npos ? goods.award : goods.award + ":1"; }

}

void PointShopController::OnCreate() { DataPort::user->OnValueChanged.Add(*this, &PointShopController::SetPointText); }

void PointShopController::newOnBeforeShow()
{
    goods_ = DataPort::getWay->GetPointShopShow();
    VoSelect_ = nullptr;
    btn_point->Shown(!isEmbedded);
    ShowGoods();
    list->BeginAt(0);
    SetPointText();
}

void PointShopController::ShowGoods()
{
    std::vector<Ptr<ShopCellContent>> cells;
    for (const auto& goods : goods_) {
        const auto thing = New<CommonCellData>(AwardOf(*goods));
        thing->hideNum = thing->num < 2;
        const auto cell = New<ShopCellContent>();
        cell->thing = thing;
        cell->currency = "point";
        cell->price = goods->price;
        cell->tag = goods->hot == 1 ? Language::DebugGet("shop/hot") : "";
        cell->isChosen = goods == VoSelect_;
        cells.push_back(cell);
    }
    list->Rows(cells);
    btnBuy->grey = !VoSelect_;
}

/// Shows how many points the player has, such as "Points: 120".
void PointShopController::SetPointText() { txt_point->text = Language::DebugGet(9050) + std::to_string(DataPort::user->data->point); }

void PointShopController::OnClickSelectItem(int32_t index)
{
    VoSelect_ = goods_.at(size_t(index));
    ShowGoods();
}

/// Opens the purchase window for the chosen item.
void PointShopController::OnClickPointShopCell()
{
    if (!VoSelect_)
        return TipPort::ViewSys(Language::DebugGet(9049)); // "Choose something first."
    const auto thing = New<CommonCellData>(AwardOf(*VoSelect_));
    const auto offer = New<TipBuyVo>();
    offer->baseId = VoSelect_->id;
    offer->moneyType = "point";
    offer->price = float(VoSelect_->price);
    offer->originData = thing;
    offer->name = thing->name;
    offer->info = thing->info;
    offer->onSuccess = [self = Ref<PointShopController>(*this)] {
        if (self)
            self->SetPointText();
    };
    TipPort::ViewBuy(offer);
}

/// Requests the running plans, to find out whether the raffle is open.
void PointShopController::OnClickGoToSnatch()
{
    if (guard_.Takes())
        Request("Plan.getData").Send(*this, &PointShopController::GoToSnatch);
}

/// Opens the raffle, in which players get points, if the reply says that it is on.
void PointShopController::GoToSnatch(const json::object& reply)
{
    if (const json::value* plans = reply.if_contains("list"))
        DataPort::activity->LoadBasePlan(*plans);
    const int32_t now = Singleton::Instance()->curServerTime();
    const bool isRunning = AnyOf(DataPort::activity->listPlan,
        [now](const Base_plan& plan) { return values::ParseInt(plan.time_s) <= now && plan.type == int32_t(PlanType::P4_GetPrize); });
    if (!isRunning)
        return TipPort::ViewSys(Language::DebugGet(9023)); // "This event isn't on right now."
    MainController::OpenUI("ActivityYY", { .data = "snatch" });
}

void PointShopPage::OnBeforeShow() { shop->newOnBeforeShow(); }
