#include "platform/quic/server.h"

#include "platform/quic/greeting.h"
#include "platform/quic/pass.h"

#include <algorithm>

namespace quic {

Server::Server(const Identity& identity)
    : identity_(identity)
{
}
Server::~Server() = default;

/// Returns the connection that a packet is for, or null.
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
    } else if (Greeting greeting; ReadGreeting(packet, greeting)) {
        Greet({ path, std::string(packet), UserOf(identity_, TokenOf(greeting)) });
    } else if (now >= nextDisowned_ && Disown(path, packet, identity_, send)) {
        // limits these answers, because a packet with a forged address makes the server send one to somebody else
        constexpr Time pause = 10 * Millisecond;
        nextDisowned_ = now + pause; // the answer saves clients a timeout of ten seconds after the server has crashed
    }
}

/// Queues a client's first packet. Users with a pass have a queue of their own, so that strangers don't delay them. If the strangers' queue
/// is full, the packet is dropped, and the client will send it again.
void Server::Greet(FirstPacket first)
{
    if (first.user.empty()) {
        if (strangers_.size() < MostStrangers)
            strangers_.push_back(std::move(first));
        return;
    }
    const auto earlier = std::ranges::find(users_, first.user, &FirstPacket::user);
    if (earlier == users_.end())
        users_.push_back(std::move(first));
    else
        *earlier = std::move(first);
}

/// Opens connections for some of the waiting clients. If any strangers wait, the first place is theirs, because the programs on other
/// machines that start battles have no pass either.
void Server::OpenSome(Time now, const SendPacket& send)
{
    for (size_t i = 0; i < MostInTurn; ++i) {
        auto& waiting = i == 0 && !strangers_.empty() ? strangers_ : users_;
        if (waiting.empty())
            return;
        const FirstPacket next = std::move(waiting.front());
        waiting.pop_front();
        if (Known* known = Find(next.packet)) // the client has sent its first packet again
            known->connection->Read(next.path, next.packet, now);
        else
            Open(next, now, send);
    }
}

/// Accepts a new connection. If too many of this user's aren't established yet, ends the oldest of them.
void Server::Open(const FirstPacket& first, Time now, const SendPacket& send)
{
    Greeting greeting;
    if (!ReadGreeting(first.packet, greeting))
        return;
    const auto isSame = [&](const auto& known) { return !known->isAccepted && !known->connection->IsOver() && known->user == first.user; };
    if (size_t(std::ranges::count_if(connections_, isSame)) >= (first.user.empty() ? MostStrangers : MostOfUser))
        (*std::ranges::find_if(connections_, isSame))->connection->End(now, send);
    const auto known = std::make_shared<Known>();
    known->user = first.user;
    known->connection = Accept(first.path, greeting, identity_, now);
    connections_.push_back(known);
    known->connection->Read(first.path, first.packet, now);
    Turn(*known, now, send);
}

/// Does what is due for a connection, and updates the ids by which its packets are recognized.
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
    Time due = strangers_.empty() && users_.empty() ? Never : 0;
    for (const auto& known : connections_)
        due = std::min(due, known->connection->IsOver() ? 0 : known->connection->Due());
    return due;
}

}
