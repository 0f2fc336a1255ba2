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

/// The room server and the master server, which run on a thread of their own.
class RoomServer {
public:
    struct Settings {
        std::string address = "127.0.0.1"; // by default, only this machine can connect
        uint16_t rooms = 0, master = 0; // ports; 0 takes a free one
        std::string hostSecret; // the password of programs that start battle servers; without one, there are no battle servers
        std::string identity {}; // stored by an earlier start, or empty for a new one; see quic::Identity
    };

    using Battle = Keelhall::MasterServer::MasterServer::Battle;
    /// Called on the server's thread when a battle server has ended. `battle` lists all who have been in its room.
    using Ended = std::function<void(const Battle& battle)>;

    /// `admit` decides who may connect. It is called on the server's thread, and may answer from any thread.
    RoomServer(Settings settings, room::Hall::Admit admit, Ended ended = nullptr);
    ~RoomServer() { Shut(); }

    uint16_t RoomPort() const { return settings_.rooms; }
    uint16_t MasterPort() const { return settings_.master; }
    const std::string& Certificate() const { return identity_.Digest(); }
    /// The server's identity, to be stored and passed to the next start, so that clients which are still open recognise the server.
    const std::string& Identity() const { return identity_.Text(); }

    /// Returns a pass for a user's client. With it, the client gets a connection even while strangers flood the port; see quic::PassFor.
    std::string PassFor(const std::string& user) const;

    /// Sends a resident into a room; see GoToRoom.
    void Send(json::object call);
    /// Closes the connections of a user, such as after a change of the password.
    void Expel(std::string user);
    /// Whether the battle server with this pass serves a room in which that user is or was.
    bool Serves(const std::string& pass, const std::string& user) const;
    /// Returns the name of the battle that the battle server with this pass runs, or an empty text.
    std::string BattleOf(const std::string& pass) const;
    /// Returns the name of the battle in that room, or an empty text if there is none or the user hasn't been there.
    std::string BattleIn(std::string_view room, const std::string& user) const;
    /// Whether a battle server is still running that battle.
    bool GoesOn(std::string_view battle) const;
    /// Whether two users are or were in the room of the same running battle.
    bool AreInBattle(const std::string& user, const std::string& other) const;

    /// Closes the server and all rooms. `Open` opens it again on the same ports.
    void Shut();
    /// Starts the server's thread, and waits until its ports are open. Throws if one of them is taken.
    void Open();

private:
    /// The main function of the thread, which runs from `Open` to `Shut`. `opened` is set when the ports are open, or gets an exception if
    /// they are taken.
    void Serve(std::promise<void>& opened);
    void NoteBattles(const Keelhall::MasterServer::MasterServer::Battles& running);

    Settings settings_;
    const room::Hall::Admit admit_;
    const Ended ended_;
    const quic::Identity identity_;
    std::shared_ptr<Inbox> answers_ = std::make_shared<Inbox>();
    std::unique_ptr<room::Loop> loop_;
    // Only the thread may use these two pointers.
    room::Hall* hall_ = nullptr;
    RoomGuests* guests_ = nullptr;
    std::atomic<bool> isEnding_ = false;
    std::thread thread_;
    mutable std::mutex battlesLock_;
    Keelhall::MasterServer::MasterServer::Battles battles_;
};

}
