#include "features/shop/screens/purchases/limitgift.h"

#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/gems-items/port.h"
#include "data/shop/limitgiftport.h"
#include "data/shop/records.h"
#include "data/texts/language.h"
#include "features/shop/screens/recharge/purchase.h"
#include "game/func.h"
#include "game/singleton.h"
#include "net/request.h"
#include "platform/values/convert.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "sdk/vessikarsdk.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/common/widgets/countdown.h"
#include "ui/framework/main/maincontroller.h"

#include <fmt/format.h>

DESCRIBE(LimitGiftBtnCell, txt_name)
DESCRIBE(LimitGiftPanelController, OnClickCharge, OnTimeEnd, img_log, txt_name, txt_spar, txt_orgPrice, txt_cout, txt_time, shadow, outline,
    timeShadow, timer, trans_awards, btnBuy, OnClickBuy, OnOver)
DESCRIBE(LimitGiftController, tab, panel_limitGift, cont, OnClickChangePage, OnClickPanelCharge, OnActTimeEnd)

using M::Language;

namespace {

constexpr std::array<const char*, 3> pictures { "func/gift", "func/star", "shop/captainchest" };

/// The colours of a pack's texts: name, shadow of the name, outline of the name, time, and shadow of the time.
struct Style {
    const char *titleColor, *titleSColor, *titleOColor, *timeColor, *timeSColor;
};
/// The usual colours for each picture. The server can send others.
constexpr std::array<Style, 3> styles { Style { "F9E801FF", "0B144E7F", "184687FF", "0A008AD2", "000E417F" },
    Style { "F9E801FF", "0B144E7F", "451887FF", "66008AD2", "8801697F" },
    Style { "F9E801FF", "4E230B7F", "7D2C00FF", "8A3600D2", "411F007F" } };
/// The colours for whatever is missing in a style that the server sends.
constexpr Style builtIn { "FFFFFFFF", "00000080", "FF0000FF", "FFFFFFFF", "00000080" };

/// Returns the number of a gift's picture, or 0 if the server sends something else.
size_t PictureOf(const User_charge_gift& gift) { return size_t(std::max(0, values::FindNumber<int32_t>(gift.pic).value_or(0))); }

bool HasEnd(const User_charge_gift& gift)
{
    constexpr int32_t never = 9'999'999; // the server sends this for packs without an end
    return gift.timeEnd > 0 && gift.timeEnd != never;
}

/// Returns whether a gift pack is paid with real money. Others are paid with currencies or items of the game.
bool IsForMoney(const User_charge_gift& gift) { return gift.payType == 0; }

}

void LimitGiftBtnCell::Show(const Any& given)
{
    txt_name->text = given.Record<User_charge_gift>()->title;
    frame = isChosen ? "cardon" : "card";
}

// ---- A gift pack ----

void LimitGiftPanelController::SetData(const Ptr<User_charge_gift>& gift)
{
    const size_t picture = PictureOf(*gift);
    img_log->src = pictures[picture < pictures.size() ? picture : 0];
    txt_name->text = gift->name;
    SetTextFormat(gift);
    UpdateUICost(*gift);
    trans_awards->setData(gift->awards);
    timeShadow->Shown(HasEnd(*gift));
    timer->pattern = Language::DebugGet(12013, { "{0}" }); // "Time left: {0}"
    if (HasEnd(*gift))
        timer->Until(gift->timeEnd);
    else
        timer->Stop();
}

/// Shows the price. Only packs that cost real money can have additional pearls and a former price.
void LimitGiftPanelController::UpdateUICost(const User_charge_gift& gift)
{
    const bool isForMoney = IsForMoney(gift);
    txt_spar->Shown(isForMoney && gift.spar > 0);
    txt_orgPrice->Shown(isForMoney && gift.priceOrg > 0);
    txt_cout->Shown(isForMoney && gift.priceOrg > 0);
    if (!isForMoney) {
        btnBuy->text = Func::MoneyItemToIcon(gift.cost, 40, " ");
        return;
    }
    txt_spar->text = Language::DebugGet(9139, { Func::MoneyItemToIcon(fmt::format("spar:{}", gift.spar), 25, " ") }); // "With {0}"
    txt_orgPrice->text = Language::DebugGet(9140, { gift.symbol + values::Shown(gift.priceOrg) }); // "Was {0}"
    if (gift.priceOrg > 0)
        txt_cout->text = Func::Discount(values::Fixed(gift.GetCout() * 10, 1), 9141);
    btnBuy->text = gift.symbol + values::Shown(gift.price);
}

/// Sets the colours of the texts. If the server sends a style, the usual colours aren't used at all.
void LimitGiftPanelController::SetTextFormat(const Ptr<User_charge_gift>& gift)
{
    const json::value& property = gift->GiftProperty();
    const json::value* sent = property.is_object() ? property.as_object().if_contains("txtStyle") : nullptr;
    const json::object* own = sent ? sent->if_object() : nullptr;
    const Style& style = own ? builtIn : styles[std::min(PictureOf(*gift), styles.size() - 1)];
    const auto color
        = [&](std::string_view key, const char* usual) { return Func::Obj2Color(own ? values::TextIn(*own, key, usual) : usual); };
    txt_name->color = color("titleColor", style.titleColor).Write();
    shadow->color = color("titleSColor", style.titleSColor).Write();
    shadow->text = gift->name;
    for (const auto& side : outline) {
        side->color = color("titleOColor", style.titleOColor).Write();
        side->text = gift->name;
    }
    txt_time->tint = color("timeColor", style.timeColor); // colours the background, as dark text would be unreadable
    timeShadow->tint = color("timeSColor", style.timeSColor);
}

