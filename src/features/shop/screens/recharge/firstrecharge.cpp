#include "features/shop/screens/recharge/firstrecharge.h"

#include "core/awards.h"
#include "data/base/dataport.h"
#include "data/base/dbhandle.h"
#include "data/heroes/rows.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/chargeport.h"
#include "data/shop/rows.h"
#include "data/texts/language.h"
#include "data/unlocks/openfunc.h"
#include "features/shop/model/firstcharge.h"
#include "game/func.h"
#include "net/request.h"
#include "platform/ui/lights.h"
#include "platform/ui/templates.h"
#include "platform/values/convert.h"
#include "platform/values/numbers.h"
#include "ui/common/heroes/heromodel.h"
#include "ui/common/notices/tipport.h"
#include "ui/common/things/cellitemlist.h"
#include "ui/framework/cells/commoncell.h"
#include "ui/framework/cells/smallcells.h"
#include "ui/framework/main/maincontroller.h"

DESCRIBE(FirstRecharge, btn_get, btnExtreme, btnMonth, btnSix, obj_charge, view, hero, OnClickRecharge, RechargeExtremeCard,
    RechargeMonthCard, RechargeSixCard)
DESCRIBE(ActivityFirstImpulse, btnCharge, btnGet, view, hero, txtHero, img_quality, OnClickRecharge, OnClickGetAward)

using M::Language;

namespace {

std::string Gift() { return DataPort::firstCharge ? DataPort::firstCharge->award : ""; }

/// Returns the first hero in the gift, also if it contains only cards of the hero, or null.
Ptr<Base_pet> HeroOf(const std::string& gift)
{
    for (const Award& award : ReadAwards(gift, "the gift of the first recharge"))
        if (award.code == "p" || award.code == "pf")
            return DBH().GetBaseData<Base_pet>(award.id);
    return nullptr;
}

void ShowHero(const Ref<HeroModel>& model, const Ptr<Base_pet>& row)
{
    model->Shown(bool(row));
    if (row)
        model->ShowHero(row->id);
}

/// Returns the claimed gift. Depending on the server, one of two keys contains it.
std::string ClaimedGift(const json::object& reply)
{
    for (const char* key : { "firstChargeAward", "addWards" })
        if (const json::value* awards = reply.if_contains(key))
            return values::TextForm(*awards);
    return "";
}

void SetOffer(const Ref<Button>& button, const Ptr<Base_charge>& offer)
{
    button->Shown(bool(offer));
    if (!offer)
        return;
    const std::string pearls = offer->type == recharge::Starter
        ? Func::MoneyItemToIcon(fmt::format("spar:{}", offer->spar), 30, " ", /*isChangeNum=*/false) + "  "
        : "";
    button->text = fmt::format("{}  {}{}{}", offer->name, pearls, offer->symbol, values::Shown(offer->price));
}

}

// ---- The screen ----

/// Shows the gift and the three offers beside it.
void FirstRecharge::OnBeforeShow()
{
    cardExtremeC = recharge::FindOffer(recharge::ExtremeCard, /*withHidden=*/true);
    cardMonthC = recharge::FindOffer(recharge::MonthCard, /*withHidden=*/true);
    cardSixC = recharge::FindOffer(recharge::Starter, /*withHidden=*/true);
    const auto& offers = DataPort::charge->GetListBaseCharge();
    if (!cardSixC && !offers.empty()) // the cheapest offer replaces a missing starter pack
        cardSixC = *std::ranges::min_element(offers, {}, [](const auto& offer) { return offer->price; });
    SetOffer(btnExtreme, cardExtremeC);
    SetOffer(btnMonth, cardMonthC);
    SetOffer(btnSix, cardSixC);
    view->setData(Gift());
    ShowHero(hero, HeroOf(Gift()));
    updataUI();
}

void FirstRecharge::updataUI()
{
    const User& user = *DataPort::user->data;
    const bool hasBought = user.totalCharge >= 1;
    btn_get->text = Language::DebugGet(user.getFirst ? 15 : hasBought ? 5 : 19065); // "Claimed", "Claim", "Get pearls"
    btn_get->grey = user.getFirst;
    btn_get->touch = user.getFirst ? Touchable::Off : Touchable::On;
    obj_charge->Shown(!user.getFirst && !hasBought);
}

