#pragma once

#include "platform/quic/connection.h"
#include "platform/quic/identity.h"

#include <deque>
#include <unordered_map>

namespace quic {

/// All connections of one server socket.
class Server {
public:
    /// Making a connection takes longer than anything else here. So few are made in each turn, and others wait: whoever is connected
    /// notices nothing of a flood.
    static constexpr size_t MostInTurn = 3;
    /// So many connections one user with a pass can have that are still being made, and all who come without one. The oldest ends for
    /// another one. As many who have no pass may wait for theirs.
    static constexpr size_t MostOfUser = 2, MostStrangers = 64;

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
        std::string user; // whose pass it has shown, if any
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
    Time nextDisowned_ = 0;
    std::deque<FirstPacket> strangers_, users_; // for whom connections will be made: all without a pass, and one for each user
    std::vector<std::shared_ptr<Known>> connections_;
    std::unordered_map<std::string, Known*, IdHash, std::equal_to<>> byId_;
};

}
