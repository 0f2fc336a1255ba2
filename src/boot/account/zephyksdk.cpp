#include "boot/account/zephyksdk.h"

#include "core/languagecoverdata.h"
#include "sdk/sdk.h"
#include "core/gamevo.h"
#include "core/prefs.h"
#include "net/socketcontroller.h"
#include "platform/device/device.h"
#include "platform/http/address.h"
#include "platform/http/client.h"
#include "platform/ui/templates.h"
#include "platform/values/convert.h"
#include "platform/world.h"
#include "sdk/responder.h"
#include "ui/common/dialogs/tipsimple.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/views/uicontroller.h"

#include <fmt/format.h>

#include <thread>

DESCRIBE(sdk::ZephykBaseSDK, host)
DESCRIBE(sdk::ZephykSDK)
DESCRIBE(sdk::ZephykTWSDK)
DESCRIBE(sdk::LoginPanel, inputUserName, inputPassword, inputEmail, OnClickLogin, OnClickRegister, OnClickAddEmail, OnClickResetPass)

namespace sdk {

namespace {

constexpr int32_t mostRepeats = 3;

/// Adds the error text for the code in the service's reply.
void ErrorMessageHandler(json::object& data)
{
    static const std::map<std::string, int> keys { { "1001", 11 }, { "1002", 12 }, { "1003", 13 }, { "1004", 14 }, { "1005", 15 },
        { "1006", 16 }, { "1007", 17 }, { "1008", 18 }, { "1009", 19 }, { "1010", 10 }, { "1011", 21 }, { "1012", 22 }, { "1013", 23 },
        { "1014", 24 }, { "1015", 25 } };
    const json::value* code = data.if_contains("code");
    const auto key = code ? keys.find(values::TextForm(*code)) : keys.end();
    if (key != keys.end())
        data["err"] = fmt::format("ZephykSDK.{}", key->second);
}

/// Parses a reply. If that fails, it returns an error with a code for which SDK::Code2Msg has a text.
json::object Read(const std::string& text, const char* noAnswer, const char* unreadable)
{
    if (text.empty())
        return { { "err", noAnswer }, { "code", -1 } };
    boost::system::error_code error;
    const json::value value = json::parse(text, error);
    return !error && value.is_object() ? value.as_object() : json::object { { "err", unreadable }, { "code", 0 } };
}

/// Sends a request and blocks until the answer arrives, which is empty after a failure. It uses a separate World with its own inbox, so
/// that no other answers are handled during this time.
std::string SendRequest(const std::string& address)
{
    World aside;
    const auto transfer = aside.Get<http::Client>().Send({ .address = address, .seconds = 10 });
    while (!transfer->IsDone()) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        aside.inbox.Run();
    }
    return transfer->Answer().IsGood() ? transfer->Answer().body : "";
}

}

void ZephykBaseSDK::Init()
{
    if (host.empty())
        host = GameVO::authURL();
    const Ref<GameObject> own = world.Find("CanvasLogin"), place = own ? own : UIController::Canvas();
    if (!place || curUI)
        return;
    curUI = templates.Make<LoginPanel>("loginPanel", *place->transform);
    curUI->sdk = *this;
}

void ZephykBaseSDK::setShow(bool bl)
{
    if (curUI)
        curUI->Shown(bl);
}

/// Hides the waiting screen of a running request, because its reply will be ignored.
void ZephykBaseSDK::OnDestroy()
{
    if (isWaiting_)
        SocketController::hideLoading();
    if (curUI)
        curUI->object->Destroy();
}

// ---- Requests ----

ISDK::Reply ZephykBaseSDK::Login(const std::string& userName, const std::string& pass, Answered callBack)
{
    return Send("User.login", userName, pass, {}, std::move(callBack));
}

ISDK::Reply ZephykBaseSDK::Register(const std::string& userName, const std::string& pass, const std::string& email, Answered callBack)
{
    return Send("User.register", userName, pass, email, std::move(callBack));
}