void FirstRecharge::OnClickRecharge()
{
    const User& user = *DataPort::user->data;
    if (user.getFirst)
        return TipPort::ViewSys(Language::DebugGet(19066)); // "You have claimed this gift already."
    if (user.totalCharge < 1) {
        OnBackKey();
        MainController::OpenUI("Charge");
        return;
    }
    Request("Recharge.GetFirstChargeAwards").Send(*this, [](FirstRecharge& screen, const json::object& reply) {
        const std::string gift = ClaimedGift(reply);
        if (gift.empty())
            return;
        screen.OnBackKey();
        TipPort::ViewAwardList(gift);
    });
}

void FirstRecharge::Buy(const Ptr<Base_charge>& offer)
{
    recharge::Buy(*this, offer, [self = Ref<FirstRecharge>(*this), type = offer->type](const json::object& reply, recharge::Credit credit) {
        self->updataUI(); // an older order may have been credited as well
        if (credit != recharge::Credit::Nothing)
            self->OnCredited(type, reply);
    });
}

/// The monthly and the permanent card add daily missions, so the player is asked whether to open these.
void FirstRecharge::OnCredited(int32_t type, const json::object& reply)
{
    TipPort::ShowAwards(reply);
    if (type != recharge::ExtremeCard && type != recharge::MonthCard)
        return;
    const bool isExtreme = type == recharge::ExtremeCard;
    if (!OpenFunc::IsOpen("Mission", std::string("missionDaily")))
        return TipPort::ViewSys(Language::DebugGet(isExtreme ? 10006 : 10007)); // "The permanent card is…", "The monthly card is…"
    TipPort::ViewAnswer(Language::DebugGet(isExtreme ? 19063 : 19064), recharge::ShowMissions); // "The permanent…", "The monthly…"
}

// ---- The window that opens automatically ----

/// Adds a light in the colour of the quality behind heroes of a high quality.
static void LightHero(int32_t, const Ref<CommonCell>& cell)
{
    constexpr int32_t fine = 3;
    const auto row = cell->Data()->originData.Record<Base_pet>();
    if (!row || row->quality < fine || !cell->object->FindAll<Glow>().empty())
        return;
    const auto light = templates.Make<Glow>("GiftLight", *cell);
    light->tint = theme::Color::Read(fmt::format("q{}", std::min(row->quality, 6)));
    light->transform->Index(0);
}

void ActivityFirstImpulse::OnBeforeShow()
{
    view->OnUpdateCommonCell = LightHero;
    ShowGift();
    if (Gift().empty()) // the window may open before the gift has been received
        Request("RechargeGift.GetData").Quietly().Send(*this, &ActivityFirstImpulse::ShowGift);
    DataPort::user->onValueChanged.Add(*this, &ActivityFirstImpulse::updataUI); // the player may buy something while the window is open
    updataUI();
}

void ActivityFirstImpulse::ShowGift()
{
    const auto row = HeroOf(Gift());
    view->setData(Gift());
    ShowHero(hero, row);
    txtHero->text = row ? row->name : "";
    img_quality->Quality(row ? row->quality : -1);
}

void ActivityFirstImpulse::updataUI()
{
    const User& user = *DataPort::user->data;
    const bool hasBought = user.totalCharge >= 1;
    btnCharge->Shown(!hasBought);
    btnGet->Shown(hasBought);
    btnGet->text = Language::DebugGet(user.getFirst ? 15 : 5); // the player may have claimed the gift in the pearl shop
    btnGet->grey = user.getFirst;
}

void ActivityFirstImpulse::OnClickRecharge() { MainController::OpenUI("Charge"); }

void ActivityFirstImpulse::OnClickGetAward()
{
    if (DataPort::user->data->getFirst)
        return TipPort::ViewSys(Language::DebugGet(15)); // "Claimed"
    Request("Recharge.GetFirstChargeAwards").Send(*this, [](ActivityFirstImpulse& screen, const json::object& reply) {
        if (const std::string gift = ClaimedGift(reply); !gift.empty())
            MainController::Reopen("TipAwardNew", { .data = gift });
        screen.OnBackKey();
    });
}
