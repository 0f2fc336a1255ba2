#include "core/gamevo.h"
#include "core/log.h"
#include "core/game/singleton.h"
#include "data/tables/languagecoverdata.h"
#include "net/codec/frames.h"
#include "net/socketserver.h"
#include "platform/world.h"
#include "ui/common/notices/tipport.h"

// What happens when the servers don't answer.

namespace {

enum CoverText : int32_t { CheckTheNetwork = 96, WeakNetwork = 97 };

/// Those that run by themselves: the player needn't hear that they failed.
bool RunsByItself(std::string_view api) { return api == "Main.socket_hold_link" || api == "ItemBuy.actionAddAuto"; }

}

void SocketServer::TimeOutHandler()
{
    isCalling_ = false;
    if (!channel_.connected() || reconnectTimes_ > 2) {
        reconnectTimes_ = 0;
        Recover();
    } else {
        ++reconnectTimes_;
        AskToRetry(WeakNetwork);
    }
}

void SocketServer::SendNotConnectHandler()
{
    if (curTryingTimes_ < TryingTimes - 1 || currentCallingAPI_ == "Copy.endFight")
        return Recover();
    if (channel_.connected() || channel_.connecting())
        return;
    if (RunsByItself(currentCallingAPI_) && !calls_.contains(currentAPI_.sig)) {
        curTryingTimes_ = 0;
        return;
    }
    Invoke("local_notconnect", { { "msg", "not connect" } });
    Recover();
}

void SocketServer::Recover()
{
    if (channel_.connecting())
        return;
    if (curTryingTimes_ >= TryingTimes - 1) {
        curTryingTimes_ = 0;
        return AskToRetry(CheckTheNetwork);
    }
    ++curTryingTimes_;
    if (!channel_.connected() || curTryingTimes_ > 1)
        ConnectAgain();
    else
        ReCallAPI();
}

/// The server may have done all that was under way when the connection broke. It answers each signature once, so asking again is safe.
void SocketServer::ReCallAPI()
{
    if (currentAPI_.sig.empty() || GameVO::status != GameVO::GameStatus::InGame) {
        if (!channel_.connected()) {
            curTryingTimes_ = 0;
            AskToRetry(CheckTheNetwork);
        }
    } else {
        std::vector<Remembered> again = std::exchange(earlier_, {});
        again.push_back(std::exchange(currentAPI_, {}));
        for (Remembered& each : again) {
            if (!calls_.contains(each.sig))
                continue;
            if (channel_.Holds(each.sig))
                Remember(std::move(each));
            else
                Make(each.name, each.args, {}, {}, Curtain::Show);
        }
    }
}

void SocketServer::ConnectAgain()
{
    if (channel_.connecting())
        return;
    timer_.clear();
    Invoke("local_reconnect", { { "state", false } });
    OpenLink();
}

void SocketServer::Connected(const json::object& event)
{
    for (auto& [sig, call] : calls_)
        if (channel_.Holds(sig))
            Await(sig, call);
    if (const Answered first = std::exchange(onConnect_, nullptr)) {
        first(event);
    } else {
        if (again_)
            again_(event);
        if (channel_.connected() && GameVO::status == GameVO::GameStatus::InGame)
            ReCallAPI();
    }
    Invoke("local_connect", event);
    if (!isCalling_)
        SocketController::hideLoading();
    if (channel_.connected())
        curTryingTimes_ = 0;
}

void SocketServer::AskToRetry(int32_t coverText)
{
    SocketController::hideLoading(); // or nobody could answer
    TipPort::ViewRetry(LanguageCoverData::GetCover(coverText), [] { Singleton::Instance()->delayConnect(); });
}

/// Takes the question back when the answers have come after all, such as after a phone call.
void SocketServer::ForgetRetry()
{
    for (const int32_t coverText : { CheckTheNetwork, WeakNetwork })
        TipPort::CloseRetry(LanguageCoverData::GetCover(coverText));
}
