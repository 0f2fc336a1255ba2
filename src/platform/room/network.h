#pragma once

#include "platform/room/hall.h"

#include "platform/quic/identity.h"

namespace room {

/// The address of a room server, and the SHA-256 digest of its certificate. Servers with another certificate are refused. `pass` is for
/// users whom the server knows (see quic::PassFor).
struct ServerAddress {
    std::string host = "127.0.0.1";
    uint16_t port = 0;
    std::string certificate;
    std::string pass {};
};

/// Opens an encrypted connection to a room server. Returns at once; messages wait until the connection is established. It runs on a thread
/// of its own, so it stays open while the game loads, and it survives a change of the network.
std::unique_ptr<Line> Dial(const ServerAddress& server);

/// Runs the ports of a room server on the thread that calls Run.
class Loop {
public:
    Loop();
    ~Loop();

    /// Waits for messages, for `seconds` at most. Then calls `work`, which may use the connections, and sends what it has written.
    void Run(double seconds, const std::function<void()>& work);
    /// Makes Run stop waiting. May be called from any thread.
    void Wake();

private:
    friend class Port;
    struct Queue;
    std::unique_ptr<Queue> queue_;
};

/// Returns whether this UDP port is free on the loopback address.
bool IsFree(uint16_t port);

/// A UDP port at which a server accepts connections. The loop must outlive it.
class Port {
public:
    using Accept = std::function<void(std::unique_ptr<Line>)>;

    /// `accept` is called with the server's end of each new connection. Port 0 chooses a free port. If the port is in use, throws an
    /// error that names it.
    Port(Loop& loop, const quic::Identity& identity, const std::string& address, uint16_t port, Accept accept);
    ~Port();

    uint16_t Number() const;

private:
    friend class Loop;
    struct Socket;
    std::unique_ptr<Socket> socket_;
};

}
