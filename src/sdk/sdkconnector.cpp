#include "sdk/sdkconnector.h"

#include "core/device/phone.h"
#include "core/globaldata.h"
#include "core/log.h"
#include "core/theworld.h"
#include "platform/http/address.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/values/numbers.h"
#include "sdk/responder.h"
#include "sdk/vessikarsdk.h"

DESCRIBE(SDKConnector, ZephykSDKInitCallBack, ZephykSDKLoginCallBack, ZephykSDKLogoutCallBack, ZephykSDKPayCallBack,
    ZephykSDKPayCancelCallBack, ZephykSDKDoExitCallBack, ZephykSDKSkuDetailsCallBack, ZephykSDKCheckOrderCallBack)

namespace {

constexpr std::string_view bridge = "com.qn.tovrun.ZephykSDKUtil";

const bool registered = OnFreshStart([] { SDKConnector::openid = SDKConnector::sessionkey = SDKConnector::serverURL = ""; });

std::string Bridge(std::string_view method, const json::array& arguments = {}) { return Phone::Here().Call(bridge, method, arguments); }

/// An answer of the SDK. Missing members are read as empty texts.
struct Answer {
    explicit Answer(const std::string& text)
        : object(json::parse(text).as_object())
    {
    }

    bool Has(std::string_view key) const { return object.contains(key); }
    std::string Text(std::string_view key) const { return Has(key) ? values::TextForm(object.at(key)) : ""; }
    bool Flag(std::string_view key) const { return Has(key) && object.at(key).is_bool() && object.at(key).as_bool(); }
    bool IsOk() const { return Text("code") == SDKConnector::OK; }

    json::object object;
};

}

std::string SDKConnector::ACID() { return VessikarSDK::SDKConnect() ? VessikarSDK::SDKConnect()->ACId : "1"; }

void SDKConnector::OnCreate() { _gameName = GlobalData::I()->productName; }

/// Calls a method of the SDK, if there is one. Exceptions are passed on.
void SDKConnector::Ask(std::string_view method, const json::array& arguments)
{
    if (IsSDK())
        Bridge(method, arguments);
}

void SDKConnector::ZephykSDKInit()
{
    try {
        Bridge("init", { json::serialize(json::object { { "ObserverScenode", object->name }, { "serverURL", serverURL } }) });
    } catch (const Phone::Missing&) {
        ZephykSDKInitCallBack(R"({"code":"0"})");
    }
}

void SDKConnector::ZephykSDKLogin(const std::string& type)
{
    try {
        Bridge("login", { type });
    } catch (const Phone::Missing&) {
        ZephykSDKLoginCallBack(R"({"code":"-2","uid":"","sessionkey":"","isBind":false})");
    }
}

void SDKConnector::ZephykSDKLogout()
{
    if (IsSDK())
        Bridge("logout");
    else
        ZephykSDKLogoutCallBack(R"({"code":"0"})");
}

void SDKConnector::ZephykSDKCheckOrderSuccess()
{
    if (IsSDK())
        Bridge("checkOrderSuccess");
    else
        ZephykSDKCheckOrderCallBack(R"({"code":"-1"})");
}

void SDKConnector::ZephykSDKGetSkuDetail(const std::vector<std::string>& skuids) { Ask("getSkuDetails", { values::Join(skuids) }); }
void SDKConnector::ZephykSDKPay(const ZephykPayInfo& info) { Ask("pay", { json::serialize(ToJson(info)) }); }
void SDKConnector::ZephykSDKSubmitExtendData(const ZephykExtendDataInfo& info)
{
    Ask("submitExtendData", { json::serialize(info.Json()) });
}
void SDKConnector::ZephykSDKExcuteOther(const std::string& type, const std::string& jsonValue) { Ask("excuteOther", { type, jsonValue }); }

std::string SDKConnector::GetSDKData(const std::string& type, const std::string& jsonValue)
{
    try {
        return Bridge("getSDKData", { type, jsonValue });
    } catch (const Phone::Missing&) {
        return "";
    }
}

int32_t SDKConnector::getSubChannelId()
{
    try {
        return values::ParseInt(Bridge("getSubChannelId"));
    } catch (const Phone::Missing&) {
        return 0;
    }
}

