#include "platform/quic/server.h"

#include "platform/quic/greeting.h"

#include <algorithm>
#include <map>

namespace quic {

namespace {

/// Without the port. Whoever has one address of the newer kind has many that begin alike.
std::string HostOf(const Address& address)
{
    return address.size > sizeof(ngtcp2_sockaddr_in) ? std::string(&address.bytes[8], 8) : std::string(&address.bytes[4], 4);
}

}

Server::Server(const Identity& identity)
    : identity_(identity)
{
    Randomize(secret_.data(), secret_.size());
}
Server::~Server() = default;

Server::Known* Server::Find(std::string_view packet)
{
    const auto found = byId_.find(IdOf(packet));
    return found == byId_.end() ? nullptr : found->second;
}

void Server::Read(const Path& path, std::string_view packet, Time now, const SendPacket& send)
{
    if (Known* known = Find(packet)) {
        known->connection->Read(path, packet, now);
        if (known->connection->Due() <= now)
            Turn(*known, now, send);
    } else if (Greeting greeting; greetings_.size() < MostWaiting // else it comes again
        && ReadGreeting(packet, greeting)) {
        greetings_.push_back({ path, std::string(packet) });
    } else if (now >= nextDisowned_ && Disown(path, packet, identity_, send)) {
        constexpr Time pause = 10 * Millisecond; // anybody may ask for these answers in another one's name
        nextDisowned_ = now + pause; // otherwise the client of a server that has crashed would wait for ten seconds
    }
}

void Server::OpenSome(Time now, const SendPacket& send)
{
    for (size_t i = 0; i < MostInTurn && !greetings_.empty(); ++i) {
        const FirstPacket next = std::move(greetings_.front());
        greetings_.pop_front();
        if (Known* known = Find(next.packet)) // it came twice
            known->connection->Read(next.path, next.packet, now);
        else
            Open(next.path, next.packet, now, send);
    }
}

/// Otherwise somebody who begins many would end those of others, whose answers take longer. Somebody who has as many addresses ends the
/// oldest of all.
Connection& Server::OldestOfMost()
{
    std::map<std::string_view, size_t> counts;
    size_t most = 0;
    for (const auto& known : connections_) {
        if (IsOpening(known))
            most = std::max(most, ++counts[known->host]);
    }
    const auto isOfMost = [&](const auto& known) { return IsOpening(known) && counts[known->host] == most; };
    return *(*std::ranges::find_if(connections_, isOfMost))->connection;
}

void Server::Open(const Path& path, std::string_view packet, Time now, const SendPacket& send)
{
    Greeting greeting;
    if (!ReadGreeting(packet, greeting))
        return;
    const bool isProven = IsProven(path, greeting, secret_, now);
    const auto opening = static_cast<size_t>(std::ranges::count_if(connections_, &Server::IsOpening));
    if (!isProven && opening >= MostOpening)
        return AskForProof(path, greeting, secret_, now, send);
    if (opening >= MostProven)
        OldestOfMost().End(now, send);
    if (!isProven)
        greeting.first.token = {}; // from an earlier run of the server
    const auto known = connections_.emplace_back(std::make_shared<Known>());
    known->host = HostOf(path.remote);
    known->connection = Accept(path, greeting, identity_, now);
    known->connection->Read(path, packet, now);
    Turn(*known, now, send);
}

void Server::Turn(Known& known, Time now, const SendPacket& send)
{
    known.connection->Turn(now, send);
    if (!known.isAccepted && known.connection->IsUp()) {
        known.isAccepted = true;
        accepted(known.connection);
    }
    if (!known.connection->TakeNewIds())
        return;
    for (const std::string& id : known.ids)
        byId_.erase(id);
    known.ids = known.connection->Ids();
    for (const std::string& id : known.ids)
        byId_[id] = &known;
}

void Server::Turn(Time now, const SendPacket& send)
{
    OpenSome(now, send);
    for (size_t i = 0; i < connections_.size(); ++i) {
        if (connections_[i]->connection->Due() <= now)
            Turn(*connections_[i], now, send);
    }
    std::erase_if(connections_, [&](const auto& known) {
        if (!known->connection->IsOver())
            return false;
        for (const std::string& id : known->ids)
            byId_.erase(id);
        return true;
    });
}

void Server::End(Time now, const SendPacket& send)
{
    for (const auto& known : connections_)
        known->connection->End(now, send);
}

Time Server::Due() const
{
    Time due = greetings_.empty() ? Never : 0;
    for (const auto& known : connections_)
        due = std::min(due, known->connection->IsOver() ? 0 : known->connection->Due());
    return due;
}

}
