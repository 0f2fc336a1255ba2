#include "boot/cover/cover.h"

#include "boot/cover/coverstage.h"
#include "boot/cover/gameentry.h"
#include "boot/cover/notice.h"
#include "boot/role/perspective.h"
#include "core/application.h"
#include "core/constutility.h"
#include "core/datetime.h"
#include "core/device/zephykutil.h"
#include "core/gameconfig.h"
#include "core/gamevo.h"
#include "core/globaldata.h"
#include "core/languagecoverdata.h"
#include "core/messagebus.h"
#include "core/prefs.h"
#include "core/uservo.h"
#include "data/base/baseidset.h"
#include "data/base/dataport.h"
#include "data/dress/port.h"
#include "data/options/port.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "game/debug/loadtest.h"
#include "game/func.h"
#include "game/singleton.h"
#include "net/request.h"
#include "net/socketcontroller.h"
#include "net/socketserver.h"
#include "net/timerglobal.h"
#include "platform/values/convert.h"
#include "platform/values/members.h"
#include "sdk/sdk.h"
#include "sdk/vessikarsdk.h"
#include "ui/common/notices/tipport.h"
#include "ui/framework/views/uiviewswitcher.h"

namespace {

/// Returns an account's name as anybody beside the player may read it. Of a phone number, that is only the beginning and the end.
std::string Discreet(std::string account) { return Func::isMobile(account) ? account.replace(3, 4, "****") : account; }

constexpr int32_t wrongData = 70, noReply = 96, defaultName = 162; // numbers of texts
constexpr auto serverList = "Account.Servers", startPanel = "Account.Start";

}

// ---- List of servers ----

void Cover::GetServers(const std::string& openid, const std::string& sessionkey)
{
    VessikarSDK::isLogin = true;
    if (openid != UserVO::openid) { // the server was selected by another player
        curServer.clear();
        startServerCell->SetData({});
    }
    SDKConnector::openid = UserVO::openid = openid;
    SDKConnector::sessionkey = UserVO::sessionkey = sessionkey;
    UserVO::channelid = std::to_string(GlobalData::I()->channelID());
    Prefs().Set("OpenId", json::value_from(openid));
    Secrets().Set(Func::GetGamePrefsSessionKey(), sessionkey);
    Prefs().Set("WorldIP", json::value_from(GameVO::WorldIP()));
    Prefs().Set("WorldPort", json::value_from(std::to_string(GameVO::WorldPort())));
    WithWorldServer(&Cover::AskForServers);
}

/// Calls `next` when there is a connection to the world server. After a failed login, the connection still leads to a game server, and an
/// unused one may have been closed.
void Cover::WithWorldServer(void (Cover::*next)())
{
    if (GameVO::status == GameVO::GameStatus::InWorld && SocketServer::connected())
        return (this->*next)();
    SocketController::connectWorld([self = Ref<Cover>(*this), next](const json::object&) {
        GameVO::status = GameVO::GameStatus::InWorld;
        if (self)
            (self.Get()->*next)();
    });
}

void Cover::AskForServers() { Request("World.servers").Send(*this, &Cover::TakeServers, &Cover::NoServers); }

/// Shows the login form, which a player with a saved login hasn't seen yet.
void Cover::NoServers()
{
    VessikarSDK::isLogin = false; // the world server has refused the login
    if (VessikarSDK::SDKConnect()->IsShowSDKLogin())
        bgPressed->Shown(true);
    else
        ShowAccountLogin();
}

/// Called when the list of servers has arrived.
void Cover::TakeServers(const json::object& reply)
{
    txtContent += " gs-s"; // for finding out where a start hangs
    const json::array& servers = reply.at("servers").as_array();
    UIViewSwitcher::SetState("Account.Select", ViewState::Hide);
    UserVO::dsessionkey = values::TextIn(reply, "dsessionkey");
    UserVO::lastzone = UserVO::zoneid = values::TextIn(reply, "lastzone");
    accounts.clear();
    if (reply.contains("accounts"))
        for (const json::value& role : reply.at("accounts").as_array())
            accounts[values::ParsedInt(role.at("zoneid"))] = role.as_object();
    GameVO::Channels(reply.contains("channel") ? values::TextIn(reply.at("channel").as_object(), "sids") : "");
    ViewServers(servers);
    const std::string& platform = VessikarSDK::SDKConnect()->PT();
    btnChange->Shown(isShowBtnChange && platform != "mi" && platform != "huawei");
    txtAccount->text = SDK::uid == UserVO::openid ? Escaped(Discreet(SDK::account)) : ""; // a publisher's player has no account here
    ChooseNotices();
    world.Create("TimerGlobal")->Add<TimerGlobal>(); // keeps the connection alive from now on
}

