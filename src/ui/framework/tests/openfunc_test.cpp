#include "data/base/build.h"
#include "data/base/dataport.h"
#include "data/missions/missionopenvo.h"
#include "data/player/port.h"
#include "data/player/records.h"
#include "data/shop/openshop.h"
#include "data/unlocks/openfunc.h"
#include "data/unlocks/switches.h"
#include "net/socketcontroller.h"
#include "platform/ui/templates.h"
#include "testing/game.h"
#include "testing/players.h"
#include "ui/framework/main/maincontroller.h"
#include "ui/framework/main/townontop.h"
#include "ui/framework/views/uicontroller.h"

namespace {

constexpr const char* bar = R"xml(<Templates>
  <View name="TestFuncs"><Row at="center" gap="10">
    <Button id="btnStars" text="Stars" size="60"><OpenFunc btnType="231" enterType="0"/></Button>
    <Button id="btnTower" text="Tower" size="60"><OpenFunc btnType="2001" enterType="0"/></Button>
    <Button id="btnMail" text="Mail" size="60"><OpenFunc btnType="291" enterType="0"/></Button>
  </Row></View>
</Templates>)xml";

/// In the sample tables, guilds are unlocked at level 18, star parts at 20, towers at 26 and letters at 1.
class OpenFuncTest : public GameTest {
protected:
    OpenFuncTest()
    {
        tables::UseSource();
        DataPort::Reset();
        Base_openFuncServer::Load(json::object());
    }

    void Player(int32_t lv, int32_t vip = 0) { DataPort::user->Load({ { "uid", 1 }, { "lv", lv }, { "vip", vip } }); }
};

}

TEST_F(OpenFuncTest, FunctionsOpenByLevelVipAndServer)
{
    EXPECT_FALSE(OpenFunc::IsOpen(291)); // nobody has logged in
    Player(17);
    EXPECT_TRUE(OpenFunc::IsOpen(291));
    EXPECT_FALSE(OpenFunc::IsOpen(241));
    EXPECT_TRUE(OpenFunc::IsOpen(77)); // the table has no rule for it
    OpenFunc::OpenDB(241)->vipLv = 3;
    Player(17, 3);
    EXPECT_TRUE(OpenFunc::IsOpen(241));
    Player(17, 2);
    EXPECT_FALSE(OpenFunc::IsOpen(241));

    Base_openFuncServer::Load(json::parse(R"([{"241":1},{"291":"0"}])"));
    EXPECT_TRUE(OpenFunc::IsOpen(241));
    EXPECT_FALSE(OpenFunc::IsOpen(291));
    EXPECT_EQ(OpenFunc::OpenDB(241)->tip(), 0);
    Base_openFuncServer::Load(json::object());
    EXPECT_FALSE(OpenFunc::IsOpen(241));
    EXPECT_EQ(OpenFunc::OpenDB(241)->tip(), 1);
}

TEST_F(OpenFuncTest, ScreensAskTheirFunction)
{
    Player(8);
    EXPECT_TRUE(OpenFunc::IsOpen("Mail"));
    EXPECT_FALSE(OpenFunc::IsOpen("GuildMember"));
    EXPECT_TRUE(OpenFunc::IsOpen("AnyOther"));
    EXPECT_TRUE(OpenFunc::IsOpen("Mission", std::string("mission")));
    EXPECT_FALSE(OpenFunc::IsOpen("Mission", std::string("missionDaily")));
    EXPECT_FALSE(OpenFunc::IsOpen("Mission", New<MissionOpenVO>("missionDaily", 3)));
    EXPECT_FALSE(OpenFunc::IsOpen("ChouCard", int32_t(4)));
    EXPECT_TRUE(OpenFunc::IsOpen("ChouCard", int32_t(1)));
    Base_openFuncServer::Load({ { "441", 0 }, { "431", 1 } });
    EXPECT_TRUE(OpenFunc::IsOpen("Exchange", New<ExchangeOpenVO>("silver")));
    EXPECT_FALSE(OpenFunc::IsOpen("Exchange", New<ExchangeOpenVO>("ladder")));
    EXPECT_TRUE(OpenFunc::IsOpen("ActivityFirstImpulse"));
    DataPort::user->data->getFirst = true;
    EXPECT_FALSE(OpenFunc::IsOpen("ActivityFirstImpulse")) << "its gift was fetched";
}

