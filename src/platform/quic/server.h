#pragma once

#include "platform/quic/connection.h"
#include "platform/quic/identity.h"

#include <deque>
#include <unordered_map>
#include <unordered_set>

namespace quic {

struct Greeting;

/// All connections of one server socket.
class Server {
public:
    /// From so many connections on that are still being made, who wants one must first prove the address.
    static constexpr size_t MostOpening = 64;
    /// From so many on, the oldest of whoever makes most of them ends for another one: somebody could begin connections without end.
    static constexpr size_t MostProven = 256;
    /// Making a connection takes longer than anything else here. So few are made in each turn, and others wait: whoever is connected
    /// notices nothing of a flood. Those from one address don't take all places.
    static constexpr size_t MostInTurn = 3, MostWaiting = 256, MostOfHost = 64;
    /// How many are asked for a proof in a turn. Others come again.
    static constexpr size_t MostAsked = 50;
    /// So many connections one user with a pass can have that are still being made. The oldest ends for another one.
    static constexpr size_t MostOfUser = 2;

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
        std::string user; // whose pass it has shown
        bool isAccepted = false;
    };
    static bool IsOpening(const std::shared_ptr<Known>& known) { return !known->isAccepted && !known->connection->IsOver(); }
    static bool IsStrangers(const std::shared_ptr<Known>& known) { return IsOpening(known) && known->user.empty(); }

    struct IdHash : std::hash<std::string_view> {
        using is_transparent = void;
    };

    struct FirstPacket {
        Path path;
        std::string packet;
        std::string host;
        std::string user {};
    };

    Known* Find(std::string_view packet);
    Connection& OldestOfMost();
    void OpenSome(Time now, const SendPacket& send);
    void OpenExpected(const FirstPacket& first, Time now, const SendPacket& send);
    void Take(FirstPacket first, const Greeting& greeting, Time now, const SendPacket& send);
    void Open(const Path& path, std::string_view packet, Time now, const SendPacket& send);
    void Turn(Known& known, Time now, const SendPacket& send);
    void Greet(const Path& path, std::string_view packet, const Greeting& greeting, Time now, const SendPacket& send);
    bool HasOpened(const std::string& id) const;
    void NoteOpened(std::string id, Time now);
    size_t Opening() const;

    const Identity& identity_;
    std::array<uint8_t, 32> secret_; // of the proofs of address
    Time nextDisowned_ = 0;
    size_t asked_ = 0; // for a proof, in this turn
    std::unordered_set<std::string> opened_, openedBefore_; // ids that came with a proof and have opened a connection
    Time nextForgotten_ = 0; // when the earlier ones are
    std::deque<FirstPacket> greetings_, expected_; // of connections that will be made: of strangers, and one of each user
    std::vector<std::shared_ptr<Known>> connections_;
    std::unordered_map<std::string, Known*, IdHash, std::equal_to<>> byId_;
};

}
