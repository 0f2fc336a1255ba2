#include "boot/cover/cover.h"

#include "assets/packs/bundlecache.h"
#include "boot/account/optionssession.h"
#include "core/gamevo.h"
#include "core/globaldata.h"
#include "core/languagecoverdata.h"
#include "core/prefs.h"
#include "boot/cover/logoscript.h"
#include "data/options/gamesetting.h"
#include "game/func.h"
#include "net/socketcontroller.h"
#include "sdk/sdk.h"
#include "sdk/vessikarsdk.h"
#include "platform/values/lists.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/views/uiviewmanager.h"
#include "ui/framework/views/uiviewswitcher.h"

DESCRIBE(AccountCell, txtName, removeAccount)

namespace {

std::string Text(int32_t id) { return LanguageCoverData::GetCover(id); }

constexpr auto accountLogin = "Account.Select";

}

/// Connects to the world server as soon as the publisher's services and the assets are ready.
Routine Cover::WaitForConnection()
{
    co_await Until([] { return VessikarSDK::inited && LogoScript::instance() && LogoScript::instance()->isOK; });
    const std::string wasHere = GlobalData::I()->productName + "FirstOptionBLLt";
    // At the first start on a device, the start scene glows. After the login, OptionBLL::ChooseQuality adapts the quality to the processor.
    if (Prefs().Get(wasHere, 0) == 0) {
        Prefs().Set(wasHere, 1);
        M::Settings::GameSetting::SetSceneResolution(/*quality=*/1);
        M::Settings::GameSetting::IsHDR(true);
    }
    txtContent += " cw-s"; // for finding out where a start hangs
    OnClickToConnectWorld();
}

/// Connects to the world server, unless there is a connection already.
void Cover::OnClickToConnectWorld()
{
    if (GameVO::status == GameVO::GameStatus::InWorld)
        return showLogin();
    SocketController::connectWorld([self = Ref<Cover>(*this)](const json::object&) {
        if (self)
            self->EndConnect();
    });
}

/// Continues with the login when the client is connected to the world server. If it can't connect, net/recovery.cpp tells the player.
void Cover::EndConnect()
{
    isConnectToWorld = true;
    GameVO::status = GameVO::GameStatus::InWorld;
    bgPressed->Shown(false);
    showLogin();
}

void Cover::showLogin()
{
    if (VessikarSDK::isLogin)
        GetServers(SDKConnector::openid, SDKConnector::sessionkey);
    else
        VessikarSDK::login(ZephykSDKLoginType::LoginType_None);
}

// ---- Login with the publisher ----

/// Called after a login with the publisher's SDK. Without an SDK, the saved login is used, or the player must log in here.
void Cover::OnSDKLoginSucceed(const std::string& code, const std::string& uid, const std::string& sessionkey)
{
    if (code == SDKConnector::OK && !uid.empty() && !sessionkey.empty()) {
        pause_ = 1; // seconds; each failure doubles it
        return GetServers(uid, sessionkey);
    }
    if (code != SDKConnector::LOGIN_WITHOUT_SDK)
        return AskAgain();
    if (!HasSavedLogin())
        return ShowAccountLogin();
    SDK::Recall(Prefs().Get("OpenId", ""));
    GetServers(SDK::uid, SDK::sessionKey);
}

/// Requests a login from the publisher's SDK after a pause that becomes longer each time. Without a network the SDK fails at once, so the
/// requests would never stop.
void Cover::AskAgain()
{
    const auto ask = [](double seconds) -> Routine {
        co_await RealSeconds(seconds);
        VessikarSDK::login(ZephykSDKLoginType::LoginType_None);
    };
    Start(ask(pause_));
    pause_ = std::min(pause_ * 2, 30.0);
}

/// Returns whether this device has stored a login for the same world server, and the player hasn't logged out.
bool Cover::HasSavedLogin() const
{
    return !VessikarSDK::isLogOut && !Prefs().Get("OpenId", "").empty() && !Secrets().Get(Func::GetGamePrefsSessionKey()).empty()
        && Prefs().Get("WorldIP", "") == GameVO::WorldIP() && Prefs().Get("WorldPort", "") == std::to_string(GameVO::WorldPort());
}

void Cover::OnClickBtnIOSAccount(int32_t index)
{
    const std::array types { ZephykSDKLoginType::LoginType_AppleSign, ZephykSDKLoginType::LoginType_Facebook,
        ZephykSDKLoginType::LoginType_Google };
    if (index >= 0 && index < static_cast<int32_t>(types.size()))
        VessikarSDK::login(types[index]);
}

