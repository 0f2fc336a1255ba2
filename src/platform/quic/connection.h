#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

/// Encrypted connections over UDP that survive loss and a change of address. Nothing here has a socket or a clock: whoever
/// drives a connection gives it packets and the time, and sends what it hands out.
namespace quic {

/// Nanoseconds, by any clock that only goes forward.
using Time = uint64_t;
constexpr Time Millisecond = 1'000'000, Second = 1000 * Millisecond, Never = UINT64_MAX;

/// A socket address in the system's own form.
struct Address {
    bool operator==(const Address&) const = default;

    std::array<char, 28> bytes {};
    uint32_t size = 0;
};

struct Path {
    bool operator==(const Path&) const = default;

    Address local, remote;
};

using SendPacket = std::function<void(const Path& path, std::string_view packet)>;

class Connection {
public:
    static constexpr size_t LongestMessage = 256 << 10;
    /// The longest message, in bytes, that SendLatest can send without a guaranteed order; longer ones are sent in order.
    static constexpr size_t LongestLatest = 1090;
    /// The most messages of SendLatest that may wait. After that, the oldest one is dropped for each new one.
    static constexpr size_t MostLatest = 500;
    /// The shortest time between two calls of Move. A client can only move seven times without hearing the server. With this pause, that is
    /// enough until the connection counts as lost.
    static constexpr Time MovePause = 1400 * Millisecond;

    virtual ~Connection() = default;

    virtual void Read(const Path& path, std::string_view packet, Time now) = 0;
    /// Sends what there is to send. To be called when it is due.
    virtual void Turn(Time now, const SendPacket& send) = 0;
    /// Returns when Turn has to be called, or 0 if there is something to send now.
    virtual Time Due() const = 0;
    /// Returns whether the handshake is complete.
    virtual bool IsUp() const = 0;
    /// Returns whether the connection was closed or lost.
    virtual bool IsOver() const = 0;
    virtual const std::string& WhyOver() const = 0;

    /// Sends a message that arrives once and in order.
    virtual void Send(std::string message) = 0;
    /// Sends a message that may get lost. A newer one with the same key replaces it as long as it wasn't sent.
    virtual void SendLatest(int32_t key, std::string message) = 0;
    /// Returns how many bytes of ordered messages the other side hasn't confirmed.
    virtual size_t Unsent() const = 0;
    /// Returns how many bytes have come of an ordered message that isn't complete.
    virtual size_t Unfinished() const = 0;
    /// The messages that came in since the last call.
    virtual std::vector<std::string> TakeReceived() = 0;
    /// Closes the connection when everything that was sent has arrived, or after a second.
    virtual void Close(Time now) = 0;
    /// Ends it at once, and tells the other side.
    virtual void End(Time now, const SendPacket& send) = 0;
    /// Clients only: goes on from another local address.
    virtual void Move(Time now) = 0;

    /// The ids by which packets for this connection are known. They change.
    virtual const std::vector<std::string>& Ids() const = 0;
    /// Whether they have changed since the last call.
    virtual bool TakeNewIds() = 0;
};

/// Accepts no server but the one with this certificate. The first packet shows the pass; see PassFor.
std::unique_ptr<Connection> ConnectTo(const Path& path, const std::string& certificateDigest, Time now, std::string_view pass = {});

}
