#include "assets/loading/loader.h"
#include "core/application.h"
#include "core/device/desktopnotices.h"
#include "core/device/phone.h"
#include "core/prefs.h"
#include "data/base/dataport.h"
#include "data/player/port.h"
#include "data/shop/limitgiftport.h"
#include "data/shop/records.h"
#include "platform/http/client.h"
#include "sdk/permissions.h"
#include "sdk/sdk.h"
#include "sdk/vessikarsdk.h"
#include "testing/game.h"

namespace {

/// Replaces a publisher's SDK and writes down the calls. The tests themselves send the answers.
struct ScriptedPhone : Phone {
    std::string Call(std::string_view type, std::string_view method, const json::array& arguments) override
    {
        if (method == "SetNotification")
            notices += fmt::format("{} ", arguments.at(0).to_number<int>());
        if (method == "CancelAll")
            notices.clear();
        if (type.ends_with("ZephykReqestPermission"))
            last = arguments;
        if (!type.ends_with("ZephykSDKUtil"))
            return "";
        asked += std::string(method) + " ";
        last = arguments;
        return "";
    }
    std::string asked, notices;
    json::array last;
};

class PublisherTest : public GameTest {
protected:
    PublisherTest()
    {
        Phone::Use(std::unique_ptr<Phone>(phone));
        client.servers.web.faults.clear();
        VessikarSDK::setLoginCallback([this](const std::string& code, const std::string& openid, const std::string&, const std::string&) {
            told += fmt::format("login {} {} ", code, openid);
        });
        Answer("ZephykSDKInitCallBack", R"({"code":"0","acid":"77","platformType":"google","sdkVersion":"v3"})");
        phone->asked.clear();
    }

    void Answer(const std::string& method, const std::string& text)
    {
        Phone::Answer(world, "VessikarSDK", method, text);
        client.Pass(0.1);
    }

    ScriptedPhone* phone = new ScriptedPhone;
    std::string told;
};

}

TEST_F(PublisherTest, OnlyAConfirmedLoginCounts)
{
    VessikarSDK::login(ZephykSDKLoginType::LoginType_Google);
    EXPECT_EQ(phone->asked, "login ");
    Answer("ZephykSDKLoginCallBack", R"({"code":"5"})");
    EXPECT_EQ(std::exchange(told, ""), "login 5  ");
    Answer("ZephykSDKLoginCallBack", R"({"code":"0","uid":"p+&1","sessionkey":"forged","isBind":false})");
    EXPECT_EQ(std::exchange(told, ""), "login -1  ") << "the account service knows no such key";
    EXPECT_FALSE(VessikarSDK::isLogin);
    SDKConnector::openid.clear();
    Answer("ZephykSDKLoginCallBack", R"({"code":"0","uid":"p+&1","sessionkey":"sealed p+&1","isBind":false})");
    EXPECT_EQ(std::exchange(told, ""), fmt::format("login 0 {} ", SDKConnector::openid));
    EXPECT_TRUE(VessikarSDK::isLogin);
    Answer("ZephykSDKLoginCallBack", R"({"code":"0","uid":"somebody else","sessionkey":"x","isBind":false})");
    EXPECT_FALSE(VessikarSDK::isLogin) << "another user logs the first one out";
}

TEST_F(PublisherTest, APurchaseIsToldOnceHoweverOftenItIsAnswered)
{
    DataPort::Reset();
    DataPort::user->Load(json::parse(R"({"uid":7,"name":"Anna","lv":3})"));
    VessikarSDK::pay({ .id = 1, .fpid = "pearls.60", .price = "0.99" },
        [this](bool success, const std::string& msg) { told += fmt::format("paid {} {} ", success, msg); });
    client.Pass(0.2);
    EXPECT_TRUE(VessikarSDK::isPaying);
    EXPECT_EQ(json::parse(std::string(phone->last.at(0).as_string())).at("fpid"), "pearls.60");
    VessikarSDK::getSku(); // its answer says nothing about the purchase
    Answer("ZephykSDKSkuDetailsCallBack", R"({"details":"[]"})");
    EXPECT_EQ(told, "");
    Answer("ZephykSDKPayCallBack", R"({"code":"0","msg":"thanks"})");
    Answer("ZephykSDKPayCallBack", R"({"code":"0","msg":"thanks"})");
    EXPECT_EQ(std::exchange(told, ""), "paid true thanks ");

    client.servers.web.faults["/orders"] = http::Fault::Failing;
    VessikarSDK::pay({ .id = 1, .fpid = "pearls.60" }, [this](bool, const std::string&) { told += "paid "; });
    client.Pass(0.5);
    EXPECT_FALSE(VessikarSDK::isPaying);
    EXPECT_EQ(told, "");

    client.servers.web.faults["/orders"] = http::Fault::Silent;
    VessikarSDK::pay({ .id = 1, .fpid = "pearls.60" }, {});
    client.Pass(5);
    EXPECT_TRUE(Loader::isloading()) << "or a second press would order once more";
}

