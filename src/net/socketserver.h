#pragma once

#include "core/theworld.h"
#include "net/netchannel.h"
#include "net/socketcontroller.h"
#include "platform/signal.h"

#include <map>
#include <set>

/// The calls to the server: each has a signature, which its reply carries. Everything else that comes in is a push
/// and goes to the handlers of its name. Some names are made here: "local_connect", "local_disconnect",
/// "local_notconnect", and "local_reconnect" before a lost link is set up again.
///
/// A call is held until a link stands, then sent, and ends once: with its reply, or as refused. The caller's login is
/// added when it is sent. When the link fails, two tries are made to set it up, and then the player is asked. Calls
/// without a reply are sent again with the same signature; the server answers them from memory if it has done them
/// already. Those that no player waits for end after thirty seconds. Another server, another account and a log-out
/// end all calls that were made before.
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
    /// lost and stands again; it begins everything anew, so the calls of the lost connection end first.
    static void Connect(const std::string& host, int32_t port, Answered callback, Answered again = {});
    static void Disconnect() { Here().channel_.Disconnect(); }
    /// For good: nothing sets the link up again but another Connect.
    static void Leave();
    static bool HasLeft() { return Here().curIP_.empty(); }
    static bool connected() { return Here().channel_.connected(); }
    static bool connecting() { return Here().channel_.connecting(); }
    /// Whether the curtain has to stay for an answer.
    static bool IsAwaited();
    /// `addLogin` completes the parameters whenever the call is sent.
    static void Call(std::string_view name, json::object parms, Answered callback = {}, Refused errorCallBack = {},
        Curtain curtain = Curtain::Show, void (*addLogin)(json::object&) = nullptr);
    /// The latest call, if it has this name, answers a press. The player waits for it, so the curtain shows when that takes long.
    static void ShowIfLate(std::string_view name);
    /// Why a call is refused when its connection was lost. The player has seen nothing then.
    static constexpr std::string_view noAnswer = "no answer";
    /// Ends all calls as refused. Replies that still come are ignored.
    static void EndCalls();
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
    /// A call without a reply.
    struct Pending {
        std::string name;
        json::object parms;
        void (*addLogin)(json::object&) = nullptr;
        Answered done;
        Refused refused;
        bool showsCurtain = false, showsLate = false;
        bool isPlain = false; // one of Call2: it ends when it is sent
        bool isSent = false; // otherwise it is held until it can be
        double since = 0; // when it was made, or sent last
        /// Tests and tours run ahead of real time; their clock waits while a server owes an answer.
        std::shared_ptr<void> awaited;
    };
    using Calls = std::map<std::string, Pending>; // by signature, which is also the order in which they were made

    static SocketServer& Here() { return TheWorld().Get<SocketServer>(); }
    void SetUp();
    double Now() const;
    std::string SigTime();

    void Make(Pending call);
    void Await(Pending& call);
    void ShowLate();
    void SendNext();
    void SendHeld();
    void EndIf(const std::function<bool(const Pending&)>& condition);
    bool IsLost(const Pending& call) const;
    void BeginWait();
    void EndWait();
    void CmdDispatcher(json::object message);
    void Dispatch(const std::string& sig, json::object& content);
    void TakeReply(const std::string& sig, json::object& content);
    bool Handled(const std::string& sig);
    void SetClocks(const json::object& content, const std::string& sig) const;
    bool MayReport();
    void OpenLink();

    // Recovery (recovery.cpp).
    void TimeOutHandler();
    void SendNotConnectHandler();
    void Recover();
    void Replace();
    void SendAgain();
    void ConnectAgain();
    void Connected(const json::object& event);
    void AskToRetry(int32_t coverText);
    void ForgetRetry();

    World& world_;
    NetChannel channel_;
    Ref<GameObject> net_;
    std::map<std::string, Signal<json::object>> handlers_;
    Calls calls_;
    std::set<std::string> handled_; // signatures of calls that have ended
    std::optional<double> waitsSince_; // when the latest began of what the curtain shows for: calls, and a link being set up
    std::string account_; // which the calls are made for
    std::string currentCallingAPI_, currentSig_;
    std::string curIP_;
    int32_t curPort_ = 0;
    Answered onConnect_, again_;
    std::shared_ptr<void> awaitedLink_;
    int64_t lastSig_ = 0;
    std::vector<double> reportedAt_; // times of the latest error reports
    int32_t reconnectTimes_ = 0; // time-outs with a standing link since anything came in
    int32_t curTryingTimes_ = 0; // recoveries without asking the player
    bool isBroken_ = false; // whether the last connection was ended by somebody else, and none has come since
    bool isReplacing_ = false; // whether a connection is being made that nobody has asked for
    double nextReplacement_ = 0;
    static constexpr int32_t TryingTimes = 3;
    static constexpr double LimitTime = 12; // seconds; real ones, which go on while the game is paused
};
