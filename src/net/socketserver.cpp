#include "net/socketserver.h"

#include "sdk/sdk.h"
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
#include "platform/underway.h"
#include "platform/values/convert.h"
#include "platform/world.h"
#include "core/uservo.h"
#include "sdk/zephykutil.h"

#include <array>

/// Brings the link into the frames: first of all callbacks, so that everything else sees what came in.
class NetMessageDispatcher : public Component {
public:
    static constexpr int Order = -1'000'000;

private:
    void OnFrame() override { world.Get<SocketServer>().Update(); }
};
DESCRIBE(NetMessageDispatcher)

namespace {

/// Sent again neither after a failure nor when the connection was lost.
constexpr std::array neverAgain { "Main.test", "W.B", "Main.socket_hold_link", "ItemBuy.actionAddAuto" };
constexpr std::string_view connection = "connection";
constexpr size_t rememberedReplies = 4096; // far more than can still be sent again

bool IsSigTime(std::string_view sig) { return sig.substr(0, sig.find('_')) == "t"; }

}

void SocketServer::SetUp()
{
    if (net_)
        return;
    net_ = world_.Create("<Net>");
    net_->Add<NetMessageDispatcher>();
    KeepOnLoad(*net_);
}

void SocketServer::UnInit()
{
    if (const Ref<GameObject> net = std::exchange(Here().net_, nullptr))
        net->Destroy(When::Now);
}

void SocketServer::Connect(const std::string& host, int32_t port, Answered callback, Answered again)
{
    MsgCoder::ReadKeys();
    SocketServer& here = Here();
    here.SetUp();
    if (host != here.curIP_ || port != here.curPort_) { // what is under way was for the other server
        here.channel_.ForgetAll();
        if (here.channel_.connecting())
            here.channel_.Disconnect();
    }
    here.curIP_ = host;
    here.curPort_ = port;
    here.onConnect_ = std::move(callback);
    here.again_ = std::move(again);
    here.OpenLink();
}

void SocketServer::Leave()
{
    SocketServer& here = Here();
    here.curIP_.clear();
    here.timer_.clear();
    here.channel_.ForgetAll();
    here.channel_.Disconnect();
}

void SocketServer::OpenLink()
{
    if (channel_.connecting() || curIP_.empty())
        return;
    timer_.Begin(connection, Now());
    awaitedLink_ = world_.Get<Underway>().Mark();
    channel_.Connect(curIP_, static_cast<uint16_t>(curPort_));
    spdlog::info(">> Connect to :{}:{}", curIP_, curPort_);
}

double SocketServer::Now() const { return world_.clock.RealNow(); }

void SocketServer::Invoke(const std::string& name, const json::object& content)
{
    if (const auto found = Here().handlers_.find(name); found != Here().handlers_.end())
        found->second(content);
}

/// Milliseconds since the year 1, as the server knows them; each is used once, whatever the clock does.
std::string SocketServer::SigTime()
{
    constexpr double secondsTo1970 = 62'135'596'800;
    const auto now = static_cast<int64_t>((world_.clock.WallNow() + secondsTo1970) * 1000);
    lastSig_ = std::max(lastSig_ + 1, now);
    return fmt::format("t_{}", lastSig_);
}

void SocketServer::Make(std::string_view name, json::object parms, Answered callback, Refused errorCallBack, Curtain curtain)
{
    SetUp();
    currentCallingAPI_ = name;
    const json::value* given = parms.if_contains("sig");
    const std::string sig = given && !given->as_string().empty() ? std::string(given->as_string()) : SigTime();
    parms["sig"] = sig;
    currentSig_ = sig;
    // One that is sent again keeps the callbacks it was first made with.
    Pending& call = calls_.try_emplace(sig, Pending { std::string(name), std::move(callback), std::move(errorCallBack) }).first->second;
    if (!call.done)
        parms["no_callback"] = 1;
    call.madeAt = Now();
    call.showsCurtain = call.done && curtain == Curtain::Show;
    const std::string frame = WriteFrame(WireRequest { std::string(name), parms }.Write());
    if (std::ranges::find(neverAgain, name) == neverAgain.end())
        Remember({ std::string(name), sig, std::move(parms) });
    isCalling_ = true;
    SendOrRecover(frame, sig, call);
}

