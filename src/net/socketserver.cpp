#include "net/socketserver.h"

#include "core/above/publisher.h"
#include "core/device/zephykutil.h"
#include "core/gamevo.h"
#include "core/log.h"
#include "core/scenes.h"
#include "net/codec/frames.h"
#include "net/codec/msgcoder.h"
#include "net/masked.h"
#include "net/replyloader.h"
#include "net/timerglobal.h"
#include "platform/digest/digest.h"
#include "platform/guard.h"
#include "platform/ui/lastclick.h"
#include "platform/underway.h"
#include "platform/values/convert.h"
#include "platform/values/lists.h"
#include "platform/values/members.h"
#include "platform/world.h"
#include "core/uservo.h"

#include <fmt/format.h>

#include <array>

/// Handles the server's messages in each frame. It runs before all other components, so that they see the new data.
class NetMessageDispatcher : public Component {
public:
    static constexpr int Order = -1'000'000;

private:
    void OnFrame() override { world.Get<SocketServer>().Update(); }
};
DESCRIBE(NetMessageDispatcher)

namespace {

constexpr size_t rememberedReplies = 4096; // far more than the number of requests that may still be sent again

/// Returns whether this is the signature of a request, such as "t_63871234567890". Other names belong to pushes.
bool IsSigTime(std::string_view sig) { return sig.substr(0, sig.find('_')) == "t"; }

}

/// Creates the component that calls `Update` in each frame, unless it exists already.
void SocketServer::SetUp()
{
    if (net_)
        return;
    net_ = world_.Create("<Net>");
    net_->Add<NetMessageDispatcher>();
    KeepOnLoad(*net_);
}

/// Sends all waiting calls at once. Needed before a connection is closed, because usually only one is sent in each frame.
void SocketServer::SendHeld()
{
    for (size_t held = calls_.size(); held > 0; --held)
        SendNext();
}

void SocketServer::UnInit()
{
    Here().SendHeld();
    if (const Ref<GameObject> net = std::exchange(Here().net_, nullptr))
        net->Destroy(When::Now);
}

void SocketServer::Connect(const std::string& host, int32_t port, Answered callback, Answered again)
{
    MsgCoder::ReadKeys();
    SocketServer& here = Here();
    here.SetUp();
    const bool isOther = host != here.curIP_ || port != here.curPort_;
    here.curIP_ = host;
    here.curPort_ = port;
    here.onConnect_ = std::move(callback);
    here.again_ = std::move(again);
    if (isOther) {
        here.channel_.Disconnect(); // also cancels an attempt to connect
        EndCalls();
    }
    here.OpenLink();
}

void SocketServer::Leave()
{
    SocketServer& here = Here();
    here.SendHeld(); // for example settings, which are saved when their window closes
    here.curIP_.clear();
    here.channel_.Disconnect();
    EndCalls();
}

/// Opens a connection to the current server. If a call waits for it, the loading curtain is shown.
void SocketServer::OpenLink()
{
    isReplacing_ = false;
    if (channel_.connecting() || curIP_.empty())
        return;
    awaitedLink_ = world_.Get<Underway>().Mark();
    channel_.Connect(curIP_, static_cast<uint16_t>(curPort_));
    if (onConnect_ || IsAwaited()) // if nobody waits, the curtain isn't shown, because the player may be fighting
        BeginWait();
    spdlog::info(">> Connect to :{}:{}", curIP_, curPort_);
}

double SocketServer::Now() const { return world_.clock.RealNow(); }

void SocketServer::Invoke(const std::string& name, const json::object& content)
{
    if (const auto found = Here().handlers_.find(name); found != Here().handlers_.end())
        found->second(content);
}

/// Returns a new signature for a request: the milliseconds since the year 1. Each one is unique, even if the clock is put back.
std::string SocketServer::SigTime()
{
    constexpr double secondsTo1970 = 62'135'596'800;
    const auto now = static_cast<int64_t>((world_.clock.WallNow() + secondsTo1970) * 1000);
    lastSig_ = std::max(lastSig_ + 1, now);
    return fmt::format("t_{}", lastSig_);
}

void SocketServer::Call(
    std::string_view name, json::object parms, Answered callback, Refused errorCallBack, Curtain curtain, void (*addLogin)(json::object&))
{
    const bool shows = callback && curtain == Curtain::Show;
    if (!callback)
        parms["no_callback"] = 1;
    Here().Make({ .name = std::string(name),
        .parms = std::move(parms),
        .addLogin = addLogin,
        .done = std::move(callback),
        .refused = std::move(errorCallBack),
        .showsCurtain = shows });
}

void SocketServer::Call2(std::string_view name, const json::object& parms)
{
    if (connected() || !Here().curIP_.empty())
        Here().Make({ .name = std::string(name), .parms = parms, .isPlain = true });
}

