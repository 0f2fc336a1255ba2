#pragma once

#include "platform/data.h"
#include "platform/tcp/tcp.h"

/// The client's connection to a server. It receives messages and sends frames. A new connection closes the old one.
///
/// Changes of the connection are delivered as messages, in the right order between the others: kind 1001 (connected), 1002 (closed) or 1003
/// (couldn't be opened).
class NetChannel {
public:
    NetChannel();
    ~NetChannel();

    /// Opens a connection, and closes the old one. Does nothing while another one is being opened.
    void Connect(const std::string& host, uint16_t port);
    /// Closes the connection, or cancels the attempt to open one.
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