// ---- The screen ----

void LimitGiftController::OnCreate()
{
    UIViewController::OnCreate();
    cont->Shown(false);
    DataPort::limitGift->OnValueChanged.Add(*this, &LimitGiftController::UpdateUICallBack);
}

void LimitGiftController::OnAfterShow()
{
    Request("RechargeGift.GetData").Send(*this, [](LimitGiftController& screen) {
        screen.isLoaded_ = true;
        screen.UpdateUICallBack();
    });
}

/// Shows the gift packs, or closes the screen if the server has none.
void LimitGiftController::UpdateUICallBack()
{
    const auto& gifts = DataPort::limitGift->GetListUserChargetGift();
    if (gifts.empty()) {
        if (std::exchange(isLoaded_, false))
            OnBackKey();
        return;
    }
    ucg = First(gifts, [this](const User_charge_gift& gift) { return gift.ggid == curGid; });
    if (!ucg) {
        ucg = gifts[0];
        guard_.Reset();
        if (cont->Shown())
            guard_.Takes(); // ignores presses for a moment, because the player may have meant the pack that was shown before
    }
    curGid = ucg->ggid;
    cont->Shown(true);
    tab->Rows(gifts);
    tab->Chosen(int32_t(std::ranges::find(gifts, ucg) - gifts.begin()));
    panel_limitGift->SetData(ucg);
}

void LimitGiftController::OnClickChangePage(int32_t index)
{
    curGid = DataPort::limitGift->GetListUserChargetGift().at(size_t(index))->ggid;
    UpdateUICallBack();
}

/// Requests the packs once when a pack has ended. If the server still sends that pack, LimitGiftReNew repeats the request.
void LimitGiftController::OnActTimeEnd()
{
    if (std::exchange(endedGid_, curGid) != curGid)
        Request("RechargeGift.GetData").Quietly().Send(*this);
}

/// Buys the gift pack. If it costs money, the platform's SDK charges it; without an SDK, the game server handles the order.
void LimitGiftController::OnClickPanelCharge()
{
    if (!guard_.Takes())
        return;
    const json::object pack { { "type", ucg->type }, { "gid", ucg->gid } };
    if (!IsForMoney(*ucg)) {
        if (DataPort::item->GetUserIsHasNum(ucg->cost, /*isTip=*/true))
            Request("RechargeGift.BuyGift", pack).Send(*this, &LimitGiftController::OnBought);
        return;
    }
    const Ref<LimitGiftController> self(*this);
    VessikarSDK::pay(
        { .fpid = ucg->fpid,
            .price = values::Shown(ucg->price),
            .productInfo = ucg->title,
            .productName = ucg->name,
            .property = ucg->property,
            .typePayment = ucg->type,
            .gid = ucg->gid },
        [self](bool isPaid, const std::string&) {
            if (isPaid)
                recharge::CollectOwed([self](const json::object& reply) {
                    if (self && reply.contains("giftBuySuccess") && values::ParsedInt(reply.at("giftBuySuccess")) == 1)
                        self->OnBought(reply);
                });
        },
        [self, pack](bool isPaid, int32_t) { // called if there is no SDK
            if (isPaid || !self)
                return;
            Request("RechargeGift.TestBuy", pack).Finishes().Send(*self, [](LimitGiftController& screen, const json::object& reply) {
                if (reply.contains("giftBuySuccess") && values::ParsedInt(reply.at("giftBuySuccess")) == 1)
                    screen.OnBought(reply);
            });
        });
}

void LimitGiftController::OnBought(const json::object& reply)
{
    if (const json::value* awards = reply.if_contains("awardsRGift"))
        MainController::Reopen("TipAwardNew", { .data = values::TextForm(*awards) });
    if (object) // the screen may have been closed before the reply
        UpdateUICallBack();
}

// ---- New packs ----

/// Requests new packs when one has ended, even if another screen is open.
class LimitGiftReNew : public Component {
public:
    static void AddCompAction()
    {
        if (!Singleton::Instance()->object->Find<LimitGiftReNew>())
            Singleton::Instance()->object->Add<LimitGiftReNew>();
    }

private:
    void OnStart() override { Repeat(0, 2, "UpdateTime"); }
    void UpdateTime();
    static bool IsDue(int32_t now);

    int32_t askedAt_ = 0;
};
DESCRIBE(LimitGiftReNew, UpdateTime)

/// Returns whether a pack has ended or, if there are none at present, whether the time has come for new ones.
bool LimitGiftReNew::IsDue(int32_t now)
{
    constexpr int32_t never = 9'999'999;
    const Port_LimitGift& port = *DataPort::limitGift;
    const auto& gifts = port.GetListUserChargetGift();
    if (gifts.empty())
        return port.endTime != never && port.endTime != -1 && now > port.endTime; // -1: not loaded yet
    return AnyOf(gifts, [now](const User_charge_gift& gift) { return HasEnd(gift) && now > gift.timeEnd; });
}

/// Sends the request at most once a minute, also if the last one has failed.
void LimitGiftReNew::UpdateTime()
{
    constexpr int32_t pause = 60;
    const int32_t now = Singleton::Instance()->curServerTime();
    if (!DataPort::user || !MainController::instance() || now - askedAt_ < pause || !IsDue(now))
        return;
    askedAt_ = now;
    Request("RechargeGift.GetData").Quietly().Send(*this);
}

static const bool renews = MainController::OnArrival("LimitGift", [] {
    LimitGiftReNew::AddCompAction();
    Request("RechargeGift.GetData").Send(*MainController::instance());
});
