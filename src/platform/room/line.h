#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <optional>
#include <string>

namespace room {

/// One end of a connection between a client and a hall; both ends are alike. The network has one kind, a hall in the
/// same process another.
class Line {
public:
    virtual ~Line() = default;

    /// Arrives once and in order.
    virtual void Send(std::string message) = 0;
    /// May get lost or come late. A newer message of the same key replaces one that still waits to be sent.
    virtual void SendLatest(int32_t key, std::string message) = 0;
    /// Sends what was given since the last call. Called at the end of a frame, so that a frame's messages go together.
    virtual void Flush() { }
    /// The next message that came in, or none for now.
    virtual std::optional<std::string> Receive() = 0;
    /// False once either end has closed it, or the connection was lost. What came before can still be received.
    virtual bool IsOpen() const = 0;
    virtual void Close() = 0;
    /// The bytes that the other end has not got yet.
    virtual size_t Unsent() const { return 0; }
    /// The bytes that came of a message whose end is still missing.
    virtual size_t Unfinished() const { return 0; }
};

/// The two ends of a line within this process. Messages take no time.
std::pair<std::unique_ptr<Line>, std::unique_ptr<Line>> ShortLine();

}
