#pragma once

#include "platform/component.h"
#include "platform/data.h"

class Label;

/// A panel with which developers go through a login step by step and see each reply of the servers. `play --tools` shows it. Unlike the
/// game, it shows no waiting screen, and refusals are shown like other replies.
class TestNewSocketProcess : public Component {
public:
    void Load();
    /// Connects to the world server, or after EnterZone to the game server of the zone.
    void Open();
    void Hello() { Call("World.hello", {}); }
    /// Requests the list of servers. The next steps use the first one.
    void Servers();
    /// Requests the player's ID on that server.
    void EnterZone();
    /// Creates the player's role there.
    void Register();
    void Login();
    void Leave();
    void Remove();

private:
    using Answered = void (TestNewSocketProcess::*)(const json::object& reply);

    void OnStart() override;
    json::object Identity() const;
    void OnLost(const json::object& event) { Tell("Send No Connect", event); }
    void OnTimeOut(const json::object& event) { Tell("Send Timeout", event); }
    void onServers(const json::object& reply);
    void onEnterZone(const json::object& reply);
    void Call(const std::string& name, json::object parameters, Answered then = nullptr);
    void Tell(std::string_view what, const json::value& value);

    Ref<Label> txtOutput;
    std::string dsessionkey, openid, uid, zoneID, ip;
    int32_t port = 0; // port of the zone's game server
};