/// Decides whether the notice opens by itself: once a day, unless the player has switched that off. The two preferences are 0 if it should
/// open, 1 if not, and -1 before the first start.
void Cover::ChooseNotices() const
{
    const DateTime now = DateTime::FromStamp(int64_t(world.clock.WallNow()));
    const std::string today = fmt::format("{}-{:02}-{:02}", now.year, now.month, now.day);
    const bool isSameDay = Prefs().Get("NoticeTodayTime", "") == today;
    // without a server the list of servers is open, which the news would cover
    const bool hasServer = !curServer.empty() || !UserVO::lastzone.empty();
    NoticeBtn::isShowNotes = hasServer && Prefs().Get(isSameDay ? "NoticeShow" : "NoticeShowNew", -1) == 0;
    btnNote->object->Find<NoticeBtn>()->OpenOnce();
    if (isSameDay)
        return;
    Prefs().Set("NoticeTodayTime", json::value_from(today));
    Prefs().Set("NoticeShow", 0);
    Prefs().Set("NoticeShowNew", 0);
}

/// Shows the server that was selected last or, if there is none, the whole list.
void Cover::ViewServers(const json::array& servers)
{
    btnNote->Shown(true);
    bgPressed->Shown(false);
    listServer.clear();
    const std::string chosen = curServer.empty() ? UserVO::lastzone : values::TextIn(curServer, "id");
    for (const json::value& server : servers) {
        if (values::TextIn(server.as_object(), "id") == chosen)
            startServerCell->SetData(server.as_object());
        listServer.push_back(
            New<CellServerV2_VO>(server.as_object(), UserVO::lastzone, accounts, [self = Ref<Cover>(*this)](const json::object& chosen) {
                if (self)
                    self->OnSelectServer(chosen);
            }));
    }
    UIViewSwitcher::SetState(startPanel, ViewState::Show);
    if (chosen.empty())
        return OnClickSelectServer();
    isEnterGame = true;
}

void Cover::OnSelectServer(const json::object& server)
{
    curServer = server;
    startServerCell->SetData(server);
    UIViewSwitcher::SetState(serverList, ViewState::Hide);
}

void Cover::OnClickSelectServer()
{
    if (listServer.empty())
        return;
    serverListUI->SetData(listServer);
    UIViewSwitcher::SetState(serverList, ViewState::Show, {}, { .additional = true, .queued = true });
}

// ---- Entering a server ----

/// Enters the server that the start panel shows. If it shows none, opens the list for an account that has no server yet. For any other
/// account, the list lacks its last server, so the game's data are wrong.
void Cover::OnClickEnterCurrentZone()
{
    if (isStart)
        return;
    HideNews();
    curServer = startServerCell->data;
    if (!curServer.empty())
        return WithWorldServer(&Cover::AskForZone);
    if (UserVO::lastzone.empty())
        return OnClickSelectServer();
    TipPort::ViewSysErr(LanguageCoverData::GetCover(wrongData), [] { Application::Quit(); });
}

/// Closes the window with the news, which covers what comes next. It stores its setting only when it is closed.
void Cover::HideNews()
{
    if (const auto news = world.Find<Notice>())
        news->onClickHide();
}

void Cover::AskForZone()
{
    UserVO::zoneid = values::TextIn(curServer, "id");
    UserVO::zoneName = values::TextIn(curServer, "name");
    Request("World.enterZone").Send(*this, &Cover::ZoneEntered);
}

/// Connects to the game server of the selected zone.
void Cover::ZoneEntered(const json::object& reply)
{
    GameVO::status = GameVO::GameStatus::OutGame;
    UserVO::uid = values::ParsedInt(reply.at("uid"));
    if (reply.contains("dsessionkey"))
        // the key has changed if another device has logged in since the list of servers was loaded
        UserVO::dsessionkey = values::TextIn(reply, "dsessionkey");
    UserVO::roomPass = values::TextIn(reply, "roomPass");
    GameVO::IP = values::TextIn(curServer, "ip");
    GameVO::Port = values::ParsedInt(curServer.at("port"));
    SendRoomSettings();
    SocketController::connectGame([self = Ref<Cover>(*this)](const json::object&) {
        if (self)
            self->OnConnectGameServer();
    });
}

