#include "sdk/vessikarsdk.h"

#include "core/above/login.h"
#include "core/above/notices.h"
#include "core/above/publisher.h"
#include "core/application.h"
#include "core/device/zephykutil.h"
#include "core/gameconfig.h"
#include "core/gamevo.h"
#include "core/languagecoverdata.h"
#include "core/log.h"
#include "core/managers.h"
#include "core/prefs.h"
#include "core/uservo.h"
#include "data/base/dataport.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/chargeport.h"
#include "data/shop/limitgiftport.h"
#include "data/shop/records.h"
#include "data/shop/rows.h"
#include "game/func.h"
#include "net/socketcontroller.h"
#include "net/socketserver.h"
#include "platform/http/address.h"
#include "platform/http/client.h"
#include "platform/values/convert.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "sdk/pushmessage.h"
#include "sdk/sdk.h"

#include <fmt/format.h>

DESCRIBE(VessikarSDK, DelayLoadingHide)

namespace {

Ref<VessikarSDK> instance;
Ref<SDKConnector> connector;
bool isOrdering = false; // whether a request for the game's own order is running

/// What the layers below ask of the publisher's services.
class PresentPublisher : public above::Publisher {
public:
    std::string Number() override { return SDKConnector::ACID(); }
    std::string DeviceId() override { return SDKConnector::GetSDKData("getDeviceId", ""); }
    void AskPrices() override { VessikarSDK::getSku(); }
    void Report(const std::string& error) override { SDK::LogErr(UserVO::openid, error); }
};
const bool provided = above::publisher.Provide<PresentPublisher>();

const bool registered = OnFreshStart([] {
    instance = nullptr;
    connector = nullptr;
    VessikarSDK::inited = VessikarSDK::isLogOut = VessikarSDK::isLogin = VessikarSDK::isPaying = false;
    isOrdering = false;
    VessikarSDK::loadCover = true;
    VessikarSDK::ChannelID = 1;
});

const bool isMade = BeforeFirstScene([] {
    const Ref<GameObject> object = TheWorld().Create("VessikarSDK");
    object->Add<SDKConnector>();
    object->Add<PushMessage>();
    object->Add<VessikarSDK>();
});

std::string Word(int32_t id, std::initializer_list<values::Argument> arguments = {}) { return LanguageCoverData::GetCover(id, arguments); }

/// Writes the price of a product into the table row for it.
template <class Row>
void Price(const std::vector<Ptr<Row>>& rows, const ZephykSkuDetail& detail, auto&& write)
{
    const auto row = std::ranges::find_if(rows, [&](const Ptr<Row>& each) { return each->fpid == detail.fpid; });
    if (row != rows.end())
        Guard(nullptr, "price of " + detail.fpid, [&] { write(**row, values::ParseFloat(detail.price)); });
}

}

Ref<VessikarSDK> VessikarSDK::Instance() { return instance; }
Ref<SDKConnector> VessikarSDK::SDKConnect() { return connector; }

void VessikarSDK::OnCreate()
{
    instance = *this;
    KeepOnLoad(*object);
    world.Get<Application>().paused.Add(*this, &VessikarSDK::OnPause);
    world.Get<Application>().focused.Add(*this, &VessikarSDK::OnFocus);
    Guard(this, "channel", [] {
        if (const std::string channel = ZephykUtil::MetaOrNone("TVKR_CHANNELID"); !channel.empty())
            ChannelID = values::ParseInt(channel);
    });
    DoInit();
}

void VessikarSDK::DoInit()
{
    connector = object->Find<SDKConnector>();
    connector->SetCallBack(Ref<VessikarSDKCallBackImpl>(this, *this));
    SDKConnector::serverURL = GameVO::authURL();
    connector->ZephykSDKInit();
}

/// Called when the SDK is ready or has failed to start.
void VessikarSDK::InitCallback(bool success, const std::string& msg)
{
    inited |= success;
    above::login->Note(success ? " sdk.icb-s" : " sdk.icb-f");
    if (!success)
        spdlog::error("the publisher's services do not start: {}", msg);
}

void VessikarSDK::login(const std::string& type)
{
    if (inited)
        connector->ZephykSDKLogin(type);
}

void VessikarSDK::LoginCallback(const std::string& code, const std::string& openid, const std::string& sessionkey, const std::string& msg)
{
    if (code == SDKConnector::OK) {
        isLogin = true;
        showFloatView();
    }
    if (loginCallback)
        loginCallback(code, openid, sessionkey, msg);
}

// ---- Logging out ----

void VessikarSDK::logout(bool lCover)
{
    isLogOut = true;
    loadCover = lCover;
    connector->ZephykSDKLogout();
}

