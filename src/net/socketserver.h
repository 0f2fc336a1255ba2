#pragma once

#include "core/theworld.h"
#include "net/msgtimer.h"
#include "net/netchannel.h"
#include "net/socketcontroller.h"
#include "platform/signal.h"

#include <map>
#include <set>

/// The calls to the server: each has a signature, which its reply carries. Everything else that comes in is a push
/// and goes to the handlers of its name. Some names are made here: "local_connect", "local_disconnect",
/// "local_notconnect", and "local_reconnect" before a lost link is set up again.
///
/// When the link fails, it tries twice by itself and then asks the player. One call, the latest that the player
/// waits for, is sent again with its first signature; the server answers it from memory if it has done it already.
/// Calls that never left are sent, too. All others end as refused.
class SocketServer {
public:
    using Answered = SocketController::Answered;
    using Refused = SocketController::Refused;

    explicit SocketServer(World& world)
        : world_(world)
    {
    }

    /// Set up with the first connection; a second call does nothing.
    static void Init() { Here().SetUp(); }
    static void UnInit();

    /// `callback` runs once, when the connection stands, however many tries that takes. `again` runs whenever it was
    /// lost and stands again.
    static void Connect(const std::string& host, int32_t port, Answered callback, Answered again = {});
    static void Disconnect() { Here().channel_.Disconnect(); }
    /// For good: nothing sets the link up again but another Connect.
    static void Leave();
    static bool connected() { return Here().channel_.connected(); }
    static bool connecting() { return Here().channel_.connecting(); }
    /// Whether the curtain has to stay for an answer.
    static bool IsAwaited();
    static void Call(
        std::string_view name, json::object parms, Answered callback = {}, Refused errorCallBack = {}, Curtain curtain = Curtain::Show)
    {
        Here().Make(name, std::move(parms), std::move(callback), std::move(errorCallBack), curtain);
    }
    /// Unwrapped and without an answer.
    static void Call2(std::string_view name, const json::object& parms);

    template <class T, class Operation>
    static void AddHandle(const std::string& name, T& object, Operation operation)
    {
        Here().handlers_[name].Add(object, operation);
    }
    /// For handlers that must not run twice.
    template <class T, class Operation>
    static void AddHandleOnce(const std::string& name, T& object, Operation operation)
    {
        RemoveHandle(name, object, operation);
        AddHandle(name, object, operation);
    }
    template <class T, class Operation>
    static void RemoveHandle(const std::string& name, T& object, Operation operation)
    {
        Here().handlers_[name].Remove(object, operation);
    }
    static void RemoveAll(const std::string& name) { Here().handlers_.erase(name); }
    static void Invoke(const std::string& name, const json::object& content);

    /// Sends an error report to the developers, at most ten in a minute.
    static void ReportErr(const std::string& message);

    /// One step of the recovery: the call again, then the connection, then the player is asked.
    static void ReConnect() { Here().Recover(); }
    static void ReConnectE() { Here().ConnectAgain(); }

    // For the dispatcher on "<Net>".
    void Update();

private:
    /// A call whose reply has not come.
    struct Pending {
        std::string name;
        Answered done;
        Refused refused;
        double madeAt = 0;
        bool showsCurtain = false;
        /// Tests and tours run ahead of real time; their clock waits while a server owes an answer.
        std::shared_ptr<void> awaited;
    };
    /// The call that is sent again after a failure.
    struct Remembered {
        std::string name, sig;
        json::object args;
        void clear() { *this = {}; }
    };

    static SocketServer& Here() { return TheWorld().Get<SocketServer>(); }
    void SetUp();
    double Now() const;
    std::string SigTime();

    void Make(std::string_view name, json::object parms, Answered callback, Refused errorCallBack, Curtain curtain);
    void Remember(Remembered call);
    void SendOrRecover(std::string frame, const std::string& sig, Pending& call);
    void Await(const std::string& sig, Pending& call);
    void CmdDispatcher(json::object message);
    void Dispatch(const std::string& sig, json::object& content);
    void TakeReply(const std::string& sig, json::object& content);
    bool IsHandled(const std::string& sig) const { return handled_.contains(sig); }
    void Handled(const std::string& sig);
    void SetClocks(const json::object& content, const std::string& sig) const;
    void EndLostCalls();
    bool MayReport();
    bool CanBeAnswered(const std::string& sig, const Pending& call) const;
    void OpenLink();

    // Recovery (recovery.cpp).
    void TimeOutHandler();
    void SendNotConnectHandler();
    void Recover();
    void ReCallAPI();
    void ConnectAgain();
    void Connected(const json::object& event);
    void AskToRetry(int32_t coverText);
    void ForgetRetry();

    World& world_;
    NetChannel channel_;
    MsgTimer timer_;
    Ref<GameObject> net_;
    std::map<std::string, Signal<json::object>> handlers_;
    std::map<std::string, Pending> calls_; // by signature, which is also the order in which they were made
    std::set<std::string> handled_;
    Remembered currentAPI_;
    std::vector<Remembered> earlier_; // made before it, and not answered yet either
    std::string currentCallingAPI_, currentSig_;
    std::string curIP_;
    int32_t curPort_ = 0;
    Answered onConnect_, again_;
    std::shared_ptr<void> awaitedLink_;
    int64_t lastSig_ = 0;
    std::vector<double> reportedAt_; // times of the latest error reports
    int32_t reconnectTimes_ = 0; // time-outs with a standing link since anything came in
    int32_t curTryingTimes_ = 0; // recoveries without asking the player
    bool isCalling_ = false;
    static constexpr int32_t TryingTimes = 3;
};
