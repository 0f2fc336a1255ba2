#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <optional>
#include <string>

namespace room {

/// One end of a connection between a client and a hall. Both ends have this interface. There are implementations for the network and for a
/// hall in the same process.
class Line {
public:
    virtual ~Line() = default;

    /// Sends a message reliably and in order.
    virtual void Send(std::string message) = 0;
    /// Sends a message that may get lost or arrive late. It replaces an unsent message with the same key.
    virtual void SendLatest(int32_t key, std::string message) = 0;
    /// Starts sending the messages since the last call. Called at the end of a frame, so that the messages of a frame share packets.
    virtual void Flush() { }
    /// Returns the next message that has arrived, or nothing.
    virtual std::optional<std::string> Receive() = 0;
    /// Returns false when either end has closed the connection, or it was lost. Messages that had arrived before can still be received.
    virtual bool IsOpen() const = 0;
    virtual void Close() = 0;
    /// Returns how many bytes the other end hasn't received yet.
    virtual size_t Unsent() const { return 0; }
    /// Returns how many bytes of an incomplete message have arrived.
    virtual size_t Unfinished() const { return 0; }
};

/// Returns the two ends of a connection within this process. Messages arrive at once.
std::pair<std::unique_ptr<Line>, std::unique_ptr<Line>> ShortLine();

}