/// Called when the SDK has logged out. Ends the connection, and leads to the next login as `logout` says.
void VessikarSDK::LogoutCallback(bool success, const std::string&)
{
    const bool leadsBack = std::exchange(loadCover, true);
    Prefs().Set("OpenId", "");
    Secrets().Set(Func::GetGamePrefsSessionKey(), "");
    if (!success)
        return;
    isLogin = false;
    SocketServer::EndCalls();
    GameVO::IP = "127.0.0.1";
    if (above::login->IsOpen())
        return above::login->LogInAgain();
    if (!leadsBack)
        return;
    above::login->ReturnFromGame();
    SocketServer::Leave(); // otherwise the next player would receive messages that are meant for this one
}

// ---- Prices ----

void VessikarSDK::getSku(Result callBack)
{
    instance->askedSku_ = std::move(callBack);
    std::vector<std::string> ids;
    if (DataPort::charge)
        for (const auto& row : DataPort::charge->GetListBaseCharge())
            ids.push_back(row->fpid);
    if (DataPort::limitGift)
        ids.insert(ids.end(), DataPort::limitGift->CGiftSdkKey().begin(), DataPort::limitGift->CGiftSdkKey().end());
    const auto& details = connector->Details();
    WritePrices(details);
    if (!ids.empty() && details.size() != ids.size() && connector->IsSDK())
        connector->ZephykSDKGetSkuDetail(ids);
    else
        Tell(instance->askedSku_, /*success=*/true, "");
}

/// Called when the SDK has sent the prices.
void VessikarSDK::SkuCallback(const std::vector<ZephykSkuDetail>& details)
{
    WritePrices(details);
    Tell(askedSku_, /*success=*/true, "");
}

/// Writes the prices of products into their table rows.
void VessikarSDK::WritePrices(const std::vector<ZephykSkuDetail>& details)
{
    for (const ZephykSkuDetail& detail : details) {
        if (DataPort::charge)
            Price(DataPort::charge->GetListBaseCharge(), detail, [&](Base_charge& row, float price) {
                row.price = price;
                row.currency = detail.currency;
                row.symbol = detail.price_info;
            });
        if (DataPort::limitGift)
            Price(DataPort::limitGift->GetListUserChargetGift(), detail, [&](User_charge_gift& row, float price) {
                row.price = price;
                row.symbol = detail.price_info;
            });
    }
}

// ---- Payment ----

void VessikarSDK::pay(Product product, Result callBack, std::function<void(bool, int32_t)> callBack2)
{
    if (!GameConfig::isPlayMoney)
        return Buy(product, std::move(callBack), callBack2);
    const std::string brings = product.brings.empty() ? Word(211, { product.productName }) : product.brings;
    // Hosts with versions before 2026-12-31 tell nothing about the purse.
    const auto purse = DataPort::charge ? DataPort::charge->purse : std::nullopt;
    // "Take {0} for ${1}? The harbour fills your purse…", and for such hosts a text without the price and the balance
    const std::string question
        = purse ? Word(210, { brings, product.price, fmt::format("{:.2f}", double(*purse) / 100) }) : Word(207, { brings });
    above::notices->Ask(question, [product, callBack, callBack2] { Buy(product, callBack, callBack2); });
}

/// Orders a product. If there is no publisher's SDK, only `callBack2` is called, with false and the product's id.
void VessikarSDK::Buy(const Product& product, Result callBack, const std::function<void(bool, int32_t)>& callBack2)
{
    if (isOrdering)
        return; // the player has pressed the button twice
    SocketController::showLoading();
    instance->Later(1, "DelayLoadingHide"); // which looks every second whether the order was created
    instance->askedPay_ = std::move(callBack);
    if (connector->IsSDK())
        return instance->Order(product);
    instance->askedPay_ = nullptr;
    if (callBack2)
        callBack2(/*success=*/false, product.id);
}

/// Hides the waiting screen when the order was created. Until then, it prevents the player from buying the same thing twice.
void VessikarSDK::DelayLoadingHide()
{
    if (isOrdering)
        return Later(1, "DelayLoadingHide");
    if (!SocketServer::IsAwaited())
        SocketController::hideLoading();
}