/// Called when the SDK has started or has failed to.
void SDKConnector::ZephykSDKInitCallBack(const std::string& text)
{
    const Answer answer(text);
    const auto take = [&](std::string& member, std::string_view key) {
        if (answer.Has(key))
            member = answer.Text(key);
    };
    if (answer.IsOk()) {
        take(ACId, "acid");
        take(curPT, "platformType");
        take(_gameName, "gameName");
        take(sdkVersion, "sdkVersion");
        if (answer.Has("isShowSDKLogin"))
            _isShowSDKLogin = answer.Flag("isShowSDKLogin");
    }
    callback->InitCallback(answer.IsOk(), answer.Text("msg"));
}

/// Called by the SDK after a login. If this is another user than before, the game logs out first.
void SDKConnector::ZephykSDKLoginCallBack(const std::string& text)
{
    const Answer answer(text);
    if (!answer.IsOk())
        return callback->LoginCallback(answer.Text("code"), "", "", "");
    const bool isAnotherUser = !answer.Flag("isBind") && !openid.empty() && openid != answer.Text("uid");
    if (isAnotherUser)
        return ZephykSDKLogoutCallBack(R"({"code":"0"})");
    openid = answer.Text("uid");
    sessionkey = answer.Text("sessionkey");
    ZephykSDKShowFloatView();
    VerifyLogin();
}

/// Has the account service confirm a login with the SDK.
void SDKConnector::VerifyLogin()
{
#ifdef __ANDROID__
    const std::string device = "Android";
#else
    const std::string device = "Ios"; // the service knows only "Ios" and the name above
#endif
    const std::string address = http::Address(serverURL,
        { { "api", "SDK.login" }, { "AC_ID", ACId }, { "openid", openid }, { "sessionkey", sessionkey }, { "device", device },
            { "sdkVersion", sdkVersion } });
    Responder::CallServer(*this, address, [self = Ref<SDKConnector>(*this)](const std::string& answer) { self->VerifyLogin_t(answer); });
}

/// Handles the account service's reply to a login with the SDK. The login has failed unless it contains both an openid and a session key.
void SDKConnector::VerifyLogin_t(const std::string& text)
{
    boost::system::error_code error;
    const json::value reply = json::parse(text, error);
    const json::object* fields = error ? nullptr : reply.if_object();
    const auto read = [&](std::string_view key) { return fields ? values::TextIn(*fields, key) : ""; };
    if (!fields || fields->contains("err") || read("code") == FAIL || read("openid").empty() || read("sessionkey").empty())
        return callback->LoginCallback(FAIL, "", "", "Login verification error");
    openid = read("openid");
    sessionkey = read("sessionkey");
    callback->LoginCallback(OK, openid, sessionkey, "login success");
}

/// Called by the SDK after a logout.
void SDKConnector::ZephykSDKLogoutCallBack(const std::string& text)
{
    const Answer answer(text);
    if (answer.IsOk()) {
        openid = sessionkey = "";
        ZephykSDKHideFloatView();
    }
    callback->LogoutCallback(answer.IsOk(), answer.Text("msg"));
}

void SDKConnector::ZephykSDKPayCallBack(const std::string& text)
{
    callback->PurchaseCallback(Answer(text).IsOk(), Answer(text).Text("msg"));
}
void SDKConnector::ZephykSDKPayCancelCallBack(const std::string&) { callback->PurchaseCanceledCallback(); }
void SDKConnector::ZephykSDKDoExitCallBack(const std::string&) { callback->ExitCallback(); }
void SDKConnector::ZephykSDKCheckOrderCallBack(const std::string& text)
{
    callback->OrderCheckCallback(Answer(text).IsOk(), Answer(text).Text("msg"));
}

/// Called when the SDK has sent the prices of products.
void SDKConnector::ZephykSDKSkuDetailsCallBack(const std::string& text)
{
    const Answer answer(text);
    if (answer.Has("details") && !answer.object.at("details").is_null()) {
        const json::value list = json::parse(answer.Text("details"));
        std::vector<ZephykSkuDetail> details;
        for (const json::value& detail : list.as_array())
            details.emplace_back().setData(detail);
        _details = std::move(details); // after an exception, the known prices stay
    }
    callback->SkuCallback(_details);
}