/// Adds a call to those that are waiting to be sent, and opens a connection if there is none.
void SocketServer::Make(Pending call)
{
    SetUp();
    if (std::exchange(account_, UserVO::openid) != UserVO::openid)
        EndCalls();
    currentCallingAPI_ = call.name;
    currentSig_ = SigTime();
    call.since = Now();
    Pending& made = calls_.emplace(currentSig_, std::move(call)).first->second;
    if (connected() || connecting())
        Await(made);
    else if (curIP_.empty())
        spdlog::warn("{} waits: there was no connection yet", currentCallingAPI_);
    else
        Recover();
}

void SocketServer::ShowIfLate(std::string_view name)
{
    if (const auto latest = Here().calls_.find(Here().currentSig_); latest != Here().calls_.end() && latest->second.name == name)
        latest->second.showsLate = !latest->second.showsCurtain;
}

/// Shows the loading curtain for calls that were sent without it and have waited for too long.
void SocketServer::ShowLate()
{
    constexpr double late = 2; // seconds
    for (auto& [sig, call] : calls_)
        if (call.showsLate && Now() >= call.since + late) {
            call.showsLate = false;
            call.showsCurtain = true;
            BeginWait();
        }
}

/// Called when a call begins to wait for the server. Shows the loading curtain if the call needs it.
void SocketServer::Await(Pending& call)
{
    if (call.showsCurtain)
        BeginWait();
    if (call.done)
        call.awaited = world_.Get<Underway>().Mark();
}

bool SocketServer::IsAwaited()
{
    return std::ranges::any_of(Here().calls_, [](const auto& each) { return each.second.showsCurtain; });
}

/// Sends the first call that is waiting. It is called once in each frame. On a new connection, the calls of the last one are sent first,
/// because their replies contain older data.
void SocketServer::SendNext()
{
    const auto next = std::ranges::find_if(calls_, [](const auto& each) { return !each.second.isSent; });
    if (next == calls_.end() || !connected() || connecting())
        return;
    auto& [sig, call] = *next;
    if (call.isPlain) {
        channel_.Send(WriteFrame(WireRequest { call.name, std::move(call.parms) }.WritePlain()));
        calls_.erase(next);
        return;
    }
    json::object parms = call.parms;
    if (call.addLogin)
        call.addLogin(parms);
    parms["sig"] = sig;
    channel_.Send(WriteFrame(WireRequest { call.name, std::move(parms) }.Write()));
    call.isSent = true;
    call.since = Now();
    Await(call);
}

/// Shows the loading curtain, and starts the time after which the wait counts as too long.
void SocketServer::BeginWait()
{
    waitsSince_ = Now();
    SocketController::showLoading();
}

/// Hides the loading curtain when no call needs it any more, but only if this class has shown it, because others use it, too, such as
/// payments.
void SocketServer::EndWait()
{
    if (waitsSince_ && !IsAwaited() && !connecting()) {
        waitsSince_.reset();
        SocketController::hideLoading();
        world_.Get<LastClick>().Answered(world_.clock);
    }
}

void SocketServer::Update()
{
    SendNext();
    channel_.update([this](json::object message) {
        Guard(net_ ? &*net_ : nullptr, "message from the server", [&] { CmdDispatcher(std::move(message)); });
    });
    // Checked after reading the messages, so that a long frame doesn't cause a time-out.
    if (waitsSince_ && Now() >= *waitsSince_ + LimitTime)
        TimeOutHandler();
    ShowLate();
    if (isBroken_ && !onConnect_ && !IsAwaited()) // without this, the connection would stay closed until the next request
        Replace();
    EndIf([this](const Pending& call) { return IsLost(call); });
}

/// Handles a message from the connection: a reply or push of the server, or a change of the connection itself. Its key "0" is the kind, and
/// "1" the content.
void SocketServer::CmdDispatcher(json::object message)
{
    const json::value* kind = message.if_contains("0");
    reconnectTimes_ = 0;
    switch (kind ? values::Int(*kind) : MsgCmd::CMD_SEND) {
    case MsgCmd::CMD_SEND:
        if (json::value* content = message.if_contains("1"))
            Dispatch(values::TextIn(message, "SIG"), content->as_object());
        break;
    case MsgCmd::CMD_NET_CONNECT:
        awaitedLink_ = nullptr;
        isBroken_ = false;
        Connected(json::parse(message.at("1").as_string()).as_object());
        EndWait();
        break;
    case MsgCmd::CMD_NET_DISCONNECT: {
        for (auto& [sig, call] : calls_)
            call.awaited = nullptr;
        const json::object event = json::parse(message.at("1").as_string()).as_object();
        Invoke("local_disconnect", event);
        isBroken_ = !event.at("state").as_bool();
        if (isBroken_)
            Replace();
        break;
    }
    case MsgCmd::CMD_NET_ERROR:
        awaitedLink_ = nullptr;
        for (auto& [sig, call] : calls_) // calls that were made while the connection was being opened
            call.awaited = nullptr;
        if (!std::exchange(isReplacing_, false))
            Recover();
        EndWait();
        break;
    }
}

