#pragma once

#include "net/codec/msgcoder.h"
#include "platform/tcp/tcp.h"
#include "platform/turns.h"

#include <optional>

namespace server {

/// What lines and servers do to a client, for tests.
struct Faults {
    bool isSilent = false; // requests find no answer
    bool holdsBack = false; // what is sent waits until LetGo
    int32_t cutAfter = -1; // bytes until the line breaks, in the middle of a message or not
    bool dribbles = false; // one byte at a time
    bool reorders = false; // a push waits until another one has overtaken it
    std::string garbage; // comes before each message
    std::function<json::object(json::object content)> changes; // of replies and pushes; empty changes nothing
};

/// The game's own protocol, as a server speaks it. Nobody is heard before a request that was wrapped with the world's key. Requests are
/// answered on the thread that runs `context`, each when it is the turn of whoever has sent it. What waits on a connection that has ended
/// is dropped. Whoever speaks another protocol, has too many connections or doesn't read is cut off.
class Link : public Faults {
public:
    /// One connection, and who speaks on it once that is known.
    struct Visitor {
        std::shared_ptr<tcp::Connection> connection;
        std::string account;
        std::string payer; // whose budget the requests use up; see Budget
        bool mustLogIn = false; // again, as after a new password
        double since = 0; // when it came, or had to log in
        int64_t login = 0; // the later one has the larger number
    };
    using Handler = std::function<json::object(Visitor& visitor, const WireRequest& request)>;
    /// Returns whose login a request carries, or nobody's. It must be quick: strangers needn't wait for it.
    using Payer = std::function<std::string(const WireRequest& request)>;

    Link(std::shared_ptr<boost::asio::io_context> context, Turns& turns, Payer payer, Handler handler, uint16_t port = 0);
    ~Link();

    /// Called when the last connection of an account has ended.
    std::function<void(const std::string& account)> left;

    uint16_t Port() const { return port_; }
    /// Somebody speaks as this account from now on. Whoever was there before on the same connection has left. Returns whether it is another
    /// one.
    bool Become(Visitor& visitor, const std::string& account) const;
    /// Whether another one is there as this account with a later login.
    bool IsPlayedElsewhere(const Visitor& visitor, const std::string& account, int64_t login) const;
    /// All connections that a payer has here end unless they log in again soon. Until then they hear nothing.
    void Doubt(std::string_view payer) const;
    /// To everybody who is there as this account.
    void Push(const std::string& account, std::string_view name, const json::object& content) const;
    /// Everybody else who is there as this visitor's account gets a push, and is cut off.
    void Displace(const Visitor& visitor, std::string_view name, const json::object& content) const;
    /// The same as Push with frames as they are.
    void Transmit(const std::string& account, const std::string& frames) const;

    void Break();
    void LetGo();
    /// Nobody gets in until it opens again, on the same port.
    void Shut();
    void Open();
    bool IsOpen() const { return listener_.has_value(); }
    /// Cuts off whoever doesn't read or doesn't say who it is. To be called now and then.
    void Guard() const;
    /// So many bytes may be kept for all clients together, of requests and of answers.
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
    void LetGoOfMost() const;
    void Recognise(const std::shared_ptr<Line>& line) const;
    void Know(const std::shared_ptr<Line>& line, const WireRequest& request) const;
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
