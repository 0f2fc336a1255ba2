#include "core/device/phone.h"
#include "core/gamevo.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/chargeport.h"
#include "data/shop/rows.h"
#include "data/shop/vipport.h"
#include "features/shop/screens/recharge/purchase.h"
#include "sdk/vessikarsdk.h"
#include "testing/ports.h"

namespace {

/// A publisher's SDK whose calls all succeed. The test itself sends the answers.
struct Publisher : Phone {
    std::string Call(std::string_view, std::string_view, const json::array&) override { return ""; }
};

class RechargeTest : public PortsTest {
protected:
    RechargeTest()
    {
        client.servers.web.faults.clear();
        GameVO::Channels("1");
        Load(R"({ "base_charge": [{ "id": 4, "fpid": "pearls", "type": 1, "price": 0.99, "isShow": 1, "spar": 60 }] })");
        SocketController::answersOffline = [this](std::string_view name, const json::object&, const SocketController::Answered& done) {
            requests += std::string(name) + " ";
            if (!isLineLost && done)
                done({ { "ok", 1 }, { "addWards", "spar:60" } });
            return true;
        };
    }
    ~RechargeTest() override { GameVO::Channels(""); }

    void UsePublisher()
    {
        Phone::Use(std::make_unique<Publisher>());
        Answer("ZephykSDKInitCallBack", R"({"code":"0","acid":"77","platformType":"google","sdkVersion":"v3"})");
    }
    void Answer(const std::string& method, const std::string& text)
    {
        Phone::Answer(client.world, "VessikarSDK", method, text);
        client.Pass(0.1);
    }
    void Buy()
    {
        recharge::Buy(*Singleton::Instance(), recharge::FindOffer(recharge::Pearls), [this](const json::object&, recharge::Credit credit) {
            credits += credit == recharge::Credit::Confirmed ? "confirmed " : credit == recharge::Credit::Direct ? "direct " : "nothing ";
        });
        client.Pass(0.3);
    }

    std::string requests, credits;
    bool isLineLost = false;
};

}

TEST_F(RechargeTest, WithoutAPublisherTheServerTakesTheOrder)
{
    Buy();
    EXPECT_EQ(requests, "Recharge.RechargeRMB ");
    EXPECT_EQ(credits, "direct ");
}

TEST_F(RechargeTest, APaidOrderIsCreditedOnceAndSurvivesALostReply)
{
    UsePublisher();
    Buy();
    EXPECT_EQ(requests, "") << "nothing is paid yet";
    isLineLost = true;
    Answer("ZephykSDKPayCallBack", R"({"code":"0","msg":"thanks"})");
    Answer("ZephykSDKPayCallBack", R"({"code":"0","msg":"thanks"})");
    EXPECT_EQ(std::exchange(requests, ""), "Recharge.execute ");
    EXPECT_EQ(credits, "");
    isLineLost = false;
    EXPECT_TRUE(recharge::CollectForgotten()) << "the player comes back";
    EXPECT_EQ(std::exchange(requests, ""), "Recharge.execute ");
    EXPECT_FALSE(recharge::CollectForgotten());
    EXPECT_EQ(requests, "");
}

/// Prizes of the monthly card that the player didn't collect are sent by mail.
TEST_F(PortsTest, WhatALanternBringsIsNeverLost)
{
    constexpr int32_t monthCard = 7;
    Enter("anna");
    const auto ask = [this](const char* request, json::object params) { return client.game.Ask("anna", request, params).reply; };
    ask("Recharge.RechargeMonthCard", { { "id", monthCard } });
    EXPECT_TRUE(ask("Recharge.GetCardAwards", { { "type", 0 } }).contains("addWards"));
    client.world.clock.WallNow(client.world.clock.WallNow() + 3 * 86'400);
    ask("Main.socket_hold_link", {});
    EXPECT_NE(json::serialize(client.game.Find("anna").Mails()).find("spar:200,action:120"), std::string::npos);
    EXPECT_TRUE(ask("Recharge.GetCardAwards", { { "type", 0 } }).contains("addWards")) << "today's is still there";
}

TEST_F(PortsTest, TheHighestVipLevelIsThatOfTheTable)
{
    DataPort::user->data->spartotal = 2'000'000'000;
    EXPECT_EQ(DataPort::vip->VipLv(), std::ssize(DataPort::vip->ListBase.All()) - 1);
}