/// Passes a message to its handlers. If one of them fails, the error is reported to the game's developers.
void SocketServer::Dispatch(const std::string& sig, json::object& content)
{
    const uint64_t failuresBefore = failureCount;
    Guard(nullptr, "message " + sig, [&] {
        // guarded separately, so that the reply is handled even if its time is invalid
        Guard(nullptr, "the server's time", [&] { SetClocks(content, sig); });
        if (IsSigTime(sig))
            TakeReply(sig, content);
        else if (sig == "sig_boUser")
            TakeBroadcast(content);
        else if (!sig.starts_with("local_")) // names with "local_" are reserved for this class
            Invoke(sig, content);
    });
    if (failureCount == failuresBefore || sig == "SR") // "SR" is the push of a short text
        return;
    const std::string text = Masked(content); // long messages are left out of the report
    ReportErr(fmt::format("[{}]{}{}", sig, values::Utf16Length(text) > 511 ? "" : text, lastFailure.cause));
}

/// Loads a reply, and passes it to the caller of the request with this signature.
void SocketServer::TakeReply(const std::string& sig, json::object& content)
{
    curTryingTimes_ = 0;
    if (!Handled(sig))
        return; // a second reply to a call that was sent twice, or a reply to a call that has ended
    const auto call = calls_.extract(sig);
    EndWait();
    if (!IsAwaited())
        ForgetRetry();
    SocketController::Result result { .success = false }; // so that the caller gets an error if loading fails
    Guard(nullptr, "reply " + sig, [&] { result = SocketController::before(content); });
    if (!call)
        return;
    if (result.success && call.mapped().done)
        call.mapped().done(content);
    else if (!result.success && call.mapped().refused)
        call.mapped().refused(content, result.error);
}

/// Stores that a call has ended. Returns false if it had already ended before.
bool SocketServer::Handled(const std::string& sig)
{
    const bool isNew = handled_.insert(sig).second;
    if (handled_.size() > rememberedReplies)
        handled_.erase(handled_.begin()); // signatures increase, so the first is the oldest
    return isNew;
}

/// Sets the clocks to the server's time. For a reply, half of the time that the call took is added, because the reply was under way for
/// about that long.
void SocketServer::SetClocks(const json::object& content, const std::string& sig) const
{
    const json::value* time = content.if_contains("serverTime");
    if (!time)
        return;
    const auto call = calls_.find(sig);
    GameVO::LAST_NETWORK_LATENCY = call == calls_.end() ? 0 : static_cast<int64_t>((Now() - call->second.since) / 2);
    GameVO::TIME_SERVER_TIMESTAMP = TimerGlobal::Read(*time) + GameVO::LAST_NETWORK_LATENCY;
    TimerGlobal::SEVER_TIME(GameVO::TIME_SERVER_TIMESTAMP);
}

/// Ends all calls for which `condition` returns true. Their callbacks run afterwards, because they may make new calls.
void SocketServer::EndIf(const std::function<bool(const Pending&)>& condition)
{
    std::vector<Pending> ended;
    std::erase_if(calls_, [&](auto& each) {
        const bool ends = condition(each.second);
        if (ends)
            ended.push_back(std::move(each.second));
        return ends;
    });
    for (const Pending& call : ended)
        if (call.refused)
            Guard(nullptr, call.name, [&] { call.refused({}, std::string(noAnswer)); });
    if (!ended.empty())
        EndWait();
}

void SocketServer::EndCalls()
{
    for (const auto& [sig, call] : Here().calls_)
        Here().Handled(sig);
    Here().EndIf([](const Pending&) { return true; });
}

/// Returns whether another error may be reported. An error that occurs with every push would flood the service that receives the reports.
bool SocketServer::MayReport()
{
    constexpr size_t most = 10;
    constexpr double within = 60;
    std::erase_if(reportedAt_, [&](double at) { return at < Now() - within; });
    if (reportedAt_.size() >= most)
        return false;
    reportedAt_.push_back(Now());
    return true;
}

void SocketServer::ReportErr(const std::string& message)
{
    SocketServer& here = Here();
    spdlog::error("{}: {}", here.currentCallingAPI_, message.substr(0, 300));
    if (!here.MayReport())
        return;
    const std::string inner = digest::Base64(fmt::format("[currentSig:{}]{}", here.currentSig_, message));
    above::publisher->Report(fmt::format("Corvane2|{}|{}|{}|{}|{}|{}", UserVO::openid, UserVO::zoneid, UserVO::uid, here.currentCallingAPI_,
        inner, ZephykUtil::GetVersionCode()));
}
