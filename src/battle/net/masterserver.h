#pragma once

#include "battle/net/mastermessages.h"
#include "platform/commons.h"
#include "platform/room/hall.h"

namespace Keelhall::MasterServer {

/// What a battle server shows the game server, whose link hides nothing. It follows from the spawn code but doesn't tell it.
std::string PassOf(const std::string& spawnCode);

/// Has battle servers started for rooms. It shares the process and the thread with the room server, so that it knows who
/// leads a room. Like that one it needs neither a socket nor a clock.
class MasterServer {
public:
    static constexpr double GreetingLimit = 5, SpawnCodeLimit = 60;
    static constexpr size_t MostOptions = 32, MostText = 256, MostUnsent = 1 << 20;
    static constexpr int32_t MostBattles = 2; // of a user: one that ends, and one that begins

    /// Hosts of battle servers show the secret. Without one there are no hosts.
    MasterServer(room::Hall& hall, room::Hall::Admit admit, std::string hostSecret);

    /// What users show at the room server's port, so that they get in beside a flood (see quic::PassFor).
    std::function<std::string(const std::string& user)> passFor;

    void Enter(std::unique_ptr<room::Line> line);
    void Update(double now);

    struct Battle {
        std::string name; // which no other battle has; whoever opens a room may call it like an earlier one
        std::string room;
        std::set<std::string> users;
    };
    /// The rooms of all battle servers, by the passes of these.
    using Battles = std::map<std::string, Battle>;
    Battles Running() const;

private:
    struct Peer {
        template <class Message> void Tell(const Message& message) { line->Send(room::Pack(message)); }

        std::unique_ptr<room::Line> line;
        std::string user; // of a player, when proven
        bool isGreeted = false;
        double since = -1;
        int32_t spawnerId = 0; // of a host
        SpawnerOptions options;
        int32_t running = 0;
    };
    /// A battle server that was asked for, until it has ended.
    struct Spawn {
        int32_t id = 0;
        std::string room, user, pass, battle; // the last one is a Battle's name
        std::set<std::string> users; // who set out
        std::weak_ptr<Peer> host, client;
        uint32_t number = 0; // of the client's request
        double answerDue = 0, enterDue = 0;
        bool isAnswered = false;
    };
    /// A room that waits for a place. It keeps its turn while the line of who leads it is made anew, as before each request.
    struct Waiting {
        double since = 0, askedAt = 0;
        std::string user; // who leads the room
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
    std::string WhyNot(const std::string& user, const message::RequestSpawn& request);
    void Begin(const Waiting& waiting, const std::shared_ptr<Peer>& host);
    void ServeWaiting();
    void AnswerWaiting();
    std::shared_ptr<Peer> Choose(const Waiting& waiting);
    /// When any of these have fought for the last time, or 0 if that is long ago.
    double LastBattle(const std::set<std::string>& users) const;
    int32_t FreePlaces(const Peer& host) const;
    void Answer(Spawn& spawn, const std::string& error);
    void Forget(int32_t spawnId);

    room::Hall& hall_;
    room::Hall::Admit admit_;
    std::string hostSecret_;
    Budget budget_;
    /// The hosts' processors. Whoever leads a room could have its battle servers end at once, and others start without end.
    Commons starts_ { 30 };
    std::vector<std::shared_ptr<Peer>> peers_;
    std::vector<Spawn> spawns_;
    std::map<std::string, Waiting> waiting_; // by the name of the room
    std::map<std::string, double> fought_; // when the last battle of a user ended, or began if it still goes on
    int32_t lastSpawner_ = 0, lastSpawn_ = 0;
    double now_ = 0, served_ = 0; // when those who wait had their turn
};

}
