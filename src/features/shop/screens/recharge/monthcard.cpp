#include "features/shop/screens/recharge/monthcard.h"

#include "data/base/dataport.h"
#include "data/dots/redlooks.h"
#include "data/dots/redmessagev2.h"
#include "data/shop/cardport.h"
#include "data/shop/records.h"
#include "data/shop/rows.h"
#include "data/texts/language.h"
#include "game/eachday.h"
#include "net/request.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(ChargeCardView, buy, collect, btnBuy, btnGet, txtName, txtInfo, boxFirst, listFirst, listCell, OnClickBuy, OnClickGet)
DESCRIBE(MonThCardHarge, month, forever, RechargeMonthCard, RechargeExtremeCard, OnClickGetMth, OnClickGetFor, OnClickVIP)

using M::Language;

namespace {

std::string PriceOf(const Base_charge& card) { return card.symbol + values::Shown(card.price); }

}

void ChargeCardView::SetContent(const Content& content)
{
    txtName->text = content.title;
    txtInfo->text = content.info;
    boxFirst->Shown(!content.awardFirst.empty());
    listCell->Parent()->Shown(!content.awardDay.empty()); // with its heading, which would move when the server has sent the awards
    listFirst->setData(content.awardFirst);
    listCell->setData(content.awardDay);
    btnBuy->text = content.price;
    btnBuy->Shown(content.isForSale);
    btnGet->Shown(content.isOwned);
    btnGet->text = Language::DebugGet(content.isCollected ? 15 : 5); // "Claimed", "Claim"
    btnGet->grey = content.isCollected; // grey, but a click still shows a notice
}

void MonThCardHarge::OnCreate()
{
    UIViewController::OnCreate();
    Request("Recharge.showMCardAward").Send(*this, &MonThCardHarge::SetStatus);
}

/// Requests the cards again on each new day, when their awards can be claimed again or a card may have expired.
void MonThCardHarge::OnStart()
{
    EachDay::Call(*this,
        [screen = Ref<MonThCardHarge>(*this)] { Request("Recharge.showMCardAward").Quietly().Send(*screen, &MonThCardHarge::SetStatus); });
}

void MonThCardHarge::OnBeforeShow()
{
    cardExtremeC = recharge::FindOffer(recharge::ExtremeCard);
    cardMonthC = recharge::FindOffer(recharge::MonthCard);
    Redraw();
    RedMessage::LookedToday("chargeLook"); // hides the red dot that advertises the cards until tomorrow
    DataPort::redV2->UpdateAllNode("root/monthCard");
}

void MonThCardHarge::OnAfterHide() { recharge::Leave(); }

/// Reads the awards of the cards from a reply, and updates the screen.
void MonThCardHarge::SetStatus(const json::object& reply)
{
    values::Read(reply, "firstaward", awardFirst_Month);
    values::Read(reply, "dailyaward", awardDay_Month);
    values::Read(reply, "firstExtremAward", awardFirst_Forver);
    values::Read(reply, "dailyExtremAward", awardDay_Forver);
    if (const json::value* isForSale = reply.if_contains("showbuybt"))
        isShowBuy_Month = values::Bool(*isForSale);
    Redraw();
    RedMessage::LookedToday("chargeLook");
    DataPort::redV2->UpdateAllNode("root/monthCard");
}

/// Updates both cards. If one isn't offered, its part of the screen stays empty.
void MonThCardHarge::Redraw()
{
    const User_charge_card none;
    const auto& record = DataPort::chargeCard->userChargeCard;
    const User_charge_card& card = record ? *record : none;
    month->Shown(bool(cardMonthC));
    forever->Shown(bool(cardExtremeC));
    if (cardMonthC)
        month->SetContent({ .title = cardMonthC->name,
            .info = card.daysNum > 0 ? Language::DebugGet(10009, { card.daysNum }) : cardMonthC->info, // "Days left: {0}"
            .price = PriceOf(*cardMonthC),
            .awardFirst = awardFirst_Month,
            .awardDay = awardDay_Month,
            .isForSale = isShowBuy_Month,
            .isOwned = card.daysNum > 0,
            .isCollected = card.isGet });
    if (cardExtremeC)
        forever->SetContent({ .title = cardExtremeC->name,
            .info = card.isBuyExtreme ? Language::DebugGet(10004) : cardExtremeC->info, // "Yours for good"
            .price = PriceOf(*cardExtremeC),
            .awardFirst = awardFirst_Forver,
            .awardDay = awardDay_Forver,
            .isForSale = !card.isBuyExtreme,
            .isOwned = card.isBuyExtreme,
            .isCollected = card.isGetExtreme });
}

void MonThCardHarge::Buy(const Ptr<Base_charge>& card)
{
    const bool isMonth = card == cardMonthC;
    recharge::Buy(*this, card, [self = Ref<MonThCardHarge>(*this), isMonth](const json::object& reply, recharge::Credit credit) {
        if (credit == recharge::Credit::Nothing)
            return;
        self->SetStatus(reply);
        TipPort::ViewSys(Language::DebugGet(isMonth ? 10007 : 10006)); // "The monthly card is yours.", "The permanent card is yours."
    });
}

/// Claims the daily award of the monthly card (type 0) or of the permanent one (type 1).
void MonThCardHarge::Collect(int32_t type, bool isOwned, bool isCollected)
{
    if (!isOwned || isCollected)
        return TipPort::ViewSys(Language::DebugGet(isOwned ? 10010 : 10011)); // "You have collected…", "Buy this card first."
    Request("Recharge.GetCardAwards", { { "type", type } }).Send(*this, [](MonThCardHarge& screen, const json::object& reply) {
        TipPort::ShowAwards(reply);
        screen.SetStatus(reply);
    });
}

void MonThCardHarge::OnClickGetMth()
{
    const auto& card = DataPort::chargeCard->userChargeCard;
    Collect(0, card && card->daysNum >= 1, card && card->isGet);
}

void MonThCardHarge::OnClickGetFor()
{
    const auto& card = DataPort::chargeCard->userChargeCard;
    Collect(1, card && card->isBuyExtreme, card && card->isGetExtreme);
}

void MonThCardHarge::OnClickVIP() { MainController::OpenUI("VIP"); }
