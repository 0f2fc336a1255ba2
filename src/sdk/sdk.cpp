#include "sdk/sdk.h"

#include "core/gamevo.h"
#include "core/globaldata.h"
#include "core/languagecoverdata.h"
#include "core/log.h"
#include "core/prefs.h"
#include "core/theworld.h"
#include "core/uservo.h"
#include "game/func.h"
#include "net/socketcontroller.h"
#include "platform/device/device.h"
#include "platform/http/address.h"
#include "platform/http/client.h"
#include "platform/values/members.h"
#include "platform/values/utf8.h"
#include "sdk/vessikarsdk.h"

using values::TextIn;

namespace {

using Took = std::function<void(const json::object& reply)>;

const bool registered = OnFreshStart([] {
    for (std::string* text : { &SDK::account, &SDK::mobile, &SDK::email, &SDK::username, &SDK::uid, &SDK::sessionKey })
        text->clear();
    SDK::isVisitor = false;
});

std::string AddressOf(std::string_view action, http::Values values)
{
    values.insert(values.begin(), { "api", std::string(action) });
    values.emplace_back("channelid", std::to_string(GlobalData::I()->channelID()));
    return http::Address(GameVO::authURL(), values);
}

/// Stores the data of the account for the next start of the program, which uses the saved login.
void KeepFacts()
{
    json::object facts { { "uid", SDK::uid }, { "account", SDK::account }, { "username", SDK::username }, { "mobile", SDK::mobile },
        { "email", SDK::email } };
    if (SDK::isVisitor)
        facts["YK"] = 1;
    Secrets().Set(SDK::factsKey, json::serialize(facts));
}

/// Covers the screen until the reply arrives, so that, for example, the player can't create an account twice.
class Wait {
public:
    Wait() { SocketController::showLoading(); }
    ~Wait() { End(); }
    void End()
    {
        if (std::exchange(isShown_, false))
            SocketController::hideLoading();
    }

private:
    bool isShown_ = true;
};

/// Returns whether the player must wait for the reply. That isn't so for checks of form fields, during which the player can continue to
/// type.
bool IsWaitedFor(std::string_view action) { return !action.starts_with("User2.check"); }

/// Sends a request to the account service. Only the action and its result are logged, because addresses and replies contain passwords and
/// session keys.
void Ask(Component& asks, std::string_view action, http::Values values, Took took, SDK::Failed fail)
{
    const auto wait = IsWaitedFor(action) ? std::make_shared<Wait>() : nullptr;
    asks.world.Get<http::Client>().Send({ .address = AddressOf(action, std::move(values)), .seconds = 15 }, asks,
        [action = std::string(action), took = std::move(took), fail = std::move(fail), wait](const http::Reply& reply) {
            if (wait)
                wait->End();
            SDK::Sort(
                reply,
                [&](const json::object& object) {
                    spdlog::debug("{}: done", action);
                    took(object);
                    if (wait)
                        KeepFacts();
                },
                [&](const json::object& failure) {
                    spdlog::info("{}: refused with code {}", action, TextIn(failure, "code"));
                    if (fail)
                        fail(failure);
                });
        });
}

/// Returns a callback for replies whose content doesn't matter.
Took Only(SDK::Done done)
{
    return [done = std::move(done)](const json::object&) { done(); };
}

/// Stores the new session key after a change of the password, which makes all other logins of the account invalid.
void KeepLogin(const json::object& reply)
{
    const std::string key = TextIn(reply, "sessionkey");
    if (key.empty() || TextIn(reply, "uid") != UserVO::openid)
        return;
    SDK::sessionKey = UserVO::sessionkey = key;
    Secrets().Set(Func::GetGamePrefsSessionKey(), key);
    if (GameVO::status == GameVO::GameStatus::InGame) // the game server distrusts the login until a request contains the new key
        SocketController::api("Main.socket_hold_link", {}, {}, {}, Curtain::Hide);
}

/// Returns a callback for the reply to a request for a verification code.
Took Code(SDK::Sent sent)
{
    return [sent = std::move(sent)](const json::object& reply) { sent({ TextIn(reply, "token"), reply.contains("isWithHost") }); };
}

/// Returns whether a reply contains only readable texts of limited length. Its values are stored and sent with every later request; if
/// servers couldn't read them, nobody could log in on this device again.
bool IsFit(const json::object& reply)
{
    return std::ranges::all_of(reply, [](const auto& member) {
        constexpr size_t longest = 1000;
        const std::string text = values::TextForm(member.value());
        return text.size() <= longest && values::IsText(text);
    });
}

/// Returns the failure that is reported for a reply that can't be read.
json::object Unreadable(const std::string& body)
{
    const std::string message = LanguageCoverData::GetCover(124); // "The server's answer couldn't be read. Please try again."
    return { { "msg", body }, { "err", message }, { "code", 0 } };
}

/// Reads uid and session key from a reply. If one of them is missing, the login has failed.
bool TakeIdentity(const json::object& reply, const SDK::Failed& fail)
{
    if (TextIn(reply, "uid").empty() || TextIn(reply, "sessionkey").empty()) {
        if (fail)
            fail(Unreadable(""));
        return false;
    }
    SDK::uid = TextIn(reply, "uid");
    SDK::sessionKey = TextIn(reply, "sessionkey");
    return true;
}

/// Reads the data of an account from a reply. Missing values are cleared, so that none from the previous account remain.
void TakeFacts(const json::object& reply, const std::string& name, bool isVisitor)
{
    SDK::account = name;
    SDK::username = reply.contains("username") ? TextIn(reply, "username") : name;
    SDK::mobile = TextIn(reply, "mobile");
    SDK::email = TextIn(reply, "email");
    SDK::isVisitor = isVisitor;
    SDK::MarkGuest(SDK::username, isVisitor);
}

/// Clears the data of the previous account, which a new one doesn't have.
void BeginRegistration() { SDK::mobile = SDK::email = ""; }

}

