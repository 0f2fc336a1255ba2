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

    /// Opens a connection. Does nothing while another one is being opened.
    void Connect(const std::string& host, uint16_t port);
    void Disconnect();
    /// Returns whether the connection was open when data was last sent or received.
    bool connected() const { return connection_ && connection_->IsOpen(); }
    bool connecting() const { return isConnecting_; }

    /// Does nothing without a connection.
    void Send(std::string frame);

    /// Calls `dispatch` with all messages that have arrived.
    void update(const std::function<void(json::object)>& dispatch);

    /// The channel stops reading while this many messages or bytes are waiting.
    static constexpr size_t MostWaiting = 1024, MostBytesWaiting = 32 << 20;

private:
    struct Incoming;
    tcp::Events EventsOf(uint64_t number) const;

    std::shared_ptr<Incoming> incoming_; // shared with the network thread
    std::shared_ptr<tcp::Connection> connection_;
    uint64_t number_ = 0; // number of the current connection
    bool isConnecting_ = false;
};