/// Creates an order at the game's payment service, and then starts the purchase in the SDK.
void VessikarSDK::Order(const Product& product)
{
    const std::string address = http::Address(GameVO::payURL(),
        { { "uid", std::to_string(UserVO::uid) }, { "sessionkey", UserVO::dsessionkey }, { "sdkVersion", connector->SDKVersion() },
            { "fpid", product.fpid }, { "channelid", std::to_string(ChannelID) }, { "type", std::to_string(product.typePayment) },
            { "gid", std::to_string(product.gid) }, { "index", std::to_string(product.index) } });
    const auto failed = [](const std::string& why) { above::notices->Show({ .content = "payerr:" + why }); };
    isOrdering = true;
    world.Get<http::Client>().Send(
        { .address = address }, *this, [self = Ref<VessikarSDK>(*this), product, failed](const http::Reply& reply) {
            isOrdering = false;
            if (!reply.error.empty())
                return failed(reply.error);
            SDK::Sort(
                reply, [&](const json::object& order) { order.contains("id") ? self->Ordered(product, order) : failed("id"); },
                [&](const json::object& failure) { failed(values::TextIn(failure, "msg")); });
        });
}

/// Begins the payment for an order that the server has accepted.
void VessikarSDK::Ordered(const Product& product, const json::object& order)
{
    const Ptr<User>& user = DataPort::user->data;
    ZephykPayInfo info;
    info.cporderid = values::TextForm(order.at("id"));
    info.price = product.price;
    info.fpid = product.fpid;
    info.openid = SDKConnector::openid;
    info.productName = product.productName;
    info.productInfo = product.productInfo;
    info.userId = std::to_string(user->uid);
    info.userName = user->name;
    info.userLv = std::to_string(user->lv);
    info.userVipLv = std::to_string(user->vip);
    info.userPartyName = Word(77); // "None"
    info.userSpar = std::to_string(user->spar);
    info.userServerId = UserVO::zoneid;
    info.userServerName = UserVO::zoneName;
    info.userCreateT = std::to_string(user->createtime);
    info.sparName = Word(78); // "Pearls"
    info.property = product.property;
    info.isTestServer = GameConfig::testServer;
    isPaying = true;
    submitLogin(ZephykExtendDataInfo::Type_CheckoutStart, product.price);
    connector->ZephykSDKPay(info);
}

void VessikarSDK::PurchaseCallback(bool success, const std::string& msg)
{
    isPaying = false;
    if (success && askedPay_)
        above::notices->ShowInFront({ .content = Word(163) }); // "Thank you! Your purchase is on its way."
    Tell(askedPay_, success, msg);
}

void VessikarSDK::PurchaseCanceledCallback()
{
    isPaying = false;
    askedPay_ = nullptr;
}

void VessikarSDK::orderCheck(Result callBack)
{
    instance->askedOrder_ = std::move(callBack);
    connector->ZephykSDKCheckOrderSuccess();
}

void VessikarSDK::OrderCheckCallback(bool success, const std::string& msg)
{
    if (success)
        return Tell(askedOrder_, /*success=*/true, msg);
    askedOrder_ = nullptr;
    // "No lost order was found. Please log out, close the game and log in again. If that doesn't…"
    above::notices->ShowInFront({ .content = Word(183) });
}

/// Calls a callback once and then clears it, because a second call would credit the same purchase twice.
void VessikarSDK::Tell(Result& waiting, bool success, const std::string& msg)
{
    if (const Result asked = std::exchange(waiting, nullptr))
        asked(success, msg);
}

// ---- Screens of the SDK ----

void VessikarSDK::showFloatView() { connector->ZephykSDKShowFloatView(); }
void VessikarSDK::hideFloatView() { connector->ZephykSDKHideFloatView(); }
void VessikarSDK::showSwitchView() { connector->ZephykSDKExcuteOther("showSwitchView", ""); }

void VessikarSDK::showPersonView()
{
    if (DataPort::user && DataPort::user->data)
        connector->ZephykSDKExcuteOther("showPersonView", json::serialize(createExtendData().Json()));
}

void VessikarSDK::showHelpCenter(const std::string& type)
{
    ZephykExtendDataInfo data = createExtendData();
    data.type = type;
    connector->ZephykSDKExcuteOther("showHelpCenter", json::serialize(data.Json()));
}

void VessikarSDK::bindAccount()
{
    if (inited)
        connector->ZephykSDKExcuteOther("bindAccount", "");
}

void VessikarSDK::adjust(const std::string& key, const std::string& price)
{
    if (!key.empty())
        connector->ZephykSDKExcuteOther("adjust", json::serialize(json::object { { "key", key }, { "price", price } }));
}

/// When the player leaves the game or returns, the device reports a pause and a change of the focus, in either order. A running payment
/// ends if the focus comes first. On some devices, that happens already when the app store opens.
void VessikarSDK::OnPause()
{
    isInPause = !isInFocus;
    isInFocus = false;
}

void VessikarSDK::OnFocus()
{
    isInFocus = !isInPause;
    if (isInFocus)
        isPaying = false;
    isInPause = false;
}
