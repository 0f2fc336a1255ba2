#pragma once

#include "battle/net/mastermessages.h"
#include "platform/commons.h"
#include "platform/room/hall.h"

namespace Keelhall::MasterServer {

/// Returns the text with which a battle server identifies itself to the game server. It is derived from the spawn code but doesn't reveal
/// it, as that connection isn't encrypted.
std::string PassOf(const std::string& spawnCode);

/// Starts battle servers for rooms, by requests to the registered hosts. It runs in the same process and thread as the room server, and
/// therefore has information about who leads a room. Tests can run it without sockets and real time.
class MasterServer {
public:
    static constexpr double GreetingLimit = 5, SpawnCodeLimit = 60;
    static constexpr size_t MostOptions = 32, MostText = 256, MostUnsent = 1 << 20;
    static constexpr int32_t MostBattles = 2; // for each user: one battle that is ending, and one that begins

    /// Hosts of battle servers must send `hostSecret`. If it is empty, no host is accepted.
    MasterServer(room::Hall& hall, room::Hall::Admit admit, std::string hostSecret);

    /// Returns the pass with which a user can connect to the room server's port even during a flood of requests (see quic::PassFor).
    std::function<std::string(const std::string& user)> passFor;

    /// Adds a new connection. If too many clients haven't logged in yet, disconnects one of them.
    void Enter(std::unique_ptr<room::Line> line);
    /// Handles the messages of all connections. Informs players if their battle server doesn't start or its host is lost.
    void Update(double now);

    struct Battle {
        std::string name; // unique name of the battle; names of rooms can be used again
        std::string room;
        std::set<std::string> users;
    };
    /// All running battles, by the PassOf of their battle servers.
    using Battles = std::map<std::string, Battle>;
    Battles Running() const;

private:
    struct Peer {
        template <class Message> void Tell(const Message& message) { line->Send(room::Pack(message)); }

        std::unique_ptr<room::Line> line;
        std::string user; // id of a player after a successful login; otherwise empty
        bool isGreeted = false;
        double since = -1;
        int32_t spawnerId = 0; // above 0 for a host of battle servers
        SpawnerOptions options;
        int32_t running = 0;
    };
    /// A battle server, from its request until its end.
    struct Spawn {
        int32_t id = 0;
        std::string room, user, pass, battle; // `battle` is the name in Battle
        std::set<std::string> users; // the users who were in the room at the beginning
        std::weak_ptr<Peer> host, client;
        uint32_t number = 0; // number of the client's request
        double answerDue = 0, enterDue = 0;
        bool isAnswered = false;
    };
    /// A room that waits for a free battle server. It keeps its place in the queue when its master reconnects, which happens before each
    /// request.
    struct Waiting {
        double since = 0, askedAt = 0;
        std::string user; // the master of the room
        std::weak_ptr<Peer> by;
        message::RequestSpawn request;
        bool isAnswered = false;
    };

    void Serve(Peer& peer);
    void Pay(const Peer& peer, std::string_view bytes);
    void Take(Peer& peer, const message::Hello& hello);
    void Take(Peer& peer, const message::RegisterSpawner& registration);
    void Take(Peer& peer, const message::RequestSpawn& request);
    void Take(Peer& peer, const message::Answer& answer);
    void Take(Peer& peer, const message::ProcessStarted&) const { RequireHost(peer); }
    void Take(Peer& peer, const message::ProcessKilled& ended);
    void Take(Peer& peer, const message::ProcessesCount& count);

    static void RequireHost(const Peer& peer);
    std::shared_ptr<Peer> Find(const Peer& peer) const;
    std::string WhyNot(const std::string& user, const message::RequestSpawn& request) const;
    void EndLost(const std::string& room);
    void Begin(const Waiting& waiting, const std::shared_ptr<Peer>& host);
    void ServeWaiting();
    void AnswerWaiting();
    std::shared_ptr<Peer> Choose(const Waiting& waiting);
    /// The time at which any of these users has fought last, or 0 if that is long ago.
    double LastBattle(const std::set<std::string>& users) const;
    int32_t FreePlaces(const Peer& host) const;
    void Answer(Spawn& spawn, const std::string& error);
    void Forget(int32_t spawnId);

    room::Hall& hall_;
    room::Hall::Admit admit_;
    std::string hostSecret_;
    Budget budget_;
    /// Limits how often each user can cause the start of a battle server. Otherwise the master of a room could use up the hosts' processors
    /// by ending and requesting battle servers without pause.
    Commons starts_ { 30 };
    std::vector<std::shared_ptr<Peer>> peers_;
    std::vector<Spawn> spawns_;
    std::map<std::string, Waiting> waiting_; // by room name
    std::map<std::string, double> fought_; // for each user, the time at which the last battle ended, or began if it is still running
    int32_t lastSpawner_ = 0, lastSpawn_ = 0;
    double now_ = 0, served_ = 0; // served_: when the queue was processed last
};

}
