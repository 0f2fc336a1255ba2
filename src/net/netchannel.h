#pragma once

#include "platform/data.h"
#include "platform/tcp/tcp.h"

/// The one link to a server: messages in, frames out. A new connection ends the old one.
///
/// What happens to the connection comes in like messages do, as kind 1001 (it stands), 1002 (it ended) or 1003
/// (it never stood), in the right place between them.
class NetChannel {
public:
    NetChannel();
    ~NetChannel();

    /// Ignored while another connection is being set up.
    void Connect(const std::string& host, uint16_t port);
    void Disconnect();
    /// As of the last bytes that came or went.
    bool connected() const { return connection_ && connection_->IsOpen(); }
    bool connecting() const { return isConnecting_; }

    /// Does nothing while the connection is down.
    void Send(std::string frame);

    /// Gives all that came in to `dispatch`.
    void update(const std::function<void(json::object)>& dispatch);

    /// The channel stops reading while this many messages or bytes are waiting.
    static constexpr size_t MostWaiting = 1024, MostBytesWaiting = 32 << 20;

private:
    struct Incoming;
    tcp::Events EventsOf(uint64_t number) const;

    std::shared_ptr<Incoming> incoming_; // the network thread holds it too
    std::shared_ptr<tcp::Connection> connection_;
    uint64_t number_ = 0; // of the connection
    bool isConnecting_ = false;
};