/// Sends the addresses of the room service for battles between players. Those that the server doesn't name stay as they are in the client's
/// settings.
void Cover::SendRoomSettings() const
{
    json::object settings;
    const auto add = [&](const char* name, const char* key) {
        settings[name] = curServer.contains(key) ? json::value_from(values::TextIn(curServer, key)) : json::value();
    };
    const auto addNumber
        = [&](const char* name, const char* key, int32_t missing) { settings[name] = values::IntIn(curServer, key, missing); };
    add("appIp", "ip");
    add("appLocalIp", "localIp");
    addNumber("appPort", "port", -1);
    for (const char* same : { "roomnetAppId", "rumqCodeV", "rumqLobby", "rumqMLobby", "rumqPVELobby" })
        add(same, same);
    add("roomnetIP", "roomnetIp");
    add("roomnetLocalIP", "roomnetLocalIp");
    addNumber("roomnetPort", "roomnetPort", -1);
    add("masterIP", "masterIp");
    add("masterLocalIP", "masterLocalIp");
    addNumber("masterPort", "masterPort", -1);
    addNumber("useNameServer", "useNameServer", 0);
    MessageBus::SendMessage(ConstUtility::MESSAGENETWORKSETTING, New<json::object>(std::move(settings)));
}

/// Logs in to the game server.
void Cover::OnConnectGameServer()
{
    if (ST::T("")) // a load test runs instead of the login
        return;
    if (const int32_t earlier = DataPort::user->Uid(); earlier != 0 && earlier != UserVO::uid)
        DataPort::Reset(); // the answer to another player's login came after that player had given up
    SocketController::isUpdateBlock = true;
    json::object parameters = GameEntry::DeviceFacts();
    parameters["clientVersion"] = ZephykUtil::GetVersionCode();
    parameters["name"] = SDK::currentAccount();
    // In spite of its name, this request is the login.
    Request("Main.test", std::move(parameters)).Send(*this, &Cover::OnLogin, [](Cover&, const std::string& error) {
        SocketController::isUpdateBlock = false; // the next reply is to another request, so it must be loaded at once
        if (error == SocketServer::noAnswer) // the reason of a refusal was already shown
            TipPort::ViewSys(LanguageCoverData::GetCover(noReply));
    });
}

/// Creates the first role with a default name and enters the town, without asking the player. No screen has a button for this.
void Cover::noSelectHero()
{
    json::object parameters = GameEntry::DeviceFacts();
    parameters["name"] = LanguageCoverData::GetCover(defaultName);
    parameters["roleId"] = BaseIDSet::MAIN_ROLE.front();
    parameters["clientVersion"] = ZephykUtil::GetVersionCode();
    Request("Main.test", std::move(parameters)).Send(*this, &Cover::OnRoleMade);
}

/// Called when the first role was created. Enters the town.
void Cover::OnRoleMade()
{
    VessikarSDK::submitLogin(ZephykExtendDataInfo::Type_CreateRole);
    GameEntry::EnterTown(GameEntry::Came::New);
}

/// Called when the game server has accepted the login.
void Cover::OnLogin(const json::object& reply)
{
    DataPort::option->InitSetting(); // applies the player's own settings, since the player is known now
    // loads the hero's assets again when the costumes have changed
    DataPort::dress->OnCloseDress = [] { MessageBus::SendMessage(ConstUtility::MESSAGEPRELOADBATTLEASSET); };
    const bool isNewUser = reply.contains("newuser");
    if (isNewUser)
        OptionBLL::HearAll();
    isStart = true;
    Start(LeaveCover(isNewUser));
}

/// Waits until the tilted picture is back in its normal position, then opens the town or the opening scene.
Routine Cover::LeaveCover(bool isNewUser)
{
    if (const auto perspective = world.Find<Perspective>())
        co_await perspective->Rest();
    GameEntry::isLand = true;
    if (isNewUser) {
        SocketController::isUpdateBlock = false;
        GameEntry::TellOpening();
    } else {
        OnDownloadCompleted();
    }
}

// The reply to the login was held back until now. It must be loaded before the town opens.
void Cover::OnDownloadCompleted()
{
    SocketController::before(SocketController::updateData);
    SocketController::initLoadTip();
    VessikarSDK::submitLogin(ZephykExtendDataInfo::Type_EnterGame);
    MessageBus::SendMessage(ConstUtility::MESSAGEPRELOADAI);
    GameEntry::EnterTown(GameEntry::Came::Back);
}

// ---- Other buttons, and the time of the last login ----

void Cover::ChangeAccount()
{
    if (VessikarSDK::SDKConnect()->PT() == "kkk") // this publisher has its own window for that
        return VessikarSDK::showSwitchView();
    HideNews();
    UIViewSwitcher::SetState(startPanel, ViewState::Hide);
    bgPressed->Shown(VessikarSDK::SDKConnect()->IsShowSDKLogin());
    VessikarSDK::logout(/*lCover=*/false);
}

void Cover::OnClickNotice() { Notice::Open(); }

void Cover::LoginTimeSave()
{
    Prefs().Set(
        fmt::format("LoginTime{}", DataPort::user->data->uid), json::value_from(std::to_string(Singleton::Instance()->curServerTime())));
}

std::string Cover::LoginTimeGet() { return Prefs().Get(fmt::format("LoginTime{}", DataPort::user->data->uid), "0"); }
