#include "features/shop/screens/recharge/purchase.h"

#include "core/gameconfig.h"
#include "core/prefs.h"
#include "data/base/dataport.h"
#include "data/base/search.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/chargeport.h"
#include "data/shop/rows.h"
#include "data/texts/language.h"
#include "data/unlocks/openfunc.h"
#include "net/socketcontroller.h"
#include "platform/values/convert.h"
#include "platform/values/numbers.h"
#include "sdk/vessikarsdk.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/main/maincontroller.h"

namespace {

using recharge::Credit;
using recharge::Credited;

/// Returns the key of a stored setting, which is set from the payment until the server has credited the order. So the order isn't lost if
/// the program ends in between.
std::string OwedKey() { return std::to_string(DataPort::user->data->uid) + "paidOrders"; }

/// Requests what the player has paid for, and tells `credited` whether the server has confirmed the payment.
void Collect(Ref<Component> owner, const std::string& price, const Credited& credited)
{
    recharge::CollectOwed([=](const json::object& reply) {
        const bool isConfirmed = reply.contains("ok");
        if (isConfirmed && !price.empty())
            VessikarSDK::submitLogin(ZephykExtendDataInfo::Type_Purchase, price);
        if (owner && credited)
            credited(reply, isConfirmed ? Credit::Confirmed : Credit::Nothing);
    });
}

/// Buys an offer without a publisher's SDK. The server has a different request for each kind of offer.
void OrderDirectly(Ref<Component> owner, int32_t id, int32_t type, const Credited& credited)
{
    const char* request = type == recharge::ExtremeCard ? "Recharge.RechargeExtremeCard"
        : type == recharge::MonthCard                   ? "Recharge.RechargeMonthCard"
                                                        : "Recharge.RechargeRMB";
    SocketController::api(request, { { "id", id } }, [=](const json::object& reply) {
        if (owner && credited)
            credited(reply, Credit::Direct);
    });
}

const bool registered = MainController::OnArrival("PaidOrders", [] { recharge::CollectForgotten(); });

}

Ptr<Base_charge> recharge::FindOffer(int32_t type, bool withHidden)
{
    return First(DataPort::charge->GetListBaseCharge(),
        [&](const Base_charge& offer) { return offer.type == type && (withHidden || offer.isShow == 1); });
}

void recharge::Buy(Component& owner, const Ptr<Base_charge>& offer, Credited credited)
{
    if (!GameConfig::canCharge())
        return TipPort::ViewSys(M::Language::DebugGet(394)); // "The pearl shop is closed at the moment."
    if (!offer)
        return;
    const Ref<Component> asks(owner);
    const std::string price = values::Shown(offer->price);
    VessikarSDK::pay(
        { .id = offer->id,
            .fpid = offer->fpid,
            .price = price,
            .productInfo = offer->info,
            .productName = offer->name,
            .property = offer->property,
            .brings = offer->type == Pearls ? M::Language::DebugGet("shop/somepearls", { offer->spar }) : "" },
        [=](bool isPaid, const std::string&) {
            if (isPaid)
                Collect(asks, price, credited);
        },
        [=, type = offer->type](bool isPaid, int32_t id) {
            if (!isPaid)
                OrderDirectly(asks, id, type, credited);
        });
}

void recharge::CollectPaid(std::function<void(const json::object& reply)> done)
{
    SocketController::api("Recharge.execute", {}, [done = std::move(done)](const json::object& reply) {
        Prefs().Set(OwedKey(), 0);
        if (done)
            done(reply);
    });
}

bool recharge::CollectForgotten()
{
    const bool isOwed = Prefs().Get(OwedKey(), 0) != 0;
    if (isOwed)
        CollectPaid();
    return isOwed;
}

void recharge::CollectOwed(std::function<void(const json::object& reply)> done)
{
    Prefs().Set(OwedKey(), 1);
    CollectPaid(std::move(done));
}

void recharge::CheckOrders(Component& owner, Credited credited)
{
    VessikarSDK::orderCheck([asks = Ref<Component>(owner), credited](bool isFound, const std::string&) {
        if (isFound)
            Collect(asks, "", credited);
    });
}

void recharge::ShowMissions()
{
    const std::string page = "missionDaily";
    if (!OpenFunc::IsOpen("Mission", page, /*isOpenTip=*/true))
        return;
    for (const char* shop : { "FirstRecharge", "Charge", "ActivityFirstImpulse" })
        MainController::CloseUI(shop);
    MainController::OpenUI("Mission", { .data = page });
}

void recharge::Leave()
{
    SocketController::api("Recharge.execute", {}, [](const json::object&) { Prefs().Set(OwedKey(), 0); }, {}, Curtain::Hide);
}
