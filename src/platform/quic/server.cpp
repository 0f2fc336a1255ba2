#include "platform/quic/server.h"

#include "platform/quic/greeting.h"
#include "platform/quic/pass.h"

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
    } else if (Greeting greeting; ReadGreeting(packet, greeting)) {
        Greet(path, packet, greeting, now, send);
    } else if (now >= nextDisowned_ && Disown(path, packet, identity_, send)) {
        constexpr Time pause = 10 * Millisecond; // anybody may ask for these answers in another one's name
        nextDisowned_ = now + pause; // otherwise the client of a server that has crashed would wait for ten seconds
    }
}

/// Whoever has to prove the address is told at once, as that takes hardly any time. Others wait, or come again when too many do. Users with
/// a pass needn't care how many strangers come, also from their own address.
void Server::Greet(const Path& path, std::string_view packet, const Greeting& greeting, Time now, const SendPacket& send)
{
    const auto& token = greeting.first.token;
    if (std::string user = UserOf(identity_, { reinterpret_cast<const char*>(token.base), token.len }); !user.empty()) {
        const auto earlier = std::ranges::find(expected_, user, &FirstPacket::user);
        FirstPacket first { path, std::string(packet), "", std::move(user) };
        if (earlier == expected_.end())
            expected_.push_back(std::move(first));
        else
            *earlier = std::move(first);
        return;
    }
    if (greeting.first.token.len == 0 && Opening() >= MostOpening) {
        if (++asked_ <= MostAsked)
            AskForProof(path, greeting, secret_, now, send);
        return;
    }
    const std::string host = HostOf(path.remote);
    const bool hasPlace = greetings_.size() < MostWaiting && size_t(std::ranges::count(greetings_, host, &FirstPacket::host)) < MostOfHost;
    if (hasPlace && !HasOpened(TextOf(greeting.first.dcid)))
        greetings_.push_back({ path, std::string(packet), host });
}

/// Somebody could make one greeting with a proof, and send it over and over: that costs next to nothing, and a connection takes long to
/// make. So each proof opens one.
bool Server::HasOpened(const std::string& id) const { return opened_.contains(id) || openedBefore_.contains(id); }

void Server::NoteOpened(std::string id, Time now)
{
    if (now >= nextForgotten_) {
        openedBefore_ = std::exchange(opened_, {});
        nextForgotten_ = now + LongestProof;
    }
    opened_.insert(std::move(id));
}

size_t Server::Opening() const { return static_cast<size_t>(std::ranges::count_if(connections_, &Server::IsStrangers)); }

/// One of them is a stranger's if there is any: battle servers have no pass.
void Server::OpenSome(Time now, const SendPacket& send)
{
    for (size_t i = 0; i < MostInTurn && !(greetings_.empty() && expected_.empty()); ++i) {
        auto& waiting = expected_.empty() || (i == 0 && !greetings_.empty()) ? greetings_ : expected_;
        const FirstPacket next = std::move(waiting.front());
        waiting.pop_front();
        if (Known* known = Find(next.packet)) // it came twice
            known->connection->Read(next.path, next.packet, now);
        else if (next.user.empty())
            Open(next.path, next.packet, now, send);
        else
            OpenExpected(next, now, send);
    }
}

void Server::OpenExpected(const FirstPacket& first, Time now, const SendPacket& send)
{
    Greeting greeting;
    if (!ReadGreeting(first.packet, greeting))
        return;
    const auto isSame = [&](const auto& known) { return IsOpening(known) && known->user == first.user; };
    if (size_t(std::ranges::count_if(connections_, isSame)) >= MostOfUser)
        (*std::ranges::find_if(connections_, isSame))->connection->End(now, send);
    greeting.first.token = {}; // a pass proves no address
    Take(first, greeting, now, send);
}

void Server::Take(FirstPacket first, const Greeting& greeting, Time now, const SendPacket& send)
{
    const auto known = std::make_shared<Known>();
    known->host = std::move(first.host);
    known->user = std::move(first.user);
    known->connection = Accept(first.path, greeting, identity_, now);
    connections_.push_back(known);
    known->connection->Read(first.path, first.packet, now);
    Turn(*known, now, send);
}

/// Otherwise somebody who begins many would end those of others, whose answers take longer. Somebody who has as many addresses ends the
/// oldest of all.
Connection& Server::OldestOfMost()
{
    std::map<std::string_view, size_t> counts;
    size_t most = 0;
    for (const auto& known : connections_) {
        if (IsStrangers(known))
            most = std::max(most, ++counts[known->host]);
    }
    const auto isOfMost = [&](const auto& known) { return IsStrangers(known) && counts[known->host] == most; };
    return *(*std::ranges::find_if(connections_, isOfMost))->connection;
}

void Server::Open(const Path& path, std::string_view packet, Time now, const SendPacket& send)
{
    Greeting greeting;
    if (!ReadGreeting(packet, greeting))
        return;
    const bool isProven = IsProven(path, greeting, secret_, now);
    const size_t opening = Opening();
    if (!isProven && opening >= MostOpening)
        return AskForProof(path, greeting, secret_, now, send);
    if (opening >= MostProven)
        OldestOfMost().End(now, send);
    if (isProven)
        NoteOpened(TextOf(greeting.first.dcid), now);
    else
        greeting.first.token = {}; // from an earlier run of the server
    Take({ path, std::string(packet), HostOf(path.remote) }, greeting, now, send);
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
    asked_ = 0;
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
    Time due = greetings_.empty() && expected_.empty() ? Never : 0;
    for (const auto& known : connections_)
        due = std::min(due, known->connection->IsOver() ? 0 : known->connection->Due());
    return due;
}

}
