#include "core/above/notices.h"
#include "core/above/session.h"
#include "core/gamevo.h"
#include "core/languagecoverdata.h"
#include "core/log.h"
#include "net/codec/frames.h"
#include "net/socketserver.h"
#include "platform/world.h"

// The part of SocketServer that handles lost connections and servers that don't answer.

namespace {

enum CoverText : int32_t { CheckTheNetwork = 96, WeakNetwork = 97 }; // numbers of texts that are part of the program

/// Returns whether a request is sent automatically. The player needn't know if such a request fails.
bool RunsByItself(std::string_view api) { return api == "Main.socket_hold_link" || api == "ItemBuy.actionAddAuto"; }

/// Returns whether a request must not be sent again after the connection was lost. A login is repeated by the code that needs it, and
/// automatic requests are out of date by then.
bool IsSentOnce(std::string_view api) { return api == "Main.test" || RunsByItself(api); }

}

/// Called when an answer is late. Asks the player whether to retry; without a connection, or after three time-outs in a row, recovers by
/// itself.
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

/// Sends the waiting requests again, over a new connection if necessary. Called when an answer is late, when a request needs a connection
/// and there is none, and when opening one has failed. After some attempts in vain, asks the player whether to retry, if one is waiting.
void SocketServer::Recover()
{
    if (connecting())
        return;
    if (curTryingTimes_ < TryingTimes - 1) {
        ++curTryingTimes_;
        return connected() && curTryingTimes_ == 1 ? SendAgain() : ConnectAgain();
    }
    curTryingTimes_ = 0;
    if (!onConnect_ && std::ranges::all_of(calls_, [](const auto& each) { return RunsByItself(each.second.name); }))
        return;
    if (!connected())
        Invoke("local_notconnect", { { "msg", "not connect" } });
    AskToRetry(CheckTheNetwork);
}

/// Opens a new connection after one was lost. Proxies close idle connections, and phones change their address, so this often works at once.
/// It is tried only every few seconds, because a server may close each new connection, too. If it fails, requests that are waiting are
/// handled as usual.
void SocketServer::Replace()
{
    // `again_` would begin a new login, which isn't needed while the player is only reading
    const bool beginsAnew = again_ && calls_.empty();
    if (beginsAnew || connecting() || curIP_.empty() || Now() < nextReplacement_)
        return;
    nextReplacement_ = Now() + LimitTime;
    ConnectAgain();
    isReplacing_ = connecting();
}

/// Marks the requests without a reply to be sent again, except those that may be sent only once. The server may have handled them already;
/// then it repeats its reply, because it recognizes the signature.
void SocketServer::SendAgain()
{
    for (auto& [sig, call] : calls_) {
        if (call.isSent && !IsSentOnce(call.name)) {
            call.isSent = false;
            call.since = Now(); // the waiting time begins again, however long the connection was lost
        }
        Await(call);
    }
}

/// Returns whether a call has waited for too long and ends without an answer. Calls that show the loading curtain don't end this way,
/// except when there is no server to connect to: they are sent again, or the player is asked.
bool SocketServer::IsLost(const Pending& call) const
{
    constexpr double longest = 30; // seconds; after that, players have given up a screen that stays empty
    const bool isSentAgain = call.isSent && !connected() && !IsSentOnce(call.name);
    return (!call.showsCurtain || curIP_.empty()) && !isSentAgain && Now() >= call.since + longest;
}

/// Opens a new connection to the same server.
void SocketServer::ConnectAgain()
{
    if (connecting()) // a connection may already be opening, since the player's answer took a while
        return IsAwaited() ? BeginWait() : void();
    Invoke("local_reconnect", { { "state", false } });
    OpenLink();
}

/// Called when a connection is open. Requests that were sent on the last connection are sent again, because their replies can't arrive any
/// more.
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

/// Asks the player whether to retry. `coverText` is the number of the question.
void SocketServer::AskToRetry(int32_t coverText)
{
    waitsSince_.reset();
    SocketController::hideLoading(); // the curtain would cover the question
    above::notices->OfferRetry(LanguageCoverData::GetCover(coverText), [] { above::session->Reconnect(); });
}

/// Closes the question whether to retry, because the answers have arrived after all, as after a phone call.
void SocketServer::ForgetRetry()
{
    for (const int32_t coverText : { CheckTheNetwork, WeakNetwork })
        above::notices->Withdraw(LanguageCoverData::GetCover(coverText));
}
