#include "battle/net/masterserver.h"

#include "battle/net/battlekind.h"
#include "battle/net/kelfargs.h"
#include "core/constutility.h"
#include "platform/digest/digest.h"
#include "platform/guid.h"
#include "platform/room/remote.h"

#include <fmt/format.h>

#include <random>

namespace Keelhall::MasterServer {

namespace {

/// Returns a random text that can't be guessed.
std::string NewSecret()
{
    std::random_device source;
    return fmt::format("{:08x}{:08x}{:08x}{:08x}", source(), source(), source(), source());
}

/// Compares in constant time, so that the duration doesn't reveal how much of a secret was right.
bool IsSame(std::string_view given, std::string_view secret)
{
    unsigned difference = given.size() != secret.size();
    for (size_t i = 0; i < given.size() && !secret.empty(); ++i)
        difference |= static_cast<uint8_t>(given[i] ^ secret[i % secret.size()]);
    return difference == 0 && !secret.empty();
}

/// Returns the name of the room in a request that WhyNot has accepted. Others may lack it.
const std::string& RoomOf(const message::RequestSpawn& request)
{
    return *request.options.Find(std::string(KelfDictKeys::RoomnetRoomName));
}

/// Returns whether enough players are in the room. A match requires two complete sides. Otherwise the room's master could request a battle
/// server early and fight two against one.
bool IsComplete(const room::HallRoom& room, const M::Battle::RoomBattleKind& kind)
{
    const size_t side = std::max(1, (room.Data().options.places - 1) / 2); // one place is the battle server's
    return kind.IsTogether() || room.Users().size() >= 2 * side;
}

/// Returns whether the rooms of a lobby are for matches of two equal sides, which players find by a search.
bool IsForMatch(const room::Lobby& lobby)
{
    const auto* kind = M::Battle::RoomBattleKind::OfLobby(lobby.name);
    return kind && !kind->hasReturns && lobby.type != room::Lobby::Listed;
}

/// Returns whether the room's battle has ended. Without this test, the loser could start another battle there while the winner still reads
/// the result.
bool IsOver(const room::HallRoom& room)
{
    const room::Value* state = room.Data().keys.Find(ConstUtility::NETROOMGAMESTATE);
    return room.HadServer() && state && *state == room::Value(-1);
}

/// Returns whether a member of the room has already lost. Others of the same team may still be fighting.
bool HasLost(const room::HallRoom& room, int32_t member)
{
    const room::Value* losers = room.Data().keys.Find(ConstUtility::NETROOMLOSSER);
    const auto numbers = losers ? losers->As(std::vector<int32_t>()) : std::vector<int32_t>();
    return std::ranges::find(numbers, member) != numbers.end();
}

}

std::string PassOf(const std::string& spawnCode) { return digest::Sha256("game server " + spawnCode); }

MasterServer::MasterServer(room::Hall& hall, room::Hall::Admit admit, std::string hostSecret)
    : hall_(hall)
    , admit_(std::move(admit))
    , hostSecret_(std::move(hostSecret))
{
    hall_.isForMatch = IsForMatch;
    hall_.mayLeave = [](const room::HallRoom& room, int32_t member) { return IsOver(room) || HasLost(room, member); };
}

void MasterServer::Enter(std::unique_ptr<room::Line> line)
{
    peers_.emplace_back(std::make_shared<Peer>())->line = std::move(line);
    const auto isStranger = [](const auto& peer) { return peer->user.empty() && peer->spawnerId == 0 && peer->line->IsOpen(); };
    if (const auto surplus = room::Surplus(peers_, isStranger))
        surplus->line->Close();
}

void MasterServer::Update(double now)
{
    now_ = now;
    for (size_t i = 0; i < peers_.size(); ++i)
        Serve(*std::shared_ptr(peers_[i]));
    std::erase_if(peers_, [](const auto& peer) { return !peer->line->IsOpen(); });
    for (Spawn& spawn : spawns_) {
        if (spawn.host.expired())
            Answer(spawn, "the machine of the battle server was lost");
        else if (now > spawn.answerDue)
            Answer(spawn, "the battle server doesn't start");
    }
    std::erase_if(spawns_, [](const Spawn& spawn) { return spawn.host.expired(); });
    constexpr double longestPause = 12, longAgo = 86'400; // seconds: between two requests of a room, and until a battle is forgotten
    std::erase_if(waiting_, [now](const auto& room) { return now - room.second.askedAt > longestPause; });
    std::erase_if(fought_, [now](const auto& battle) { return now - battle.second > longAgo; });
    constexpr double pause = 0.05; // seconds between two runs, as each compares all waiting requests
    if (std::abs(now - served_) < pause)
        return;
    served_ = now;
    ServeWaiting();
    AnswerWaiting();
}

/// Handles the messages of one client, and disconnects it if it breaks the rules.
void MasterServer::Serve(Peer& peer)
{
    if (peer.since < 0)
        peer.since = now_;
    try {
        while (const auto bytes = peer.line->IsOpen() ? peer.line->Receive() : std::nullopt) {
            using namespace message;
            Pay(peer, *bytes);
            const auto take = [&](const auto& message) { Take(peer, message); };
            if (!peer.isGreeted)
                room::Unpack<Hello>(room::Reader(*bytes), take);
            else
                room::Unpack<RegisterSpawner, RequestSpawn, message::Answer, ProcessStarted, ProcessKilled, ProcessesCount>(
                    room::Reader(*bytes), take);
        }
        if (peer.user.empty() && peer.spawnerId == 0 && now_ - peer.since > GreetingLimit)
            throw room::Overstepped("it doesn't say who it is");
        if (peer.line->Unsent() > MostUnsent)
            throw room::Overstepped("it doesn't read");
    } catch (const std::exception& error) {
        peer.Tell(message::Refused { error.what() });
        peer.line->Close();
    }
}

/// Charges a message to the sender's budget, and throws if the sender has exceeded it. Greetings and secrets of hosts are free, so that
/// strangers can't use up the budget. A wrong secret closes the connection anyway.
void MasterServer::Pay(const Peer& peer, std::string_view bytes)
{
    if (peer.user.empty() && peer.spawnerId == 0 && bytes.size() > room::Hall::MostGreeting)
        throw room::Overstepped("a message is too long");
    const bool isFree = !peer.isGreeted || bytes.starts_with(static_cast<char>(message::RegisterSpawner::op));
    const Budget::Cost cost = peer.user.empty() ? Budget::Messages : Budget::Joins;
    if (!isFree && !budget_.Pay(peer.spawnerId != 0 ? Budget::host : std::string_view(peer.user), cost, now_))
        throw room::Overstepped("it sends too much");
}

/// Handles the first message of a connection. Hosts have no login; they can do nothing until they have sent their secret.
void MasterServer::Take(Peer& peer, const message::Hello& hello)
{
    peer.isGreeted = true;
    if (hello.build != room::RemoteCall::Checksum())
        throw std::invalid_argument("this machine has another version of the game than the server");
    if (hello.login.empty())
        return peer.Tell(message::Welcome());
    const room::message::Hello login { hello.build, hello.user, hello.login };
    admit_(login, [this, waiting = std::weak_ptr(Find(peer))](const room::Identity& who, const std::string& why) {
        const std::string& user = who.user;
        const auto peer = waiting.lock();
        if (!peer)
            return;
        if (!user.empty()) {
            for (const auto& other : peers_) // a user's second connection replaces the first, as on the room server
                if (other->user == user)
                    other->line->Close();
            peer->user = user;
            return peer->Tell(message::Welcome());
        }
        // The login was refused.
        peer->Tell(message::Refused { why });
        peer->line->Close();
    });
}

/// Registers a host of battle servers, if it knows the secret.
void MasterServer::Take(Peer& peer, const message::RegisterSpawner& registration)
{
    if (!IsSame(registration.secret, hostSecret_))
        throw std::invalid_argument("the host's secret is wrong");
    peer.spawnerId = ++lastSpawner_;
    peer.options = registration.options;
    peer.running = registration.options.CurrentProcesses;
    peer.Tell(message::SpawnerRegistered { peer.spawnerId });
}

/// Stores the request for a battle server, or answers why it is refused.
void MasterServer::Take(Peer& peer, const message::RequestSpawn& request)
{
    const std::string error = WhyNot(peer.user, request);
    if (!error.empty())
        return peer.Tell(message::SpawnRequested { request.number, 0, error });
    const std::string& room = RoomOf(request);
    EndLost(room);
    Waiting& waiting = waiting_.try_emplace(room, Waiting { now_ }).first->second;
    waiting.askedAt = now_;
    waiting.user = peer.user;
    waiting.by = Find(peer);
    waiting.request = request;
    waiting.isAnswered = false;
}

/// Tells the masters of the waiting rooms that no machine is free, once for each request.
void MasterServer::AnswerWaiting()
{
    for (auto& [room, waiting] : waiting_) {
        if (const auto by = waiting.by.lock(); by && !std::exchange(waiting.isAnswered, true))
            by->Tell(message::SpawnRequested { waiting.request.number, 0, "no machine has room for a battle" });
    }
}

/// Assigns free battle servers to waiting rooms. The room whose players haven't fought for the longest time comes first; among equal ones,
/// that which has waited longest. So nobody can occupy all battle servers by fighting without pause, or by sending more requests than
/// others.
void MasterServer::ServeWaiting()
{
    const auto turn = [this](const auto& entry) {
        const auto& [name, waiting] = entry;
        const room::HallRoom* room = hall_.Find(name);
        return std::pair(room ? LastBattle(room->Users()) : 0, waiting.since);
    };
    for (;;) {
        std::shared_ptr<Peer> host;
        auto next = waiting_.end();
        for (auto each = waiting_.begin(); each != waiting_.end(); ++each) {
            if (next != waiting_.end() && turn(*next) <= turn(*each))
                continue;
            if (const auto free = Choose(each->second)) {
                host = free;
                next = each;
            }
        }
        if (!host)
            return;
        const Waiting first = std::move(next->second);
        waiting_.erase(next);
        const std::string error = WhyNot(first.user, first.request); // tested again, as players may have left the room meanwhile
        if (error.empty())
            Begin(first, host);
        else if (const auto by = first.by.lock(); by && !first.isAnswered)
            by->Tell(message::SpawnRequested { first.request.number, 0, error });
    }
}

/// Tells the host to start a battle server for the waiting room.
void MasterServer::Begin(const Waiting& waiting, const std::shared_ptr<Peer>& host)
{
    constexpr double pause = 2; // seconds between two starts; each takes half a second of a processor core
    starts_.Take(waiting.user, now_, pause);
    const message::RequestSpawn& request = waiting.request;
    const std::string& room = RoomOf(request);
    const std::set<std::string> users = hall_.Find(room)->Users();
    for (const std::string& user : users)
        fought_[user] = now_;
    const std::string code = NewSecret();
    hall_.Expect(code, room, now_ + SpawnCodeLimit);
    spawns_.push_back({ .id = ++lastSpawn_,
        .room = room,
        .user = waiting.user,
        .pass = PassOf(code),
        .battle = NewGuid(),
        .users = users,
        .host = host,
        .client = waiting.by,
        .number = request.number,
        .answerDue = now_ + (request.timeOut > 0 ? request.timeOut : 60),
        .enterDue = now_ + SpawnCodeLimit });
    const std::string pass = passFor ? passFor(fmt::format("battle {}", lastSpawn_)) : "";
    host->Tell(message::SpawnProcess { host->spawnerId, lastSpawn_, code, {}, "", request.options, pass });
}

MasterServer::Battles MasterServer::Running() const
{
    Battles battles;
    for (const Spawn& spawn : spawns_) {
        if (const room::HallRoom* room = hall_.Find(spawn.room))
            battles[spawn.pass] = { spawn.battle, spawn.room, room->Users() };
    }
    return battles;
}

/// Returns why a request for a battle server is refused, or an empty text.
std::string MasterServer::WhyNot(const std::string& user, const message::RequestSpawn& request) const
{
    const auto isTooLong = [](const auto& option) { return option.first.size() > MostText || option.second.size() > MostText; };
    if (request.options.size() > MostOptions || std::ranges::any_of(request.options, isTooLong))
        return "the request is too long";
    const std::string* name = request.options.Find(std::string(KelfDictKeys::RoomnetRoomName));
    const room::HallRoom* room = name ? hall_.Find(*name) : nullptr;
    if (!room || user.empty() || room->MasterUser() != user)
        return "only the master of a room can ask for a battle server";
    // In a lobby that isn't for battles, a guild's team gathers. Its members don't expect one, whose defeat could count.
    const auto* kind = M::Battle::RoomBattleKind::OfLobby(room->Data().lobby.name);
    if (!kind)
        return "this room isn't for battles";
    if (!IsComplete(*room, *kind))
        return "a battle against others needs others";
    if (IsOver(*room))
        return "the battle of this room is over";
    const auto isOfUser = [&](const Spawn& spawn) { // a battle that the user has left doesn't count, even if others continue it
        const room::HallRoom* battle = hall_.Find(spawn.room);
        return spawn.user == user && (!battle || !battle->HadServer() || battle->Users().contains(user));
    };
    const auto known = std::ranges::find(spawns_, *name, &Spawn::room);
    // A battle server leads the room that it has entered, so this one isn't there. After `enterDue`, EndLost may end it.
    if (known != spawns_.end())
        return now_ <= known->enterDue ? "a battle server is on its way" : "";
    return std::ranges::count_if(spawns_, isOfUser) < MostBattles ? "" : "earlier battles have not ended yet";
}

/// Ends the room's earlier battle server, if there is one. Its place is free for the next one then.
void MasterServer::EndLost(const std::string& room)
{
    const auto lost = std::ranges::find(spawns_, room, &Spawn::room);
    if (lost == spawns_.end())
        return;
    if (const auto host = lost->host.lock())
        host->Tell(message::KillProcess { host->spawnerId, lost->id });
    Forget(lost->id);
}

/// Returns the host with the most free places for the waiting room, or null if the room must wait. A single player can only use half of a
/// host's places. A sixth of all places is kept for rooms in which somebody was invited (see HallRoom::HasInvited).
std::shared_ptr<MasterServer::Peer> MasterServer::Choose(const Waiting& waiting)
{
    if (starts_.Wait(waiting.user, now_) > 0)
        return nullptr;
    const room::HallRoom* room = hall_.Find(RoomOf(waiting.request));
    const bool isAlone = !room || room->Users().size() < 2;
    const std::string& region = waiting.request.region;
    std::shared_ptr<Peer> best;
    int32_t most = 0, all = 0, kept = 0;
    for (const auto& peer : peers_) {
        if (peer->spawnerId == 0 || !peer->line->IsOpen() || (!region.empty() && region != peer->options.Region))
            continue;
        const int32_t free = std::max(0, FreePlaces(*peer) - (isAlone ? peer->options.MaxProcesses / 2 : 0));
        all += free;
        kept += peer->options.MaxProcesses / 6;
        if (free > most) {
            best = peer;
            most = free;
        }
    }
    // for a single player, half of the places has been subtracted above
    return isAlone || all > kept || room->HasInvited() ? best : nullptr;
}

double MasterServer::LastBattle(const std::set<std::string>& users) const
{
    double last = 0;
    for (const std::string& user : users) {
        const auto battle = fought_.find(user);
        last = std::max(last, battle == fought_.end() ? 0 : battle->second);
    }
    return last;
}

/// Returns how many more battle servers the host can run.
int32_t MasterServer::FreePlaces(const Peer& host) const
{
    const auto underway
        = std::ranges::count_if(spawns_, [&](const Spawn& spawn) { return !spawn.isAnswered && spawn.host.lock().get() == &host; });
    return host.options.MaxProcesses - host.running - static_cast<int32_t>(underway);
}

/// Handles a host's report whether a battle server has been started.
void MasterServer::Take(Peer& peer, const message::Answer& answer)
{
    RequireHost(peer);
    const auto spawn = std::ranges::find(spawns_, answer.spawnId, &Spawn::id);
    if (spawn == spawns_.end())
        return;
    if (answer.status == Status::Success) {
        ++peer.running;
        return Answer(*spawn, "");
    }
    Answer(*spawn, answer.text.empty() ? "the battle server can't be started" : answer.text);
    Forget(answer.spawnId);
}

/// Handles a host's report that one of its battle servers has ended.
void MasterServer::Take(Peer& peer, const message::ProcessKilled& ended)
{
    RequireHost(peer);
    --peer.running;
    Forget(ended.spawnId);
}

void MasterServer::Take(Peer& peer, const message::ProcessesCount& count)
{
    RequireHost(peer);
    peer.running = count.count;
}

/// Throws if the sender isn't a registered host.
void MasterServer::RequireHost(const Peer& peer)
{
    if (peer.spawnerId == 0)
        throw std::invalid_argument("only hosts may tell that");
}

std::shared_ptr<MasterServer::Peer> MasterServer::Find(const Peer& peer) const
{
    return *std::ranges::find(peers_, &peer, [](const auto& other) { return other.get(); });
}

/// Answers the player who has requested the battle server, unless that has happened already.
void MasterServer::Answer(Spawn& spawn, const std::string& error)
{
    if (std::exchange(spawn.isAnswered, true))
        return;
    if (const auto client = spawn.client.lock())
        client->Tell(message::SpawnRequested { spawn.number, spawn.id, error });
}

/// Removes a battle server that has ended or couldn't be started. In both cases, its users count as having just fought.
void MasterServer::Forget(int32_t spawnId)
{
    if (const auto ended = std::ranges::find(spawns_, spawnId, &Spawn::id); ended != spawns_.end())
        for (const std::string& user : ended->users)
            fought_[user] = now_;
    std::erase_if(spawns_, [&](const Spawn& spawn) { return spawn.id == spawnId; });
}

}