ISDK::Reply ZephykBaseSDK::AddEmail(const std::string& userName, const std::string& pass, const std::string& email, Answered callBack)
{
    return Send("User.boundEmail", userName, pass, email, std::move(callBack));
}

/// Sends a request about an account. The reply is passed to `callBack`.
ISDK::Reply ZephykBaseSDK::Send(
    std::string apiName, const std::string& userName, const std::string& pass, std::optional<std::string> email, Answered callBack)
{
    userNameStr = userName;
    passwordStr = pass;
    Request request { std::move(apiName), { { "username", userName }, { "password", pass } }, std::move(callBack) };
    if (email)
        request.values.emplace_back("email", *email);
    Call(std::move(request));
    return {};
}

/// Sends a request to the account service, and covers the screen until the reply arrives.
void ZephykBaseSDK::Call(Request request)
{
    isWaiting_ = true;
    SocketController::showLoading();
    http::Values values { { "api", request.apiName } };
    values.insert(values.end(), request.values.begin(), request.values.end());
    Responder::CallServer(*this, http::Address(host, values),
        [self = Ref<ZephykBaseSDK>(*this), request = std::move(request)](const std::string& text) { self->wwwwCallBack(request, text); });
}

/// Handles the service's reply to a request. Without a reply, the request is sent again.
void ZephykBaseSDK::wwwwCallBack(Request request, const std::string& text)
{
    isWaiting_ = false;
    SocketController::hideLoading();
    if (text.empty() && request.tryingTimes++ < mostRepeats)
        return Call(std::move(request));
    json::object reply = Read(text, "ZephykSDK.1", "ZephykSDK.2");
    ErrorMessageHandler(reply);
    if (request.callBack)
        request.callBack(reply);
}

ISDK::Reply ZephykBaseSDK::Register1()
{
    SocketController::showLoading();
    std::string text;
    for (int32_t tryingTimes = 0; text.empty() && tryingTimes <= mostRepeats; ++tryingTimes)
        text = SendRequest(http::Address(host, { { "api", "User.register1" } }));
    SocketController::hideLoading();
    return Read(text, "ZephykSDK.3", "ZephykSDK.4");
}

/// Handles the reply to a login: shows the error, or stores the name and password for the next time.
void ZephykBaseSDK::onLogin(const json::object& data)
{
    if (const json::value* error = data.if_contains("err")) {
        const std::string words = SDK::Code2Msg(data);
        return TipPanel::showTip(words.empty() ? values::TextForm(*error) : words);
    }
    Prefs().Set("userNameLogin", userNameStr);
    Secrets().Set("passwordLogin", passwordStr);
    if (onLoginF)
        onLoginF(data);
}

// ---- Web pages ----

/// Returns the address of a page on the service's website, for the account that was used last.
std::string ZephykBaseSDK::Page(std::string_view name) const
{
    const size_t site = host.find('/', host.find("://") + 3);
    return http::Address(
        fmt::format("{}/auth/client/getPass/{}.php", host.substr(0, site), name), { { "username", Prefs().Get("userNameLogin", "") } });
}

void ZephykBaseSDK::ResetPass() { device::OpenAddress(Page("ResetPass")); }

// The address doesn't contain the password, because browsers store addresses in their history.
ISDK::Reply ZephykBaseSDK::editProfile(const std::string&, const std::string&)
{
    device::OpenAddress(Page("Profile"));
    return {};
}

// ---- Login panel ----

void LoginPanel::OnClickLogin()
{
    sdk->Login(inputUserName->text, inputPassword->text, [to = sdk](const json::object& reply) { to->onLogin(reply); });
}

void LoginPanel::OnClickRegister()
{
    sdk->Register(
        inputUserName->text, inputPassword->text, inputEmail->text, [to = sdk](const json::object& reply) { to->onLogin(reply); });
}

void LoginPanel::OnClickAddEmail()
{
    sdk->AddEmail(inputUserName->text, inputPassword->text, inputEmail->text, [to = sdk](const json::object& reply) {
        reply.contains("err") ? to->onLogin(reply) : TipPort::ViewSys(LanguageCoverData::GetCover(76)); // "Linked."
    });
}

}
