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

/// A login is made again by whoever needs it; the others are out of date.
bool IsSentOnce(std::string_view api) { return api == "Main.test" || RunsByItself(api); }

}

void SocketServer::TimeOutHandler()
{
    waitsSince_.reset();
    SocketController::hideLoading();
    if (!connected() || reconnectTimes_ > 2) {
        reconnectTimes_ = 0;
        Recover();
    } else {
        ++reconnectTimes_;
        AskToRetry(WeakNetwork);
    }
}

void SocketServer::SendNotConnectHandler()
{
    if (curTryingTimes_ < TryingTimes - 1)
        return Recover();
    if (connected() || connecting())
        return;
    if (!onConnect_ && std::ranges::all_of(calls_, [](const auto& each) { return RunsByItself(each.second.name); })) {
        curTryingTimes_ = 0;
        return;
    }
    Invoke("local_notconnect", { { "msg", "not connect" } });
    Recover();
}

void SocketServer::Recover()
{
    if (connecting())
        return;
    if (curTryingTimes_ >= TryingTimes - 1) {
        curTryingTimes_ = 0;
        return AskToRetry(CheckTheNetwork);
    }
    ++curTryingTimes_;
    if (!connected() || curTryingTimes_ > 1)
        ConnectAgain();
    else
        SendAgain();
}

/// Proxies end connections that were idle for a while, and a phone changes its address on the way: another connection often stands at once.
/// It is tried now and then only, as a server may end each of them. If that fails, those who wait for an answer go on as usual.
void SocketServer::Replace()
{
    const bool beginsAnew = again_ && calls_.empty(); // the player would be logged in again, but may only be reading
    if (beginsAnew || connecting() || curIP_.empty() || Now() < nextReplacement_)
        return;
    nextReplacement_ = Now() + LimitTime;
    ConnectAgain();
    isReplacing_ = connecting();
}

/// The server may have done all that was sent. It answers each signature once, so asking again is safe.
void SocketServer::SendAgain()
{
    for (auto& [sig, call] : calls_) {
        if (call.isSent && !IsSentOnce(call.name)) {
            call.isSent = false;
            call.since = Now(); // it waits anew, however long the line was down
        }
        Await(call);
    }
}

/// Returns whether a call has waited for too long and ends without an answer. Those that show the curtain don't, unless there is no server
/// to connect to: they are sent again, or the player is asked.
bool SocketServer::IsLost(const Pending& call) const
{
    constexpr double longest = 30; // seconds; a screen that was given up stays empty, even if the answer comes
    const bool isSentAgain = call.isSent && !connected() && !IsSentOnce(call.name);
    return (!call.showsCurtain || curIP_.empty()) && !isSentAgain && Now() >= call.since + longest;
}

void SocketServer::ConnectAgain()
{
    if (connecting()) // the link may have begun by itself while the player was asked
        return IsAwaited() ? BeginWait() : void();
    Invoke("local_reconnect", { { "state", false } });
    OpenLink();
}

/// What was sent on the connection before can be answered only if it is sent again.
void SocketServer::Connected(const json::object& event)
{
    if (again_)
        EndCalls();
    else
        EndIf([](const Pending& call) { return call.isPlain || (call.isSent && IsSentOnce(call.name)); });
    SendAgain();
    if (const Answered first = std::exchange(onConnect_, nullptr))
        first(event);
    else if (again_)
        again_(event);
    Invoke("local_connect", event);
    if (connected())
        curTryingTimes_ = 0;
}

void SocketServer::AskToRetry(int32_t coverText)
{
    waitsSince_.reset();
    SocketController::hideLoading(); // it would cover the question
    TipPort::ViewRetry(LanguageCoverData::GetCover(coverText), [] { Singleton::Instance()->delayConnect(); });
}

/// Takes the question back when the answers have come after all, such as after a phone call.
void SocketServer::ForgetRetry()
{
    for (const int32_t coverText : { CheckTheNetwork, WeakNetwork })
        TipPort::CloseRetry(LanguageCoverData::GetCover(coverText));
}