bool SocketServer::IsAwaited()
{
    return std::ranges::any_of(Here().calls_, [](const auto& each) { return each.second.showsCurtain; });
}

void SocketServer::Remember(Remembered call)
{
    if (currentAPI_.sig != call.sig && calls_.contains(currentAPI_.sig))
        earlier_.push_back(std::move(currentAPI_));
    currentAPI_ = std::move(call);
}

/// In the game a call waits for the link; before that, another screen has taken over when the link stands again.
void SocketServer::SendOrRecover(std::string frame, const std::string& sig, Pending& call)
{
    const bool isThere = channel_.connected();
    if (isThere || GameVO::status == GameVO::GameStatus::InGame)
        channel_.Send(std::move(frame), sig);
    if (isThere)
        Await(sig, call);
    else if (curIP_.empty())
        spdlog::warn("{} went nowhere: there was no connection yet", call.name);
    else
        SendNotConnectHandler();
}

void SocketServer::Await(const std::string& sig, Pending& call)
{
    call.madeAt = Now();
    if (call.showsCurtain)
        timer_.Begin(sig, Now());
    if (call.done)
        call.awaited = world_.Get<Underway>().Mark();
}

void SocketServer::Call2(std::string_view name, const json::object& parms)
{
    SocketServer& here = Here();
    if (here.channel_.connected())
        here.channel_.Send(WriteFrame(WireRequest { std::string(name), parms }.WritePlain()));
    else if (!here.curIP_.empty())
        here.SendNotConnectHandler();
}

void SocketServer::Update()
{
    channel_.update([this](json::object message) {
        Guard(net_ ? &*net_ : nullptr, "message from the server", [&] { CmdDispatcher(std::move(message)); });
    });
    // Only now: what has come in by now is in time, however long this frame took.
    if (timer_.RunsOut(Now()))
        TimeOutHandler();
    EndLostCalls();
}

void SocketServer::CmdDispatcher(json::object message)
{
    const json::value* kind = message.if_contains("0");
    reconnectTimes_ = 0;
    switch (kind ? values::Int(*kind) : MsgCmd::CMD_SEND) {
    case MsgCmd::CMD_SEND:
        if (json::value* content = message.if_contains("1"))
            Dispatch(message.contains("SIG") ? values::TextForm(message.at("SIG")) : "", content->as_object());
        break;
    case MsgCmd::CMD_NET_CONNECT:
        timer_.End(connection);
        awaitedLink_ = nullptr;
        Connected(json::parse(message.at("1").as_string()).as_object());
        break;
    case MsgCmd::CMD_NET_DISCONNECT:
        for (auto& [sig, call] : calls_)
            call.awaited = nullptr;
        Invoke("local_disconnect", json::parse(message.at("1").as_string()).as_object());
        break;
    case MsgCmd::CMD_NET_ERROR:
        timer_.End(connection);
        awaitedLink_ = nullptr;
        SendNotConnectHandler();
        break;
    }
}

/// Handlers that fail are caught where they are called; here their makers hear of it.
void SocketServer::Dispatch(const std::string& sig, json::object& content)
{
    const uint64_t failuresBefore = failureCount;
    Guard(nullptr, "message " + sig, [&] {
        Guard(nullptr, "the server's time", [&] { SetClocks(content, sig); }); // a wrong one must not cost the reply
        if (IsSigTime(sig))
            TakeReply(sig, content);
        else if (sig == "sig_boUser")
            TakeBroadcast(content);
        else if (!sig.starts_with("local_")) // only this class may send local events
            Invoke(sig, content);
    });
    if (failureCount == failuresBefore || sig == "SR")
        return;
    const std::string text = Masked(content);
    ReportErr(fmt::format("[{}]{}{}", sig, text.size() > 511 ? "" : text, lastFailure.cause));
}

