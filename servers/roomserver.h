#pragma once

#include "battle/net/masterserver.h"
#include "platform/inbox.h"
#include "platform/room/network.h"
#include "servers/roomguests.h"

#include <atomic>
#include <future>
#include <mutex>
#include <thread>

namespace server {

/// The room server and the master server, on a thread of their own.
class RoomServer {
public:
    struct Settings {
        std::string address = "127.0.0.1"; // others than this machine must be asked for
        uint16_t rooms = 0, master = 0; // ports; 0 takes a free one
        std::string hostSecret; // of the machines that run battle servers; without one there are none
        std::string identity {}; // as an earlier start left it; see quic::Identity
    };

    using Battle = Keelhall::MasterServer::MasterServer::Battle;
    /// Hears of a battle server that has ended, with all who have been in its room. Called on the thread.
    using Ended = std::function<void(const Battle& battle)>;

    /// `admit` is called on the thread; its answer may come from any.
    RoomServer(Settings settings, room::Hall::Admit admit, Ended ended = nullptr);
    ~RoomServer() { Shut(); }

    uint16_t RoomPort() const { return settings_.rooms; }
    uint16_t MasterPort() const { return settings_.master; }
    const std::string& Certificate() const { return identity_.Digest(); }
    /// For the next start, so that clients which are open know the server again.
    const std::string& Identity() const { return identity_.Text(); }

    /// Returns the pass with which a user's client gets a connection even while strangers flood the port; see quic::PassFor.
    std::string PassFor(const std::string& user) const;

    /// Sends a resident into a room; see GoToRoom.
    void Send(json::object errand);
    /// Ends the connections of a user, such as after a new password.
    void Expel(std::string user);
    /// Whether a battle server that shows this pass serves the room of that user, who may have left it.
    bool Serves(const std::string& pass, const std::string& user) const;
    /// Returns the name of the battle that this battle server runs.
    std::string BattleOf(const std::string& pass) const;
    /// Returns the name of the battle in that room, if the user was there, too, or an empty text.
    std::string BattleIn(std::string_view room, const std::string& user) const;
    /// Whether that battle still has a battle server.
    bool GoesOn(std::string_view battle) const;

    /// Nobody gets in until it opens again, on the same ports. All rooms are gone then.
    void Shut();
    void Open();

private:
    /// The thread's work from opening to Shut. `opened` hears whether the ports are free.
    void Serve(std::promise<void>& opened);
    void NoteBattles(const Keelhall::MasterServer::MasterServer::Battles& running);

    Settings settings_;
    const room::Hall::Admit admit_;
    const Ended ended_;
    const quic::Identity identity_;
    std::shared_ptr<Inbox> answers_ = std::make_shared<Inbox>();
    std::unique_ptr<room::Loop> loop_;
    // Both belong to the thread.
    room::Hall* hall_ = nullptr;
    RoomGuests* guests_ = nullptr;
    std::atomic<bool> isEnding_ = false;
    std::thread thread_;
    mutable std::mutex battlesLock_;
    Keelhall::MasterServer::MasterServer::Battles battles_;
};

}
