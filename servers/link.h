#pragma once

#include "net/codec/msgcoder.h"
#include "platform/tcp/tcp.h"

#include <optional>
#include <set>

namespace boost::asio { class io_context; }

namespace server {

/// The game's own protocol, as a server speaks it. Requests are answered on the thread that runs `context`.
class Link {
public:
    /// One connection, and who speaks on it once that is known.
    struct Visitor {
        std::shared_ptr<tcp::Connection> connection;
        std::string account;

        void Send(std::string_view signature, json::object content) const;
    };
    using Handler = std::function<json::object(Visitor& visitor, const WireRequest& request)>;

    Link(std::shared_ptr<boost::asio::io_context> context, Handler handler, uint16_t port = 0);
    ~Link();

    uint16_t Port() const { return listener_.Port(); }
    /// To everybody who is there as this account.
    void Push(const std::string& account, std::string_view name, const json::object& content) const;

    /// Faults to test against: requests find no answer, or the line breaks.
    bool isSilent = false;
    void Break();

private:
    struct Room;

    static void Answer(const std::weak_ptr<Room>& room, const std::shared_ptr<Visitor>& visitor, const json::object& body);

    std::shared_ptr<Room> room_;
    tcp::Listener listener_;
};

}
