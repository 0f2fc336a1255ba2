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

/// As sockets know it.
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
    /// Longer ones than this can't be sent as latest.
    static constexpr size_t LongestLatest = 1090;
    /// So many latest messages may wait; the oldest one is lost for another.
    static constexpr size_t MostLatest = 500;
    /// A client can move seven times before it hears the server again. So it should let as much time pass: then that lasts until the
    /// connection is lost.
    static constexpr Time MovePause = 1400 * Millisecond;

    virtual ~Connection() = default;

    virtual void Read(const Path& path, std::string_view packet, Time now) = 0;
    /// Sends what there is to send. To be called when it is due.
    virtual void Turn(Time now, const SendPacket& send) = 0;
    /// 0 when there is something to send.
    virtual Time Due() const = 0;
    /// Returns whether the handshake is complete.
    virtual bool IsUp() const = 0;
    /// It was closed or lost; there is nothing more to do.
    virtual bool IsOver() const = 0;
    virtual const std::string& WhyOver() const = 0;

    /// Arrives once and in order.
    virtual void Send(std::string message) = 0;
    /// May get lost. A newer message of the same key replaces one that wasn't sent yet.
    virtual void SendLatest(int32_t key, std::string message) = 0;
    /// Bytes of ordered messages that the other side hasn't confirmed.
    virtual size_t Unsent() const = 0;
    /// Bytes of an ordered message whose end hasn't come yet.
    virtual size_t Unfinished() const = 0;
    /// The messages that came in since the last call.
    virtual std::vector<std::string> TakeReceived() = 0;
    /// After what was sent before, if that arrives within a second.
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
