#include "net/socketcontroller.h"

#include "assets/loading/loader.h"
#include "core/above/notices.h"
#include "core/above/publisher.h"
#include "core/application.h"
#include "core/device/zephykutil.h"
#include "core/gamevo.h"
#include "core/globaldata.h"
#include "core/languagecoverdata.h"
#include "core/log.h"
#include "core/theworld.h"
#include "net/replykeys.h"
#include "net/socketserver.h"
#include "net/timerglobal.h"
#include "platform/ui/lastclick.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "core/uservo.h"

bool SocketController::isServerMode = false;
bool SocketController::isUpdateBlock = false;
json::object SocketController::updateData;
std::function<bool(std::string_view, const json::object&, const SocketController::Answered&)> SocketController::answersOffline;
std::function<void(json::object&)> SocketController::changesReply;
std::function<void()> SocketController::loginFailed, SocketController::logOut;
SocketController::Answered SocketController::loginAgain;

namespace {

std::vector<std::string> getDbs; // names of data sets that the next request asks for

const bool isFresh = OnFreshStart([] {
    SocketController::isServerMode = SocketController::isUpdateBlock = false;
    SocketController::updateData.clear();
    SocketController::answersOffline = nullptr;
    SocketController::changesReply = nullptr;
    getDbs.clear();
});

/// Adds the player's login to the parameters of a request.
void AddIdentity(json::object& parms)
{
    if (!UserVO::skipV.empty()) { // a battle server, which has no login
        parms["skipV"] = UserVO::skipV;
        return;
    }
    parms["uid"] = std::to_string(UserVO::uid);
    parms["openid"] = UserVO::openid;
    parms["channelid"] = UserVO::channelid;
    parms["sessionkey"] = UserVO::sessionkey;
    parms["zoneid"] = UserVO::zoneid;
    parms["dsessionkey"] = UserVO::dsessionkey;
    parms["RSize"] = TimerGlobal::SEVER_TIME();
    parms["acid"] = above::publisher->Number();
    parms["clientVersion"] = ZephykUtil::GetVersionCode();
    parms["currency"] = ZephykUtil::GetLocaleCoinMark();
}

std::string InfoOf(const json::object& push) { return values::TextForm(push.at("info")); }

// Shows a message and then ends the game, because the account is used elsewhere or the server wants everybody to leave.
void EndGame(const json::object& push) { above::notices->ShowInFront({ .content = InfoOf(push), .onCancel = Application::Quit }); }
/// Like EndGame, but also closes the connection for good. Otherwise two devices with the same account would disconnect each other in turns.
void EndGameHere(const json::object& push)
{
    SocketServer::Leave();
    EndGame(push);
}

const bool quits = OnBroadcast("appQuit", EndGame), goesOffline = OnBroadcast("unline", EndGameHere);
const bool tells = OnBroadcast("msg", [](const json::object& push) { above::notices->ShowInFront({ .content = InfoOf(push) }); });

}

void SocketController::api(std::string_view name, json::object parms, Answered callback, Refused errorCallBack, Curtain curtain)
{
    if (callback && curtain == Curtain::Show)
        TheWorld().Get<LastClick>().UseUp(TheWorld().clock);
    if (answersOffline && answersOffline(name, parms, callback))
        return spdlog::info("Api No Server Need");
    parms["lang"] = std::max(static_cast<int32_t>(GlobalData::I()->currentLanguage()), 0);
    if (!getDbs.empty())
        parms["getDbs"] = values::Join(std::exchange(getDbs, {}));
    SocketServer::Call(name, std::move(parms), std::move(callback), std::move(errorCallBack), curtain, AddIdentity);
}

void SocketController::api2(std::string_view name, json::object parms)
{
    parms["1"] = 1;
    SocketServer::Call2(name, parms);
}

void SocketController::AddGetDbData(std::string_view name)
{
    if (std::ranges::find(getDbs, name) == getDbs.end())
        getDbs.emplace_back(name);
}

void SocketController::AddGetDbData(const std::vector<std::string>& names)
{
    for (const auto& name : names)
        AddGetDbData(name);
}

void SocketController::connectWorld(Answered onConnect)
{
    SocketServer::Init();
    SocketServer::Connect(GameVO::WorldIP(), GameVO::WorldPort(), std::move(onConnect), [](const json::object& event) {
        if (loginAgain)
            loginAgain(event);
    });
}

void SocketController::connectGame(Answered onConnect)
{
    SocketServer::Init();
    if (GameVO::Port != GameVO::WorldPort())
        return SocketServer::Connect(GameVO::IP, GameVO::Port, std::move(onConnect));
    spdlog::error("Connect to :{}:{}", GameVO::IP, GameVO::Port);
    // "Can't connect to this server."
    TipDialogVo vo { .content = LanguageCoverData::GetCover(200), .isAnswer = true, .isHidCancel = true, .isClickBackClose = false };
    vo.enterBtnName = LanguageCoverData::GetCover(94); // "OK"
    above::notices->ShowInFront(std::move(vo));
}

void SocketController::showLoading() { Loader::Show(); }
void SocketController::hideLoading() { Loader::Hide(); }
