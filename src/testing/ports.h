#pragma once

#include "data/base/build.h"
#include "data/base/dataport.h"
#include "game/singleton.h"
#include "net/socketcontroller.h"
#include "testing/game.h"

/// The fixture for tests of ports: the tables are open, and replies are loaded without a network.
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

    /// Makes the local game server answer this player's requests at once, without a network.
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

    /// Loads a reply as if the server had sent it.
    static void Load(std::string_view reply) { Load(json::parse(reply).as_object()); }
    static void Load(json::object reply) { SocketController::before(reply); }
    /// Sets the server's time, in seconds since 1970.
    static void Now(int32_t serverTime) { Singleton::Instance()->curServerTime(serverTime); }

    /// Logs in as a player of the local game server: "known" has played for weeks, any other begins.
    void Enter(const std::string& account)
    {
        json::object reply = LoginReply(account);
        DataPort::Reset();
        SocketController::before(reply);
    }
    /// Returns all data of a player, as the reply to a login contains them.
    json::object LoginReply(const std::string& account)
    {
        server::Player& player = client.game.Find(account);
        player.Record("user") = { { "uid", player.Uid() }, { "name", account }, { "lv", player.HasHeadStart() ? 42 : 1 },
            { "oldLv", player.HasHeadStart() ? 42 : 1 }, { "roleId", 1001 }, { "haverole", "1001" }, { "town_roleID", 1001 },
            { "spar", 500 }, { "gold", 20'000 }, { "action", 60 }, { "vip", 1 }, { "fight", 900 }, { "teachID", 17 },
            { "createtime", Singleton::Instance()->curServerTime() } };
        player.TakeShares();
        client.game.Ask(account, "Main.socket_hold_link", {}); // so that only later changes count as news
        return player.All();
    }

    std::string asked; // the last request that AnswerRequestsOf has answered, with its parameters
};