TEST_F(OpenFuncTest, ButtonsAreLockedUntilTheirFunctionOpens)
{
    templates.LoadText("funcs.xml", bar);
    Player(19);
    const Ref<Ui> ui = client.ui;
    templates.Make("TestFuncs", world, UIController::Canvas());
    client.Pass(.1);
    EXPECT_EQ(ui->TextOf("txt_typeA"), "Lv. 20");
    EXPECT_FALSE(ui->Find("btnTower")); // hidden
    EXPECT_TRUE(ui->Find("btnMail"));
    Player(20);
    client.Pass(.1);
    EXPECT_FALSE(ui->Find("openfunclock"));
    Player(26);
    client.Pass(.1);
    EXPECT_TRUE(ui->Find("btnTower"));
    Base_openFuncServer::Load({ { "291", 0 } });
    Player(27);
    EXPECT_FALSE(ui->Find("btnMail"));
    Base_openFuncServer::Load(json::object());
    Player(28);
    EXPECT_TRUE(ui->Find("btnMail")) << "the server has taken its switch back";
}

/// In a game without guilds, nothing leads to them.
TEST_F(OpenFuncTest, WhatHasNoScreenIsNowhereToBeSeen)
{
    templates.LoadText("funcs.xml", bar);
    Player(30);
    SwitchOffWithoutScreen([](const std::string& view) { return view != "Tower" && view != "GuildMember"; });
    templates.Make("TestFuncs", world, UIController::Canvas());
    client.Pass(.1);
    EXPECT_FALSE(client.ui->Find("btnTower"));
    EXPECT_TRUE(client.ui->Find("btnStars"));
    EXPECT_FALSE(OpenFunc::IsOpen("Exchange", New<ExchangeOpenVO>("guild"))) << "its currency comes from guilds";
    EXPECT_TRUE(OpenFunc::IsOpen("Exchange", New<ExchangeOpenVO>("ladder")));
    EXPECT_EQ(OpenFunc::OpenDB(241)->tip(), 0) << "a new level must not announce it";
    SwitchOffWithoutScreen([](const std::string&) { return true; });
    EXPECT_TRUE(OpenFunc::IsOpen(241));
}

TEST_F(OpenFuncTest, NoticesHaveAButtonWhileThereAreSome)
{
    Player(30);
    EXPECT_FALSE(OpenFunc::IsOpen(561));
    json::object reply { { "NoticeActList",
        json::array { json::object { { "id", 1 }, { "pic", "feast" }, { "openlv", 1 }, { "func", "" } } } } };
    SocketController::before(reply);
    EXPECT_TRUE(OpenFunc::IsOpen(561));
}

/// Windows that open by themselves come one after the other. One whose feature is locked doesn't hold up the next.
TEST(Popups, SkipWhatIsLocked)
{
    const Tour::Settings settings;
    tour::Run run(settings);
    tour::Enter(run, "known");
    Client& client = run.TheClient();
    client.Pass(2);
    client.world.Get<Popups>().areOff = false;
    DataPort::user->data->lv = 10;
    const Ref<MainController> main = MainController::instance();
    for (const char* name : { "TeamBoss", "Bag" })
        main->AddPopViewNameHandle(name, /*isAdd=*/true);
    main->PopViewNameHandle();
    EXPECT_TRUE(client.PassUntil([&] { return bool(run.TheUi().Find("Bag")); }, 10));
    EXPECT_FALSE(run.TheUi().Find("TeamBoss"));
}
