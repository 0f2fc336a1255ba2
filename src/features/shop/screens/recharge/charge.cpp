#include "features/shop/screens/recharge/charge.h"

#include "core/globaldata.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/base/search.h"
#include "data/dots/redlooks.h"
#include "data/dots/redmessagev2.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/chargeport.h"
#include "data/shop/rows.h"
#include "data/shop/vipport.h"
#include "data/texts/language.h"
#include "features/shop/screens/recharge/picturerun.h"
#include "features/shop/screens/recharge/vip.h"
#include "game/singleton.h"
#include "platform/values/numbers.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/views/whenclosed.h"

#include <fmt/format.h>

DESCRIBE(ChargeCell, icon, txtSpar, info, price)
DESCRIBE(Charge, list, vipLvView, pictureRun, btnFirstCharge, OnClickVIP, OnClickOpenMthCard, OnClickFirstCharge, OnClickBtnHant, onEnter,
    OnClickBuy, onClickPic)

using M::Language;

namespace {

constexpr int32_t mostPictures = 5; // number of pictures with heaps of pearls in the theme

/// Returns how many additional pearls the first purchase of an offer gives, or 0 if the player has bought it before.
int32_t FirstBonus(const Base_charge& offer)
{
    const auto& bought = DataPort::user->data->chargenum;
    const bool isFirst = offer.sort >= 1 && offer.sort <= std::ssize(bought) && bought[offer.sort - 1] == "0";
    return isFirst && !offer.firtPrize.empty() ? values::ParseInt(offer.firtPrize) : 0;
}

}

// ---- An offer of pearls ----

void ChargeCell::Show(const Any& given)
{
    const auto offer = given.Record<Base_charge>();
    icon->src = fmt::format("shop/heap{}", std::min(row + 1, mostPictures));
    txtSpar->text = std::to_string(offer->spar);
    if (const int32_t first = FirstBonus(*offer); first > 0)
        info->text = Language::DebugGet(10033, { offer->spar, first }); // "{0} pearls, and {1} on top the first time"
    else if (offer->prize >= 1)
        info->text = Language::DebugGet(10029, { offer->spar, offer->prize }); // "{0} pearls, and {1} on top"
    else
        info->text = Language::DebugGet(189, { offer->spar }); // "{0} pearls"
    const std::string amount = values::Shown(offer->price);
    price->text = GlobalData::I()->currentLanguage() == GlobalData::LanguageType::zh_CN ? Language::DebugGet(10030, { amount }) // "${0}"
                                                                                        : offer->symbol + amount;
}

// ---- The screen ----

void Charge::OnCreate()
{
    UIViewController::OnCreate();
    ads_ = DBH().SelectDB<Base_charge_ads>("base_charge_ads");
    pictureRun->SetData(ads_);
}

void Charge::OnBeforeShow()
{
    vipOri = DataPort::vip->VipLv();
    OnRecordsChanged();
    RedMessage::LookedToday("chargeLook");
    DataPort::redV2->UpdateAllNode("root/monthCard");
}

/// Updates the VIP level, the offers and the button for the gift of the first recharge. The player can also buy pearls and claim the gift
/// in the windows that open above this screen.
void Charge::OnRecordsChanged()
{
    btnFirstCharge->Shown(!DataPort::user->data->getFirst);
    auto offers = Where(DataPort::charge->GetListBaseCharge(), [](const Base_charge& offer) {
        return offer.isShow == 1 && !offer.showPos && (offer.type == recharge::Pearls || offer.type == recharge::MorePearls);
    });
    std::ranges::stable_sort(offers, {}, [](const auto& offer) { return offer->price; });
    list->Rows(offers);
    vipLvView->UpdateVipLv();
}

void Charge::OnAfterHide() { recharge::Leave(); }

void Charge::OnClickBuy(int32_t index)
{
    const auto offer = list->Rows().at(size_t(index)).Record<Base_charge>();
    list->Chosen(-1); // -1: none
    recharge::Buy(
        *this, offer, [self = Ref<Charge>(*this)](const json::object& reply, recharge::Credit credit) { self->OnCredited(reply, credit); });
}

void Charge::OnCredited(const json::object& reply, recharge::Credit credit)
{
    OnRecordsChanged(); // also without changed records, as the prices come from the publisher's SDK
    if (credit != recharge::Credit::Nothing && view->viewState == ViewState::Show)
        ShowChargeAwards(reply);
}

/// Shows the awards of a purchase, and then a new VIP level if the player has reached one.
void Charge::ShowChargeAwards(const json::object& reply)
{
    TipPort::ShowAwards(reply);
    const int32_t level = DataPort::vip->VipLv(), before = std::exchange(vipOri, level);
    if (level == before)
        return;
    const auto celebrate = [before] { MainController::Reopen("VIPLvUpSucceed", { .data = DataPort::vip->SelectFirstBase(before) }); };
    reply.contains("addWards") ? WhenClosed("TipUp", celebrate) : celebrate();
}

void Charge::OnClickVIP() { MainController::OpenUI("VIP"); }
void Charge::OnClickOpenMthCard() { MainController::OpenUI("MonThCardharge"); }
void Charge::OnClickFirstCharge() { MainController::OpenUI("FirstRecharge"); }

void Charge::OnClickBtnHant()
{
    const int32_t now = Singleton::Instance()->curServerTime();
    if (now < chargeCheckTime)
        return TipPort::ViewSys(Language::DebugGet("請求頻繁，請稍候.")); // English: "You are asking too often. Please wait a moment."
    chargeCheckTime = now + 60;
    recharge::CheckOrders(
        *this, [self = Ref<Charge>(*this)](const json::object& reply, recharge::Credit credit) { self->OnCredited(reply, credit); });
}

void Charge::onEnter() { recharge::ShowMissions(); }

void Charge::onClickPic(int32_t index)
{
    if (const std::string& jump = ads_.at(size_t(index))->jump; !jump.empty())
        MainController::OpenUI(jump);
}