TEST_F(PublisherTest, ANewGiftHasItsKnownPriceThoughTheStoreLacksAnother)
{
    DataPort::Reset();
    Answer("ZephykSDKSkuDetailsCallBack", R"({"details":"[{\"fpid\":\"gift.a\",\"price\":\"4.5\",\"price_info\":\"4,50 €\"}]"})");
    DataPort::limitGift->LoadCGiftSdkKey({ "gift.a", "gift.b" });
    DataPort::limitGift->LoadUserData(json::parse(R"([{"ggid":1,"fpid":"gift.a","price":5}])"));
    EXPECT_EQ(DataPort::limitGift->GetListUserChargetGift().at(0)->symbol, "4,50 €");
    EXPECT_TRUE(phone->asked.ends_with("getSkuDetails ")) << "the other's price may be there by now";
}

TEST_F(PublisherTest, NoticesWaitWhileTheGameIsAwayButNotInTheStore)
{
    const Signal<bool>& paused = client.world.Get<Application>().paused;
    paused(true);
    EXPECT_EQ(phone->notices, "") << "nobody plays yet";
    DataPort::Reset();
    DataPort::user->Load(json::parse(R"({"uid":7,"name":"Anna","lv":3})"));
    paused(true);
    EXPECT_EQ(phone->notices, "20 21 22 23 24 25 26 5 ");
    paused(false);
    EXPECT_EQ(phone->notices, "");
    VessikarSDK::isPaying = true;
    paused(true);
    EXPECT_EQ(phone->notices, "");
}

TEST_F(PublisherTest, PermissionsAreToldToWhoeverAsked)
{
    const auto listener = client.world.Create("Camera")->Add<ZephykPermissionListener>();
    listener->setGrantedAction([this](const std::string& what) { told += "yes " + what; }).setDeniedAction([this](const std::string& what) {
        told += "no " + what;
    });
    listener->request({ "camera", "contacts" });
    EXPECT_EQ(json::serialize(phone->last), R"([["camera","contacts"],"Camera"])");
    Phone::Answer(client.world, "Camera", "onDenied", "contacts");
    client.Pass(0.1);
    EXPECT_EQ(told, "no contacts");
}

TEST(Publisher, WithoutAnSdkTheGamesOwnAccountsServe)
{
    Client client;
    std::string told;
    VessikarSDK::setLoginCallback([&](const std::string& code, const auto&, const auto&, const auto&) { told += code + " "; });
    EXPECT_TRUE(VessikarSDK::inited);
    VessikarSDK::login(ZephykSDKLoginType::LoginType_None);
    VessikarSDK::pay({ .id = 4 }, {}, [&](bool success, int32_t id) { told += fmt::format("{} {}", success, id); });
    EXPECT_EQ(told, "-2 false 4");
}

TEST(Accounts, PasswordsStandInNoPreference)
{
    Client client;
    Prefs().Set("AccountHistory", "anna#old secret@broken@bert#");
    SDK::addHistory("c@r#l", "new secret");
    const auto history = SDK::getHistory();
    std::string names;
    for (const auto& [name, password] : history)
        names += name + ":" + password + " ";
    EXPECT_EQ(names, "anna:old secret bert: c@r#l:new secret ");
    EXPECT_EQ(Prefs().Get("AccountHistory", "").find("secret"), std::string::npos);
    SDK::removeHistory("c@r#l");
    EXPECT_EQ(SDK::currentAccount() + SDK::currentPassword(), "");
}

/// A session key is stored and sent with each request. If somebody between the device and the servers could forge one that no server can
/// read, the player would be locked out for ever.
TEST(Accounts, TakeNothingThatNoServerCouldRead)
{
    Client client;
    for (const std::string& key : { std::string("good"), std::string(300'000, 'k'), std::string("\x01") }) {
        std::string told;
        SDK::Sort(
            { .status = 200, .body = json::serialize(json::object { { "uid", "7" }, { "sessionkey", key } }) },
            [&](const json::object&) { told = "taken"; }, [&](const json::object& failure) { told = SDK::Code2Msg(failure); });
        EXPECT_EQ(told == "taken", key == "good") << told;
    }
}

TEST(DesktopNotices, ShowWhatIsDueAndWasNotCancelled)
{
    using namespace std::chrono_literals;
    std::promise<std::string> first;
    DesktopNotices notices([&](const std::string&, const std::string& text) { first.set_value(text); });
    notices.Add(1, 500ms, "Game", "cancelled"); // late enough for a busy machine to cancel it before
    notices.CancelAll();
    notices.Add(1, 1h, "Game", "later");
    notices.Add(2, 600ms, "Game", "now");
    auto shown = first.get_future();
    ASSERT_EQ(shown.wait_for(60s), std::future_status::ready);
    EXPECT_EQ(shown.get(), "now");
}

TEST(DesktopNotices, ComeAgainWhenTheyRepeat)
{
    using namespace std::chrono_literals;
    std::atomic<int> count = 0;
    std::promise<void> third;
    DesktopNotices notices([&](const std::string&, const std::string&) {
        if (++count == 3)
            third.set_value();
    });
    notices.Add(1, 1ms, "Game", "again", 1ms);
    EXPECT_EQ(third.get_future().wait_for(60s), std::future_status::ready);
}
