#include "features/activities/screens/markets/eventshoppanel.h"

#include "data/activities/port.h"
#include "data/activities/rows.h"
#include "data/base/dataport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/afford.h"
#include "data/texts/language.h"
#include "game/func.h"
#include "game/singleton.h"
#include "net/request.h"
#include "platform/ui/above.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/cellitemlist.h"

#include <fmt/format.h>

DESCRIBE(EventShopPanel, view, txt_refreshTime, txt_endTime)
DESCRIBE(EventShopCell, txt_title, txt_old, txt_new, txt_slide, txtSale, viewAward, btnEnter, OnClickBuy)

using M::Language;

static const bool registered
    = HallPanel(ActivityType::BuyTimer, "ActivityPanelShop") && PlanPanel(PlanType::P5_LimitShop, "ActivityPanelShop");

// ---- Goods ----

void EventShopCell::UpdateUI()
{
    const EventGoods& goods = *Data();
    txt_title->text = goods.content + (goods.vip >= 1 ? fmt::format(" ({}{})", Language::DebugGet(16), goods.vip) : ""); // "VIP "
    viewAward->setData(goods.awards);
    txt_old->text = Language::DebugGet(88) + std::to_string(goods.originalPrice); // "Was "
    txt_new->text = Language::DebugGet(18) + Func::MoneyItemToIcon(fmt::format("spar:{}", goods.curPrice), 30, " "); // "Now "
    txtSale->text = Func::Discount(goods.Discount());
    txtSale->Shown(goods.curPrice < goods.originalPrice);
    // "In stock: ", "Left for you: "
    txt_slide->text = fmt::format("{}{}/{}", Language::DebugGet(goods.IsForEverybody() ? 9058 : 9059), goods.max - goods.bought, goods.max);
    const bool isThere = goods.bought < goods.max;
    btnEnter->grey = !isThere;
    btnEnter->touch = isThere ? Touchable::On : Touchable::Off;
}

void EventShopCell::OnClickBuy()
{
    if (const auto panel = Above<EventShopPanel>(*this))
        panel->OnClickBtn(Data());
}

// ---- The shop ----

void EventShopPanel::OnCreate()
{
    DataPort::activity->onValueChanged.Add(*this, &EventShopPanel::ShowGoods);
    txt_refreshTime->text = "";
    txt_endTime->text = "";
}

void EventShopPanel::OpenActivity(ActivityType type)
{
    if (const auto activity = DataPort::activity->baseActivList.Find(int32_t(type)))
        return Open(EventShop(activity));
    TipPort::ViewSys(Language::DebugGet(9019)); // "This activity isn't on right now."
    object->Destroy();
}

void EventShopPanel::Open(EventShop shop)
{
    shop_ = std::move(shop);
    isOpen_ = true;
    timeCur_ = 0;
    delivery_ = shop_.Delivery();
    AskFor(Goods::Current);
}

/// Requests the goods. Goods::New tells the server that the time of the current ones is over.
void EventShopPanel::AskFor(Goods which)
{
    json::object parameters = shop_.Parameters();
    parameters["isReset"] = which == Goods::New;
    Request(shop_.GoodsRequest(), std::move(parameters)).Send(*this, &EventShopPanel::ShowGoods);
}

void EventShopPanel::ShowGoods()
{
    if (isOpen_)
        view->Rows(shop_.Goods());
}

/// Updates the countdowns once a second. When the goods have been renewed, requests the new ones.
void EventShopPanel::OnFrame()
{
    const int32_t now = Singleton::Instance()->curServerTime();
    if (!isOpen_ || std::exchange(timeCur_, now) == now)
        return;
    ShowTimes(shop_.UntilRefresh());
    const int32_t delivery = shop_.Delivery();
    const bool hasNew = shop_.TimeLeft() >= 1 && std::exchange(delivery_, delivery) != delivery;
    if (std::exchange(hasNew_, hasNew))
        AskFor(Goods::New); // one second after the end, since the server's clock may be a moment behind
}

/// Shows the time until the end of the sale, and until new goods arrive in `refresh` seconds.
void EventShopPanel::ShowTimes(int32_t refresh)
{
    constexpr int32_t hour = 3600;
    const int32_t left = shop_.TimeLeft();
    if (left < 1) {
        txt_refreshTime->text = Language::DebugGet(9054, { "-" }); // "New goods in {0}"
        txt_endTime->text = Language::DebugGet(9055); // "The sale is over."
        return;
    }
    // "Ends in {0}"
    txt_endTime->text = Language::DebugGet(shop_.IsPlan() ? 9053 : 9026, { Func::dateFormat(left > hour ? "d h:m:s" : "h:m:s", left) });
    txt_refreshTime->text = refresh > 0 ? Language::DebugGet(9054, { Func::dateFormat("h:m:s", refresh) }) : ""; // "New goods in {0}"
}

void EventShopPanel::OnClickBtn(const Ptr<EventGoods>& goods)
{
    if (shop_.TimeLeft() < 1)
        return TipPort::ViewSys(Language::DebugGet(9056)); // "The sale is over."
    if (DataPort::user->data->vip < goods->vip)
        return TipPort::ViewSys(Language::DebugGet(9057)); // "Your VIP level is too low for this."
    if (!Afford("spar", goods->curPrice))
        return;
    json::object parameters = shop_.Parameters();
    parameters["aid"] = goods->id;
    Request(shop_.BuyRequest(), std::move(parameters)).Send(*this, [goods](EventShopPanel& panel, const json::object& reply) {
        panel.OnBought(goods, reply);
    });
}

void EventShopPanel::OnBought(const Ptr<EventGoods>& goods, const json::object& reply)
{
    if (!reply.contains("user_activity_shop")) // the reply lacks the player's changed record
        shop_.Count(*goods);
    TipPort::ShowAwards(reply);
    ShowGoods();
}
