#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

/// Encrypted connections over UDP that survive packet loss and a change of address. This code uses neither sockets nor clocks: its caller
/// passes in packets and the time, and sends the packets that it gets back.
namespace quic {

/// Nanoseconds on any clock that never goes back.
using Time = uint64_t;
constexpr Time Millisecond = 1'000'000, Second = 1000 * Millisecond, Never = UINT64_MAX;

/// A socket address, as the bytes of the system's sockaddr structure.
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
    /// The longest message, in bytes, that SendLatest can send as a datagram. Longer ones are sent in order, as by Send.
    static constexpr size_t LongestLatest = 1090;
    /// How many messages of SendLatest may wait. Beyond that, each new one replaces the oldest.
    static constexpr size_t MostLatest = 500;
    /// The shortest time between two calls of Move. QUIC allows a client only seven moves without an answer from the server; with this
    /// pause, they last until the connection counts as lost.
    static constexpr Time MovePause = 1400 * Millisecond;

    virtual ~Connection() = default;

    /// Takes a packet that was received.
    virtual void Read(const Path& path, std::string_view packet, Time now) = 0;
    /// Sends all packets that are due. Must be called at the time that Due returns.
    virtual void Turn(Time now, const SendPacket& send) = 0;
    /// Returns when Turn has to be called, or 0 if there is something to send now.
    virtual Time Due() const = 0;
    /// Returns whether the handshake is complete.
    virtual bool IsUp() const = 0;
    /// Returns whether the connection was closed or lost.
    virtual bool IsOver() const = 0;
    virtual const std::string& WhyOver() const = 0;

    /// Sends a message reliably and in order.
    virtual void Send(std::string message) = 0;
    /// Sends a message that may get lost. If an older one with the same key is still waiting, this one replaces it.
    virtual void SendLatest(int32_t key, std::string message) = 0;
    /// Returns how many bytes of ordered messages the other side hasn't acknowledged yet.
    virtual size_t Unsent() const = 0;
    /// Returns how many bytes have been received of an ordered message that isn't complete yet.
    virtual size_t Unfinished() const = 0;
    /// Returns the messages that were received since the last call.
    virtual std::vector<std::string> TakeReceived() = 0;
    /// Closes the connection as soon as everything that was sent has been acknowledged, at the latest after a second.
    virtual void Close(Time now) = 0;
    /// Closes the connection at once, and notifies the other side.
    virtual void End(Time now, const SendPacket& send) = 0;
    /// Tells the server that the client's address has changed. Only clients may call this.
    virtual void Move(Time now) = 0;

    /// Returns the ids that packets for this connection may contain. They change from time to time.
    virtual const std::vector<std::string>& Ids() const = 0;
    /// Returns whether the ids have changed since the last call.
    virtual bool TakeNewIds() = 0;
};

/// Connects to the server whose certificate has this SHA-256 digest, and to no other. The first packet contains `pass`; see PassFor.
std::unique_ptr<Connection> ConnectTo(const Path& path, const std::string& certificateDigest, Time now, std::string_view pass = {});

}
