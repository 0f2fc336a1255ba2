#pragma once

#include "battle/net/masterserver.h"
#include "platform/inbox.h"
#include "platform/room/network.h"
#include "servers/roomguests.h"

#include <atomic>
#include <thread>

namespace server {

/// The room server and the master server, on a thread of their own.
class RoomServer {
public:
    struct Settings {
        std::string address = "127.0.0.1"; // others than this machine must be asked for
        uint16_t rooms = 0, master = 0; // ports; 0 takes a free one
        std::string hostSecret; // of the machines that run battle servers; without one there are none
    };

    /// `admit` is called on the thread; its answer may come from any.
    RoomServer(Settings settings, room::Hall::Admit admit);
    ~RoomServer() { Shut(); }

    uint16_t RoomPort() const { return settings_.rooms; }
    uint16_t MasterPort() const { return settings_.master; }
    const std::string& Certificate() const { return identity_.Digest(); }

    /// Sends a resident into a room; see GoToRoom.
    void Send(json::object errand);

    /// Nobody gets in until it opens again, on the same ports. All rooms are gone then.
    void Shut();
    void Open();

private:
    void Run();

    Settings settings_;
    const room::Hall::Admit admit_;
    const quic::Identity identity_;
    std::shared_ptr<Inbox> answers_ = std::make_shared<Inbox>();
    std::unique_ptr<room::Loop> loop_;
    RoomGuests* guests_ = nullptr; // belongs to the thread
    std::atomic<bool> isEnding_ = false;
    std::thread thread_;
};

}