void SocketServer::TakeReply(const std::string& sig, json::object& content)
{
    isCalling_ = false;
    curTryingTimes_ = 0;
    timer_.End(sig);
    if (IsHandled(sig))
        return; // the answer to a call that was sent twice
    Handled(sig);
    const auto call = calls_.extract(sig);
    std::erase_if(earlier_, [this](const Remembered& each) { return !calls_.contains(each.sig); });
    if (currentAPI_.sig == sig) {
        currentAPI_.clear();
        if (!earlier_.empty()) {
            currentAPI_ = std::move(earlier_.back());
            earlier_.pop_back();
        }
    }
    if (!IsAwaited())
        ForgetRetry();
    SocketController::Result result { .success = false }; // whoever asked hears of it even if loading breaks off
    Guard(nullptr, "reply " + sig, [&] { result = SocketController::before(content); });
    if (!call)
        return;
    if (result.success && call.mapped().done)
        call.mapped().done(content);
    else if (!result.success && call.mapped().refused)
        call.mapped().refused(content, result.error);
}

void SocketServer::Handled(const std::string& sig)
{
    handled_.insert(sig);
    if (handled_.size() > rememberedReplies)
        handled_.erase(handled_.begin()); // signatures count up: the first is the oldest
}

/// Half of the way to the server and back has passed since it looked at its clock. A push comes unasked.
void SocketServer::SetClocks(const json::object& content, const std::string& sig) const
{
    const json::value* time = content.if_contains("serverTime");
    if (!time)
        return;
    const auto call = calls_.find(sig);
    GameVO::LAST_NETWORK_LATENCY = call == calls_.end() ? 0 : static_cast<int64_t>((Now() - call->second.madeAt) / 2);
    GameVO::TIME_SERVER_TIMESTAMP = values::Int(*time) + GameVO::LAST_NETWORK_LATENCY;
    TimerGlobal::SEVER_TIME(GameVO::TIME_SERVER_TIMESTAMP);
}

void SocketServer::EndLostCalls()
{
    std::vector<std::string> lost;
    for (const auto& [sig, call] : calls_)
        if (!CanBeAnswered(sig, call))
            lost.push_back(sig);
    for (const std::string& sig : lost) {
        const auto call = calls_.extract(sig);
        channel_.Forget(sig); // what the player was told has failed must not happen later
        if (call && call.mapped().refused)
            Guard(nullptr, call.mapped().name, [&] { call.mapped().refused({}, "no answer"); });
        if (call && call.mapped().showsCurtain && !IsAwaited())
            SocketController::hideLoading();
    }
}

/// Later than this an answer comes only to the call that is sent again, and only if something sees that it is missing.
bool SocketServer::CanBeAnswered(const std::string& sig, const Pending& call) const
{
    if (timer_.Has(sig) || Now() < call.madeAt + MsgTimer::LimitTime)
        return true;
    // The server may have done an earlier one that was sent. Of those that still wait for the link, only the last is kept for long.
    const bool isSent = std::ranges::find(earlier_, sig, &Remembered::sig) != earlier_.end() && !channel_.Holds(sig);
    const bool isRemembered = currentAPI_.sig == sig || isSent;
    return isRemembered && (call.showsCurtain || !channel_.connected());
}

/// Limits the reports: an error that occurs with every push would flood the service that receives them.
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
    SDK::LogErr(UserVO::openid,
        fmt::format("Corvane2|{}|{}|{}|{}|{}|{}", UserVO::openid, UserVO::zoneid, UserVO::uid, here.currentCallingAPI_, inner,
            ZephykUtil::GetVersionCode()));
}
