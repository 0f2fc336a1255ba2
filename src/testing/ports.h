#pragma once

#include "core/game/singleton.h"
#include "data/ports/dataport.h"
#include "data/tables/build.h"
#include "net/socketcontroller.h"
#include "testing/game.h"

/// For tests of what ports keep and answer: the tables are open, and replies are loaded without a network.
class PortsTest : public GameTest {
protected:
    PortsTest()
    {
        tables::UseSource();
        Now(1'800'000'000);
        Load(
            R"({ "user": { "uid": 7, "name": "Anna", "lv": 30, "roleId": 1001, "town_roleID": 1001, "action": 60, "gold": 1000, "spar": 100, "vip": 1 } })");
    }

    ~PortsTest() override { SocketController::answersOffline = nullptr; }

    /// From now on the local game server answers this player's requests at once, without a network.
    void AnswerRequestsOf(const std::string& account)
    {
        SocketController::answersOffline
            = [=, this](std::string_view name, const json::object& params, const SocketController::Answered& done) {
                  asked = fmt::format("{} {}", name, json::serialize(params));
                  json::object reply = client.game.Ask(account, std::string(name), params).reply;
                  SocketController::before(reply);
                  if (done)
                      done(reply);
                  return true;
              };
    }

    /// As if the server had sent it.
    static void Load(std::string_view reply) { Load(json::parse(reply).as_object()); }
    static void Load(json::object reply) { SocketController::before(reply); }
    static void Now(int32_t serverTime) { Singleton::Instance()->curServerTime(serverTime); }

    /// A player of the local game server logs in: "known" has played for weeks, any other begins.
    void Enter(const std::string& account)
    {
        json::object reply = LoginReply(account);
        DataPort::Reset();
        SocketController::before(reply);
    }
    json::object LoginReply(const std::string& account)
    {
        server::Player& player = client.game.Find(account);
        player.Record("user") = { { "uid", player.Uid() }, { "name", account }, { "lv", player.IsKnown() ? 42 : 1 },
            { "oldLv", player.IsKnown() ? 42 : 1 }, { "roleId", 1001 }, { "haverole", "1001" }, { "town_roleID", 1001 }, { "spar", 500 },
            { "gold", 20'000 }, { "action", 60 }, { "vip", 1 }, { "fight", 900 }, { "teachID", 17 },
            { "createtime", Singleton::Instance()->curServerTime() } };
        player.TakeShares();
        client.game.Ask(account, "Main.socket_hold_link", {}); // whatever changes from now on is news
        return player.All();
    }

    std::string asked; // the last request that was answered so, with its parameters
};
