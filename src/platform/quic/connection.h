#pragma once

#include "platform/quic/identity.h"

#include <array>
#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_set>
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
    /// The messages that came in since the last call.
    virtual std::vector<std::string> TakeReceived() = 0;
    /// After what was sent before, if that arrives within a second.
    virtual void Close(Time now) = 0;
    /// Ends it at once, and tells the other side.
    virtual void End(Time now, const SendPacket& send) = 0;
    /// Clients only: goes on from another local address. False while it can't.
    virtual bool Move(const Path& path, Time now) = 0;

    /// The ids by which packets for this connection are known. They change.
    virtual const std::vector<std::string>& Ids() const = 0;
    /// Whether they have changed since the last call.
    virtual bool TakeNewIds() = 0;
};

/// Accepts no server but the one with this certificate.
std::unique_ptr<Connection> ConnectTo(const Path& path, const std::string& certificateDigest, Time now);

/// All connections of one server socket.
class Server {
public:
    /// From so many connections on that are still being made, who wants one must first prove the address.
    static constexpr size_t MostOpening = 64;
    /// From so many on, the oldest of whoever makes most of them ends for another one: somebody could begin connections without end.
    static constexpr size_t MostProven = 256;
    /// Making a connection takes longer than anything else here. So few are made in each turn, and others wait: whoever is connected
    /// notices nothing of a flood. Nobody's take more than a quarter of the places.
    static constexpr size_t MostInTurn = 3, MostWaiting = 256;

    explicit Server(const Identity& identity);
    ~Server();

    /// Called for each new connection once it stands.
    std::function<void(const std::shared_ptr<Connection>&)> accepted;

    void Read(const Path& path, std::string_view packet, Time now, const SendPacket& send);
    void Turn(Time now, const SendPacket& send);
    Time Due() const;
    /// Ends all connections at once.
    void End(Time now, const SendPacket& send);
    size_t Count() const { return connections_.size(); }

private:
    struct Known {
        std::shared_ptr<Connection> connection;
        std::vector<std::string> ids;
        std::string host; // where it comes from
        bool isAccepted = false;
    };
    static bool IsOpening(const std::shared_ptr<Known>& known) { return !known->isAccepted && !known->connection->IsOver(); }

    struct IdHash : std::hash<std::string_view> {
        using is_transparent = void;
    };

    struct Greeting {
        Path path;
        std::string packet;
        std::string host;
    };

    Known* Find(std::string_view packet);
    Connection& OldestOfMost();
    void Disown(const Path& path, std::string_view packet, Time now, const SendPacket& send);
    void OpenSome(Time now, const SendPacket& send);
    void Open(const Path& path, std::string_view packet, Time now, const SendPacket& send);
    void Turn(Known& known, Time now, const SendPacket& send);
    bool HasOpened(const std::string& id) const;
    void NoteOpened(std::string id, Time now);

    const Identity& identity_;
    std::array<uint8_t, 32> secret_; // of the proofs of address
    Time nextDisowned_ = 0;
    std::unordered_set<std::string> opened_, openedBefore_; // ids that came with a proof and have opened a connection
    Time nextForgotten_ = 0; // when the earlier ones are
    std::deque<Greeting> greetings_; // of connections that will be made
    std::vector<std::shared_ptr<Known>> connections_;
    std::unordered_map<std::string, Known*, IdHash, std::equal_to<>> byId_;
};

}