void Cover::OnClickAndroidFacebook() { VessikarSDK::login(ZephykSDKLoginType::LoginType_Facebook); }
void Cover::onClickOpenGoogle() { VessikarSDK::login(ZephykSDKLoginType::LoginType_Google); }

// ---- Login with the game's own accounts ----

/// Shows the login form, unless the player is filling in another one.
void Cover::ShowAccountLogin()
{
    if (std::ranges::none_of(std::array { "Account.Register", "Account.Forgot", "Account.Bound" }, &UIViewManager::HasPanelActiv))
        UIViewSwitcher::SetState(accountLogin, ViewState::Show);
}

void Cover::OnClickAccountLogin()
{
    const std::string account = inputAccount->text, password = inputPassword->text;
    if (values::Utf16Length(account) < 4)
        return TipPort::ViewSys(Text(49)); // the name is too short
    if (values::Utf16Length(password) < 6)
        return TipPort::ViewSys(Text(50)); // the password is too short
    SDK::Login(
        *this, account, password,
        [=, self = Ref<Cover>(*this)](const std::string& uid, const std::string& key) { self->EnterNew(account, password, uid, key); },
        [self = Ref<Cover>(*this)](const json::object& failure) { self->Refused(failure); });
}

/// Creates a guest's account, whose password only this device knows, and logs in with it.
void Cover::OnClickVisitorLogin()
{
    SDK::RegisterVisitor(
        *this,
        [self = Ref<Cover>(*this)](const auto& uid, const auto& key, const auto& name, const auto& password) {
            self->EnterNew(name, password, uid, key);
            // the generated password exists only on this device, so the player must know that it couldn't be stored
            if (const std::string cause = NoRoom(1 << 20); !Secrets().IsSaved() && !cause.empty())
                TipPort::ViewDialogTop(cause);
        },
        [self = Ref<Cover>(*this)](const json::object& failure) { self->Refused(failure); });
}

void Cover::EnterNew(const std::string& account, const std::string& password, const std::string& openid, const std::string& sessionkey)
{
    SDK::addHistory(account, password);
    OptionsSession::pwInit = password;
    FillAccounts();
    GetServers(openid, sessionkey);
}

void Cover::Refused(const json::object& failure)
{
    TipPort::ViewSys(SDK::Code2Msg(failure));
    ShowAccountLogin();
}

void Cover::FillLogin() { ShowLogin(SDK::currentAccount(), SDK::currentPassword()); }

void Cover::ShowLogin(const std::string& account, const std::string& password)
{
    inputAccount->text = account;
    inputPassword->text = password;
}

void Cover::FillAccounts()
{
    dropDownAccount->Shown(false);
    std::vector<std::string> names;
    const auto history = SDK::getHistory();
    for (const auto& [name, password] : history)
        names.insert(names.begin(), name);
    const std::string latest = SDK::latestAccount();
    if (!latest.empty())
        SDK::makeCurrent(latest, *history.Find(latest));
    dropDownAccount->Rows(names);
    btnAccounts->Shown(!names.empty());
    const bool isNew = latest.empty(); // without an account, the button for guests is highlighted instead of the login
    btnLogin->frame = isNew ? "quiet" : "gold";
    btnVisitor->frame = isNew ? "gold" : "quiet";
    FillLogin();
}

void Cover::OnClickAccounts() { dropDownAccount->Shown(!dropDownAccount->Shown()); }
void Cover::HideAccounts() { dropDownAccount->Shown(false); }

/// Called when the player has chosen another account from the list.
void Cover::onDropDownChanged(int32_t row)
{
    const std::string name = *dropDownAccount->Rows().at(row).Value<std::string>();
    const auto history = SDK::getHistory();
    SDK::makeCurrent(name, history.Has(name) ? history.At(name) : ""); // the other forms also use this account now
    FillLogin();
    dropDownAccount->Shown(false);
}

void AccountCell::Show(const Any& data) { txtName->text = data ? *data.Value<std::string>() : ""; }

void AccountCell::removeAccount()
{
    const std::string name = txtName->text;
    // "[{0}] is a guest account without a password. …", "Remove the account [{0}] from the list?"
    TipPort::ViewAnswer(LanguageCoverData::GetCover(SDK::IsGuest(name) ? 199 : 48, { name }), [name] {
        SDK::removeHistory(name);
        if (Cover::instance())
            Cover::instance()->FillAccounts();
    });
}
