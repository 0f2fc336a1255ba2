#include "boot/account/zephyksdk.h"
#include "core/prefs.h"
#include "sdk/testsdk.h"
#include "core/uservo.h"
#include "testing/game.h"

#include <boost/asio/io_context.hpp>

#include <thread>

namespace {

class AccountServiceTest : public GameTest {
protected:
    AccountServiceTest() { service->Init(); }

    sdk::ISDK::Answered Hear()
    {
        return [this](const json::object& reply) { heard = reply; };
    }
    std::string Error() const { return heard.contains("err") ? std::string(heard.at("err").as_string()) : ""; }

    Ref<sdk::ZephykBaseSDK> service = world.Create("Accounts")->Add<sdk::ZephykTWSDK>();
    json::object heard;
};

}

TEST_F(AccountServiceTest, OnlyALoginThatSucceedsIsKept)
{
    service->addOnLogin(Hear());
    const auto type = [&](const char* id, const char* text) { client.ui->Find(id)->object->Find<Input>()->text = text; };
    type("inputUserName", "anna&bert");
    type("inputPassword", "se#cret+1");
    Call(*world.Find("loginPanel")->Find<sdk::LoginPanel>(), "OnClickRegister");
    client.Pass(0.2);
    EXPECT_TRUE(heard.contains("uid"));
    EXPECT_EQ(Prefs().Get("userNameLogin", "") + " " + Secrets().Get("passwordLogin"), "anna&bert se#cret+1");

    service->Login("anna&bert", "wrong", Hear());
    client.Pass(0.2);
    EXPECT_EQ(Error(), "ZephykSDK.15");
    service->onLogin(json::object(heard));
    EXPECT_EQ(Secrets().Get("passwordLogin"), "se#cret+1");
}

TEST_F(AccountServiceTest, ASilentServiceIsAskedAgainAndThenGivenUp)
{
    client.servers.web.faults["/accounts"] = http::Fault::Failing;
    service->Login("anna", "secret", Hear());
    client.Pass(0.5);
    EXPECT_EQ(Error(), "ZephykSDK.1");
}

TEST_F(AccountServiceTest, AnAccountAtOnce)
{
    boost::asio::io_context context;
    int asked = 0;
    http::Server server(context, [&](const http::Query& query) {
        return ++asked < 3 ? http::Answer { 503 } : http::Answer { 200, R"({"uid":")" + query["api"] + "\"}" };
    });
    service->host = server.Address();
    std::thread thread([&] { context.run(); });
    const auto reply = service->Register1();
    context.stop();
    thread.join();
    EXPECT_EQ(reply, (json::object { { "uid", "User.register1" } }));
}

TEST(Accounts, WithoutAServerTheDeviceIsTheAccount)
{
    Client client;
    sdk::TestSDK service;
    json::object heard;
    service.addOnLogin([&](const json::object& reply) { heard = reply; });
    service.Init();
    EXPECT_EQ(heard, (json::object { { "uid", UserVO::openid } }));
    EXPECT_TRUE(service.Register1()->contains("err"));
}