/// Passes the content of a reply to `success` or, if something went wrong, to `fail`.
void SDK::Sort(const http::Reply& reply, const Took& success, const Failed& fail)
{
    if (!reply.error.empty())
        return fail({ { "code", -1 } });
    boost::system::error_code error;
    const json::value value = json::parse(reply.body, error);
    const json::object* object = error ? nullptr : value.if_object();
    if (!object || !IsFit(*object))
        return fail(Unreadable(object ? "" : reply.body));
    object->contains("err") || reply.status >= 400 ? fail(*object) : success(*object);
}

void SDK::Login(Component& asks, const std::string& name, const std::string& password, LoggedIn success, Failed fail)
{
    Ask(
        asks, "User2.login", { { "username", name }, { "password", password } },
        [=](const json::object& reply) {
            if (!TakeIdentity(reply, fail))
                return;
            VessikarSDK::isLogin = true;
            TakeFacts(reply, name, /*isVisitor=*/reply.contains("YK"));
            success(uid, sessionKey);
        },
        fail);
}

void SDK::Register(
    Component& asks, const std::string& name, const std::string& password, const std::string& address, LoggedIn success, Failed fail)
{
    BeginRegistration();
    Ask(
        asks, "User2.register", { { "username", name }, { "password", password }, { "email", address } },
        [=](const json::object& reply) {
            if (!TakeIdentity(reply, fail))
                return;
            TakeFacts(reply, name, /*isVisitor=*/false);
            success(uid, sessionKey);
        },
        fail);
}

void SDK::Register2(
    Component& asks, const std::string& number, const std::string& password, const std::string& token, LoggedIn success, Failed fail)
{
    BeginRegistration();
    Ask(
        asks, "User2.register2", { { "mobile", number }, { "password", password }, { "token", token } },
        [=](const json::object& reply) {
            if (!TakeIdentity(reply, fail))
                return;
            TakeFacts(reply, number, /*isVisitor=*/false);
            mobile = number;
            success(uid, sessionKey);
        },
        fail);
}

void SDK::RegisterVisitor(Component& asks, VisitorMade success, Failed fail)
{
    BeginRegistration();
    Ask(
        asks, "User2.register1", {},
        [=](const json::object& reply) {
            if (!TakeIdentity(reply, fail))
                return;
            VessikarSDK::isLogin = true;
            TakeFacts(reply, TextIn(reply, "username"), /*isVisitor=*/true);
            success(uid, sessionKey, TextIn(reply, "username"), TextIn(reply, "password"));
        },
        fail);
}

void SDK::CheckUserName(Component& asks, const std::string& name, Done success, Failed fail)
{
    Ask(asks, "User2.checkName", { { "username", name } }, Only(success), fail);
}
void SDK::CheckUserName2(Component& asks, const std::string& name, Done success, Failed fail)
{
    Ask(asks, "User2.checkName2", { { "username", name } }, Only(success), fail);
}
void SDK::CheckMail(Component& asks, const std::string& address, Done success, Failed fail)
{
    Ask(asks, "User2.checkMail", { { "email", address } }, Only(success), fail);
}
void SDK::CheckMobile(Component& asks, const std::string& number, Done success, Failed fail)
{
    if (VessikarSDK::isLogin && number == currentAccount())
        return success(); // an account that was registered with this phone number can connect it again
    Ask(asks, "User2.checkMobile", { { "mobile", number } }, Only(success), fail);
}
void SDK::CheckToken(Component& asks, const std::string& name, const std::string& token, Done success, Failed fail)
{
    Ask(asks, "User2.checkToken", { { "username", name }, { "token", token } }, Only(success), fail);
}
void SDK::CheckToken2(Component& asks, const std::string& number, const std::string& token, Done success, Failed fail)
{
    Ask(asks, "User2.checkToken2", { { "mobile", number }, { "token", token } }, Only(success), fail);
}
void SDK::SendCode(Component& asks, const std::string& name, Sent success, Failed fail)
{
    Ask(asks, "User2.token", { { "username", name } }, Code(success), fail);
}
void SDK::SendCode2(Component& asks, const std::string& number, Sent success, Failed fail)
{
    Ask(asks, "User2.token2", { { "mobile", number } }, Code(success), fail);
}
void SDK::SendCode3(Component& asks, const std::string& name, Sent success, Failed fail)
{
    Ask(asks, "User2.token3", { { "username", name } }, Code(success), fail);
}

