#pragma once

#include "net/codec/msgcoder.h"
#include "platform/tcp/tcp.h"
#include "platform/turns.h"

#include <optional>

namespace server {

/// Faults of networks and servers that tests can simulate.
struct Faults {
    bool isSilent = false; // requests get no answer
    bool holdsBack = false; // messages are sent only when `SendHeldBack` is called
    int32_t cutAfter = -1; // the number of bytes after which the connection breaks, perhaps within a message; -1 for never
    bool dribbles = false; // messages arrive one byte at a time
    bool reorders = false; // a push is held back until another one has been sent
    std::string garbage; // sent before each message
    std::function<json::object(json::object content)> changes; // changes replies and pushes; null leaves them as they are
};

/// A server for the game's own protocol. It ignores clients until they have sent a message that is wrapped with the world's key. Requests
/// are answered on the thread that runs `context`, in turns between the accounts that send them. Requests that wait on a connection that
/// has ended are dropped. Clients that use another protocol, open too many connections or don't read their answers are disconnected.
class Link : public Faults {
public:
    /// A connection, with the account that is playing on it once that is known.
    struct Visitor {
        std::shared_ptr<tcp::Connection> connection;
        std::string account;
        std::string payer; // whose budget the requests use up; see Budget
        bool mustLogIn = false; // the client must log in again, as after a change of the password
        double since = 0; // when the connection was opened, or a new login was required
        int64_t login = 0; // a number that is larger for later logins
        int64_t asked = 0; // when the client has made the latest request that has come, by its own clock
    };
    using Handler = std::function<json::object(Visitor& visitor, const WireRequest& request)>;
    /// Returns the account whose login a request carries, or `Budget::strangers`. It must be quick, as strangers needn't wait for a turn
    /// before it is called.
    using Payer = std::function<std::string(const WireRequest& request)>;

    Link(std::shared_ptr<boost::asio::io_context> context, Turns& turns, Payer payer, Handler handler, uint16_t port = 0);
    ~Link();

    /// Called when the last connection of an account has ended.
    std::function<void(const std::string& account)> left;

    uint16_t Port() const { return port_; }
    /// Assigns a connection to an account. If it belonged to another account, that one has left. Returns whether the account has changed.
    bool Become(Visitor& visitor, const std::string& account) const;
    /// Whether another connection is playing as this account with a later login.
    bool IsPlayedElsewhere(const Visitor& visitor, const std::string& account, int64_t login) const;
    /// Closes all connections of an account unless they log in again soon. Until then they get no messages.
    void RequireLogin(std::string_view payer) const;
    /// Sends a message to all connections that are playing as this account.
    void Push(const std::string& account, std::string_view name, const json::object& content) const;
    /// Sends a message to all connections that are playing as this visitor's account with another login, and closes them.
    void Displace(const Visitor& visitor, std::string_view name, const json::object& content) const;
    /// Closes the connections that the visitor's client has given up for this one: those with the same login on which it asked earlier.
    void TakeOver(const Visitor& visitor) const;
    /// The same as `Push`, with frames that are ready to be sent.
    void Transmit(const std::string& account, const std::string& frames) const;

    /// Closes all connections.
    void Break();
    /// Sends the messages that `holdsBack` has kept.
    void SendHeldBack();
    /// Closes all connections, and refuses new ones until `Open` is called. The port stays the same.
    void Shut();
    void Open();
    bool IsOpen() const { return listener_.has_value(); }
    /// Closes the connections of clients that don't read their answers or don't log in. To be called regularly.
    void Guard() const;
    /// How many bytes of requests and answers may be in memory for all clients together.
    size_t mostKept = 256 << 20;

private:
    struct Room;
    struct Line;

    json::object Changed(json::object content) const { return changes ? changes(std::move(content)) : content; }
    void TellLeft(const std::string& account) const;
    static void Await(const std::weak_ptr<Room>& room, const std::shared_ptr<Line>& line);
    static void AwaitStep(const std::weak_ptr<Room>& room, const std::shared_ptr<Line>& line);
    static bool Serve(const std::weak_ptr<Room>& room, const std::shared_ptr<Line>& line);
    void MakeRoom(std::string payer) const;
    void MakeRoomForStrangers() const;
    void LimitMemory() const;
    void Recognise(const std::shared_ptr<Line>& line) const;
    void NotePayer(const std::shared_ptr<Line>& line, const WireRequest& request) const;
    void Cut(const std::shared_ptr<Line>& line) const;
    static void Answer(const std::weak_ptr<Room>& room, const std::shared_ptr<Line>& line, const std::string& body);
    void Send(const Visitor& visitor, std::string frame) const;
    void Transmit(const Visitor& visitor, std::string frame) const;

    std::shared_ptr<Room> room_;
    std::shared_ptr<boost::asio::io_context> context_;
    Turns& turns_;
    std::optional<tcp::Listener> listener_;
    uint16_t port_;
};

}
