#pragma once

#include "platform/quic/connection.h"
#include "platform/quic/identity.h"

#include <deque>
#include <unordered_map>

namespace quic {

/// All connections of one server socket.
class Server {
public:
    /// How many connections are opened in one turn; other clients wait. Opening one is the slowest operation here, and a flood of new
    /// clients must not delay those that are connected.
    static constexpr size_t MostInTurn = 3;
    /// How many incomplete handshakes one user with a pass may have, and all strangers together. Beyond that, each new one ends the oldest.
    /// MostStrangers also limits the queue of strangers.
    static constexpr size_t MostOfUser = 2, MostStrangers = 64;

    explicit Server(const Identity& identity);
    ~Server();

    /// Called for each new connection when its handshake is complete.
    std::function<void(const std::shared_ptr<Connection>&)> accepted;

    /// Takes a packet that has arrived at the server's socket.
    void Read(const Path& path, std::string_view packet, Time now, const SendPacket& send);
    /// Sends all packets that are due. Must be called at the time that Due returns.
    void Turn(Time now, const SendPacket& send);
    Time Due() const;
    /// Ends all connections at once.
    void End(Time now, const SendPacket& send);
    size_t Count() const { return connections_.size(); }

private:
    /// A connection, and the ids by which its packets are recognized.
    struct Known {
        std::shared_ptr<Connection> connection;
        std::vector<std::string> ids;
        std::string user; // the user whose pass the client has sent, or empty
        bool isAccepted = false;
    };

    struct IdHash : std::hash<std::string_view> {
        using is_transparent = void;
    };

    struct FirstPacket {
        Path path;
        std::string packet;
        std::string user;
    };

    Known* Find(std::string_view packet);
    void Greet(FirstPacket first);
    void OpenSome(Time now, const SendPacket& send);
    void Open(const FirstPacket& first, Time now, const SendPacket& send);
    void Turn(Known& known, Time now, const SendPacket& send);

    const Identity& identity_;
    Time nextDisowned_ = 0; // when the next packet of an unknown connection may be answered
    std::deque<FirstPacket> strangers_, users_; // first packets that wait for OpenSome: of clients without a pass, and one of each user
    std::vector<std::shared_ptr<Known>> connections_;
    std::unordered_map<std::string, Known*, IdHash, std::equal_to<>> byId_;
};

}