void SDK::ResetPassword(
    Component& asks, const std::string& name, const std::string& token, const std::string& newPwd, Done success, Failed fail)
{
    Ask(
        asks, "User2.resetPass", { { "username", name }, { "password", newPwd }, { "token", token } },
        [=](const json::object& reply) {
            KeepLogin(reply);
            // this is the current account, whichever of its names was given
            if (VessikarSDK::isLogin && TextIn(reply, "uid") == UserVO::openid)
                changeHistory(currentAccount(), newPwd);
            success();
        },
        fail);
}

void SDK::ChangePassword(Component& asks, const std::string& oldPwd, const std::string& newPwd, Done success, Failed fail)
{
    Ask(
        asks, "User2.changePass", { { "username", currentAccount() }, { "password", oldPwd }, { "password2", newPwd } },
        [=](const json::object& reply) {
            KeepLogin(reply);
            success();
        },
        fail);
}

void SDK::ChangeName(Component& asks, const NewName& change, Done success, Failed fail)
{
    Ask(
        asks, "User2.changeName",
        { { "username", change.username }, { "password", change.pwd }, { "username2", change.username2 }, { "password2", change.pwd2 },
            { "email", change.email } },
        [=](const json::object& reply) {
            KeepLogin(reply);
            isVisitor = false;
            username = account = change.username2;
            email = change.email;
            success();
        },
        fail);
}

void SDK::BoundEmail(
    Component& asks, const std::string& name, const std::string& password, const std::string& address, Done success, Failed fail)
{
    Ask(asks, "User2.boundEmail", { { "username", name }, { "password", password }, { "email", address } }, Only(success), fail);
}

void SDK::BoundMobile(Component& asks, const std::string& name, const std::string& password, const std::string& number,
    const std::string& token, Done success, Failed fail)
{
    Ask(
        asks, "User2.boundMobile", { { "username", name }, { "password", password }, { "mobile", number }, { "token", token } },
        [=](const json::object&) {
            mobile = account = number;
            isVisitor = false;
            addHistory(number, password);
            success();
        },
        fail);
}

void SDK::UnBoundMobile(Component& asks, const std::string& number, const std::string& token, Done success, Failed fail)
{
    Ask(
        asks, "User2.unBoundMobile", { { "mobile", number }, { "token", token } },
        [=](const json::object& reply) {
            const auto history = getHistory();
            const std::string* kept = history.Find(number);
            const std::string password = kept ? *kept : currentPassword();
            mobile = "0";
            account = username;
            isVisitor = reply.contains("YK");
            removeHistory(number);
            addHistory(account, password);
            success();
        },
        fail);
}

void SDK::Recall(const std::string& openid)
{
    boost::system::error_code error;
    const json::value kept = json::parse(Secrets().Get(factsKey), error);
    const json::object facts = !error && kept.is_object() && TextIn(kept.as_object(), "uid") == openid ? kept.as_object() : json::object();
    TakeFacts(facts, facts.empty() ? currentAccount() : TextIn(facts, "account"), /*isVisitor=*/facts.contains("YK"));
    uid = openid;
    sessionKey = Secrets().Get(Func::GetGamePrefsSessionKey());
}

void SDK::LogErr(const std::string& openid, const std::string& text)
{
    if (!GameVO::authURL().empty() && HasWorld())
        TheWorld().Get<http::Client>().Send({ .address = AddressOf("Client.err", { { "openid", openid }, { "msg", text } }) });
}

std::string SDK::Code2Msg(const json::object& failure)
{
    constexpr int32_t waitSeconds = 201, waitMinutes = 203, askHost = 205;
    constexpr int64_t minute = 60;
    if (failure.contains("isWithHost")) // the host of the server must send the code, which can take days
        return LanguageCoverData::GetCover(askHost);
    const int64_t seconds = values::LongIn(failure, "seconds");
    return seconds <= 0     ? Code2Msg(TextIn(failure, "code"))
        : seconds <= minute ? LanguageCoverData::GetCover(waitSeconds, { seconds })
                            // rounded up; the time can become longer if others keep guessing the password
                            : LanguageCoverData::GetCover(waitMinutes, { (seconds + minute - 1) / minute });
}

std::string SDK::Code2Msg(std::string_view code)
{
    static const std::map<std::string_view, int32_t> texts { { "0", 124 }, { "-1", 125 }, { "1001", 126 }, { "1002", 127 }, { "1003", 128 },
        { "1004", 129 }, { "1005", 130 }, { "1006", 131 }, { "1007", 132 }, { "1008", 133 }, { "1009", 134 }, { "1010", 135 },
        { "1011", 136 }, { "1012", 137 }, { "1013", 138 }, { "1014", 139 }, { "1015", 140 }, { "1016", 141 }, { "1017", 142 },
        { "1018", 164 }, { "1019", 202 } };
    const auto text = texts.find(code);
    return text == texts.end() ? "" : LanguageCoverData::GetCover(text->second);
}

bool SDK::OpenDeclare() { return device::OpenAddress(GameVO::URL_DECLARE()); }
