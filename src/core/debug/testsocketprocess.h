#pragma once

#include "platform/component.h"
#include "platform/data.h"

class Label;

/// A panel that goes through the talk with the servers step by step, and shows what they say. `play --tools` has it.
/// Unlike the game it waits for nobody, and a refusal is just another answer.
class TestNewSocketProcess : public Component {
public:
    void Load();
    /// To the world server, and once a zone was entered to its game server.
    void Open();
    void Hello() { Call("World.hello", {}); }
    void Servers();
    void EnterZone();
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
    int32_t port = 0; // of the zone's game server
};
