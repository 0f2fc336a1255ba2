#include "core/gamevo.h"
#include "net/codec/msgcoder.h"
#include "net/replykeys.h"
#include "net/request.h"
#include "net/socketserver.h"
#include "sdk/uservo.h"
#include "testing/game.h"

namespace {

const server::Answers answers {
    { "Test.add", [](server::Player& player, const json::object& wish) -> json::object {
        json::object& notes = player.Notes("test");
        notes["sum"] = (notes.contains("sum") ? notes["sum"].as_int64() : 0) + wish.at("number").as_int64();
        return { { "sum", notes["sum"] }, { "asked", wish } };
    } },
    { "Test.refuse", [](server::Player&, const json::object&) -> json::object { throw server::Refusal("Not today."); } },
};

class Link : public GameTest {
protected:
    Link()
    {
        MsgCoder::token = "harbor";
        MsgCoder::publicKey = "lantrn";
        GameVO::Port = client.servers.game.Port();
        const json::object login = client.servers.accounts.LogIn("anna", "secret");
        UserVO::openid = json::value_to<std::string>(login.at("uid"));
        UserVO::sessionkey = json::value_to<std::string>(login.at("sessionkey"));
        UserVO::zoneid = "1";
    }

    void Enter()
    {
        bool isThere = false;
        SocketController::connectGame([&](const json::object& event) { isThere = event.at("state").as_bool(); });
        EXPECT_TRUE(client.PassUntil([&] { return isThere; }));
        GameVO::status = GameVO::GameStatus::InGame;
    }
};

}

TEST_F(Link, BringsBackAnAnswer)
{
    Enter();
    json::object reply;
    SocketController::AddGetDbData("user_mission");
    SocketController::api("Test.add", { { "number", 2 }, { "lang", 99 } }, [&](const json::object& answer) { reply = answer; });
    EXPECT_TRUE(client.PassUntil([&] { return !reply.empty(); }, 1));
    EXPECT_EQ(reply.at("sum"), 2);
    EXPECT_EQ(reply.at("asked").at("getDbs"), "user_mission");
    EXPECT_EQ(reply.at("asked").at("lang"), 2);
}
