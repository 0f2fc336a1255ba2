#pragma once

#include "platform/room/hall.h"

#include "platform/quic/identity.h"

namespace room {

/// Where a room server is, and the SHA-256 digest of its certificate. Who has another one is not talked to. Users whom it knows have a
/// pass.
struct ServerAddress {
    std::string host = "127.0.0.1";
    uint16_t port = 0;
    std::string certificate;
    std::string pass {};
};

/// An encrypted line to a room server. A thread of its own drives it, so that it stays up while the game loads. It survives
/// a change of network.
std::unique_ptr<Line> Dial(const ServerAddress& server);

/// Serves ports on the thread that runs it.
class Loop {
public:
    Loop();
    ~Loop();

    /// Waits for messages, so many seconds at most, and then calls `work`, which may use the lines. What it sends leaves at
    /// once.
    void Run(double seconds, const std::function<void()>& work);
    /// Ends the waiting. May be called from any thread.
    void Wake();

private:
    friend class Port;
    struct Queue;
    std::unique_ptr<Queue> queue_;
};

/// Whether a Port on this machine's own address could have the number.
bool IsFree(uint16_t port);

/// A UDP port that others dial. The loop must outlive it.
class Port {
public:
    using Accept = std::function<void(std::unique_ptr<Line>)>;

    /// 0 takes a free port. A taken one throws and names it.
    Port(Loop& loop, const quic::Identity& identity, const std::string& address, uint16_t port, Accept accept);
    ~Port();

    uint16_t Number() const;

private:
    friend class Loop;
    struct Socket;
    std::unique_ptr<Socket> socket_;
};

}
