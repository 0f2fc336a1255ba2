#pragma once

#include "net/codec/msgcoder.h"
#include "platform/tcp/tcp.h"

#include <optional>
#include <set>

namespace boost::asio {
class io_context;
}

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

/// The game's own protocol, as a server speaks it. Requests are answered on the thread that runs `context`, one of each connection in turn,
/// so that nobody has to wait for all that another one sends. Whoever sends more than a game does is slowed down; whoever doesn't read, or
/// doesn't say who it is, is cut off.
class Link : public Faults {
public:
    /// One connection, and who speaks on it once that is known.
    struct Visitor {
        std::shared_ptr<tcp::Connection> connection;
        std::string account;
        bool isKnown = false; // it has said who it is
        double since = 0; // when it came, in seconds
    };
    using Handler = std::function<json::object(Visitor& visitor, const WireRequest& request)>;

    Link(std::shared_ptr<boost::asio::io_context> context, Handler handler, uint16_t port = 0);
    ~Link();

    /// Called when the last connection of an account has ended.
    std::function<void(const std::string& account)> left;

    uint16_t Port() const { return port_; }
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
    /// To be called now and then by a server that strangers can reach. Without it nobody is slowed down or cut off.
    void Guard();

private:
    struct Room;
    struct Line;

    json::object Changed(json::object content) const { return changes ? changes(std::move(content)) : content; }
    void TellLeft(const std::string& account) const;
    static void Serve(
        const std::shared_ptr<boost::asio::io_context>& context, const std::weak_ptr<Room>& room, const std::shared_ptr<Line>& line);
    void Cut(const std::shared_ptr<Line>& line) const;
    static void Answer(const std::weak_ptr<Room>& room, const std::shared_ptr<Line>& line, const json::object& body);
    void Send(const Visitor& visitor, std::string frame) const;
    void Transmit(const Visitor& visitor, std::string frame) const;

    std::shared_ptr<Room> room_;
    std::shared_ptr<boost::asio::io_context> context_;
    std::optional<tcp::Listener> listener_;
    uint16_t port_;
};

}
