#pragma once

#include "platform/quic/server.h"
#include "platform/random.h"

#include <map>
#include <optional>

/// A simulated network, in which time passes as fast as the machine can compute. Packets are delayed or lost, in the same way each time for
/// the same seed. There is one server and any number of clients.
class LossyNet {
public:
    explicit LossyNet(double loss = 0, quic::Time delay = 40 * quic::Millisecond, uint32_t seed = 1)
        : loss(loss)
        , delay(delay)
        , random_(seed)
    {
    }

    quic::Connection& Connect(const std::string& certificate, std::string_view pass = {})
    {
        const quic::Path path { NewAddress(), serverAddress };
        clients_.push_back({ path.local, quic::ConnectTo(path, certificate, now, pass) });
        return *clients_.back().connection;
    }
    quic::Connection& Connect() { return Connect(identity.Digest()); }
    /// Changes the client's port, as when it opens a new socket.
    void ChangePort(quic::Connection& client)
    {
        for (Client& moved : clients_) {
            if (moved.connection.get() == &client)
                ++moved.address.bytes[2];
        }
        client.Move(now);
    }
    /// Changes the client's address, as behind another router. `knows` tells whether the client notices it.
    void Move(quic::Connection& client, bool knows)
    {
        for (Client& moved : clients_) {
            if (moved.connection.get() != &client)
                continue;
            if (knows) {
                moved.address = NewAddress();
                moved.seenAs.reset();
                client.Move(now);
            } else {
                moved.seenAs = NewAddress();
            }
        }
    }

    /// Restarts the server, which then knows none of its connections.
    void Crash()
    {
        const auto accepted = server.accepted;
        std::destroy_at(&server);
        std::construct_at(&server, identity);
        server.accepted = accepted;
    }

    /// Lets time pass. All events happen in order, and `each` is called after every one.
    void Pass(quic::Time time, const std::function<void()>& each = [] { })
    {
        const quic::Time end = now + time;
        while (true) {
            quic::Time next = std::min(end, std::max(now, server.Due()));
            for (const Client& client : clients_)
                next = std::min(next, std::max(now, client.connection->Due()));
            if (!underway_.empty())
                next = std::min(next, std::max(now, underway_.begin()->first));
            now = next;
            if (now >= end)
                return;
            Deliver();
            server.Turn(now, [this](const auto& path, std::string_view packet) { Send(path, packet); });
            for (Client& client : clients_) {
                if (client.connection->Due() <= now)
                    client.connection->Turn(now, [&](const auto& path, std::string_view packet) {
                        Send({ client.seenAs.value_or(client.address), path.remote }, packet);
                    });
            }
            each();
        }
    }

    quic::Identity identity;
    quic::Server server { identity };
    quic::Time now = quic::Second;
    double loss;
    quic::Time delay; // time that a packet takes in each direction
    bool losesRequests = false, losesAnswers = false; // lose all packets to the server, or all from it
    size_t uplink = 0; // bytes a second that the server's line carries, or 0 for any number; packets that would wait for 250 ms are lost
    size_t packets = 0, bytes = 0;

private:
    struct Client {
        quic::Address address;
        std::unique_ptr<quic::Connection> connection;
        std::optional<quic::Address> seenAs;
    };
    struct Packet {
        quic::Path path;
        std::string bytes;
    };

    static quic::Address AddressOf(uint8_t number)
    {
        quic::Address address;
        // the bytes of an IPv4 sockaddr structure, which ngtcp2 reads
        address.bytes = { 2, 0, 1, static_cast<char>(number), 10, 0, 0, static_cast<char>(number) };
        address.size = 16;
        return address;
    }
    quic::Address NewAddress() { return AddressOf(++lastAddress_); }

    void Send(const quic::Path& path, std::string_view packet)
    {
        ++packets;
        bytes += packet.size();
        const bool isRequest = path.remote == serverAddress, isLost = isRequest ? losesRequests : losesAnswers;
        if (random_.Share() < loss || isLost)
            return;
        quic::Time leaves = now;
        if (uplink > 0 && !isRequest) {
            if (uplinkFree_ >= now + 250 * quic::Millisecond)
                return;
            leaves = uplinkFree_ = std::max(now, uplinkFree_) + packet.size() * quic::Second / uplink;
        }
        underway_.emplace(leaves + delay, Packet { { path.remote, path.local }, std::string(packet) });
    }
    void Deliver()
    {
        const auto send = [this](const auto& path, std::string_view packet) { Send(path, packet); };
        while (!underway_.empty() && underway_.begin()->first <= now) {
            const Packet packet = std::move(underway_.extract(underway_.begin()).mapped());
            if (packet.path.local == serverAddress)
                server.Read(packet.path, packet.bytes, now, send);
            for (Client& client : clients_) {
                if (client.seenAs.value_or(client.address) == packet.path.local)
                    client.connection->Read({ client.address, packet.path.remote }, packet.bytes, now);
            }
        }
    }

    const quic::Address serverAddress = AddressOf(200);
    uint8_t lastAddress_ = 0;
    std::vector<Client> clients_;
    std::multimap<quic::Time, Packet> underway_;
    quic::Time uplinkFree_ = 0; // when the server's line has sent all that waits for it
    Random random_;
};
