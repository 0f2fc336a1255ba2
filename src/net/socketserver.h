#pragma once

#include "core/theworld.h"
#include "net/netchannel.h"
#include "net/socketcontroller.h"
#include "platform/signal.h"

#include <map>
#include <set>

/// The client's end of the connection to the server. Sends requests ("calls") and receives messages. Each call has a signature, which its
/// reply contains. All other messages are pushes and go to the handlers that were added for their name. This class also sends some events
/// of its own to handlers: "local_connect", "local_disconnect", "local_notconnect", and "local_reconnect" before a lost connection is
/// opened again.
///
/// A call waits until there is a connection. It ends exactly once: with its reply, or with an error. The player's login is added when the
/// call is sent. When the connection fails, two attempts are made to open it again; then the player is asked. Calls without a reply are
/// sent again with the same signature; if the server has already handled one, it repeats its reply. Calls for which no player waits end
/// after thirty seconds. Connecting to another server, changing the account and logging out end all earlier calls.
class SocketServer {
public:
    using Answered = SocketController::Answered;
    using Refused = SocketController::Refused;

    explicit SocketServer(World& world)
        : world_(world)
    {
    }

    /// Prepares the class for the first connection. Further calls do nothing.
    static void Init() { Here().SetUp(); }
    /// Sends all waiting calls, and then stops handling messages.
    static void UnInit();

    /// `callback` runs once, when the connection is open, however many attempts that takes. `again` runs each time the connection was lost
    /// and is open again. It begins everything anew, so the calls of the lost connection are ended first.
    static void Connect(const std::string& host, int32_t port, Answered callback, Answered again = {});
    static void Disconnect() { Here().channel_.Disconnect(); }
    /// Closes the connection for good. Only another call of Connect opens it again.
    static void Leave();
    static bool HasLeft() { return Here().curIP_.empty(); }
    static bool connected() { return Here().channel_.connected(); }
    static bool connecting() { return Here().channel_.connecting(); }
    /// Returns whether any call needs the loading curtain.
    static bool IsAwaited();
    /// Makes a request. `addLogin` adds the player's login to the parameters each time the request is sent, which may be more than
    /// once.
    static void Call(std::string_view name, json::object parms, Answered callback = {}, Refused errorCallBack = {},
        Curtain curtain = Curtain::Show, void (*addLogin)(json::object&) = nullptr);
    /// If the latest call has this name, shows the loading curtain when its reply takes long, because the player is waiting for it.
    static void ShowIfLate(std::string_view name);
    /// The error of a call that ends without a reply, because it has waited too long or its connection was closed. Nothing has been shown
    /// to the player then.
    static constexpr std::string_view noAnswer = "no answer";
    /// Ends all calls with the error `noAnswer`. Replies that still arrive are ignored.
    static void EndCalls();
    /// Sends a message in plain form (see WireRequest::WritePlain), for which there is no reply.
    static void Call2(std::string_view name, const json::object& parms);

    template <class T, class Operation>
    static void AddHandle(const std::string& name, T& object, Operation operation)
    {
        Here().handlers_[name].Add(object, operation);
    }
    /// Adds a handler that must not run twice, even if this is called again.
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
    /// Calls the handlers that were added for this name.
    static void Invoke(const std::string& name, const json::object& content);

    /// Sends an error report to the developers, at most ten in a minute.
    static void ReportErr(const std::string& message);

    /// Tries the next step of the recovery: first the calls are sent again, then the connection is opened again, and at last the player is
    /// asked.
    static void ReConnect() { Here().Recover(); }
    static void ReConnectE() { Here().ConnectAgain(); }

    // Called once in each frame by a component on the object "<Net>".
    void Update();

private:
    /// A call that has no reply yet.
    struct Pending {
        std::string name;
        json::object parms;
        void (*addLogin)(json::object&) = nullptr;
        Answered done;
        Refused refused;
        bool showsCurtain = false, showsLate = false;
        bool isPlain = false; // a call of Call2, which ends as soon as it is sent
        bool isSent = false; // false while it waits for a connection
        double since = 0; // when it was made or last sent, in seconds of real time
        /// Exists while the server has to answer. Tests and tours run faster than real time; their clock stops meanwhile.
        std::shared_ptr<void> awaited;
    };
    using Calls = std::map<std::string, Pending>; // by signature, and so in the order in which they were made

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

    // These functions are in recovery.cpp.
    void TimeOutHandler();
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
    std::optional<double> waitsSince_; // when the latest wait with the loading curtain began: for a call or for a connection
    std::string account_; // the account for which `calls_` were made
    std::string currentCallingAPI_, currentSig_;
    std::string curIP_;
    int32_t curPort_ = 0;
    Answered onConnect_, again_;
    std::shared_ptr<void> awaitedLink_;
    int64_t lastSig_ = 0;
    std::vector<double> reportedAt_; // times of the latest error reports
    int32_t reconnectTimes_ = 0; // number of time-outs with an open connection since the last message
    int32_t curTryingTimes_ = 0; // number of recoveries since the player was last asked
    bool isBroken_ = false; // the last connection was closed by the other side or an error, and there is no new one yet
    bool isReplacing_ = false; // a new connection is being opened automatically, not for a request
    double nextReplacement_ = 0;
    static constexpr int32_t TryingTimes = 3;
    static constexpr double LimitTime = 12; // in seconds of real time, which continues while the game is paused
};
